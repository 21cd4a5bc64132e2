import { NOTE_TYPE } from '../../../base/constants.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import { saveCurrentNote, saveCurrentNotePlain } from '../open/open_note.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, whenNoteIdChanges } from '../state/note_ids.ts'
import { markStyleTouched } from '../editor_host/editor_content.ts'
import { markEditorChanged } from '../editor_host/editor_edits.ts'
import { applyNoteStyle } from '../editor_host/note_style.ts'
import { isRichEditorSessionActive, isRichNoteSaveSession } from '../editor_host/rich_editor_session.ts'
import { followNoteId, followThings, saveSoon } from './rich_note.ts'

let isStarted = false

/** Connects the editor's events to the open text note, for as long as the window lives. */
export function startRichEditorEvents(): void {
  if (isStarted) return
  isStarted = true

  main.onEvent('UPDATE_NOTE_CONTENT', (change) => {
    if (isRichNoteSaveSession(change)) void saveCurrentNotePlain()
    else if (change.session?.source !== 'mentra-note-workspace')
      shell.logger.info('忽略非当前文字笔记 MCE 保存事件', change)
  })

  appEvent.on('mce-content-input', ({ session }) => {
    if (session?.source === 'rich-note' && isRichEditorSessionActive(session)) saveSoon()
  })

  appEvent.on('save-rich', ({ noteId, session }) => {
    if (!isSameNoteIdentity(noteId, noteListState.noteId)) shell.logger.info('忽略非当前笔记的 save-rich 事件', noteId)
    else if (!isRichNoteSaveSession({ session })) shell.logger.info('忽略非文字笔记会话的 save-rich 事件')
    else void saveCurrentNote(noteId, false, true)
  })

  whenNoteIdChanges(followNoteId)

  appEvent.on('layer-toggle-mceStyle', (style) => {
    if (noteListState.activeNoteItem?.type !== NOTE_TYPE.RICH) return
    markStyleTouched()
    applyNoteStyle(style)
    markEditorChanged()
  })

  ipcClient.on('sync_things', () => void followThings())
  ipcClient.on('open-model-things-changed', () => void followThings())
  appEvent.on('sync_one_things', () => void followThings())
  shell.on('notify_main', (_record, notice) => {
    if ('event' in notice && notice.event === 'update_things') void followThings()
  })
}
