import { nextTick } from 'vue'
import { LIST_TYPE } from '../../../../base/constants.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import storag from '../../../../base/utils/storage_utils.ts'
import {
  changePageModel,
  getFolderList,
  getRecentList,
  listClick,
  noteListState,
  setLastNoteItem,
} from '../../../notes/state/note_list_state.ts'
import { coreApi } from '../../../shared/clients/core_api.ts'
import { webapi } from '../../../shared/clients/web_api.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { requestNoteLinkFallbackSync } from '../../../shared/sync/sync_action.ts'

/** Opens the note that a link names, under whichever id it has by now. */
export async function openNoteLink(id: string): Promise<void> {
  try {
    const found = await findLinkedNote(id, !isLocalId(id))
    if (found === 'refused') return
    if (found) return await openNoteFromExternalEntry(found)
    const cloudId = await findCloudId(id)
    const note = cloudId ? await findLinkedNote(cloudId, true) : undefined
    if (note && note !== 'refused') return await openNoteFromExternalEntry(note)
    if (!note) shell.logger.warn('[item_links] the linked note was not found', id, cloudId)
  } catch (error) {
    shell.logger.warn('[item_links] the linked note could not be opened', id, error)
  }
}

/** Another view of this window asks for a note; its kind does not matter. */
export async function switchToNote(_noteType: string | undefined, id: string, source?: number): Promise<void> {
  try {
    const note = (await readRecord(id)) ?? (await readRecord(await findCloudId(id)))
    if (!note) return shell.logger.warn('[item_links] the asked for note was not found', id)
    // What refers to a note outlives it. In the recycle bin nobody would find what was written into it.
    if (note.isDel === 1 || note.appDel === 1) refuse(note.isDel === 1)
    else await openNoteFromExternalEntry(note, source)
  } catch (error) {
    shell.logger.warn('[item_links] the asked for note could not be opened', id, error)
  }
}

export async function openNoteFromExternalEntry(note: StoredNote, source?: number): Promise<void> {
  setLastNoteItem(note)
  noteListState.openingNoteFromExternalEntry = true
  try {
    changePageModel(LIST_TYPE.NOTES)
    // right after the login the page may not know the note's folder yet
    await Promise.all([getRecentList(), getFolderList()])
    appEvent.emit('change-switch', true)
    await nextTick()
    await listClick(note, false, false, source)
    appEvent.emit('note-navigation-scroll-to-note', note.type, note.noteId, note.dir)
  } finally {
    appEvent.emit('change-switch', false)
    noteListState.openingNoteFromExternalEntry = false
  }
}

/** "refused" when the note is here but cannot be opened, and the user has been told. */
async function findLinkedNote(id: string, mayFetch: boolean): Promise<StoredNote | 'refused' | undefined> {
  const answer = await coreApi.getNoteDetail(id)
  const { prop, note } = (answer.code === 200 && answer.data) || {}
  if (prop?.noteId) {
    const isGone = prop.isDel === 1 || !note
    if (!isGone && prop.appDel !== 1) return prop
    refuse(isGone)
    return 'refused'
  }
  if (!mayFetch) return undefined
  requestNoteLinkFallbackSync()
  DoneMessage.warning('数据同步中，请稍后再试')
  return undefined
}

const refuse = (isGone: boolean) =>
  DoneMessage.warning(isGone ? '该笔记已被删除，无法打开' : '该笔记已在回收站，无法打开')

async function readRecord(id: string | undefined): Promise<StoredNote | undefined> {
  if (!id) return undefined
  const answer = await coreApi.getNoteById(id)
  return answer.code === 200 && answer.data?.noteId ? answer.data : undefined
}

/** Notes made on this computer keep their first id in links that were made before the first sync. */
const isLocalId = (id: string): boolean => /^local/i.test(id.trim())

async function findCloudId(id: string): Promise<string | undefined> {
  const userId = storag.getUserId()
  if (!isLocalId(id) || !userId) return undefined
  try {
    const { data: answer } = await webapi.getNoteIdByLocalId(userId, id)
    const found = answer.code === 200 ? String(answer.data ?? '').trim() : ''
    return found && found !== id ? found : undefined
  } catch (error) {
    shell.logger.warn('[item_links] the cloud did not tell the id of a note', id, error)
    return undefined
  }
}
