import { NOTE_TYPE } from '../../../base/constants.ts'
import type { NoteSyncResult } from '../../../base/core_events.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import { beforeWindowEnds } from '../../shared/last_save.ts'
import { activeDetailView, hasOwnWords, openNote, parseJsonOrObject } from '../open/detail_views.ts'
import { tellClash } from '../open/conflict_copy.ts'
import { divertWords, flushWords } from './rich_drafts.ts'
import { saveCurrentNote, saveCurrentNotePlain } from '../open/open_note.ts'
import type { EditorStyle } from '../state/editor_styles.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, whenNoteIdChanges } from '../state/note_ids.ts'
import { markStyleTouched } from '../editor_host/editor_content.ts'
import { markEditorChanged } from '../editor_host/editor_setup.ts'
import { refreshThings } from '../editor_host/note_things.ts'
import { applyNoteStyle } from '../editor_host/note_style.ts'
import {
  isRichEditorSessionActive,
  isRichNoteSaveSession,
  type RichEditorSession,
} from '../editor_host/rich_editor_session.ts'
import { followNoteId, saveSoon, writtenOn } from './rich_note.ts'

/** What saves the open note. Heard from the first note on, for as long as the window lives. */

interface Changed {
  session?: RichEditorSession
}

shell.on('keydown', (_record, pressed) => {
  if ((pressed as { key?: string } | undefined)?.key === 'S') void saveCurrentNote('', true, true)
})

shell.on('save-note-from-power', () => void saveBeforeSleep())

beforeWindowEnds(() => saveBeforeSleep().finally(flushWords))

main.onEvent<Changed>('UPDATE_NOTE_CONTENT', (change) => {
  if (change.session?.source === 'mentra-note-workspace') appEvent.emit('mentra-note-workspace-save-request', change)
  else if (isRichNoteSaveSession(change)) void saveCurrentNotePlain()
  else shell.logger.info('忽略非当前文字笔记 MCE 保存事件', change)
})

appEvent.on('mce-content-input', (change) => {
  const { session } = change as Changed
  if (session?.source === 'rich-note' && isRichEditorSessionActive(session)) saveSoon()
})

appEvent.on('save-rich', (request) => {
  const { noteId, session } = request as Changed & { noteId?: string }
  if (!noteId || noteId !== noteListState.noteId) shell.logger.info('忽略非当前笔记的 save-rich 事件', noteId)
  else if (!isRichNoteSaveSession(session ? { session } : {})) shell.logger.info('忽略非文字笔记会话的 save-rich 事件')
  else void saveCurrentNote(noteId, false, true)
})

whenNoteIdChanges(followNoteId)

appEvent.on('layer-toggle-mceStyle', (style) => {
  if (noteListState.activeNoteItem?.type !== NOTE_TYPE.RICH) return
  markStyleTouched()
  applyNoteStyle(style as EditorStyle)
  markEditorChanged()
})

ipcClient.on('sync_things', () => {
  if (noteListState.noteType === NOTE_TYPE.RICH) void refreshThings()
})

ipcClient.on('note_downloaded', ({ noteId }) => {
  if (isSameNoteIdentity(noteId, noteListState.noteId)) openNote.noteDownloading = false
})

ipcClient.on('pull_note_result', noticeReplacedText)

ipcClient.on('sync_clash', tellClash)

ipcClient.on('note_history_pre_sync_request', ({ requestId, noteId }) => void answerBeforeSync(requestId, noteId))

/** A sync has deleted a note that is being written in here, or stored another text of it. */
function noticeReplacedText({ type, noteId, data }: NoteSyncResult): void {
  const known = writtenOn(noteId)
  if (known === undefined) return
  const result = parseJsonOrObject(data) as { code?: unknown; data?: { revision?: string } } | undefined
  if (Number(result?.code) !== 0) return
  // a flag or a name from elsewhere leaves the mark as it is
  if (type === 'delete' || (result?.data?.revision ?? known) !== known) divertWords(noteId)
}

async function saveBeforeSleep(): Promise<void> {
  if (!hasOwnWords(noteListState.noteType)) return
  await activeDetailView()?.captureHistory?.('exit')
  await saveCurrentNotePlain()
}

/** A sync is about to replace the note's text. */
async function answerBeforeSync(requestId: string, noteId: string): Promise<void> {
  if (!requestId || !noteId) return
  const view = activeDetailView()
  const shown = [view?.noteId, noteListState.noteId, noteListState.activeNoteItem?.noteId]
  const active =
    hasOwnWords(noteListState.noteType) && shown.every((id) => id === noteId) && view?.captureHistory !== undefined
  const captured = active && ((await view?.captureHistory?.('pre-sync').catch(() => false)) ?? false)
  const answer = { requestId, noteId, active, captured }
  ipcClient.send('note_history_pre_sync_response', answer)
}
