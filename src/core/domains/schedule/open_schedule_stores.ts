import { syncTimeService } from '../note/service/sync_time_service.ts'
import { ScheduleRepo } from './repo/schedule_repo.ts'
import { ScheduleReportRepo } from './repo/schedule_report_repo.ts'

/** Comes after the note stores, which keep the sync times. A store that starts over is filled by the cloud again. */
export async function openScheduleStores(): Promise<void> {
  const schedules = ScheduleRepo.getInstance()
  const [hasSchedules, hasReports] = await Promise.all([schedules.open(), ScheduleReportRepo.getInstance().open()])
  await schedules.removeLeftUploads()
  if (!hasSchedules) await syncTimeService.resetSchedules()
  if (!hasReports && syncTimeService.getScheduleReportSyncTime()) await syncTimeService.setScheduleReportSyncTime(0)
}
