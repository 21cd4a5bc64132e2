import { reactive } from 'vue'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { SYNC_MENUS } from '../main_config/main.config.ts'

type SyncEvent = (typeof SYNC_MENUS)[number]['event']

interface SyncResult {
  readonly type: 'success' | 'error'
  readonly time: number
}

const syncTimeKey = () => `last_sync_time_${storag.getUserId()}`

/** How the sync that this page follows is getting on; the sync button shows it. */
export const syncState = reactive({
  inSync: false,
  /** Whether anything failed in the last finished sync. */
  isSyncError: false,
  /** What each part reported, in the current or the last sync. */
  syncInfo: {} as Partial<Record<SyncEvent, SyncResult>>,
  /** When the notes were last synced by a run in which nothing failed, in ms; 0 for never. */
  syncTime: 0,
  /** The account has never been synced here, and the first run is due or going. */
  isFirstSync: false,
})

export function isSyncEvent(event: unknown): event is SyncEvent {
  return SYNC_MENUS.some((menu) => menu.event === event)
}

export function recordResult(event: SyncEvent, type: SyncResult['type']): void {
  syncState.syncInfo[event] = { type, time: Date.now() }
}

/** At the start of a session, which a sync follows. */
export function restoreSyncTime(): void {
  syncState.syncTime = Number(pageStorage.getText(syncTimeKey())) || 0
  syncState.isFirstSync = !syncState.syncTime
}

export function recordSuccess(): void {
  syncState.syncTime = Date.now()
  pageStorage.setText(syncTimeKey(), String(syncState.syncTime))
}

export const haveAllReported = (): boolean => SYNC_MENUS.every(({ event }) => syncState.syncInfo[event])

export const hasFailed = (): boolean => Object.values(syncState.syncInfo).some(({ type }) => type === 'error')
