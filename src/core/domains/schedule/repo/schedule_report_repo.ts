import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Constants, SCHEDULE_REPORT_ACTION } from '../../../../base/constants.ts'
import type { ScheduleReportRecord } from '../../../../base/model/schedule_model.ts'
import { readWholeFile, removeLeftover, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { bareName } from '../../../../base/outside_names.ts'
import { EncryptedRecordDao } from '../../../platform/dao/encrypted_record_dao.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'

export type ReportChange = Partial<ScheduleReportRecord> & Pick<ScheduleReportRecord, 'reportDate'>

const FOLDER = 'schedule_report'
const UPLOAD_FILE = 'scheduleReport.json'
const CLOUD_TEXTS_FILE = 'cloud_texts'

/** What the cloud has of a report as far as this computer knows, to tell a line that was deleted from a new one. */
export interface CloudTexts {
  /** As it was fetched, or sent and confirmed. */
  readonly synced: string
  /** What `synced` has taken the place of. */
  readonly before: string
  /** What was sent since without an answer; it may have arrived. */
  readonly sent: string
}

/** The daily and weekly reports: a list, `schedule_report_db.json`, and one folder for the text of each. */
export class ScheduleReportRepo extends EncryptedRecordDao<ScheduleReportRecord> {
  private static instance?: ScheduleReportRepo

  static getInstance(): ScheduleReportRepo {
    return (this.instance ??= new ScheduleReportRepo())
  }

  protected override readonly kind = { idOf: (report: ScheduleReportRecord) => report.reportDate }
  override dbName = 'schedule_report_db.json'

  getAllReport(): readonly ScheduleReportRecord[] {
    return this.records.list
  }

  find(reportDate: string): ScheduleReportRecord | undefined {
    return this.records.list.find((report) => report.reportDate === reportDate)
  }

  /** Undefined when there was a report of that date, which now has the new text. */
  async createReportLocal(report: {
    reportDate: string
    html: string
    type: number
  }): Promise<ScheduleReportRecord | undefined> {
    const { reportDate, html, type } = report
    const now = Date.now()
    if (this.find(reportDate)) {
      await this.updateLocalScheduleReport({ reportDate, html, updateTime: now })
      return undefined
    }
    const created: ScheduleReportRecord = {
      localActionV2: SCHEDULE_REPORT_ACTION.CREATE,
      type,
      reportDate,
      name: reportName(type, reportDate),
      syncTime: 0,
      sn: '',
      createTime: now,
      updateTime: now,
      delFlag: 0,
      content: '',
    }
    // The text first: a report without one would empty the cloud's.
    const withText = { ...created, content: JSON.stringify({ html }) }
    await this.saveAllJson(withText)
    await this.records.append(created)
    return withText
  }

  /** A report of the cloud. */
  async add(cloud: ScheduleReportRecord): Promise<string> {
    const { reportDate } = cloud
    if (this.find(reportDate)) {
      LOG_ERR('新增日报有重复的id', reportDate)
      await this.updateByReportDate(reportDate, cloud)
    } else {
      await this.saveAllJson(cloud)
      await this.records.append({ ...cloud, content: '' })
    }
    return reportDate
  }

  updateByReportDate(
    reportDate: string,
    fields: Partial<ScheduleReportRecord>,
  ): Promise<ScheduleReportRecord | undefined> {
    return this.update({ ...fields, reportDate, updateTime: Date.now() })
  }

  updateLocalScheduleReport(change: ReportChange): Promise<ScheduleReportRecord | undefined> {
    const localActionV2 = change.localActionV2 ?? SCHEDULE_REPORT_ACTION.UPDATE
    return this.update({ ...change, localActionV2, content: JSON.stringify({ html: change.html }) })
  }

  updateRemoteScheduleReport(cloud: ReportChange): Promise<ScheduleReportRecord | undefined> {
    const content = cloud.content || JSON.stringify({ html: cloud.html ?? '' })
    return this.update({ ...cloud, content, localActionV2: SCHEDULE_REPORT_ACTION.DEFAULT })
  }

  async updateLocalAction(reportDate: string, localActionV2: number): Promise<void> {
    await this.records.mergeFirst((report) => report.reportDate === reportDate, { localActionV2 })
  }

  /** The cloud has the report as it was sent; one that was changed since then still has to go. */
  async markUploaded(sent: ScheduleReportRecord, syncTime: number): Promise<void> {
    const isLast = this.find(sent.reportDate) === sent
    const fields = { syncTime, ...(isLast && { localActionV2: SCHEDULE_REPORT_ACTION.DEFAULT }) }
    await this.records.mergeFirst(({ reportDate }) => reportDate === sent.reportDate, fields)
  }

  /** The report with its text. */
  async getByReportDate(reportDate: string): Promise<ScheduleReportRecord | undefined> {
    const report = this.find(reportDate)
    if (!report) return undefined
    const stored = await this.getAllJson(reportDate)
    if (!stored) LOG_ERR('获取日报内容失败', reportDate)
    return stored?.html === undefined ? report : { ...report, html: stored.html }
  }

  async getAllJson(reportDate: string): Promise<Partial<ScheduleReportRecord> | undefined> {
    const bytes = await readWholeFile(join(this.folderOf(reportDate), Constants.SCHEDULE_REPORT_JSON_FILENAME))
    const stored = bytes && (this.toJSON(await this.decode(bytes)) as Partial<ScheduleReportRecord> | undefined)
    if (!stored || stored.html || typeof stored.content !== 'string') return stored
    return { ...stored, html: htmlOf(this.toJSON(stored.content)) }
  }

  async saveAllJson(report: ScheduleReportRecord): Promise<void> {
    const folder = this.folderOf(report.reportDate)
    await mkdir(folder, { recursive: true })
    await writeWholeFile(join(folder, Constants.SCHEDULE_REPORT_JSON_FILENAME), () =>
      this.encode(JSON.stringify(report)),
    )
  }

  async getCloudTexts(reportDate: string): Promise<CloudTexts> {
    const bytes = await readWholeFile(join(this.folderOf(reportDate), CLOUD_TEXTS_FILE))
    return { synced: '', before: '', sent: '', ...(bytes && this.toJSON(await this.decode(bytes))) }
  }

  async saveCloudTexts(reportDate: string, texts: CloudTexts): Promise<void> {
    await writeWholeFile(join(this.folderOf(reportDate), CLOUD_TEXTS_FILE), this.encode(JSON.stringify(texts)))
  }

  /** Undefined for a text that is no record. */
  toJSON(text: string): object | undefined {
    try {
      const value: unknown = JSON.parse(text)
      return typeof value === 'object' && value !== null ? value : undefined
    } catch {
      return undefined
    }
  }

  /** Writes the file for an upload; empty when that fails. */
  async genContentJson(content: { html: string }, reportDate: string): Promise<string> {
    try {
      const folder = this.folderOf(reportDate)
      await mkdir(folder, { recursive: true })
      await writeFile(join(folder, UPLOAD_FILE), JSON.stringify(content))
      return join(folder, UPLOAD_FILE)
    } catch (error) {
      LOG_ERR('[schedule] report file not written', reportDate, error)
      return ''
    }
  }

  removeContentJson(path: string): Promise<boolean> {
    return removeLeftover(path)
  }

  private folderOf(reportDate: string): string {
    return join(this.basePath, FOLDER, bareName(reportDate))
  }

  private async update(change: ReportChange): Promise<ScheduleReportRecord | undefined> {
    const { reportDate } = change
    const report = this.find(reportDate)
    if (!report) return undefined
    await this.saveAllJson({ ...report, ...change })
    await this.records.mergeFirst((one) => one.reportDate === reportDate, change)
    return this.find(reportDate)
  }
}

/** The text in a report's content; empty when there is none. */
export function htmlOf(content: object | undefined): string {
  return content && 'html' in content && typeof content.html === 'string' ? content.html : ''
}

export const reportName = (type: unknown, reportDate: string): string =>
  `${Number(type) === 0 ? '日报' : '周报'}(${reportDate.replaceAll(',', '-')})`
