import type { SyncNotice, SyncRequest } from '../../../base/core_events.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { DoneMessage } from '../reset_message.ts'
import { appStore } from '../store/app_store.ts'
import { moduleActions, runModuleActions, SYNC_MODULE } from './sync_registry.ts'
import { hasFailed, haveAllReported, isSyncEvent, recordResult, recordSuccess, syncState } from './sync_state.ts'

export type SyncSource = 'startup' | 'manual' | 'silent'

export interface SyncCall {
  /** A part of the account, such as "notes", or "all". */
  readonly event: string
  readonly force: boolean
  readonly source: SyncSource
  readonly delayMs?: number
  /** The cloud has told of a change: a run that is going may have missed it. */
  readonly isAnnounced?: true
}

const POLL_MS = 10_000
/** The account holds more notes than the cloud allows. */
const TOO_MANY_NOTES = 610102

let poll: number | undefined
/** Who asked for the sync that this page follows; another page's syncs are not reported here. */
let source: string | undefined
/** Every part of the account takes part, so there is an outcome to tell. */
let isWholeAccount = false
let isPartMissing = false
/** A part has failed since the core's last run ended, whoever asked for it. */
let hasRunFailed = false
let subscriptions: (() => void)[] = []

/** Asks the core for a sync and follows it until it has ended. */
export function requestSync({ event, force, source: from, delayMs, isAnnounced }: SyncCall): void {
  follow()
  source = from
  isWholeAccount = force || event === 'all'
  isPartMissing = false
  syncState.syncInfo = {}
  const send = () => {
    try {
      ipcClient.send('sync_all', {
        event,
        source: from,
        ...(force && { args: [true] }),
        ...(isAnnounced && { isAnnounced }),
      })
    } catch (error) {
      shell.logger.error('[sync_action] the sync could not be asked for', error)
      endSync()
    }
  }
  if (delayMs === undefined) send()
  else window.setTimeout(send, delayMs)
}

/** The sync with which the main window starts. */
export function syncNote(): void {
  requestSync({ event: appStore.activeMenu, force: true, delayMs: 1000, source: 'startup' })
}

/** What the sync button does. */
export async function handleSyncBtnAction(): Promise<void> {
  if (syncState.inSync) return
  if (moduleActions.size) {
    follow()
    await runModuleActions()
  }
  syncState.isSyncError = false
  requestSync({ event: 'all', force: false, source: 'manual' })
  globalThis.VexoCollector?.onEvent('sync')
}

/** For a link to a note that is not here yet. Answers whether a sync has started. */
export function requestNoteLinkFallbackSync(): boolean {
  if (syncState.inSync) return false
  requestSync({ event: 'notes', force: false, source: 'manual' })
  return true
}

/** Hears what the core reports of syncs, until `unHandleSyncIPC`. */
export function handleSyncIPC(): void {
  unHandleSyncIPC()
  subscriptions = [
    ipcClient.listen('sync_error', onError),
    ipcClient.listen('sync_done', onDone),
    ipcClient.listen('sync_done_all', onAllDone),
    ipcClient.listen('sync_storage', onStorage),
    ipcClient.listen('sync_note_pwd', onNotePassword),
    shell.on('bridge:changed', (_record, { port }) => {
      if (port !== undefined) onNewCore()
    }),
  ]
}

export function unHandleSyncIPC(): void {
  for (const end of subscriptions) end()
  subscriptions = []
}

export function endSync(): void {
  syncState.inSync = false
  syncState.isFirstSync = false
  window.clearInterval(poll)
  source = undefined
}

function follow(): void {
  syncState.inSync = true
  window.clearInterval(poll)
  // an answer comes only when no sync runs any more, for a page that missed the end
  poll = window.setInterval(() => {
    shell.logger.info('---getSyncing---')
    ipcClient.send('check_sync_state')
  }, POLL_MS)
}

/** A page without a sync of its own follows any but the silent ones. */
const isMine = (notice: SyncNotice): boolean =>
  source === undefined ? notice.source !== 'silent' : notice.source === source

function onError(notice: SyncNotice & { code?: number }): void {
  if (notice.code === TOO_MANY_NOTES) shell.logger.error('用户笔记超出限制', notice.msg)
  hasRunFailed = true
  if (!isMine(notice)) return
  if (isSyncEvent(notice.event)) recordResult(notice.event, 'error')
  else isPartMissing = true
  if (!syncState.inSync) return
  shell.logger.info('同步失败：', notice.event)
  checkCompletion()
}

function onDone(notice: SyncNotice): void {
  if (!isMine(notice)) return
  const { event } = notice
  if (isSyncEvent(event) && syncState.syncInfo[event]?.type !== 'error') recordResult(event, 'success')
  if (!syncState.inSync) return
  shell.logger.info('同步成功：', event)
  checkCompletion()
}

function onAllDone(notice: SyncNotice): void {
  // The run that this page follows may have ended as a part of another one.
  if (notice.isIdle && notice.source !== source) return endSync()
  if (!isMine(notice)) return
  if (notice.source === 'silent') endSync()
  checkCompletion()
  if (syncState.inSync) finish()
}

function checkCompletion(): void {
  if (syncState.inSync && haveAllReported()) finish()
  if (moduleActions.has(SYNC_MODULE.CALENDAR)) globalThis.VexoCollector?.onEvent('sync_calendar')
  if (moduleActions.has(SYNC_MODULE.CLOUD)) globalThis.VexoCollector?.onEvent('sync_member')
}

/** The followed run is over. Whoever asked for the whole account hears how it ended; a silent run was asked for by nobody. */
function finish(): void {
  const isSilent = source === 'silent'
  endSync()
  if (isWholeAccount && !isSilent) tellOutcome()
}

function tellOutcome(): void {
  syncState.isSyncError = isPartMissing || hasFailed()
  if (syncState.isSyncError) DoneMessage.error('同步失败')
  else {
    recordSuccess()
    DoneMessage.success('同步成功')
  }
}

/** The core that ran the sync is gone, and the new one knows nothing of it. */
function onNewCore(): void {
  if (!syncState.inSync) return
  shell.logger.warn('[sync_action] the core stopped during the sync')
  isPartMissing = true
  finish()
}

/** The last word of a run, also of those that have no other end. */
function onStorage(request: SyncRequest | string): void {
  if (typeof request === 'object') onRunEnded(request)
  if (syncState.inSync && typeof request === 'object' && request.source === source) finish()
  if (typeof request === 'object' && request.event === 'things') return // they take no room
  shell.send('notify_cloud', { what: 'updateCloudStorage' })
  void appStore.getStorage()
}

/** Silent runs count too, or the time of the last sync would be that of the last click. */
function onRunEnded({ event }: SyncRequest): void {
  if (!hasRunFailed && (event === 'all' || event === 'notes')) recordSuccess()
  // What had failed before has gone through now.
  if (!hasRunFailed && event === 'all' && !syncState.inSync)
    Object.assign(syncState, { isSyncError: false, syncInfo: {} })
  hasRunFailed = false
}

/** The digest of the account's reading password, or the empty text when it has none. */
function onNotePassword(digest: unknown): void {
  if (typeof digest !== 'string') return
  if (digest) return storag.setStorageNotePwd(digest)
  shell.send('notify_main', { event: 'remove-note_pwd' })
  storag.removeStorageNotePwd()
}
