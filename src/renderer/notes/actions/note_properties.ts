import { h } from 'vue'
import { folderId, type ListedFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { refusedNotes } from '../../shared/clients/refused_notes.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { closeNoteAndGoHome } from '../open/open_note.ts'
import { submit } from '../state/list_loading.ts'
import { noteListState } from '../state/list_values.ts'
import { dropNotes, patchNote } from '../state/note_changes.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'

/** Later the recycle bin still has them. */
const TAKE_BACK_MS = 10_000

/** Flags a note, or takes its flag away. Only the log tells of a failure. */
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

/** False when one of them has stayed where it was, which the user has been told. */
export async function moveNotes(noteIds: readonly string[], folder: ListedFolder): Promise<boolean> {
  const [dir, dirName] = [folderId(folder), folder.dirName]
  let reason: string | undefined
  const refused = await refusedNotes(noteIds, async (ids) => {
    const answer = await coreApi.moveFolder(ids, dir, dirName)
    if (answer.code !== 200) reason = answer.msg
    return answer
  })
  if (refused.length) DoneMessage.error(noteIds.length > 1 ? `${refused.length} 篇笔记没有移动` : reason)
  for (const noteId of noteIds) if (!refused.includes(noteId)) patchNote(noteId, () => ({ dir, dirName }))
  await submit()
  return refused.length === 0
}

/** Moves a note to the recycle bin. Who moves several refreshes once, after the last. */
export async function handleDelete({ noteId }: Pick<StoredNote, 'noteId'>, refresh = true): Promise<void> {
  if (!(await recycle(noteId)) || !refresh) return
  main.emitEvent('CLEAR_RECYCLE')
  await submit()
}

/** The note was dropped on the recycle bin. */
export async function removeToRecycle({ noteId }: StoredNote): Promise<void> {
  if (await recycle(noteId, '移入回收站')) await submit()
}

/** Moves notes to the recycle bin at once; several can be taken back. */
export async function recycleNotes(noteIds: readonly string[]): Promise<void> {
  const [noteId] = noteIds
  if (!noteId) return
  if (noteIds.length === 1) return handleDelete({ noteId })
  const refused = new Set(await refusedNotes(noteIds, coreApi.recycleNote))
  const recycled = noteIds.filter((noteId) => !refused.has(noteId))
  if (recycled.length) offerToTakeBack(recycled, refused.size)
  else DoneMessage.error(`${refused.size} 篇笔记没有删除`)
  await forget(recycled)
  main.emitEvent('CLEAR_RECYCLE')
  await submit()
}

function offerToTakeBack(noteIds: readonly string[], refusedCount: number): void {
  const onClick = () => {
    DoneMessage.close()
    void takeBack(noteIds)
  }
  const failure = refusedCount ? `，${refusedCount} 篇笔记没有删除` : ''
  const button = h('button', { type: 'button', class: 'link-button', onClick }, '撤销')
  const message = h('div', [`已将 ${noteIds.length} 篇笔记移入回收站${failure} `, button])
  DoneMessage[refusedCount ? 'warning' : 'success']({ message, duration: TAKE_BACK_MS, showClose: true })
}

/** Back from the recycle bin to where they were; a sync may have given them their cloud ids meanwhile. */
async function takeBack(noteIds: readonly string[]): Promise<void> {
  const refused = await refusedNotes(noteIds.map(resolveNoteIdAlias), coreApi.recoverNote)
  if (refused.length) DoneMessage.error(`${refused.length} 篇笔记没有恢复，仍在回收站里`)
  else DoneMessage.success(`已恢复 ${noteIds.length} 篇笔记`)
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
