import { appEvent } from '../../../base/event/app_event.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { SyncManager } from './sync_manager.ts'
import { hasUnsentChanges } from './unsent_changes.ts'

const FIRST_RETRY_MS = 30_000
const LONGEST_WAIT_MS = 5 * 60_000

/**
 * Sends what could not be sent because the cloud was out of reach soon after it is back. The main window's own timer
 * may take 45 minutes.
 */
export function sendAfterOutage(
  isUnsent = hasUnsentChanges,
  sync = () => SyncManager.getInstance().syncAll({ event: 'all', source: 'silent' }),
): void {
  let wait = FIRST_RETRY_MS
  let isWaiting = false
  appEvent.on('cloud-unreachable', () => {
    if (isWaiting) return
    isWaiting = true
    setTimeout(() => void retry(), wait).unref()
  })

  /** Its own failed calls ask for the next one. */
  async function retry(): Promise<void> {
    isWaiting = false
    wait = Math.min(2 * wait, LONGEST_WAIT_MS)
    try {
      if (isUnsent()) await sync()
      if (!isUnsent()) wait = FIRST_RETRY_MS
    } catch (error) {
      LOG_ERR('[sync] retry after an outage broken off', error)
    }
  }
}
