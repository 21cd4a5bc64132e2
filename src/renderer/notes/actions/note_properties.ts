import { folderId, type ListedFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { closeNoteAndGoHome } from '../detail/open_note.ts'
import { submit } from '../state/list_loading.ts'
import { noteListState } from '../state/list_values.ts'
import { dropNote, patchNote, touchNoteUpdateTime } from '../state/note_changes.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'

/** Flags a note, or takes its flag away. A failure is logged and changes nothing. */
export async function starFun({ noteId, isTop }: StoredNote): Promise<void> {
  try {
    const answer = isTop ? await coreApi.cancelNoteTop(noteId) : await coreApi.setNoteTop(noteId)
    if (answer.code === 200) showFlag(noteId, isTop ? 0 : 1, answer.data)
    else shell.logger.info('[note_list] the flag stays as it is', noteId, answer.msg)
  } catch (error) {
    shell.logger.info('[note_list] the flag stays as it is', noteId, error)
  }
}

/** The note was dropped on the flagged ones. */
export async function setStar({ noteId, isTop }: StoredNote): Promise<void> {
  if (isTop) return
  const answer = await coreApi.setNoteTop(noteId)
  if (answer.code !== 200) return DoneMessage.error(answer.msg)
  showFlag(noteId, 1, answer.data)
  await submit()
}

/** The note was dropped on the encrypted ones. */
export async function setEncrypt({ noteId, isEncrypt }: StoredNote): Promise<void> {
  if (isEncrypt) return
  const answer = await coreApi.setEncrypt(noteId)
  if (answer.code !== 200) return DoneMessage.error(answer.msg)
  patchNote(noteId, () => ({ isEncrypt: 1 }))
  if (answer.data !== undefined) touchNoteUpdateTime(noteId, answer.data)
  await submit()
}

export async function moveNote({ noteId }: StoredNote, folder: ListedFolder): Promise<void> {
  const [dir, dirName] = [folderId(folder), folder.dirName]
  const answer = await coreApi.moveFolder(noteId, dir, dirName)
  if (answer.code !== 200) return DoneMessage.error(answer.msg)
  patchNote(noteId, () => ({ dir, dirName }))
  await submit()
}

/** Moves a note to the recycle bin. Who moves several refreshes once, after the last. */
export async function handleDelete({ noteId }: StoredNote, refresh = true): Promise<void> {
  if (!(await recycle(noteId)) || !refresh) return
  main.emitEvent('CLEAR_RECYCLE')
  await submit()
}

/** The note was dropped on the recycle bin. */
export async function removeToRecycle({ noteId }: StoredNote): Promise<void> {
  if (await recycle(noteId, '移入回收站')) await submit()
}

async function recycle(noteId: string, notice?: string): Promise<boolean> {
  const answer = await coreApi.recycleNote(noteId)
  if (answer.code !== 200) {
    DoneMessage.error(answer.msg)
    return false
  }
  DoneMessage.success(notice ?? answer.msg)
  dropNote(noteId)
  const { checkedNoteIds, selectedNoteId } = noteListState
  if (isSameNoteIdentity(noteId, noteListState.noteId)) await closeNoteAndGoHome()
  if (checkedNoteIds.includes(noteId)) noteListState.checkedNoteIds = checkedNoteIds.filter((id) => id !== noteId)
  if (selectedNoteId === noteId) noteListState.selectedNoteId = ''
  return true
}

function showFlag(noteId: string, isTop: 0 | 1, updateTime: number | undefined): void {
  const { activeNoteItem } = noteListState
  if (activeNoteItem?.noteId === noteId) noteListState.activeNoteItem = { ...activeNoteItem, isTop }
  patchNote(noteId, () => ({ isTop }))
  if (updateTime !== undefined) touchNoteUpdateTime(noteId, updateTime)
}
