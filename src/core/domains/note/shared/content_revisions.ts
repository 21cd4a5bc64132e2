import { randomUUID } from 'node:crypto'
import { getRealId } from './note_id_map.ts'

/**
 * A new mark for each text that a sync lays over another one. An editor saves with the mark under which it read the
 * note: its save may be on the way already when the other text comes, and must not take that one's place.
 */
const marks = new Map<string, string>()

export function bumpRevision(noteId: string): void {
  marks.set(getRealId(noteId), randomUUID())
}

/** Undefined while no sync has replaced the note's text since the core started. */
export const revisionOf = (noteId: string): string | undefined => marks.get(getRealId(noteId))
