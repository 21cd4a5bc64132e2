import type { ScheduleDayTime } from '../../../../base/model/sync_times_model.ts'
import { SyncTimeDao } from '../repo/sync_time_dao.ts'

/** The times from which each kind of data is pulled; 0 asks for everything. */
export class SyncTimeService {
  private readonly dao: () => SyncTimeDao

  constructor(dao = () => SyncTimeDao.getInstance()) {
    this.dao = dao
  }

  getNoteSyncTime = (): number => this.dao().getTime('note')
  setNoteSyncTime = (time: number): Promise<void> => this.dao().setTime('note', time)
  getNoteDirSyncTime = (): number => this.dao().getTime('noteDir')
  setNoteDirSyncTime = (time: number): Promise<void> => this.dao().setTime('noteDir', time)
  getNoterelationsSyncTime = (): number => this.dao().getTime('relations')
  setNoterelationsSyncTime = (time: number): Promise<void> => this.dao().setTime('relations', time)
  getThingsSyncTime = (): number => this.dao().getTime('things')
  setThingsSyncTime = (time: number): Promise<void> => this.dao().setTime('things', time)
  getBookSyncTime = (): number => this.dao().getTime('book')
  setBookSyncTime = (time: number): Promise<void> => this.dao().setTime('book', time)
  getScheduleSyncTime = (): number => this.dao().getTime('schedule')
  setScheduleSyncTime = (time: number): Promise<void> => this.dao().setTime('schedule', time)
  getScheduleReportSyncTime = (): number => this.dao().getTime('scheduleReport')
  setScheduleReportSyncTime = (time: number): Promise<void> => this.dao().setTime('scheduleReport', time)
  getSingleScheduleSyncTime = (day: string): ScheduleDayTime => this.dao().getDay(day)
  setSingleScheduleSyncTime = (entry: ScheduleDayTime): Promise<void> => this.dao().setDays([entry])
  setSingleScheduleSyncTimes = (entries: readonly ScheduleDayTime[]): Promise<void> => this.dao().setDays(entries)
  resetSchedules = (): Promise<void> => this.dao().forgetSchedules()
}

export const syncTimeService = new SyncTimeService()
