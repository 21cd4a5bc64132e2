import { KeyedQueue } from '../../../../base/async.ts'
import type { ScheduleReportRecord } from '../../../../base/model/schedule_model.ts'
import { SCHEDULE_REPORT_ACTION } from '../../../../base/constants.ts'
import { type ReportChange, ScheduleReportRepo } from '../repo/schedule_report_repo.ts'
import { hasSameWords, mergeReports } from './merge_reports.ts'

interface ReportText {
  readonly reportDate: string
  readonly html: string
  readonly type: number
  /** The stored text from which this one was made. */
  readonly basedOn?: string | undefined
}

/** The daily and weekly reports, one for each date. */
export class ScheduleReportService {
  private static instance?: ScheduleReportService

  static getInstance(): ScheduleReportService {
    return (this.instance ??= new ScheduleReportService())
  }

  private readonly repo: ScheduleReportRepo
  /** A report is two files; the user and the sync write one report after the other. */
  private readonly queue = new KeyedQueue()

  constructor(repo = ScheduleReportRepo.getInstance()) {
    this.repo = repo
  }

  getAllReport = (): readonly ScheduleReportRecord[] => this.repo.getAllReport()
  find = (reportDate: string): ScheduleReportRecord | undefined => this.repo.find(reportDate)
  /**
   * Undefined when there was a report of that date, which now has the new text. If it is not `basedOn` any more, as the
   * sync or another window has changed it, both texts are joined and the answer is the report as it is now.
   */
  createReportLocal({ basedOn, ...report }: ReportText): Promise<ScheduleReportRecord | undefined> {
    const { reportDate } = report
    return this.queue.run(reportDate, async () => {
      const stored = basedOn === undefined ? undefined : (await this.repo.getByReportDate(reportDate))?.html
      const html = !stored || stored === basedOn ? report.html : mergeReports(report.html, stored, basedOn)
      const created = await this.repo.createReportLocal({ ...report, html })
      return html === report.html ? created : this.repo.getByReportDate(reportDate)
    })
  }

  createByRemote = (cloud: ScheduleReportRecord): Promise<string> =>
    this.repo.add({ ...cloud, localActionV2: SCHEDULE_REPORT_ACTION.DEFAULT })
  getReportDetailByReportDate = (reportDate: string): Promise<ScheduleReportRecord | undefined> =>
    this.repo.getByReportDate(reportDate)

  async updateScheduleReport(change: ReportChange): Promise<ScheduleReportRecord | string | undefined> {
    return this.repo.find(change.reportDate) ? this.repo.updateLocalScheduleReport(change) : '更新日报不存在'
  }

  updateRemoteScheduleReport = (cloud: ReportChange): Promise<ScheduleReportRecord | undefined> =>
    this.repo.updateRemoteScheduleReport(cloud)

  /** A report of the cloud, unless the one here is as new. Words that only this computer has stay, and go up. */
  takeIn(cloud: ScheduleReportRecord & { syncTime: number }, html: string): Promise<void> {
    const { reportDate, syncTime } = cloud
    return this.queue.run(reportDate, async () => {
      const local = this.find(reportDate)
      if (local && (local.syncTime ?? 0) >= syncTime) return
      if (!local) await this.createByRemote(cloud)
      else {
        // without a text of its own it is not sent, and a deleted one has nothing to add
        const own = (await this.repo.getByReportDate(reportDate))?.html
        if (local.localActionV2 && (own === undefined || cloud.delFlag)) return
        const merged = cloud.delFlag ? undefined : await this.mergeWithCloud(local, own, cloud, html)
        if (merged === undefined) await this.updateRemoteScheduleReport({ ...cloud, html })
        else await this.repo.updateLocalScheduleReport({ reportDate, syncTime, html: merged })
      }
      // Last: what stands here and is missing in the report counts as deleted by the user.
      await this.saveSynced(reportDate, html)
    })
  }

  /** Notes down what is about to be sent, in case that its answer is lost. */
  markSent(reportDate: string, html: string): Promise<void> {
    return this.queue.run(reportDate, async () => {
      const texts = await this.repo.getCloudTexts(reportDate)
      await this.repo.saveCloudTexts(reportDate, { ...texts, sent: mergeReports(texts.sent, html) })
    })
  }

  markUploaded(sent: ScheduleReportRecord, html: string, syncTime: number): Promise<void> {
    return this.queue.run(sent.reportDate, async () => {
      await this.repo.markUploaded(sent, syncTime)
      await this.saveSynced(sent.reportDate, html)
    })
  }

  getContentJson = (content: { html: string }, reportDate: string): Promise<string> =>
    this.repo.genContentJson(content, reportDate)
  removeContentJson = (path: string): Promise<boolean> => this.repo.removeContentJson(path)

  /** Undefined when the text of the cloud can take the place of the own one. */
  private async mergeWithCloud(
    { localActionV2, syncTime = 0, reportDate }: ScheduleReportRecord,
    own: string | undefined,
    cloud: ScheduleReportRecord,
    html: string,
  ): Promise<string | undefined> {
    // Two computers that send at the same moment overwrite each other: the later text knows nothing of the earlier one.
    const isApart = (cloud.updateTime || syncTime) < syncTime
    if (own === undefined || !(localActionV2 || isApart)) return undefined
    const { synced, before, sent } = await this.repo.getCloudTexts(reportDate)
    const known = mergeReports(synced, sent)
    const merged = isApart
      ? mergeReports(own, html, mergeReports(before, known), before)
      : mergeReports(own, html, known, synced)
    return localActionV2 || !hasSameWords(merged, html) ? merged : undefined
  }

  private async saveSynced(reportDate: string, html: string): Promise<void> {
    const { synced: before } = await this.repo.getCloudTexts(reportDate)
    await this.repo.saveCloudTexts(reportDate, { synced: html, before, sent: '' })
  }
}
