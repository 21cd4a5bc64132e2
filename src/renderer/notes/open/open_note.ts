import { shallowReactive, watch } from 'vue'
import { delay } from '../../../base/async.ts'
import { DAMAGED_NOTE, DOWNLOAD_MARK, type NoteType } from '../../../base/constants.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { readExtContent } from '../editor_host/note_style.ts'
import { noteListState, setLastNoteItem } from '../state/list_values.ts'
import { latestRecord, patchNote } from '../state/note_changes.ts'
import { findNote, isSameNoteIdentity, rememberNoteId, resolveNoteIdAlias } from '../state/note_ids.ts'
import {
  activateDetailView,
  activeDetailView,
  type DetailView,
  detailViewOf,
  openNote,
  putDetailView,
} from './detail_views.ts'
import { endConflicts, isReplaced } from './conflict_copy.ts'
import { copySettled, savesSettled, unsavedDraft } from './drafts.ts'
import { leftWordsSettled } from './left_words.ts'
import { NOTE_KINDS, noteKindOf } from './note_kinds.ts'
import { openNoteValue, updateOpenNote } from './open_note_value.ts'

/** The one note that is open, of whatever kind: loading, switching, saving and closing it. */

/** While a copy is being made and opened: the note that it is made from, and the copy once it exists. */
export const copySource = shallowReactive({ isCopy: false, noteId: '', copyId: '' })

export const isNewCopy = (noteId: string): boolean => copySource.isCopy && isSameNoteIdentity(noteId, copySource.copyId)

const READ_AGAIN_MS = [200, 500, 1000, 2000]
/** After that, whoever waits for another note is told why. */
const LONG_WAIT_MS = 2000

const pushing = new Set<string>()
/** Of several clicks in a row only the last one opens a note. */
let switches = 0
/** Of several readings only the last one counts: an earlier answer for the same note may come after it. */
let loads = 0
/** The detail was read for the view that comes next, which need not read it again. */
let isDetailFresh = false

/** Opens another note; the open one stays as it is unless `force` is set. */
export async function switchCurrentNote(noteId: string, force = false): Promise<void> {
  if (isSameNoteIdentity(noteId, noteListState.noteId) && !force) {
    const surface = noteKindOf(noteListState.noteType)?.surface
    if (surface?.isShownAgain && detailViewOf(noteListState.noteType)) appEvent.emit(surface.show)
    return
  }
  await read(noteId)
}

/** Reads the open note anew, with what was written in it saved before. */
export async function refreshCurrentNote(noteId: string, staysUnlocked = false): Promise<void> {
  await read(noteId, staysUnlocked)
}

/**
 * Shows what another device has made of the open note to whoever may be reading it. False when he would lose his place:
 * then nothing has happened, and he is to be asked. Nor does it when he writes on before it has been read (`pause` is
 * aborted): he keeps his own text.
 */
export async function updateShownNote(noteId: string, pause?: AbortSignal): Promise<boolean> {
  const view = activeDetailView()
  await view?.save?.()
  let show: (() => unknown) | undefined
  let keepsPlace = true
  const prepare = async (newer: NoteJson, revision: string) => {
    // nobody has written: only its name, its style or the like has changed
    const isShown = revision === openNote.revision
    show = isShown ? () => view?.showStyle?.() : await view?.update?.(newer, noteId)
    if (!isSameNoteIdentity(noteId, noteListState.noteId)) return false
    if (!isSameNoteIdentity(noteId, noteListState.activeNoteItem?.noteId)) {
      // what was typed until now in another content belongs to that
      if (!isShown) view?.queueEdits?.()
      view?.moveTo(noteId)
    }
    keepsPlace = !!show || !!pause?.aborted
    return !!show && !pause?.aborted
  }
  if (!(await loadOpenNoteDetail(noteId, { staysUnlocked: true, prepare }))) return keepsPlace
  // somebody may have typed on while it was read
  view?.queueEdits?.()
  show?.()
  return keepsPlace
}

/** Goes on in a conflict copy. Mostly it holds what the page shows: cursor, page and chosen node stay. */
export async function goOnIn(copy: StoredNote): Promise<void> {
  updateOpenNote({ id: copy.noteId })
  if (!(await updateShownNote(copy.noteId))) await refreshCurrentNote(copy.noteId, true)
}

async function read(noteId: string, staysUnlocked = false): Promise<void> {
  const own = (switches += 1)
  const leaving = beforeRefreshCurrentNote(noteListState.noteId)
  // where nothing is to be waited for, the core reads the note while the page is drawn anew
  if (leaving) await leaving
  if (own !== switches) return
  updateOpenNote({ id: noteId })
  openNote.detailLoading = true
  if (!(await loadOpenNoteDetail(noteListState.noteId, { staysUnlocked })) || own !== switches) return
  isDetailFresh = true
  openNote.detailLoading = false
  await activateNoteDetailView()
}

interface Loading {
  readonly staysUnlocked?: boolean
  /** Reads whatever else the note's page needs before the answer counts; false drops it. */
  readonly prepare?: (newer: NoteJson, revision: string) => Promise<boolean>
}

/** Reads the note that is to be open; an answer for a note that was left meanwhile changes nothing. */
export async function loadOpenNoteDetail(
  noteId: string,
  { staysUnlocked = false, prepare }: Loading = {},
): Promise<boolean> {
  const own = (loads += 1)
  // a queued draft is newer than whatever the core answers, unless it belongs into a copy
  const draft = isReplaced(noteId) ? undefined : unsavedDraft(noteId)
  const known = findNote(noteListState.noteList, noteId)
  const [{ code, data }, copied, [downloadedAt]] = await Promise.all([
    readDetail(noteId),
    isNewCopy(noteId) ? coreApi.getNoteDetail(copySource.noteId) : undefined,
    shell.fileTimes([downloadMarkOf(resolveNoteIdAlias(noteId))]),
  ])
  const isCurrent = () => own === loads && isSameNoteIdentity(noteId, noteListState.noteId)
  if (!isCurrent()) return false
  if (code !== 200 || !data?.prop || !data.note) {
    shell.logger.error('获取笔记详情异常1', noteId, code)
    if (code === DAMAGED_NOTE) openNote.damagedNoteId = noteId
    await clearNoteId()
    await mainRouter.push('/layout/list/home')
    return false
  }
  const { note, mindPos } = data
  const newer = draft?.overlay({ prop: data.prop, note }).note ?? note
  const revision = draft?.revision ?? data.revision ?? ''
  if (prepare && (!(await prepare(newer, revision)) || !isCurrent())) return false
  endConflicts(noteId)
  // the answer races with the event that announces the note's cloud id
  if (!isSameNoteIdentity(noteId, data.prop.noteId)) rememberNoteId(noteId, data.prop.noteId)
  const listed = findNote(noteListState.noteList, data.prop.noteId)
  // what the list has heard meanwhile is newer than this answer
  const record = listed && listed !== known ? listed : data.prop
  const prop = { ...record, noteId: resolveNoteIdAlias(record.noteId) }
  // the core gives a copy the text and the pictures, but not its look; the to-dos stay those of the source
  const look =
    copied?.data?.note && JSON.stringify({ ...readExtContent(copied.data.note.extContent), things: undefined })
  const stored = { prop, note: { ...note, ...(look && { extContent: look }) } }
  const shown = draft?.overlay(stored) ?? stored
  patchNote(prop.noteId, () => shown.prop)
  updateOpenNote({
    record: findNote(noteListState.noteList, prop.noteId) ?? shown.prop,
    detail: shown.note,
    revision,
    // whoever has made a copy has just given the password of its source
    isLocked: prop.isEncrypt === 1 && !isNewCopy(noteId) && (!staysUnlocked || noteListState.showLock),
  })
  openNote.mindPosition = mindPos
  fetchUnlessHere(prop.noteId, prop.type ?? '', !!downloadedAt)
  return true
}

/** Retries, because the core may be restarting. */
async function readDetail(noteId: string) {
  const isWanted = () => isSameNoteIdentity(noteId, noteListState.noteId)
  await Promise.all([copySettled(noteId), leftWordsSettled(noteId)])
  let answer = await coreApi.getNoteDetail(resolveNoteIdAlias(noteId))
  for (const wait of READ_AGAIN_MS) {
    if ([200, DAMAGED_NOTE].includes(answer.code) || !isWanted()) break
    await delay(wait)
    if (isWanted()) answer = await coreApi.getNoteDetail(resolveNoteIdAlias(noteId))
  }
  return answer
}

/** Fetches the note's files, unless they are all here. */
export function ensureNoteDownloaded(noteId: string, noteType: string): void {
  fetchUnlessHere(noteId, noteType, shell.existsSync(downloadMarkOf(noteId)))
}

/** This file is there once all others of the note are. */
const downloadMarkOf = (noteId: string): string =>
  shell.cacheJoin([shell.imagePath, storag.getUserId(), noteId, DOWNLOAD_MARK])

function fetchUnlessHere(noteId: string, noteType: string, isHere: boolean): void {
  openNote.noteDownloading = !noteId.startsWith('local') && !isHere
  if (openNote.noteDownloading) ipcClient.send('download_note', { id: noteId, noteType })
}

/** Shows the surface of the open note's kind and has its page display the note. */
export async function activateNoteDetailView(): Promise<void> {
  const { noteType } = noteListState
  if (!noteType) return
  const view = detailViewOf(noteType)
  showOnlySurfaceOf(view?.type)
  if (!view) return
  activateDetailView(view)
  isDetailFresh = false
  await view.refresh()
}

function showOnlySurfaceOf(type: NoteType | undefined): void {
  for (const [kindType, { surface }] of Object.entries(NOTE_KINDS))
    if (surface) appEvent.emit(kindType === type ? surface.show : surface.hide)
}

/** A page of a kind of notes is on screen; the open note is shown in it. */
export async function registerDetailView(view: DetailView): Promise<void> {
  putDetailView(view)
  const { noteId } = noteListState
  if (!noteId || (openNote.detailLoading && !isDetailFresh)) return
  if (!isDetailFresh && !(await loadOpenNoteDetail(noteId))) return
  if (isSameNoteIdentity(noteId, noteListState.noteId)) await activateNoteDetailView()
}

/** Saves the open note and pushes it, before it is left or read again. Undefined when that is done already. */
export function beforeRefreshCurrentNote(noteId: string): Promise<void> | undefined {
  const view = activeDetailView()
  if (!noteId || !view?.beforeRefresh) return undefined
  const push = () => void pushPending(noteId)
  const saving = view.beforeRefresh(noteId)
  if (saving) {
    const notice = setTimeout(() => DoneMessage.info('笔记中的图片或页面还在保存，请稍候'), LONG_WAIT_MS)
    return saving.finally(() => clearTimeout(notice)).then(push)
  }
  push()
  return undefined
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

/** Saves the open note and waits for the core. False while an edit of it is not stored. */
export async function storeOpenNote(): Promise<boolean> {
  const { noteId } = noteListState
  await saveCurrentNotePlain()
  await savesSettled(noteId)
  return !unsavedDraft(noteId)
}

/** Closes the open note. */
export async function clearNoteId(): Promise<void> {
  const own = (switches += 1)
  await beforeRefreshCurrentNote(noteListState.noteId)
  if (own !== switches) return
  const surface = noteKindOf(noteListState.noteType)?.surface
  if (surface) appEvent.emit(surface.hide)
  updateOpenNote({ id: '' })
  noteListState.checkedNoteIds = []
  openNote.mindPosition = undefined
}

/** Closes the open note for good: the next start does not open it again. */
export async function closeNoteAndGoHome(): Promise<void> {
  await clearNoteId()
  setLastNoteItem({})
  await mainRouter.push('/layout/list/home')
  showOnlySurfaceOf(undefined)
}

/** Sends one note to the cloud, once at a time. A failure is logged; the next sync sends the note again. */
export async function pushOneNoteSilent(noteId: string, silent = false): Promise<unknown> {
  if (!noteId || pushing.has(noteId)) return undefined
  pushing.add(noteId)
  try {
    await savesSettled(noteId)
    const { data } = await coreApi.pushOneNote(noteId, silent)
    const result = (data as { data?: { isNew?: boolean; oldId?: string; newId?: string } } | undefined)?.data
    const { isNew, oldId, newId } = result ?? {}
    if (isNew && oldId && newId) {
      if (noteListState.noteId === oldId) appEvent.emit('cur_note_update_id', { oldId, newId })
      rememberNoteId(oldId, newId)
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
  const record = latestRecord(noteId)
  if (!record || record.localActionV2 !== 0) await pushOneNoteSilent(noteId, true)
}

appEvent.on('cur_note_update_id', ({ oldId, newId }) => rememberNoteId(oldId, newId))

// The open note was locked, here or elsewhere, or its lock was taken away. Its page may go with the text that was typed.
watch(
  () => openNoteValue.record,
  async (record, before) => {
    const isLocked = record?.isEncrypt === 1
    if (isLocked === (before?.isEncrypt === 1) || !isSameNoteIdentity(record?.noteId, before?.noteId)) return
    if (isLocked) await saveCurrentNotePlain()
    updateOpenNote({ isLocked, isLockedMeanwhile: isLocked }, record?.noteId)
  },
)
