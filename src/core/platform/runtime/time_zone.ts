import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { LOG_INF } from '../logging/core_log.ts'

const timeZoneNow = (): string => new Intl.DateTimeFormat().resolvedOptions().timeZone

/**
 * A process keeps the time zone in which it was started, and people travel with a computer that only sleeps. Pages know
 * where it is now, and read events and to-dos again, whose days may be others here.
 */
export function followTimeZone(timeZone: string): void {
  if (!timeZone || timeZone === timeZoneNow()) return
  try {
    process.env['TZ'] = new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone
    LOG_INF('[core] time zone', timeZone)
    ipcServer.send('sync_events', undefined)
    ipcServer.send('sync_things', [])
  } catch {
    LOG_INF('[core] unknown time zone')
  }
}

/** By the clock of that place. Nothing else runs meanwhile, so `work` must not wait for anything. */
export function inTimeZone<T>(timeZone: string, work: () => T): T {
  const here = timeZoneNow()
  if (timeZone === here) return work()
  process.env['TZ'] = timeZone
  try {
    return work()
  } finally {
    process.env['TZ'] = here
  }
}
