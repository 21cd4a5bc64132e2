import { setImmediate as nextTurn } from 'node:timers/promises'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import type { NoteHistoryRestoreAnswer, RichNoteHistoryPayload } from '../../../../base/model/note_history_model.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import type { NoteHistoryCaptureInput } from './capture_rules.ts'
import { withNotePictures } from './restored_pictures.ts'
import { serializeRichNotePayload } from './rich_note_adapter.ts'
import type { NoteHistoryService } from './service.ts'
import { serializeStableHistoryPayload } from './structured_note_adapter.ts'

/**
 * Brings a version back into its note. `current` is the note as the page shows it; that state becomes a version first.
 * Saves of the note wait meanwhile, or one could come between that version and the restore and be lost.
 */
export function restoreVersion(
  history: NoteHistoryService,
  current: Omit<NoteHistoryCaptureInput, 'reason'>,
  versionId: string,
): Promise<NoteHistoryRestoreAnswer> {
  const { accountId, noteType } = current
  return inNoteQueue(current.noteId, async () => {
    const noteId = getRealId(current.noteId)
    const plan = await history.prepareRestore(accountId, noteId, versionId)
    const isRich = noteType === NOTE_TYPE.RICH
    const payload = isRich
      ? withNotePictures(plan.payload as RichNoteHistoryPayload, noteId, plan.resources)
      : plan.payload
    const serialize = isRich ? serializeRichNotePayload : serializeStableHistoryPayload
    // Each pass over a long note takes a while; other requests come in between.
    await nextTurn()
    const restored = serialize(payload as RichNoteHistoryPayload)
    await nextTurn()
    if (restored.equals(serialize(current.payload as RichNoteHistoryPayload))) return { changed: false, payload }
    await history.capture({ ...current, noteId, reason: 'pre-restore' })
    await history.commitRestore(accountId, noteId, { ...plan, payload })
    await history.capture({ ...current, noteId, payload, reason: 'restore' })
    return { changed: true, payload }
  })
}
