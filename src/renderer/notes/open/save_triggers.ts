import type { NoteSyncResult } from '../../../base/core_events.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import type { LastSave } from '../../../base/last_save.ts'
import { runningChanges } from '../../shared/clients/core_client.ts'
import { beforeWindowEnds } from '../../shared/last_save.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { bindSyncModuleAction, SYNC_MODULE } from '../../shared/sync/sync_registry.ts'
import { finishEarlyWords } from '../editor_host/early_click.ts'
import { leaveLine } from '../editor_host/editor_instance.ts'
import { hostEngines } from '../hosts.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { adoptConflictCopy } from './conflict_copy.ts'
import { activeDetailView, openNote } from './detail_views.ts'
import {
  divertToConflictCopy,
  flushDrafts,
  isAllStored,
  keepForNextStart,
  restoreDrafts,
  unsavedDraft,
} from './drafts.ts'
import { areFirstWordsStored, endFirstWords } from './first_words.ts'
import { restoreLeftNotes } from './left_notes.ts'
import { restoreEarlyWords } from './left_words.ts'
import { noteKindOf } from './note_kinds.ts'
import { saveCurrentNote, saveCurrentNotePlain, storeOpenNote } from './open_note.ts'

/** Loads the code that defines the drafts of a type which is no kind of note, where the window does not begin with it. */
type OtherDrafts = Readonly<Record<string, () => Promise<unknown>>>

let isStarted = false

/**
 * Saves the open note, of whatever kind, on Ctrl+S, before a sync that the user asks for, before sleep, before a pull
 * and at quit, and follows what the sync does to it. The listeners stay for as long as the window lives.
 */
export function startSaveTriggers(otherDrafts: OtherDrafts = {}): void {
  if (isStarted) return
  isStarted = true
  shell.on('keydown', (_record, pressed) => {
    if ((pressed as { key?: string } | undefined)?.key === 'S') void saveCurrentNote('', true, true)
  })
  bindSyncModuleAction(SYNC_MODULE.OPEN_NOTE, storeOpenNote)
  shell.on('save-note-from-power', () => void saveWithVersion())
  beforeWindowEnds(saveBeforeEnd, keepForNextStart)
  // a new folder or an event has no draft, and would go without a word with a core that hangs
  beforeWindowEnds(() => runningChanges.areStored())
  const restore = () =>
    restoreLeftDrafts(otherDrafts).catch((error: unknown) =>
      shell.logger.error('[note_save] backups stay for the next start', error),
    )
  restoreEarlyWords()
  restoreLeftNotes()
  void restore()
  shell.on('unsaved-drafts-left', () => void restore())
  // a restarted core reports its port: failed drafts need not wait for their retry
  shell.on('bridge:changed', (_record, { port }) => {
    if (port !== undefined) void flushDrafts()
  })
  ipcClient.on('note_downloaded', ({ noteId }) => {
    if (isSameNoteIdentity(noteId, noteListState.noteId)) openNote.noteDownloading = false
  })
  ipcClient.on('pull_note_result', detectConflict)
  ipcClient.on('sync_clash', adoptConflictCopy)
  ipcClient.on('note_history_pre_sync_request', ({ requestId, noteId }) => void captureBeforePull(requestId, noteId))
}

async function saveBeforeEnd(): Promise<LastSave> {
  await endFirstWords()
  finishEarlyWords()
  leaveLine()
  hostEngines.mind?.flushMindChange()
  await saveWithVersion().catch((error: unknown) => shell.logger.error('[note_save] the last save failed', error))
  await flushDrafts()
  const kept = await keepForNextStart()
  return (isAllStored() && areFirstWordsStored()) || kept
}

async function restoreLeftDrafts(otherDrafts: OtherDrafts): Promise<void> {
  const count = await restoreDrafts(async (type) => (otherDrafts[type] ?? noteKindOf(type)?.view)?.())
  if (count) DoneMessage.success('上次未能保存的修改已另存为冲突副本')
}

async function saveWithVersion(): Promise<void> {
  // side by side: the save must not wait for a core that hangs in the capture
  await Promise.all([activeDetailView()?.captureHistory?.('exit'), saveCurrentNotePlain()])
}

/**
 * A conflict is a pull that has deleted a note for good, or changed its revision, while it is being edited here. From the
 * recycle bin the edit brings it back.
 */
function detectConflict({ type, noteId, data }: NoteSyncResult): void {
  const result = parseJsonOrObject(data) as { code?: unknown; data?: { revision?: string } } | undefined
  if (Number(result?.code) !== 0) return
  const revision = result?.data?.revision
  const edited = activeDetailView()?.editedRevision?.(noteId) ?? unsavedDraft(noteId)?.revision
  if (edited === undefined) return
  if (type === 'delete' || (revision ?? edited) !== edited) divertToConflictCopy(noteId, edited)
}

async function captureBeforePull(requestId: string, noteId: string): Promise<void> {
  if (!requestId || !noteId) return
  const view = activeDetailView()
  const shown = [view?.noteId, noteListState.noteId, noteListState.activeNoteItem?.noteId]
  const active = shown.every((id) => isSameNoteIdentity(id, noteId)) && view?.captureHistory !== undefined
  const captured = active && ((await view?.captureHistory?.('pre-sync').catch(() => false)) ?? false)
  const answer = { requestId, noteId, active, captured }
  ipcClient.send('note_history_pre_sync_response', answer)
}
