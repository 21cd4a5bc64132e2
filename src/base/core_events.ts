/**
 * Every named message between the core, the main process and the pages, with its payload. `IPCServer.send` and
 * `IPCClient.on` take their names from `CoreEvents`; `IPCClient.send` and `IPCServer.on` from `CoreRequests`.
 * Types end at the process border: a receiver still checks what it uses.
 */

import type { WechatRemoteEvents } from './assistant/remote_control.ts'
import type { NoteChangedEvent, StoredNote } from './model/note_model.ts'
import type { ExportProgress, ExportRequest } from './note_export/export_messages.ts'
import type { GenerationEvents, GenerationRequests } from './note_generation.ts'
import type { PrintAnswers, PrintOrders } from './note_export/print_jobs.ts'
import type { InstallerNotice, InstallRequest, PublishedPackage } from './installer_download.ts'
import type { OpenModelNoteChangeNotice, OpenModelScheduleChangeNotice } from './open_model_routes.ts'
import type { DownloadNotice, DownloadRequest, UploadNotice, UploadRequest } from './transfer.ts'

export const IPC_EVENT = {
  PUSH_NOTE_RESULT: 'push_note_result',
  PULL_NOTE_RESULT: 'pull_note_result',
  SYNC_ERROR: 'sync_error',
  SYNC_DONE: 'sync_done',
  SYNC_DONE_ALL: 'sync_done_all',
  SYNC_STORAGE: 'sync_storage',
  SYNC_NOTE_PWD: 'sync_note_pwd',
  SYNC_NEW_DIR: 'sync_new_dir',
  SYNC_THINGS: 'sync_things',
  SYNC_CLASH: 'sync_clash',
  NOTE_HISTORY_PRE_SYNC_REQUEST: 'note_history_pre_sync_request',
  NOTE_HISTORY_PRE_SYNC_RESPONSE: 'note_history_pre_sync_response',
  NOTE_DOWNLOADED: 'note_downloaded',
  SEARCH_NOTE_RESULT: 'search_note_result',
} as const

/** What the core tells the main process and the pages. */
export interface CoreEvents extends GenerationEvents, PrintOrders, WechatRemoteEvents {
  /** the core listens; always the empty text */
  server_ready: string
  server_port_error: { port: number; error: string }
  'token-outdate': string
  'accesstoken-update': string
  'usertoken-update': string
  push_note_result: NoteSyncResult
  pull_note_result: NoteSyncResult
  sync_error: SyncNotice
  sync_done: SyncNotice
  sync_done_all: SyncNotice
  /** the request of the sync run, "Book.All", "Book.Dir" or a book's local id */
  sync_storage: SyncRequest | string
  sync_note_pwd: string
  sync_new_dir: { tempId: string; dirId: string }
  /** a push of events is over, which may have brought what others had changed, or the time zone is another one */
  sync_events: undefined
  /** to-dos that have come with a pull, as the cloud sent them */
  sync_things: unknown[]
  /** the note that the cloud kept beside the one that was uploaded */
  sync_clash: { noteId: string; oldNoteId: string; [field: string]: unknown }
  /** a note that was restored here is gone: another device had deleted it for good, and its content is not here */
  'restoration-failed': { noteId: string }
  note_history_pre_sync_request: { requestId: string; noteId: string }
  /** what happened to a note, and how the list has it now; without `record` it has left the list */
  'note-changed': NoteChangedEvent & { record?: StoredNote }
  note_downloaded: { noteId: string }
  /** an outside tool has changed folders, notes, events or to-dos through the local API */
  'open-model-note-folder-changed': OpenModelNoteChangeNotice
  'open-model-note-file-changed': OpenModelNoteChangeNotice
  'open-model-schedule-changed': OpenModelScheduleChangeNotice
  'open-model-things-changed': { timestamp: number }
  search_note_result: SearchResultPage
  upload_progress: UploadNotice
  download_progress: DownloadNotice
  /** the answer to "mobi2epub": 1 with the EPUB and the cover found in the book, 0 with the reason in `msg` */
  convert_mobi2epub: { type: 0 | 1; localId: string; path: string; coverPath?: string; msg: string }
  export_progress: ExportProgress
  app_updater: InstallerNotice
  'quit-app': undefined
}

/** What the main process and the pages ask of the core. It answers with events, if at all. */
export interface CoreRequests extends GenerationRequests, PrintAnswers {
  sync_all: SyncRequest
  /** answered with "sync_done_all" while no sync runs */
  check_sync_state: undefined
  /** the computer is about to sleep */
  send_last_notes: undefined
  download_note: { noteType: string; id: string }
  download_booknote: { localId: string }
  push_booknote: { cloudId: string }
  sync_schedule: undefined
  sync_things: undefined
  release_note_history_runtime: undefined
  update_proxy: ProxySetting
  /** the assistant has been switched off */
  mentra_vidi_stop_runtime: { reason: string }
  start_search: { keyword: string; orderType?: string | number; ascType?: string | number }
  search_next: undefined
  upload_file: UploadRequest
  upload_cancel: { taskId: string }
  download_file: DownloadRequest
  download_cancel: { taskId: string }
  /** downloads the installer; answered with "app_updater" */
  app_updater: { onLine: PublishedPackage; filePath: string }
  app_install: InstallRequest
  app_cancel: { pkgPath: string }
  /** a MOBI or AZW3 book that has no EPUB beside it yet */
  mobi2epub: { srcPath: string; localId: string }
  /** lays one picture of a note over another; the result stands beside `fore`, with "merge.png" after its name */
  merge_pic: { back: string; fore: string; nopadding?: unknown }
  /** Each export is answered with "export_progress". */
  export_docx: ExportRequest
  export_pdf: ExportRequest
  export_png: ExportRequest
  export_md: ExportRequest
  export_mp3: ExportRequest
  export_opus: ExportRequest
  /** ends the export that was asked for last, where its format can be stopped */
  export_cancel: undefined
  export_copy: { filepath: string; savepath: string }
  note_history_pre_sync_response: { requestId: string; noteId: string; active: boolean; captured: boolean }
}

export interface NoteSyncResult {
  type: 'create' | 'update' | 'update_prop' | 'recycle' | 'recover' | 'delete'
  noteId: string
  /** a `Result` as JSON text */
  data: string
}

export interface SyncRequest {
  /** the domains to run, such as "all" or "notes" */
  event: string
  /** who asked, such as "silent" or "manual" */
  source?: string
  /** another device has changed something, which a run that is going may have missed: this one follows it */
  isAnnounced?: boolean
  /** the first element forces the run */
  args?: unknown[]
  eventsArgs?: Record<string, unknown[]>[]
}

export interface SyncNotice extends Partial<SyncRequest> {
  msg: string
  /** The answer to "check_sync_state": no run is going. */
  isIdle?: true
}

export interface ProxySetting {
  userId?: string
  type: string
  host: string
  port: string
  username: string
  password: string
}

export interface SearchResultPage {
  keyword: string
  /** true in the answer to "start_search" */
  isStart: boolean
  data: unknown[]
  end: boolean
  endFlag?: number
}
