import { folderId, type ListedFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { refusedNotes } from '../../shared/clients/refused_notes.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { closeNoteAndGoHome } from '../open/open_note.ts'
import { submit } from '../state/list_loading.ts'
import { noteListState } from '../state/list_values.ts'
import { dropNotes, patchNote } from '../state/note_changes.ts'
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
  const updateTime = answer.data
  patchNote(noteId, () => ({ isEncrypt: 1, ...(updateTime !== undefined && { updateTime }) }))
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

/** Moves many notes to the recycle bin at once. */
export async function recycleNotes(noteIds: readonly string[]): Promise<void> {
  const refused = new Set(await refusedNotes(noteIds, coreApi.recycleNote))
  if (refused.size) DoneMessage.error(`${refused.size} 篇笔记没有删除`)
  else DoneMessage.success('删除成功')
  await forget(noteIds.filter((noteId) => !refused.has(noteId)))
  main.emitEvent('CLEAR_RECYCLE')
  await submit()
}

/** Flags many notes at once, or takes their flags away. */
export async function flagNotes(noteIds: readonly string[], isTop: 0 | 1): Promise<void> {
  const refused = await refusedNotes(noteIds, isTop ? coreApi.setNoteTop : coreApi.cancelNoteTop)
  if (refused.length) DoneMessage.error(`${refused.length} 篇笔记的旗标没有改变`)
  const open = noteIds.find((noteId) => isSameNoteIdentity(noteId, noteListState.noteId))
  if (open && !refused.includes(open)) patchNote(open, () => ({ isTop }))
  await submit()
}

async function recycle(noteId: string, notice?: string): Promise<boolean> {
  const answer = await coreApi.recycleNote(noteId)
  if (answer.code !== 200) {
    DoneMessage.error(answer.msg)
    return false
  }
  DoneMessage.success(notice ?? answer.msg)
  await forget([noteId])
  return true
}

/** The notes have left the list: nothing shows or names them any more. */
async function forget(noteIds: readonly string[]): Promise<void> {
  dropNotes(noteIds)
  if (noteIds.some((noteId) => isSameNoteIdentity(noteId, noteListState.noteId))) await closeNoteAndGoHome()
  const { checkedNoteIds, selectedNoteId } = noteListState
  const gone = new Set(noteIds)
  if (checkedNoteIds.some((noteId) => gone.has(noteId)))
    noteListState.checkedNoteIds = checkedNoteIds.filter((noteId) => !gone.has(noteId))
  if (gone.has(selectedNoteId)) noteListState.selectedNoteId = ''
}

function showFlag(noteId: string, isTop: 0 | 1, updateTime: number | undefined): void {
  patchNote(noteId, () => ({ isTop, ...(updateTime !== undefined && { updateTime }) }))
}
