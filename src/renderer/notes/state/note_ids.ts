import { shallowReactive } from 'vue'

/** Former ids of notes that have got their cloud id since the window opened. */
const aliases = shallowReactive(new Map<string, string>())

type Listener = (oldId: string, newId: string) => void
const listeners: Listener[] = []

/** Whoever keeps something by note id follows; called once for each change, before anyone uses the new id. */
export function whenNoteIdChanges(listener: Listener): void {
  listeners.push(listener)
}

export function rememberNoteId(oldId: string, newId: string): void {
  if (oldId === newId || aliases.get(oldId) === newId) return
  aliases.set(oldId, newId)
  for (const listener of listeners) listener(oldId, newId)
}

/** The id by which the note goes now. */
export function resolveNoteIdAlias(id: unknown): string {
  const text = typeof id === 'string' || typeof id === 'number' ? String(id) : ''
  return aliases.get(text) ?? text
}

/** The note that goes by this id, or once did. In a long list this is much faster than comparing one by one. */
export function findNote<T extends { readonly noteId: string }>(notes: readonly T[], id: unknown): T | undefined {
  const current = resolveNoteIdAlias(id)
  if (!current) return undefined
  const ids = new Set([current])
  for (const [formerId, noteId] of aliases) if (noteId === current) ids.add(formerId)
  return notes.find(({ noteId }) => ids.has(noteId))
}

export function isSameNoteIdentity(a: unknown, b: unknown): boolean {
  const id = resolveNoteIdAlias(a)
  return id !== '' && id === resolveNoteIdAlias(b)
}
