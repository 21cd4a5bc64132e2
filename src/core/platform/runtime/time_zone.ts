import { LOG_INF } from '../logging/core_log.ts'

/**
 * A process keeps the time zone in which it was started, and people travel with a computer that only sleeps. Pages know
 * where it is now.
 */
export function followTimeZone(timeZone: string): void {
  if (!timeZone || timeZone === new Intl.DateTimeFormat().resolvedOptions().timeZone) return
  try {
    process.env['TZ'] = new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone
    LOG_INF('[core] time zone', timeZone)
  } catch {
    LOG_INF('[core] unknown time zone')
  }
}
