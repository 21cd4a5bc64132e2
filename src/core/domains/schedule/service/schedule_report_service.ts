import { KeyedQueue } from '../../../../base/async.ts'
import type { ScheduleReportRecord } from '../../../../base/model/schedule_model.ts'
import { SCHEDULE_REPORT_ACTION } from '../../../../base/constants.ts'
import { type ReportChange, ScheduleReportRepo } from '../repo/schedule_report_repo.ts'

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
  createReportLocal = (report: {
    reportDate: string
    html: string
    type: number
  }): Promise<ScheduleReportRecord | undefined> =>
    this.queue.run(report.reportDate, () => this.repo.createReportLocal(report))
  createByRemote = (cloud: ScheduleReportRecord): Promise<string> =>
    this.repo.add({ ...cloud, localActionV2: SCHEDULE_REPORT_ACTION.DEFAULT })
  getReportDetailByReportDate = (reportDate: string): Promise<ScheduleReportRecord | undefined> =>
    this.repo.getByReportDate(reportDate)

  async updateScheduleReport(change: ReportChange): Promise<ScheduleReportRecord | string | undefined> {
    return this.repo.find(change.reportDate) ? this.repo.updateLocalScheduleReport(change) : '更新日报不存在'
  }

  updateRemoteScheduleReport = (cloud: ReportChange): Promise<ScheduleReportRecord | undefined> =>
    this.repo.updateRemoteScheduleReport(cloud)

  /** A report of the cloud, unless the one here is as new or waits for its upload. */
  takeIn(cloud: ScheduleReportRecord & { syncTime: number }, html: string): Promise<void> {
    return this.queue.run(cloud.reportDate, async () => {
      const local = this.find(cloud.reportDate)
      if (!local) await this.createByRemote(cloud)
      else if (!local.localActionV2 && (local.syncTime ?? 0) < cloud.syncTime)
        await this.updateRemoteScheduleReport({ ...cloud, html })
    })
  }

  markUploaded = (sent: ScheduleReportRecord, syncTime: number): Promise<void> => this.repo.markUploaded(sent, syncTime)
  getContentJson = (content: { html: string }, reportDate: string): Promise<string> =>
    this.repo.genContentJson(content, reportDate)
  removeContentJson = (path: string): Promise<boolean> => this.repo.removeContentJson(path)
}
