import { ScheduleReportService } from '../../../domains/schedule/service/schedule_report_service.ts'
import { Answers, answering } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const reports = () => ScheduleReportService.getInstance()

/** Daily and weekly reports. */
export class ScheduleReportController {
  static readonly getReportDetailByReportDate = answering<'/scheduleReport/getReportDetailByReportDate'>(
    async ({ reportDate = '' }) =>
      ResponseUtils.success((await reports().getReportDetailByReportDate(reportDate)) ?? null),
  )

  static readonly createReportLocal = Answers<'/scheduleReport/createReportLocal'>(
    ['html', 'reportDate', 'type'],
    async ({ reportDate, html, type, basedOn }) => {
      const kind = String(type) === '0' ? 0 : 1
      const report = await reports().createReportLocal({ reportDate, html, type: kind, basedOn })
      return ResponseUtils.success(report)
    },
  )
}
