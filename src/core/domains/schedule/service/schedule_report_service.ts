import { KeyedQueue } from '../../../../base/async.ts'
import type { ScheduleReportRecord } from '../../../../base/model/schedule_model.ts'
import { SCHEDULE_REPORT_ACTION } from '../../../../base/constants.ts'
import { type ReportChange, ScheduleReportRepo } from '../repo/schedule_report_repo.ts'
import { mergeReports } from './merge_reports.ts'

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
      const html = !stored || stored === basedOn ? report.html : mergeReports(report.html, stored)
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

  /** A report of the cloud, unless the one here is as new. One that waits for its upload takes in what it lacks. */
  takeIn(cloud: ScheduleReportRecord & { syncTime: number }, html: string): Promise<unknown> {
    return this.queue.run(cloud.reportDate, async () => {
      const local = this.find(cloud.reportDate)
      if (!local) return this.createByRemote(cloud)
      const { reportDate, syncTime } = cloud
      if ((local.syncTime ?? 0) >= syncTime) return undefined
      if (!local.localActionV2) return this.updateRemoteScheduleReport({ ...cloud, html })
      const own = (await this.repo.getByReportDate(reportDate))?.html
      // without a text of its own it is not sent, and a deleted one has nothing to add
      if (own === undefined || cloud.delFlag) return undefined
      return this.repo.updateLocalScheduleReport({ reportDate, syncTime, html: mergeReports(own, html) })
    })
  }

  markUploaded = (sent: ScheduleReportRecord, syncTime: number): Promise<void> => this.repo.markUploaded(sent, syncTime)
  getContentJson = (content: { html: string }, reportDate: string): Promise<string> =>
    this.repo.genContentJson(content, reportDate)
  removeContentJson = (path: string): Promise<boolean> => this.repo.removeContentJson(path)
}
