import { ScheduleReportService } from '../../../domains/schedule/service/schedule_report_service.ts'
import { Required, type RouteHandler, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const reports = () => ScheduleReportService.getInstance()

/** Daily and weekly reports. */
export class ScheduleReportController {
  static readonly getReportDetailByReportDate: RouteHandler<'/scheduleReport/getReportDetailByReportDate'> = async (
    request,
    response,
  ) => {
    const { reportDate = '' } = params(request)
    response.send(ResponseUtils.success((await reports().getReportDetailByReportDate(reportDate)) ?? null))
  }

  static readonly createReportLocal = Required<'/scheduleReport/createReportLocal'>(
    ['html', 'reportDate', 'type'],
    async (request, response) => {
      const { reportDate, html, type, basedOn } = params(request)
      const kind = String(type) === '0' ? 0 : 1
      const report = await reports().createReportLocal({ reportDate, html, type: kind, basedOn })
      response.send(ResponseUtils.success(report))
    },
  )
}
