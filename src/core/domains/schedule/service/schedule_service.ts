import type { ScheduleDayFile, ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import { type ScheduleChange, ScheduleRepo } from '../repo/schedule_repo.ts'

type Changed = ScheduleRecord | string | undefined

/** The events of the calendar. Days are "YYYY-MM-DD", in local time. */
export class ScheduleService {
  private static instance?: ScheduleService

  static getInstance(): ScheduleService {
    return (this.instance ??= new ScheduleService())
  }

  private readonly repo: ScheduleRepo

  constructor(repo = ScheduleRepo.getInstance()) {
    this.repo = repo
  }

  getAllSchedule = (): ScheduleRecord[] => this.repo.getAllSchedule()
  getSearchAllSchedule = (): ScheduleRecord[] => this.repo.getSearchAllSchedule()
  getRepeatAll = (): ScheduleRecord[] => this.repo.getRepeatAll()
  getIncludeDel = (day: string): ScheduleRecord[] => this.repo.getIncludeDel(day)
  getDayIncludeDel = (day: string): ScheduleRecord[] => this.repo.getDayIncludeDel(day)
  getDaySchedule = (day: string): ScheduleRecord[] => this.repo.getDaySchedule(day)
  getDateStartDay = (): string[] => this.repo.getDateStartDay()
  getPendingDays = (): Set<string> => this.repo.getPendingDays()
  hasPendingChanges = (): boolean => this.repo.hasPendingChanges()
  getDayAll = (day: string): ScheduleRecord[] => this.repo.getDayAll(day)
  getScheduleAllByRange = (start: number, end: number): ScheduleRecord[] => this.repo.getScheduleAllByRange(start, end)
  getScheduleDate = (): string[] => this.repo.getScheduleDate()
  getNeedRemindSchedule = (day: string, minute: string): ScheduleRecord[] =>
    this.repo.getNeedRemindSchedule(day, minute)

  getByUUid = (uuid: string): ScheduleRecord | undefined => this.repo.getByUUid(uuid)

  createScheduleLocal = (fields: ScheduleChange): Promise<ScheduleRecord | undefined> =>
    this.repo.createScheduleLocal(fields)
  createScheduleByRomote = (cloud: ScheduleChange): Promise<void> => this.repo.createScheduleByRomote(cloud)

  async updateSchedule(change: ScheduleChange): Promise<Changed> {
    return this.exists(change) ? this.repo.updateLocalSchedule(change) : '更新日程不存在'
  }

  async updateScheduleByRemote(cloud: ScheduleChange): Promise<Changed> {
    return this.exists(cloud) ? this.repo.updateLocalScheduleByRemote(cloud) : '更新日程不存在'
  }

  async deleteScheduleById(id: number, uuid?: string): Promise<Changed> {
    return this.exists({ id, uuid }) ? this.repo.deleteScheduleById(id, uuid) : '删除日程不存在'
  }

  markUploaded = (sent: readonly ScheduleRecord[], synTime: number, cloudDay?: string): Promise<void> =>
    this.repo.markUploaded(sent, synTime, cloudDay)
  setCloudDay = (record: ScheduleRecord, cloudDay: string): Promise<void> => this.repo.setCloudDay(record, cloudDay)
  getContentJson = (content: ScheduleDayFile, time: number): Promise<string> => this.repo.genContentJson(content, time)
  removeContentJson = (content: ScheduleDayFile, time: number): Promise<boolean> =>
    this.repo.removeContentJson(content, time)

  private exists({ id, uuid }: { id?: number | undefined; uuid?: string | undefined }): boolean {
    return !!(uuid ? this.repo.getByUUid(uuid) : id === undefined ? undefined : this.repo.getById(id))
  }
}
