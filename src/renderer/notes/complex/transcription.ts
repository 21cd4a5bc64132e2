import { shallowRef } from 'vue'
import { appEvent } from '../../../base/event/app_event.ts'
import { NOTE_SOURCE } from '../../../base/model/note_relations_model.ts'
import { confirmDeletion } from '../../shared/dialogs/confirm_deletion.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { requestAiGeneration } from '../editor_host/ai_generation.ts'
import { closeDoubleView, enterDoubleView, loadRelationDetail, openLinkedTextNote } from '../editor_host/double_view.ts'
import { linkedText } from '../editor_host/linked_text.ts'
import { saveLinkedTextNote } from '../editor_host/linked_text_save.ts'
import { editorHost } from '../hosts.ts'
import { setWriting } from '../open/leave_record.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'

/** A handwritten note as text: its linked text note stands beside its pages. */

/** The last attempt brought no text, and there is none from before. */
export const hasNoText = shallowRef(false)

let run = 0

const isOpen = (noteId: string): boolean => isSameNoteIdentity(noteId, noteListState.noteId)

/** Shows the text, which is made first when there is none. */
export async function showTranscript(): Promise<void> {
  const { noteId } = noteListState
  if (!noteId || editorHost.aiTaskRunning) return
  editorHost.aiTaskRunning = true
  if (await showLinkedText(noteId)) editorHost.aiTaskRunning = false
  else if (isOpen(noteId)) transcribe()
}

/** Makes the text, in the place of the one that is there. */
export function transcribe(): void {
  const { noteId, noteType = '' } = noteListState
  const own = (run += 1)
  hasNoText.value = false
  setWriting(noteId)
  if (!linkedText.relationInfo) enterDoubleView()
  const options = { textNoteSource: NOTE_SOURCE.WRITING_OCR, imgs: [], cid: '', text: true }
  requestAiGeneration(noteId, noteType, options, ({ event, args }) => {
    // who has left in the meantime finds the text the next time
    if (args.originalNoteId !== noteId || own !== run || !noteListState.aiGeneratingNoteId) return
    void finish(noteId, own, event === 'success')
  })
}

async function finish(noteId: string, own: number, isWritten: boolean): Promise<void> {
  const isShown = isWritten && (await showLinkedText(noteId))
  if (own !== run) return
  endRun()
  if (isShown || !isOpen(noteId)) return
  DoneMessage.warning(isWritten ? '转文字已生成，但未找到关联文字笔记' : '笔记ocr失败，请重新生成')
  hasNoText.value = !linkedText.relationInfo
  if (hasNoText.value) appEvent.emit('hide-mce')
}

export async function transcribeAgain(): Promise<void> {
  const isWanted = await confirmDeletion({
    title: '重新转写提醒',
    question: '重新转写将会覆盖已有的转文字结果，',
    hint: '请问是否要重新转写',
    action: '立即重转',
    refusal: '不同意',
    isForGood: true,
  })
  if (!isWanted || editorHost.aiTaskRunning) return
  await saveLinkedTextNote()
  transcribe()
}

export async function openAsTextNote(): Promise<void> {
  await saveLinkedTextNote()
  const { noteId, type } = linkedText.relationRichItem ?? {}
  if (!noteId) return
  closeDoubleView(true)
  appEvent.emit('switch-tabs', type, noteId)
}

/** The note is left, or read again: an answer that still comes opens nothing. */
export function endRun(): void {
  run += 1
  if (!noteListState.aiGeneratingNoteId && !editorHost.aiTaskRunning) return
  setWriting('')
}

export async function showLinkedText(noteId: string): Promise<boolean> {
  const found = await loadRelationDetail(noteId, NOTE_SOURCE.WRITING_OCR)
  if (!found || !isOpen(noteId)) return false
  openLinkedTextNote()
  return true
}
