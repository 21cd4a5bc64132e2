/**
 * What a save has changed in a list of records. Records are replaced, never changed, so what is the same object is the
 * same record.
 */
import { isDeepStrictEqual } from 'node:util'
import { fieldsOf } from '../../../base/is_record.ts'
import { type Fields, asStored } from './stored_record.ts'

/** Records that stood or stand together: at the place `at` of the new list `added` took the place of `removed`. */
export interface Hunk<T> {
  readonly at: number
  readonly removed: readonly T[]
  readonly added: readonly T[]
}

export interface RecordKind<T> {
  readonly idOf: (record: T) => string
  /** What the cloud has still to learn, of two changes of one record; by default the one of the file, if there is any. */
  readonly joinActions?: (inFile: number, other: number) => number
  /** Whether a changed record that the file lacks stays: it may stand there under another id. */
  readonly mayHaveNewId?: (record: T) => boolean
}

export function changesBetween<T extends object>(before: readonly T[], after: readonly T[]): Hunk<T>[] {
  let from = 0
  while (from < before.length && before[from] === after[from]) from += 1
  let [end, until] = [before.length, after.length]
  while (end > from && until > from && before[end - 1] === after[until - 1]) {
    end -= 1
    until -= 1
  }
  const hunks: Hunk<T>[] = []
  const places = new Map(after.slice(from, until).map((record, place) => [record, from + place]))
  let to = from
  while (from < end || to < until) {
    let next = from
    const placeOf = (place: number) => places.get(before[place] as T) ?? -1
    while (next < end && placeOf(next) < to) next += 1
    const stop = next < end ? placeOf(next) : until
    if (next > from || stop > to)
      hunks.push({ at: to, removed: before.slice(from, next), added: after.slice(to, stop) })
    from = next + 1
    to = stop + 1
  }
  return hunks
}

/** The changes on the very list on which they were made. */
export function withChanges<T>(list: readonly T[], hunks: readonly Hunk<T>[]): T[] {
  const next = [...list]
  for (const { at, removed, added } of hunks) next.splice(at, removed.length, ...added)
  return next
}

/**
 * The changes on a list that has gone another way since: a program that did not know of them has changed it. Nothing
 * that was deleted there comes back, and of a record that both have changed each field keeps its change.
 *
 * Changes that are known to be newer than all of the list, such as the rest of a damaged one, always count.
 */
export function mergeChanges<T extends object>(
  list: readonly T[],
  hunks: readonly Hunk<T>[],
  kind: RecordKind<T>,
  isNewer = false,
): T[] {
  const byId = (records: readonly T[]) => new Map(records.map((record) => [kind.idOf(record), record]))
  const before = byId(hunks.flatMap(({ removed }) => removed))
  const after = byId(hunks.flatMap(({ added }) => added))
  const met = new Set<string>()
  const kept = list.flatMap((record) => {
    const id = kind.idOf(record)
    const [was, is] = [before.get(id), after.get(id)]
    if (met.has(id) || (!was && !is)) return [record]
    met.add(id)
    const isOurs = isNewer || isDeepStrictEqual(record, was)
    if (!is) return isOurs ? [] : [record]
    return [isOurs ? is : mergeRecord(record, was, is, kind)]
  })
  const isAdded = (id: string, record: T) => isNewer || !before.has(id) || kind.mayHaveNewId?.(record)
  const added = [...after].filter(([id, record]) => !met.has(id) && isAdded(id, record))
  return [...kept, ...added.map(([, record]) => record)]
}

/** Whether the list has some of the new records just as they were written. */
export const hasChanges = <T extends object>(list: readonly T[], hunks: readonly Hunk<T>[], { idOf }: RecordKind<T>) =>
  hunks.some(({ added }) =>
    added.some((record) => list.some((one) => idOf(one) === idOf(record) && isDeepStrictEqual(one, record))),
  )

const ACTIONS = ['localAction', 'localActionV2'] as const

const isPending = (record: Fields): boolean => ACTIONS.some((name) => record[name])

function mergeRecord<T extends object>(inFile: T, was: T | undefined, is: T, { joinActions }: RecordKind<T>): T {
  const [here, former, ours] = [fieldsOf(inFile), fieldsOf(was), fieldsOf(is)]
  // A new record that went up before its last changes: the other program has it from the cloud, as it was then.
  if (!was && !here['isDel'] && isPending(ours) && !isPending(here)) return is
  const isOurs = (name: string) =>
    !isDeepStrictEqual(ours[name], former[name]) && isDeepStrictEqual(here[name], former[name])
  const names = Object.keys({ ...here, ...former, ...ours })
  const merged = Object.fromEntries(names.map((name) => [name, isOurs(name) ? ours[name] : here[name]]))
  for (const name of ACTIONS) {
    const [one, other] = [Number(here[name]) || 0, Number(ours[name]) || 0]
    if (one || other) merged[name] = joinActions?.(one, other) ?? (one || other)
  }
  // Without these names of changed fields the whole record goes up.
  const { ownChanges: _own, replaced: _replaced, changedProps: _props, ...record } = merged
  return asStored(record as T)
}
