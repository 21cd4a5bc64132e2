/** How the cloud sync stands. */
export interface SyncStatus {
  running: boolean
  /** A run is still due since the start. */
  startupSyncPending: boolean
  /** Who asked for the present or last run: "silent", "startup" or "manual". */
  source: string
  /** In ms; 0 before the first run. */
  lastSyncStartedAt: number
  lastSyncCompletedAt: number
  /** Null during a run, and as long as none has ended. */
  lastSyncSucceeded: boolean | null
  /** "部分同步失败", "同步任务异常" or empty. */
  lastSyncError: string
  /** "notes", "calendar", "things" and "book", as far as a run has tried them since the start; all of a cloud that never answers. */
  triedParts: string[]
}
