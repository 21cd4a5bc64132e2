import { appEvent } from '../../../base/event/app_event.ts'
import { startDayOf } from '../../../base/schedule/schedule_days.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { SyncManager } from './sync_manager.ts'

/** Sends the days of changed events at once. What fails waits for the next sync. */
export function pushChangedEvents(): void {
  appEvent.on('events-changed', (events) => {
    if (UserContext.getInstance().isSignedOut()) return
    for (const day of new Set(events.map(startDayOf)))
      SyncManager.getInstance()
        .pushOneSchedule(day)
        .catch((error: unknown) => LOG_ERR('[calendar] push failed', day, error))
  })
}
