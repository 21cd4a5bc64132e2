import { appEvent } from '../../../base/event/app_event.ts'
import { decodeName } from '../../../base/note_name.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { editorHost } from '../hosts.ts'
import { isSaveOverdue } from '../open/drafts.ts'
import { noteListState } from '../state/list_values.ts'
import { takeEditorSnapshot } from './editor_content.ts'
import { editorEdits } from './editor_edits.ts'
import { heldSessions, linkedText } from './linked_text.ts'
import { buildRichNoteExtContent } from './note_things.ts'
import { type RichDraft, richDrafts } from './rich_drafts.ts'
import { beforeEditorIsTaken, isRichEditorSessionActive, isSameRichEditorSession } from './rich_editor_session.ts'

/** As for an open text note, a kill costs no more than some seconds of typing. */
const SAVE_DELAY_MS = 1000
let saving: number | undefined

/** Stores what was written in the text beside the open note. */
export async function saveLinkedTextNote(): Promise<void> {
  window.clearTimeout(saving)
  saving = undefined
  const noteId = linkedText.relationInfo?.textNoteId
  const draft = takeDraft()
  if (!noteId || !draft) return
  const session = heldSessions['mixture-relation']
  const edits = editorEdits()
  const wasOverdue = isSaveOverdue(noteId)
  const { code, msg } = await richDrafts.save(noteId, draft)
  if (code !== 200) {
    // it is tried again until it is stored
    if (!wasOverdue) DoneMessage.error(msg)
    return
  }
  if (!isRichEditorSessionActive(session)) return
  // what was written meanwhile is for the next save
  if (editorEdits() === edits) window.JSHook?.setIsChanged?.(false)
  linkedText.relationRichDetail = linkedText.relationRichDetail && {
    ...linkedText.relationRichDetail,
    html: draft.html,
  }
}

/** Nothing while the editor has nothing new, or its text is not the user's yet. */
function takeDraft(): RichDraft | undefined {
  const { relationInfo, relationRichDetail: detail, relationRichItem: item, revision } = linkedText
  if (noteListState.aiGeneratingNoteId) {
    console.info('deepseek输出中禁止保存文字笔记')
    return undefined
  }
  if (!relationInfo || !detail || !editorHost.doubleViewShown || !window.JSHook?.getIsChanged?.()) return undefined
  const session = heldSessions['mixture-relation']
  if (session?.noteId !== relationInfo.textNoteId || !isRichEditorSessionActive(session)) {
    shell.logger.info('忽略非活跃关联文字笔记 session 的保存请求', relationInfo.textNoteId, session)
    return undefined
  }
  const snapshot = takeEditorSnapshot(session)
  if (!snapshot?.html) {
    shell.logger.info('关联文字笔记保存缺少有效 MCE 快照', relationInfo.textNoteId, session)
    return undefined
  }
  const extContent = buildRichNoteExtContent(detail)
  if (snapshot.html === detail.html && extContent === detail.extContent) {
    window.JSHook.setIsChanged?.(false)
    return undefined
  }
  const { html, text } = snapshot
  return { html, text, extContent, noteName: decodeName(item?.noteName), isEncrypt: item?.isEncrypt === 1, revision }
}

beforeEditorIsTaken(() => void saveLinkedTextNote())

appEvent.on('mce-content-changed', ({ session }) => {
  if (isSameRichEditorSession(session, heldSessions['mixture-relation'])) void saveLinkedTextNote()
})

appEvent.on('mce-content-input', ({ session }) => {
  if (!isSameRichEditorSession(session, heldSessions['mixture-relation'])) return
  saving ??= window.setTimeout(() => void saveLinkedTextNote(), SAVE_DELAY_MS)
})
