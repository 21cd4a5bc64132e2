import { shallowReactive } from 'vue'
import type { NoteType } from '../../../base/constants.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { noteListState, setLastNoteItem } from '../state/list_values.ts'
import { isSameNoteIdentity, rememberNoteId, resolveNoteIdAlias } from '../state/note_ids.ts'

/**
 * The note that is open, as the list, the sidebar and links ask for it. The pages of the note kinds join in here: what
 * they have to save before another note takes over, and how they show one.
 */

/** While a copy is being made and opened: the note that it is made from. */
export const copySource = shallowReactive({ isCopy: false, noteId: '' })

const pushing = new Set<string>()

/** Whether the open note may be left. */
export async function leaveRecord(): Promise<boolean> {
  return true // nothing that could be interrupted runs in a note yet
}

/** Opens another note; the open one stays as it is unless `force` is set. */
export async function switchCurrentNote(noteId: string, force = false): Promise<void> {
  if (noteId === noteListState.noteId && !force) return
  noteListState.noteId = noteId
  await refreshCurrentNote(noteId)
}

/** Reads the open note anew. An answer for a note that was left meanwhile changes nothing. */
export async function refreshCurrentNote(noteId: string): Promise<void> {
  const { code, data } = await coreApi.getNoteDetail(resolveNoteIdAlias(noteId))
  if (!isSameNoteIdentity(noteId, noteListState.noteId)) return
  if (code !== 200 || !data?.prop || !data.note) {
    shell.logger.error('获取笔记详情异常1', noteId, code)
    await clearNoteId()
    await mainRouter.push('/layout/list/home')
    return
  }
  const { prop, note } = data
  noteListState.activeNoteItem = prop
  noteListState.currentNoteDetail = note
  noteListState.noteType = prop.type as NoteType
  noteListState.showLock = prop.isEncrypt === 1
}

/** Closes the open note. */
export async function clearNoteId(): Promise<void> {
  Object.assign(noteListState, {
    noteId: '',
    activeNoteItem: undefined,
    currentNoteDetail: undefined,
    noteType: undefined,
    checkedNoteIds: [],
  })
}

/** Closes the open note for good: the next start does not open it again. */
export async function closeNoteAndGoHome(): Promise<void> {
  await clearNoteId()
  setLastNoteItem({})
  await mainRouter.push('/layout/list/home')
  appEvent.emit('hide-mind')
}

/** Sends one note to the cloud, once at a time. A failure is logged; the next sync sends the note again. */
export async function pushOneNoteSilent(noteId: string, silent = false): Promise<unknown> {
  if (!noteId || pushing.has(noteId)) return undefined
  pushing.add(noteId)
  try {
    const { data } = await coreApi.pushOneNote(noteId, silent)
    const result = (data as { data?: { isNew?: boolean; oldId?: string; newId?: string } } | undefined)?.data
    if (result?.isNew && result.oldId && result.newId) {
      rememberNoteId(result.oldId, result.newId)
      if (noteListState.noteId === result.oldId) appEvent.emit('cur_note_update_id', result)
      appEvent.emit('update_list')
    }
    return result
  } catch (error) {
    shell.logger.error('-----pushOneNoteSilent-error', error)
    return undefined
  } finally {
    pushing.delete(noteId)
  }
}

/** A note made here has its cloud id; the open one goes on under it. */
appEvent.only('cur_note_update_id', (ids) => {
  const { oldId, newId } = ids as { oldId: string; newId: string }
  rememberNoteId(oldId, newId)
  if (noteListState.noteId !== oldId) return
  const { activeNoteItem } = noteListState
  if (activeNoteItem) noteListState.activeNoteItem = { ...activeNoteItem, noteId: newId }
  noteListState.noteId = newId
})
