import { ScheduleController } from '../controllers/schedule_controller.ts'
import { ScheduleReportController } from '../controllers/schedule_report_controller.ts'
import { coreRouter } from './core_router.ts'

export const schedule_router = coreRouter('/schedule', ScheduleController)
export const schedule_report_router = coreRouter('/scheduleReport', ScheduleReportController)
