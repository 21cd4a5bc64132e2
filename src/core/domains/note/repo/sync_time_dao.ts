import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { ScheduleDayTime, SyncTimes } from '../../../../base/model/sync_times_model.ts'
import { BaseDao } from '../../../platform/dao/base_dao.ts'
import { StoredState, flushStores, withLateWrites } from '../../../platform/dao/stored_state.ts'

type TimeName = Exclude<keyof SyncTimes, 'singleSchedule'>

/** Since when the sync asks the cloud for changes, `sync_db.json`. */
export class SyncTimeDao extends BaseDao {
  private static instance?: SyncTimeDao

  static getInstance(): SyncTimeDao {
    return (this.instance ??= new SyncTimeDao())
  }

  private opened: StoredState<SyncTimes> | undefined
  override dbName = 'sync_db.json'

  async open(): Promise<void> {
    const times = await this.readJson<SyncTimes>({})
    this.opened = new StoredState(join(this.basePath, this.dbName), times, (value) => this.writeJson(value))
  }

  getTime(name: TimeName): number {
    return this.times.value[name] ?? 0
  }

  /** What has been pulled up to this time is written first: a crash in between only repeats the pull. */
  setTime(name: TimeName, time: number): Promise<void> {
    return time ? this.save(() => ({ [name]: time })) : this.reset({ [name]: 0 })
  }

  getDay(day: string): ScheduleDayTime {
    const entry = this.times.value.singleSchedule?.find((one) => one.day === day)
    return entry ?? { day, synTime: 0, state: 0 }
  }

  setDays(entries: readonly ScheduleDayTime[]): Promise<void> {
    const days = new Set(entries.map(({ day }) => day))
    return this.save(({ singleSchedule = [] }) => ({
      singleSchedule: [...singleSchedule.filter(({ day }) => !days.has(day)), ...entries],
    }))
  }

  /** Every event is asked for again. */
  async forgetSchedules(): Promise<void> {
    const { singleSchedule, schedule } = this.times.value
    if (singleSchedule?.length || schedule) await this.reset({ singleSchedule: [], schedule: 0 })
  }

  private get times(): StoredState<SyncTimes> {
    if (!this.opened) throw new Error(`${this.dbName} is not open`)
    return this.opened
  }

  /** Also on a full disk: without the file everything is pulled again, which does no harm. */
  private async reset(times: SyncTimes): Promise<void> {
    await withLateWrites(() => this.times.set({ ...this.times.value, ...times }))
    await this.times.flush().catch(() => rm(join(this.basePath, this.dbName), { force: true }))
  }

  private async save(change: (times: SyncTimes) => SyncTimes): Promise<void> {
    await flushStores()
    await this.times.set({ ...this.times.value, ...change(this.times.value) })
    await this.times.flush()
  }
}
