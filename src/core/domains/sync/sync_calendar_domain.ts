import { KeyedQueue } from '../../../base/async.ts'
import { withLateWrites } from '../../platform/dao/stored_state.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { type SyncTimeService, syncTimeService } from '../note/service/sync_time_service.ts'
import { ScheduleService } from '../schedule/service/schedule_service.ts'
import { scheduleApi } from '../schedule/sync/schedule_api.ts'
import { ScheduleDaysSync, isPending } from '../schedule/sync/schedule_days_sync.ts'
import { ScheduleSeriesSync } from '../schedule/sync/schedule_series_sync.ts'
import type { SyncDomainContext } from './sync_notes_domain.ts'

/** Brings events and reports here and in the cloud into line. */
export class SyncCalendarDomain {
  private readonly context: SyncDomainContext
  private readonly schedules: ScheduleService
  private readonly times: SyncTimeService
  private readonly days: ScheduleDaysSync
  private readonly series: ScheduleSeriesSync
  private readonly queue = new KeyedQueue()

  constructor(
    context: SyncDomainContext,
    schedules = ScheduleService.getInstance(),
    times = syncTimeService,
    api = scheduleApi,
  ) {
    this.context = context
    this.schedules = schedules
    this.times = times
    this.days = new ScheduleDaysSync(schedules, times, api)
    this.series = new ScheduleSeriesSync(schedules, undefined, times, api)
  }

  async run(): Promise<boolean> {
    const areEventsDone = await this.syncEvents()
    return (await this.syncScheduleReport()) && areEventsDone
  }

  syncEvents(): Promise<boolean> {
    return this.queue.run('events', async () => this.report(await this.sendEvents()))
  }

  async syncScheduleReport(): Promise<boolean> {
    return this.report(await this.attempt(() => this.series.runReports()))
  }

  /** Sends what waits of one day, and with it all else: the parts of a change lie on several days and go up in their order. */
  async pushOneSchedule(day: string): Promise<boolean> {
    const isWaiting = () => this.schedules.getDayIncludeDel(day).some(isPending)
    return this.queue.run('events', async () => !isWaiting() || (await this.sendEvents()))
  }

  private async sendEvents(): Promise<boolean> {
    // What waits keeps clear of the ids of series, too, and is made once more on all that others have made of them.
    if (this.schedules.getPending().length) await this.attempt(() => this.series.pullRepeating())
    const waiting = () => this.schedules.getPending().length
    let before = waiting()
    let isDone = await this.attempt(() => this.days.run())
    isDone = (await this.attempt(() => this.series.runRepeating())) && isDone
    // What others have made may have added to it.
    if (isDone) before = Infinity
    // Of one change single events may wait for series, and series for single events.
    while (waiting() && waiting() < before) {
      before = waiting()
      isDone = await this.attempt(() => this.days.pushAll())
      isDone = (await this.attempt(() => this.series.runRepeating())) && isDone
    }
    if (isDone) await this.schedules.forgetReplaced(this.times.getScheduleSyncTime())
    return isDone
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
