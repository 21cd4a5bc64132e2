import { withLateWrites } from '../../platform/dao/stored_state.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { syncTimeService } from '../note/service/sync_time_service.ts'
import { isRepeating } from '../../../base/schedule/schedule_days.ts'
import { ScheduleService } from '../schedule/service/schedule_service.ts'
import { ScheduleDaysSync, isPending } from '../schedule/sync/schedule_days_sync.ts'
import { ScheduleSeriesSync } from '../schedule/sync/schedule_series_sync.ts'
import type { SyncDomainContext } from './sync_notes_domain.ts'

/** Brings events and reports here and in the cloud into line. */
export class SyncCalendarDomain {
  private readonly context: SyncDomainContext
  private readonly schedules = ScheduleService.getInstance()
  private readonly days = new ScheduleDaysSync()
  private readonly series = new ScheduleSeriesSync()

  constructor(context: SyncDomainContext) {
    this.context = context
  }

  async run(): Promise<boolean> {
    const areEventsDone = await this.syncEvents()
    return (await this.syncScheduleReport()) && areEventsDone
  }

  async syncEvents(): Promise<boolean> {
    const hasFailed = await this.syncAllSchedule()
    const isDone = (await this.syncRepeatSchedule()) && !hasFailed
    if (isDone) await this.schedules.forgetReplaced(syncTimeService.getScheduleSyncTime())
    return isDone
  }

  /** True when anything failed. */
  async syncAllSchedule(): Promise<boolean> {
    // New events keep clear of the ids of series, too.
    if (this.schedules.getPendingDays().size) await this.attempt(() => this.series.pullRepeating())
    return !(await this.attempt(() => this.days.run()))
  }

  async syncRepeatSchedule(): Promise<boolean> {
    return this.report(await this.attempt(() => this.series.runRepeating()))
  }

  async syncScheduleReport(): Promise<boolean> {
    return this.report(await this.attempt(() => this.series.runReports()))
  }

  /** Sends what waits of one day; everything is tried, also after a refusal. */
  async pushOneSchedule(day: string): Promise<boolean> {
    let isComplete = true
    for (const schedule of this.schedules.getDayIncludeDel(day))
      if (isRepeating(schedule) && isPending(schedule))
        if (!(await this.series.pushOneRepeatSchedule(schedule))) isComplete = false
    return (await this.days.pushDay(day)) && isComplete
  }

  private async attempt(pass: () => Promise<unknown>): Promise<boolean> {
    try {
      return !!(await withLateWrites(pass))
    } catch (error) {
      LOG_ERR('[calendar] sync broken off', error)
      return false
    }
  }

  private report(isDone: boolean): boolean {
    if (isDone) this.context.sendSyncDone({ msg: '同步完成', event: 'calendar' })
    else this.context.sendSyncError({ msg: '同步失败', event: 'calendar' })
    return isDone
  }
}
