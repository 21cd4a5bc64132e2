import type { NOTE_TYPE, NoteType } from './constants.ts'

/** The types that stored notes have. */
export type StoredNoteType = Exclude<NoteType, typeof NOTE_TYPE.AIGC>

/** A table with a line for each of them: without one it does not compile. */
export type ByNoteType<T> = Readonly<Record<StoredNoteType, T>>

/** The table's line for a type as it was stored or sent, perhaps as a number; nothing for a type that is unknown here. */
export function ofNoteType<T>(table: ByNoteType<T>, type: unknown): T | undefined {
  const key = typeof type === 'number' ? String(type) : type
  return typeof key === 'string' && Object.hasOwn(table, key) ? table[key as StoredNoteType] : undefined
}
