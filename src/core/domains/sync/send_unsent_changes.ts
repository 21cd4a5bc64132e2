import { appEvent } from '../../../base/event/app_event.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { isAutoDownloadOn } from './auto_download.ts'
import { SyncManager } from './sync_manager.ts'
import { countUnsentChanges } from './unsent_changes.ts'

const LOOK_MS = 1000
const PAUSE_MS = 15_000
/** Of two people who write in one note in turns, the second must have the words of the first before he begins. */
const SHORT_PAUSE_MS = 3000
const COMPANY_MS = 10 * 60_000
/** Whoever writes on has his words in the cloud that often. */
const WRITING_MS = 60_000
/** The first words after that time tell other devices of this one, before anybody begins there. Saves are further apart. */
const FIRST_PAUSE_MS = 500
/** As often as the main window's clock asks for a sync. */
const LONGEST_PAUSE_MS = 45 * 60_000
const LONGEST_PAUSE_IN_OUTAGE_MS = 5 * 60_000

interface Steps {
  readonly count: () => number
  /** Parts of the account that could not be fetched or sent. */
  readonly countFailed: () => number
  readonly tell: (hasUnsent: boolean) => void
  readonly isSyncing: () => boolean
  /** When another device was last heard of. */
  readonly heardAt: () => number
  readonly sync: () => Promise<void>
}

const STEPS: Steps = {
  count: countUnsentChanges,
  countFailed: () => SyncManager.getInstance().countFailed(),
  tell: (hasUnsent) => ipcServer.send('unsent_changes', hasUnsent),
  isSyncing: () => SyncManager.getInstance().isRunning(),
  heardAt: () => SyncManager.getInstance().getLastAnnouncedAt(),
  sync: () => {
    const eventsArgs = [{ notes: [false, isAutoDownloadOn()] }]
    return SyncManager.getInstance().syncAll({ event: 'all', source: 'silent', eventsArgs })
  },
}

/**
 * Whoever has changed nothing for a while may go on at another computer, and leave his note open here; the next sync by
 * the clock can be 45 minutes away. What could not be sent or fetched is tried again, soon after an outage of the cloud.
 * Pages hear when changes begin to wait, and when all are sent.
 */
export function sendUnsentChanges({ count, countFailed, tell, isSyncing, heardAt, sync }: Steps = STEPS): void {
  /** Grows while nothing gets through. */
  let pause = PAUSE_MS
  /** What still waited after the last sync, or had failed. */
  let refused = 0
  let hasUnsent = false
  /** A call got no answer since the last sync began: whoever writes on does not put the next one off. */
  let isOutage = false
  /** The start counts, too: the program begins with a sync. */
  let sentAt = Date.now()
  /** When the first change was stored that the next sync sends. */
  let changedAt: number | undefined
  let looking: NodeJS.Timeout | undefined
  let sending: NodeJS.Timeout | undefined
  let isSending = false
  const lookSoon = () => void (looking ??= setTimeout(look, LOOK_MS).unref())
  appEvent.on('records-stored', () => {
    lookSoon()
    changedAt ??= Date.now()
    const latest = changedAt + Math.max(pause, WRITING_MS) - Date.now()
    if (!isOutage) sendIn(Math.min(pause > PAUSE_MS ? pause : shortestPause(), Math.max(latest, 0)))
  })
  appEvent.on('cloud-unreachable', () => {
    if (isOutage) return
    isOutage = true
    sendIn(Math.min(pause, LONGEST_PAUSE_IN_OUTAGE_MS))
  })

  appEvent.on('sync-ended', () => {
    // when all that waited is through, the next failure is a new one
    if (pause > PAUSE_MS) lookSoon()
    // a retry that waits is not put off: a part that fails may be asked for every few seconds
    if (countFailed() && !sending && !isSending) sendIn(pause)
  })

  function look(): void {
    looking = undefined
    const unsent = count()
    const waiting = unsent + countFailed()
    if (pause > PAUSE_MS && (waiting > refused || !waiting)) sendIn((pause = PAUSE_MS))
    refused = Math.min(refused, waiting)
    if (hasUnsent !== unsent > 0) tell((hasUnsent = unsent > 0))
  }

  function shortestPause(): number {
    if (Date.now() - sentAt > WRITING_MS) return FIRST_PAUSE_MS
    return Date.now() - heardAt() < COMPANY_MS ? SHORT_PAUSE_MS : PAUSE_MS
  }

  function sendIn(ms: number): void {
    clearTimeout(sending)
    sending = setTimeout(() => void send(), ms).unref()
  }

  async function send(): Promise<void> {
    sending = undefined
    if (isSyncing()) return sendIn(Math.max(shortestPause(), SHORT_PAUSE_MS))
    isOutage = false
    changedAt = undefined
    const before = count() + countFailed()
    if (!before) return
    sentAt = Date.now()
    isSending = true
    try {
      await sync()
    } catch (error) {
      LOG_ERR('[sync] what waits could not be sent or fetched', error)
    }
    isSending = false
    refused = count() + countFailed()
    const longest = isOutage ? LONGEST_PAUSE_IN_OUTAGE_MS : LONGEST_PAUSE_MS
    pause = refused < before ? PAUSE_MS : Math.min(2 * pause, longest)
    if (refused) sendIn(pause)
  }
}
