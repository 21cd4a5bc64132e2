import { appEvent } from '../../../base/event/app_event.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { SyncManager } from './sync_manager.ts'
import { countUnsentChanges } from './unsent_changes.ts'

const LOOK_MS = 1000
const PAUSE_MS = 15_000
/** As often as the main window's clock asks for a sync. */
const LONGEST_PAUSE_MS = 45 * 60_000

interface Steps {
  readonly count: () => number
  readonly tell: (hasUnsent: boolean) => void
  readonly isSyncing: () => boolean
  readonly sync: () => Promise<void>
}

const STEPS: Steps = {
  count: countUnsentChanges,
  tell: (hasUnsent) => ipcServer.send('unsent_changes', hasUnsent),
  isSyncing: () => SyncManager.getInstance().isRunning(),
  sync: () => SyncManager.getInstance().syncAll({ event: 'all', source: 'silent' }),
}

/**
 * Whoever has changed nothing for a while may go on at another computer, and leave his note open here; the next sync by
 * the clock can be 45 minutes away. Pages hear when changes begin to wait, and when all are sent.
 */
export function sendAfterPause({ count, tell, isSyncing, sync }: Steps = STEPS): void {
  /** Grows while the cloud refuses all that waits. */
  let pause = PAUSE_MS
  /** What still waited after the last sync. */
  let refused = 0
  let hasUnsent = false
  let looking: NodeJS.Timeout | undefined
  let sending: NodeJS.Timeout | undefined
  appEvent.on('records-stored', () => {
    looking ??= setTimeout(look, LOOK_MS).unref()
    waitForPause()
  })

  function look(): void {
    looking = undefined
    const waiting = count()
    if (pause > PAUSE_MS && (waiting > refused || !waiting)) {
      pause = PAUSE_MS
      waitForPause()
    }
    refused = Math.min(refused, waiting)
    if (hasUnsent !== waiting > 0) tell((hasUnsent = waiting > 0))
  }

  function waitForPause(): void {
    clearTimeout(sending)
    sending = setTimeout(() => void send(), pause).unref()
  }

  async function send(): Promise<void> {
    if (isSyncing()) return waitForPause()
    const before = count()
    if (!before) return
    try {
      await sync()
    } catch (error) {
      LOG_ERR('[sync] what waits could not be sent', error)
    }
    refused = count()
    pause = refused < before ? PAUSE_MS : Math.min(2 * pause, LONGEST_PAUSE_MS)
  }
}
