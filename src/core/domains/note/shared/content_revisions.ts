import { randomUUID } from 'node:crypto'
import { getRealId } from './note_id_map.ts'
import { inNoteQueue } from './note_queue.ts'

/**
 * Optimistic locking between editors and the sync. A note gets a new revision whenever a pull replaces its content; an
 * editor saves with the revision that it read, so a save that races with the pull cannot overwrite the pulled content.
 */
const revisions = new Map<string, string>()

export function bumpRevision(noteId: string): void {
  revisions.set(getRealId(noteId), randomUUID())
}

/** Undefined while no pull has replaced the note's content since the core started. */
export const revisionOf = (noteId: string): string | undefined => revisions.get(getRealId(noteId))

/** Runs `save` in the note's queue, unless a pull has replaced the content since `revision` was read. */
export function unlessStale<T>(
  noteId: string,
  revision: string | undefined,
  save: () => Promise<T>,
): Promise<T | 'stale'> {
  return inNoteQueue(noteId, async () =>
    revision === undefined || revision === (revisionOf(noteId) ?? revision) ? save() : 'stale',
  )
}
