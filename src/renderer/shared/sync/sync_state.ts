import { reactive } from 'vue'
import { SYNC_MENUS } from '../main_config/main.config.ts'

export type SyncEvent = (typeof SYNC_MENUS)[number]['event']

export interface SyncResult {
  readonly type: 'success' | 'error'
  readonly time: number
}

/** How the sync that this page follows is getting on; the sync button shows it. */
export const syncState = reactive({
  inSync: false,
  /** The last finished sync had a part that failed. */
  isSyncError: false,
  /** What each part reported, in the current or the last sync. */
  syncInfo: {} as Partial<Record<SyncEvent, SyncResult>>,
  /** The earliest of those reports, in ms. */
  syncTime: Date.now(),
})

export function isSyncEvent(event: unknown): event is SyncEvent {
  return SYNC_MENUS.some((menu) => menu.event === event)
}

export function recordResult(event: SyncEvent, type: SyncResult['type']): void {
  syncState.syncInfo[event] = { type, time: Date.now() }
  syncState.syncTime = Math.min(...Object.values(syncState.syncInfo).map(({ time }) => time))
}

export const haveAllReported = (): boolean => SYNC_MENUS.every(({ event }) => syncState.syncInfo[event])

export const hasFailed = (): boolean => Object.values(syncState.syncInfo).some(({ type }) => type === 'error')
