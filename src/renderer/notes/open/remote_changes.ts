import { reactive, watch } from 'vue'
import type { CoreEvents, NoteSyncResult } from '../../../base/core_events.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { parseJsonOrObject, textOf } from '../../../base/read_values.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { decodeName } from '../../shared/note_names.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { openNote } from './detail_views.ts'
import { patchNote } from '../state/note_changes.ts'
import { clearNoteId, isSameNoteIdentity, listClick, noteListState, setLastNoteItem } from '../state/note_list_state.ts'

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

/** The questions that the window asks about the open note. */
export const remoteChanges = reactive({
  /** The cloud has a newer text, or none any more. */
  currentNoteRefresh: false,
  currentNoteRemoteDeleted: false,
  /** A conflict copy of the open note was made. */
  showSyncClash: false,
})

let clash: CoreEvents['sync_clash'] | undefined

export function clearCurrentNoteRefreshPrompt(): void {
  remoteChanges.currentNoteRefresh = false
  remoteChanges.currentNoteRemoteDeleted = false
}

async function whenNothingIsWritten(): Promise<void> {
  const isWriting = () => noteListState.aiGeneratingNoteId !== ''
  if (isWriting()) await new Promise((done) => watch(isWriting, done, { once: true }))
}

/** After a sync: asks before the open content is replaced. The record has changed already, with the list. */
export async function beforeRefreshCurrentInfo(
  change: RemoteNoteChange | undefined,
  getContext: () => NoteNavigationContext,
): Promise<void> {
  // the conflict dialog is showing, and will open the copy
  if (!noteListState.noteId || remoteChanges.showSyncClash) return
  // reading the note anew would end a text that is being written for it
  if (change) await whenNothingIsWritten()
  if (change && isCurrentNoteRouteContext(getContext(), change.noteId, change.navigationEpoch)) {
    remoteChanges.currentNoteRemoteDeleted = change.type === 'delete'
    remoteChanges.currentNoteRefresh = true
    const what =
      change.type === 'delete' ? '远程笔记已删除需要重新加载 noteId:' : '远程笔记内容有更新需要重新加载 noteId:'
    shell.logger.info(what, change.noteId, change.type, change.updateTime)
    return
  }
}

/** An outside tool may have renamed the open note. Its text stays as it is being written. */
export async function followOutsideRename(): Promise<void> {
  if (!noteListState.noteId) return
  const { data: record } = await coreApi.getNoteById(noteListState.noteId)
  if (!record?.noteName || !isSameNoteIdentity(record.noteId, noteListState.noteId)) return
  const { noteId, noteName } = record
  patchNote(noteId, () => ({ noteName }))
  appEvent.emit('update_note_title', noteId, decodeName(noteName))
}

/** The answer "重新加载": shows the note as it is now, or leaves it when it is gone. */
export async function doRefreshCurrentInfo(): Promise<void> {
  const { code, msg, data: record } = await coreApi.getNoteById(noteListState.noteId)
  if (code !== 200 && !remoteChanges.currentNoteRemoteDeleted) {
    // the question stays, so that it can be answered again
    shell.logger.error('获取笔记详情异常3', noteListState.noteId, code)
    return DoneMessage.error(msg)
  }
  clearCurrentNoteRefreshPrompt()
  if (code === 200 && record && record.isDel !== 1 && record.appDel !== 1) return listClick(record, true, true)
  await clearNoteId()
  setLastNoteItem({})
  await mainRouter.push('/layout/list/home')
}

export function handleSyncClash(record: CoreEvents['sync_clash']): void {
  if (!record.oldNoteId) return
  if (!isSameNoteIdentity(record.oldNoteId, noteListState.noteId)) {
    const name = decodeName(textOf(record['noteName']))
    return DoneMessage.warning(`笔记在其他设备上也有改动，这台电脑上的内容已另存为“${name}”`)
  }
  clash = record
  // one dialog at a time; this one leads to the local edits
  clearCurrentNoteRefreshPrompt()
  remoteChanges.showSyncClash = true
}
appEvent.on('conflict-copy-created', (record) => handleSyncClash(record as CoreEvents['sync_clash']))

export function doRefreshSyncClash(): void {
  remoteChanges.showSyncClash = false
  if (clash) appEvent.emit('list-click', clash, true)
  clash = undefined
}

/** Keeps the one change from elsewhere that concerns the open note, until the sync is over. */
export class RemoteNoteRefreshTracker {
  private pending: RemoteNoteChange | undefined

  record(result: NoteSyncResult, context: NoteNavigationContext): RemoteNoteChange | undefined {
    const { type } = result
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
