import type { NoteSyncResult } from '../../../../../base/core_events.ts'
import { ipcServer } from '../../../../../base/ipc/ipc_server.ts'
import { type Result, ResultUtils } from '../../../../../base/result.ts'
import { LOG_INF } from '../../../../platform/logging/core_log.ts'
import type { StoredNote } from '../../../../../base/model/note_model.ts'
import { emitNoteChanged } from '../../events/note_changed.ts'
import { NoteListService } from '../../service/note_list_service.ts'

export type PushKind = NoteSyncResult['type']

/** Reports a note's push or pull to the pages, and a pulled change to the core's listeners. */
export function afterNoteSync(
  event: 'push_note_result' | 'pull_note_result',
  type: PushKind,
  noteId: string,
  result: Result,
): Result {
  ipcServer.send(event, { type, noteId, data: JSON.stringify(result) })
  LOG_INF(event, type, noteId)
  if (event !== 'pull_note_result' || !ResultUtils.isSuccess(result)) return result
  const { updateTime, resourcesReady } = (result.data ?? {}) as { updateTime?: number; resourcesReady?: boolean }
  emitNoteChanged({
    noteId,
    kind: type === 'delete' ? 'deleted' : resourcesReady === false ? 'metadata-updated' : 'synced',
    ...(updateTime ? { updateTime: Number(updateTime) } : {}),
    source: 'sync',
  })
  return result
}

/**
 * To be called once another device's properties are stored over those of `before`. When they have put the note into the
 * recycle bin, it may be open here: its page hears of it, and what is written on there takes the note out again.
 */
export function followIntoBin({ noteId, appDel }: StoredNote): void {
  const notes = NoteListService.getInstance()
  if (appDel === 1 || notes.getNoteByNoteId(noteId)?.appDel !== 1) return
  notes.markRecycledElsewhere(noteId)
  afterNoteSync('pull_note_result', 'recycle', noteId, ResultUtils.success({ noteId }))
}
