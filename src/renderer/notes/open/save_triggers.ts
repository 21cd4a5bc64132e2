import type { NoteSyncResult } from '../../../base/core_events.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import { beforeWindowEnds } from '../../shared/last_save.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { adoptConflictCopy } from './conflict_copy.ts'
import { activeDetailView, openNote, parseJsonOrObject } from './detail_views.ts'
import { divertToConflictCopy, flushDrafts, unsavedDraft } from './drafts.ts'
import { saveCurrentNote, saveCurrentNotePlain } from './open_note.ts'

let isStarted = false

/**
 * Saves the open note, of whatever kind, on Ctrl+S, before sleep, before a pull and at quit, and follows what the sync
 * does to it. The listeners stay for as long as the window lives.
 */
export function startSaveTriggers(): void {
  if (isStarted) return
  isStarted = true
  shell.on('keydown', (_record, pressed) => {
    if ((pressed as { key?: string } | undefined)?.key === 'S') void saveCurrentNote('', true, true)
  })
  shell.on('save-note-from-power', () => void saveWithVersion())
  beforeWindowEnds(() => saveWithVersion().finally(flushDrafts))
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

async function saveWithVersion(): Promise<void> {
  await activeDetailView()?.captureHistory?.('exit')
  await saveCurrentNotePlain()
}

/** A conflict is a pull that has deleted a note, or changed its revision, while it is being edited here. */
function detectConflict({ type, noteId, data }: NoteSyncResult): void {
  const edited = activeDetailView()?.editedRevision?.(noteId) ?? unsavedDraft(noteId)?.revision
  if (edited === undefined) return
  const result = parseJsonOrObject(data) as { code?: unknown; data?: { revision?: string } } | undefined
  if (Number(result?.code) !== 0) return
  if (type === 'delete' || (result?.data?.revision ?? edited) !== edited) divertToConflictCopy(noteId)
}

async function captureBeforePull(requestId: string, noteId: string): Promise<void> {
  if (!requestId || !noteId) return
  const view = activeDetailView()
  const shown = [view?.noteId, noteListState.noteId, noteListState.activeNoteItem?.noteId]
  const active = shown.every((id) => id === noteId) && view?.captureHistory !== undefined
  const captured = active && ((await view?.captureHistory?.('pre-sync').catch(() => false)) ?? false)
  const answer = { requestId, noteId, active, captured }
  ipcClient.send('note_history_pre_sync_response', answer)
}
