import { computed, reactive, shallowRef } from 'vue'
import { delay } from '../../../base/async.ts'
import type { CoreEvents, NoteSyncResult } from '../../../base/core_events.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { parseJsonOrObject, textOf } from '../../../base/read_values.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { decodeName } from '../../../base/note_name.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { inTypingPause } from '../../shared/typing_pause.ts'
import { openNoteDetail } from '../actions/list_click.ts'
import { copyIdOf } from './conflict_copy.ts'
import { openNote } from './detail_views.ts'
import { unsavedDraft } from './drafts.ts'
import { leaveRecord } from './leave_record.ts'
import { clearNoteId, goOnIn, refreshCurrentNote, storeOpenNote, updateShownNote } from './open_note.ts'
import { noteListState, setLastNoteItem } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'

/** Where the user is in the main window when something is decided about the open note. */
export interface NoteNavigationContext {
  readonly activeMenu: string
  readonly routeIsNoteReader: boolean
  readonly routeNoteId: string
  readonly currentNoteId: string
  readonly activeNoteId: string
  /** Rises whenever the user goes elsewhere: what was recorded before no longer counts. */
  readonly navigationEpoch: number
}

export interface RemoteNoteChange {
  readonly noteId: string
  readonly type: 'update' | 'delete'
  /** 0 when the sync did not tell. */
  readonly updateTime: number
  /** Of the pulled content; see `openNote.revision`. */
  readonly revision?: string | undefined
  readonly navigationEpoch: number
}

/** For whoever wants to read the note anew: until then his own words may still be stored. */
const LONGEST_SAVE_MS = 3000

/** The questions that the window asks about the open note, at its edge and never while somebody types. */
export const remoteChanges = reactive({
  /** The note cannot follow the cloud by itself: it was deleted there, or whoever is in it would lose his place. */
  currentNoteRefresh: false,
  currentNoteRemoteDeleted: false,
  /** A conflict copy of the open note was made. */
  showSyncClash: false,
})

/** The conflict copy of the open note, until somebody goes on in it. */
const clash = shallowRef<CoreEvents['sync_clash']>()

/** The copy that has what is on screen. */
const shownCopy = computed(() => {
  const noteId = clash.value && resolveNoteIdAlias(copyIdOf(noteListState.noteId) ?? clash.value.noteId)
  return noteId ? { ...clash.value, noteId } : undefined
})

/** The open note under the id that has what is on screen: in a conflict, the note itself has the other device's content. */
export const shownNote = computed(() => {
  const { activeNoteItem } = noteListState
  return activeNoteItem && shownCopy.value ? { ...activeNoteItem, noteId: shownCopy.value.noteId } : activeNoteItem
})

export function clearCurrentNoteRefreshPrompt(): void {
  remoteChanges.currentNoteRefresh = false
  remoteChanges.currentNoteRemoteDeleted = false
}

/** Reading the note anew would end a text that is being written for it, and stop a recording. */
const isBusy = (): boolean =>
  noteListState.aiGeneratingNoteId !== '' || [...document.querySelectorAll('audio')].some(({ paused }) => !paused)

/**
 * After a sync. The record has changed already, with the list; the page follows once nobody types in it. What was
 * written there meanwhile goes into a conflict copy, of which `handleSyncClash` hears.
 */
export async function beforeRefreshCurrentInfo(
  change: RemoteNoteChange | undefined,
  getContext: () => NoteNavigationContext,
): Promise<void> {
  if (!noteListState.noteId || !change) return
  const { noteId, type, updateTime, navigationEpoch } = change
  const isWanted = () =>
    !clash.value && !unsavedDraft(noteId) && isCurrentNoteRouteContext(getContext(), noteId, navigationEpoch)
  const isStillDue = await inTypingPause(async (pause) => {
    if (!isWanted()) return false
    const { revision } = openNote
    const what = type === 'delete' ? '远程笔记已删除需要重新加载 noteId:' : '远程笔记内容有更新需要重新加载 noteId:'
    shell.logger.info(what, noteId, type, updateTime)
    if (type === 'delete') await tellOfDeletion(noteId)
    else {
      remoteChanges.currentNoteRemoteDeleted = false
      await doRefreshCurrentInfo(pause)
    }
    return pause.aborted && revision === openNote.revision
  }, isBusy)
  if (isStillDue) await beforeRefreshCurrentInfo(change, getContext)
}

async function tellOfDeletion(noteId: string): Promise<void> {
  const { data: record } = await coreApi.getNoteById(noteId)
  // what was written here meanwhile has brought it back
  if (record && isLive(record)) return
  remoteChanges.currentNoteRemoteDeleted = true
  remoteChanges.currentNoteRefresh = true
}

const isLive = ({ isDel, appDel }: Pick<StoredNote, 'isDel' | 'appDel'>) => isDel !== 1 && appDel !== 1

/** The open note may come back out of the recycle bin, from here or from the other device. */
export function followReturn({ noteId, record }: CoreEvents['note-changed']): void {
  const isBack = record && isLive(record) && isSameNoteIdentity(noteId, noteListState.noteId)
  if (remoteChanges.currentNoteRemoteDeleted && isBack) clearCurrentNoteRefreshPrompt()
}

/**
 * Shows the note as it is now, or leaves it when it is gone. In a `pause` nobody has asked for that, so whoever would lose
 * his place is asked first.
 */
export async function doRefreshCurrentInfo(pause?: AbortSignal): Promise<void> {
  if (!pause && !(await Promise.race([storeOpenNote(), delay(LONGEST_SAVE_MS)])))
    return DoneMessage.error('当前修改还没有保存，暂时不能重新加载')
  const { code, msg, data: record } = await coreApi.getNoteById(noteListState.noteId)
  if (code !== 200 && !remoteChanges.currentNoteRemoteDeleted) {
    // asked until it is answered with success
    remoteChanges.currentNoteRefresh = true
    shell.logger.error('获取笔记详情异常3', noteListState.noteId, code)
    return DoneMessage.error(msg)
  }
  clearCurrentNoteRefreshPrompt()
  if (code === 200 && record && isLive(record)) {
    if (await updateShownNote(record.noteId, pause)) return
    if (pause) remoteChanges.currentNoteRefresh = true
    else await refreshCurrentNote(record.noteId, true)
    return
  }
  await clearNoteId()
  setLastNoteItem({})
  await mainRouter.push('/layout/list/home')
}

export async function handleSyncClash(record: CoreEvents['sync_clash']): Promise<void> {
  if (!record.oldNoteId) return
  // somebody has written in the copy elsewhere: the words from here stand in the next one
  if (clash.value && isSameNoteIdentity(record.oldNoteId, clash.value.noteId)) {
    clash.value = { ...record, oldNoteId: clash.value.oldNoteId }
    return
  }
  if (!isSameNoteIdentity(record.oldNoteId, noteListState.noteId)) return tellOfCopy(record)
  clash.value = record
  // one question at a time; this one leads to the local edits
  clearCurrentNoteRefreshPrompt()
  await inTypingPause(() => {
    // the words may stand in another copy by now
    if (clash.value?.oldNoteId === record.oldNoteId) remoteChanges.showSyncClash = true
  })
}
appEvent.on('conflict-copy-created', (copy) => void handleSyncClash(copy))

function tellOfCopy(record: CoreEvents['sync_clash']): void {
  const name = decodeName(textOf(record['noteName']))
  DoneMessage.warning(`笔记在其他设备上也有改动，这台电脑上的内容已另存为“${name}”`)
}

/** The answer to the conflict: goes on in the copy once that has the last words. The header says when they are not stored. */
export async function doRefreshSyncClash(): Promise<void> {
  const isStored = await storeOpenNote()
  const copy = shownCopy.value
  if (!isStored || !copy || !(await leaveRecord())) return
  endSyncClash()
  await goOnIn(copy)
  noteListState.selectedNoteId = copy.noteId
  await openNoteDetail(copy)
}

/** The note was left: the question has lost its place, but not its news. */
export function leaveSyncClash(): void {
  if (clash.value && !remoteChanges.showSyncClash) tellOfCopy(clash.value)
  endSyncClash()
}

function endSyncClash(): void {
  remoteChanges.showSyncClash = false
  clash.value = undefined
}

/** Keeps the one change from elsewhere that concerns the open note, until the sync is over. */
export class RemoteNoteRefreshTracker {
  private pending: RemoteNoteChange | undefined

  record(result: NoteSyncResult, context: NoteNavigationContext): RemoteNoteChange | undefined {
    const type = result.type === 'recycle' ? 'delete' : result.type
    const noteId = String(result.noteId ?? '')
    if ((type !== 'update' && type !== 'delete') || !isCurrentNoteRouteContext(context, noteId)) return undefined
    const answer = parseJsonOrObject(result.data) as
      | { code?: unknown; data?: { updateTime?: unknown; revision?: string } }
      | undefined
    if (Number(answer?.code) !== 0) return undefined
    const { navigationEpoch } = context
    const updateTime = Number(answer?.data?.updateTime ?? 0) || 0
    const change = { noteId, type, updateTime, revision: answer?.data?.revision, navigationEpoch }
    const { pending } = this
    const isKept =
      type === 'update' &&
      pending?.type === 'delete' &&
      pending.noteId === noteId &&
      pending.navigationEpoch === navigationEpoch
    if (!isKept) this.pending = change
    return change
  }

  /** Takes the change, if it still concerns the open note and is newer than what is shown. */
  consume(context: NoteNavigationContext, localUpdateTime: number): RemoteNoteChange | undefined {
    const { pending } = this
    this.pending = undefined
    if (!pending || !isCurrentNoteRouteContext(context, pending.noteId, pending.navigationEpoch)) return undefined
    const { type, updateTime, revision = openNote.revision } = pending
    // the clock here may be ahead of the notebook's: the revision tells what the times do not
    const isNews =
      type === 'delete' || updateTime <= 0 || updateTime > localUpdateTime || revision !== openNote.revision
    return isNews ? pending : undefined
  }

  clear(): void {
    this.pending = undefined
  }
}

/** Whether this note is the one that is being read, on screen and in all that the window knows of it. */
export function isCurrentNoteRouteContext(
  context: NoteNavigationContext,
  noteId: string,
  epoch = context.navigationEpoch,
): boolean {
  const { activeMenu, routeIsNoteReader, routeNoteId, currentNoteId, activeNoteId, navigationEpoch } = context
  const isShown = noteId !== '' && [routeNoteId, currentNoteId, activeNoteId].every((id) => id === noteId)
  return isShown && activeMenu === 'notes' && routeIsNoteReader && navigationEpoch === epoch
}
