import { changedInLine } from '../../../base/changed_in_line.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'

/** One to-do as the note shows it. */
export interface TodoLine {
  readonly id: string
  readonly content: string
  readonly done: 0 | 1
}

export const MAX_TITLE = 200

export const lineOf = ({ id, title, doneFlag }: ThingsRecord): TodoLine => ({
  id,
  content: title,
  done: doneFlag ? 1 : 0,
})

export const byId = (lines: readonly TodoLine[]): ReadonlyMap<string, TodoLine> =>
  new Map(lines.map((line) => [line.id, line]))

export interface LineChange {
  readonly id: string
  readonly kind: 'add' | 'update' | 'delete'
  /** What the core has to know; only what has changed, so that changes made elsewhere stay. */
  readonly fields: Readonly<Record<string, unknown>>
  /** The line as it is once the core has taken the change. */
  readonly line?: TodoLine
}

/** What has to be sent so that the core holds the shown lines. */
export function changesOf(saved: ReadonlyMap<string, TodoLine>, shown: readonly TodoLine[]): LineChange[] {
  // a longer one that was written elsewhere stays whole until somebody writes in it here
  const isWritten = ({ id, content }: TodoLine) => saved.get(id)?.content !== content
  const lines = shown
    .filter(({ content }) => content.trim())
    .map((one) => (isWritten(one) ? { ...one, content: one.content.slice(0, MAX_TITLE) } : one))
  const ids = new Set(lines.map(({ id }) => id))
  const gone = [...saved.keys()].filter((id) => !ids.has(id))
  const written = lines.flatMap((line): LineChange[] => {
    const before = saved.get(line.id)
    const { id, content: title, done: doneFlag } = line
    if (!before) return [{ id, kind: 'add', fields: { id, title, doneFlag, fromNote: 0 }, line }]
    const fields = { ...(before.content !== title && { title }), ...(before.done !== doneFlag && { doneFlag }) }
    return Object.keys(fields).length ? [{ id, kind: 'update', fields: { id, ...fields }, line }] : []
  })
  return [...written, ...gone.map((id) => ({ id, kind: 'delete', fields: { id, delFlag: 1 } }) as const)]
}

/**
 * The same for lines that an earlier run has left: those that have other words by now keep them, and what was written here
 * becomes a to-do of its own.
 */
export function lateChangesOf(
  saved: ReadonlyMap<string, TodoLine>,
  shown: readonly TodoLine[],
  current: ReadonlyMap<string, TodoLine>,
): LineChange[] {
  const isRewritten = ({ id }: LineChange) => current.has(id) && current.get(id)?.content !== saved.get(id)?.content
  return changesOf(saved, shown).flatMap((change): LineChange[] => {
    const { kind, fields, line } = change
    if (kind === 'add' || !isRewritten(change)) return [change]
    if (!line) return []
    if (!('title' in fields)) return [change]
    // it may have been stored before its answer was lost
    if ([...current.values()].some(({ content }) => content === line.content)) return []
    return [{ ...change, kind: 'add', fields: { title: line.content, doneFlag: line.done, fromNote: 0 } }]
  })
}

/** In the order of their ids; what has come since stands first. */
export function inPlaces(lines: readonly TodoLine[], ids: readonly unknown[]): TodoLine[] {
  const places = new Map(ids.map((id, place) => [id, place]))
  return lines.toSorted((a, b) => (places.get(a.id) ?? -1) - (places.get(b.id) ?? -1))
}

/**
 * The lines to show once the core's have been read again. Known lines keep their place, new ones come first, and of what
 * has not been sent yet the changed words and ticks stay.
 */
export function mergeLines(
  shown: readonly TodoLine[],
  saved: ReadonlyMap<string, TodoLine>,
  stored: readonly TodoLine[],
): TodoLine[] {
  const current = byId(stored)
  const unsent = new Set(changesOf(saved, shown).map(({ id }) => id))
  const kept = shown.flatMap((line) => {
    const [now, before] = [current.get(line.id), saved.get(line.id)]
    if (!now || !before) return before && !unsent.has(line.id) ? [] : [line]
    return [{ ...now, ...changedInLine(before, line) }]
  })
  const known = new Set(shown.map(({ id }) => id))
  return [...stored.filter(({ id }) => !known.has(id) && !unsent.has(id)), ...kept]
}
