import type { SyncRequest } from '../../../base/core_events.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { once } from '../../../base/once.ts'
import { releaseNoteHistoryRuntime } from '../../domains/note/history/runtime.ts'
import { isAutoDownloadOn } from '../../domains/sync/auto_download.ts'
import { sendLastNotes } from '../../domains/sync/send_waiting_notes.ts'
import { SyncManager } from '../../domains/sync/sync_manager.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'

const sync = () => SyncManager.whileSignedIn()

/** The pages and the main window's timers start the sync and ask how it stands. Nobody waits for the work. */
export const registerNoteSyncEvents = once(() => {
  const start = (what: string, work: Promise<unknown>) => {
    work.catch((error: unknown) => LOG_ERR(`[sync] ${what} broken off`, error))
  }
  ipcServer
    .on('sync_all', (request) => start('run', startSync(request)))
    .on('check_sync_state', () => {
      if (!sync().isRunning())
        ipcServer.send('sync_done_all', { msg: '同步完成', source: sync().getSyncSource(), isIdle: true })
    })
    .on('send_last_notes', () => start('last notes', sendLastNotes()))
    .on('download_note', ({ noteType, id }) => {
      sync()
        .downloadNote2(noteType, id)
        .catch((error: unknown) => LOG_ERR('下载笔记附件失败', id, error))
    })
    .on('download_booknote', ({ localId }) => start(`notes of book ${localId}`, sync().downloadBookNote(localId)))
    .on('push_booknote', ({ cloudId }) => start(`notes of book ${cloudId}`, sync().pushBookNote(cloudId)))
    .on('sync_schedule', () => start('calendar', sync().syncEvents()))
    .on('sync_things', () => start('to-dos', sync().syncAllThings()))
    .on('release_note_history_runtime', () => {
      releaseNoteHistoryRuntime().catch((error: unknown) => LOG_ERR('退出账号释放历史版本运行态失败', error))
    })
})

async function startSync(request: SyncRequest): Promise<void> {
  const notes = [request.args?.[0] ?? false, isAutoDownloadOn(), request.isAnnounced]
  await sync().syncAll({ ...request, eventsArgs: [{ notes }] })
}
