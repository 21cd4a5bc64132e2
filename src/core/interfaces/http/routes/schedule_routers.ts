import { ScheduleController as Schedules } from '../controllers/schedule_controller.ts'
import { ScheduleReportController } from '../controllers/schedule_report_controller.ts'
import { coreRouter } from './core_router.ts'

export const schedule_router = coreRouter('/schedule', {
  '/applyChange': Schedules.applyChange,
  '/getScheduleList': Schedules.getScheduleList,
  '/createSchedule': Schedules.createSchedule,
  '/daySchedule': Schedules.daySchedule,
  '/dayAllSchedule': Schedules.dayAllSchedule,
  '/updateSchedule': Schedules.updateSchedule,
  '/deleteSchedule': Schedules.deleteSchedule,
  '/needRemindSchedule': Schedules.needRemindSchedule,
  '/getScheduleDate': Schedules.getScheduleDate,
  '/getScheduleAllByRange': Schedules.getScheduleAllByRange,
})

export const schedule_report_router = coreRouter('/scheduleReport', {
  '/getReportDetailByReportDate': ScheduleReportController.getReportDetailByReportDate,
  '/createReportLocal': ScheduleReportController.createReportLocal,
})
