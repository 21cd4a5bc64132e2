import { shallowReactive } from 'vue'
import { delay } from '../../../base/async.ts'
import { DOWNLOAD_MARK, NOTE_TYPE, type NoteType } from '../../../base/constants.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { noteListState, setLastNoteItem } from '../state/list_values.ts'
import { isSameNoteIdentity, rememberNoteId, resolveNoteIdAlias, whenNoteIdChanges } from '../state/note_ids.ts'
import {
  activateDetailView,
  activeDetailView,
  type DetailView,
  detailViewOf,
  openNote,
  putDetailView,
} from './detail_views.ts'
import { endApart } from './conflict_copy.ts'
import { savesSettled, unsavedWords } from '../rich/rich_drafts.ts'

/** The one note that is open: how another takes its place, and how its page follows. */

/** While a copy is being made and opened: the note that it is made from, and the copy once it exists. */
export const copySource = shallowReactive({ isCopy: false, noteId: '', copyId: '' })

export const isNewCopy = (noteId: string): boolean => copySource.isCopy && isSameNoteIdentity(noteId, copySource.copyId)

const READ_AGAIN_MS = [200, 500, 1000, 2000]

const pushing = new Set<string>()
/** Of several clicks in a row only the last one opens a note. */
let switches = 0
/** Of several readings only the last one counts: an earlier answer for the same note may come after it. */
let loads = 0
/** The detail was read for the view that comes next, which need not read it again. */
let isDetailFresh = false

/** Whether the open note may be left. */
export async function leaveRecord(): Promise<boolean> {
  return true // nothing that could be interrupted runs in a note yet
}

/** Opens another note; the open one stays as it is unless `force` is set. */
export async function switchCurrentNote(noteId: string, force = false): Promise<void> {
  if (isSameNoteIdentity(noteId, noteListState.noteId) && !force) {
    if (noteListState.noteType === NOTE_TYPE.RICH && detailViewOf(NOTE_TYPE.RICH)) appEvent.emit('show-mce')
    return
  }
  await read(noteId)
}

/** Reads the open note anew, with what was written in it saved before. */
export async function refreshCurrentNote(noteId: string): Promise<void> {
  await read(noteId)
}

async function read(noteId: string): Promise<void> {
  const own = (switches += 1)
  await beforeRefreshCurrentNote(noteListState.noteId)
  if (own !== switches) return
  noteListState.noteId = resolveNoteIdAlias(noteId)
  openNote.detailLoading = true
  if (!(await loadOpenNoteDetail(noteListState.noteId)) || own !== switches) return
  openNote.detailLoading = false
  await activateNoteDetailView()
}

/** Takes the note's content over; an answer for a note that was left meanwhile changes nothing. */
export async function loadOpenNoteDetail(noteId: string): Promise<boolean> {
  const own = (loads += 1)
  endApart(noteId)
  // what the core has not stored yet is newer than whatever it answers
  const unsaved = unsavedWords(noteId)
  const [{ code, data }, copied] = await Promise.all([
    readDetail(noteId),
    isNewCopy(noteId) ? coreApi.getNoteDetail(copySource.noteId) : undefined,
  ])
  if (own !== loads || !isSameNoteIdentity(noteId, noteListState.noteId)) return false
  if (code !== 200 || !data?.prop || !data.note) {
    shell.logger.error('获取笔记详情异常1', noteId, code)
    await clearNoteId()
    await mainRouter.push('/layout/list/home')
    return false
  }
  const { note, mindPos } = data
  // the answer may bring the note's cloud id before the report of it comes, or be older than that report
  if (!isSameNoteIdentity(noteId, data.prop.noteId)) rememberNoteId(noteId, data.prop.noteId)
  const prop = { ...data.prop, noteId: resolveNoteIdAlias(data.prop.noteId) }
  // the core gives a copy the text and the pictures, but not its look
  const extContent = copied?.data?.note?.extContent
  noteListState.activeNoteItem = { ...prop, ...(unsaved?.title !== undefined && { noteName: unsaved.title }) }
  noteListState.currentNoteDetail = {
    ...note,
    ...(extContent !== undefined && { extContent }),
    ...(unsaved && { html: unsaved.html, extContent: unsaved.extContent, noteVersion: '2' }),
  }
  noteListState.noteType = prop.type as NoteType
  noteListState.showLock = prop.isEncrypt === 1
  openNote.mindPosition = mindPos
  openNote.revision = unsaved?.revision ?? data.revision ?? ''
  isDetailFresh = true
  ensureNoteDownloaded(prop.noteId, prop.type ?? '')
  return true
}

/** The core may be starting anew: whoever opens a note then only waits a little longer. */
async function readDetail(noteId: string) {
  const isWanted = () => isSameNoteIdentity(noteId, noteListState.noteId)
  let answer = await coreApi.getNoteDetail(resolveNoteIdAlias(noteId))
  for (const wait of READ_AGAIN_MS) {
    if (answer.code === 200 || !isWanted()) break
    // oxlint-disable-next-line no-await-in-loop -- one try after the other
    await delay(wait)
    // oxlint-disable-next-line no-await-in-loop
    if (isWanted()) answer = await coreApi.getNoteDetail(resolveNoteIdAlias(noteId))
  }
  return answer
}

/** Fetches the note's files, unless they are all here. */
export function ensureNoteDownloaded(noteId: string, noteType: string): void {
  const mark = shell.cacheJoin([shell.imagePath, storag.getUserId(), noteId, DOWNLOAD_MARK])
  openNote.noteDownloading = !noteId.startsWith('local') && !shell.existsSync(mark)
  if (openNote.noteDownloading) ipcClient.send('download_note', { id: noteId, noteType })
}

/** Shows the surface of the open note's kind and has its page take the note over. */
export async function activateNoteDetailView(): Promise<void> {
  const { noteType } = noteListState
  if (!noteType) return
  const view = detailViewOf(noteType)
  appEvent.emit(view && noteType === NOTE_TYPE.RICH ? 'show-mce' : 'hide-mce')
  appEvent.emit(view && noteType === NOTE_TYPE.MIND ? 'show-mind' : 'hide-mind')
  if (!view) return
  activateDetailView(view)
  isDetailFresh = false
  await view.refresh()
}

/** A page of a kind of notes is on screen; the open note is shown in it. */
export async function registerDetailView(view: DetailView): Promise<void> {
  putDetailView(view)
  const { noteId } = noteListState
  if (!noteId || (openNote.detailLoading && !isDetailFresh)) return
  if (!isDetailFresh && !(await loadOpenNoteDetail(noteId))) return
  if (isSameNoteIdentity(noteId, noteListState.noteId)) await activateNoteDetailView()
}

/** What was written in the open note is safe, and goes to the cloud. */
export async function beforeRefreshCurrentNote(noteId: string): Promise<void> {
  const view = activeDetailView()
  if (!noteId || !view?.beforeRefresh) return
  await view.beforeRefresh(noteId)
  void pushPending(noteId)
}

export async function saveCurrentNote(targetNoteId = '', manual = false, force = false): Promise<void> {
  const { noteId, activeNoteItem } = noteListState
  const view = activeDetailView()
  if (!view?.save || !activeNoteItem) return
  await view.save(targetNoteId, manual, force)
  if (manual && force) void pushOneNoteSilent(noteId, true)
  else void pushPending(noteId)
}

export async function saveCurrentNotePlain(): Promise<void> {
  if (noteListState.activeNoteItem) await activeDetailView()?.save?.()
}

/** Closes the open note. */
export async function clearNoteId(): Promise<void> {
  const own = (switches += 1)
  await beforeRefreshCurrentNote(noteListState.noteId)
  if (own !== switches) return
  if (noteListState.noteType === NOTE_TYPE.RICH) appEvent.emit('hide-mce')
  if (noteListState.noteType === NOTE_TYPE.MIND) appEvent.emit('hide-mind')
  Object.assign(noteListState, {
    noteId: '',
    activeNoteItem: undefined,
    currentNoteDetail: undefined,
    noteType: undefined,
    checkedNoteIds: [],
  })
  openNote.mindPosition = undefined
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
    await savesSettled(noteId)
    const { data } = await coreApi.pushOneNote(noteId, silent)
    const result = (data as { data?: { isNew?: boolean; oldId?: string; newId?: string } } | undefined)?.data
    if (result?.isNew && result.oldId && result.newId) {
      if (noteListState.noteId === result.oldId) appEvent.emit('cur_note_update_id', result)
      rememberNoteId(result.oldId, result.newId)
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

async function pushPending(noteId: string): Promise<void> {
  await savesSettled(noteId)
  const record = noteListState.noteList.find((note) => isSameNoteIdentity(note.noteId, noteId))
  if (!record || record.localActionV2 !== 0) await pushOneNoteSilent(noteId, true)
}

/** A note made here has its cloud id; the open one goes on under it. */
whenNoteIdChanges((oldId, newId) => {
  if (noteListState.noteId !== oldId) return
  const { activeNoteItem } = noteListState
  // while the note is being read, this is still the one before it
  if (activeNoteItem?.noteId === oldId) noteListState.activeNoteItem = { ...activeNoteItem, noteId: newId }
  noteListState.noteId = newId
})

appEvent.on('cur_note_update_id', (ids) => {
  const { oldId, newId } = ids as { oldId: string; newId: string }
  rememberNoteId(oldId, newId)
})
