import { NOTE_TYPE } from '../../../base/constants.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import { confirmDeletion } from '../../shared/dialogs/confirm_deletion.ts'
import { cancelMeetingSummary } from '../editor_host/editor_ai_panels.ts'
import { editorHost } from '../hosts.ts'
import { noteListState } from '../state/list_values.ts'

/** A text is being written for this note, or for none any more. */
export function setWriting(noteId: string): void {
  noteListState.aiGeneratingNoteId = noteId
  editorHost.aiTaskRunning = editorHost.meetingSummaryRunning = noteId !== ''
}

/** Whether the open note may be left. Asks while a text is still being written for it; `label` names that text. */
export async function leaveRecord(label = '会议纪要'): Promise<boolean> {
  if (!noteListState.aiGeneratingNoteId) return true
  const isWriting = noteListState.activeNoteItem?.type === NOTE_TYPE.COMPLEX
  const isLeaving = await confirmDeletion({
    title: '您确定要中断当前操作吗？',
    question: isWriting
      ? '当前转文字尚未完成，退出后将丢失此次转文字内容。'
      : `当前${label}尚未生成完成，退出后将丢失此次生成内容。`,
    action: '立即退出',
    refusal: '继续生成',
    isForGood: true,
    isSettled: () => !noteListState.aiGeneratingNoteId,
  })
  if (!isLeaving || !noteListState.aiGeneratingNoteId) return isLeaving
  ipcClient.send('cancel_aigc_module', { noteId: noteListState.aiGeneratingNoteId })
  setWriting('')
  cancelMeetingSummary()
  return true
}
