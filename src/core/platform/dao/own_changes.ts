/**
 * Records that the cloud keeps whole are changed on several devices. Each remembers which of its fields were changed here
 * since the cloud had it, and only those go over what others have made of it.
 *
 * Of two uploads at the same moment the later one takes back what the earlier one has changed. So a record also knows
 * for a while what the cloud had before: when that comes back, the change is made once more.
 */
import type { OwnChanges, ReplacedValues } from '../../../base/model/own_changes.ts'

interface Tracked extends OwnChanges {
  readonly localActionV2?: number
  /** Of folders of notes. */
  readonly localAction?: number
}

/** What every change sets. */
const BOOKKEEPING = new Set(
  'localActionV2 localAction ownChanges replaced lastModified updateTime synTime syncTime cloudDay userId'.split(' '),
)
/** No person sees a change that was made elsewhere and takes it back as fast as this. */
const OVERLAP_MS = 10_000

/** A change made here, with the names of the fields that really differ. */
export function changedHere<T extends Tracked>(record: T, fields: Partial<T>): Partial<T> {
  // Of a record that waits without names the whole is new to the cloud.
  if (isWaiting(record) && !record.ownChanges) return { ...fields, ownChanges: undefined, replaced: undefined }
  const before = isWaiting(record) ? (record.ownChanges ?? []) : []
  const changed = Object.keys(fields).filter(
    (name) => !BOOKKEEPING.has(name) && !isSame(fields[name as keyof T], record[name as keyof T]),
  )
  const replaced = withValues(
    record.replaced,
    record,
    changed.filter((name) => !before.includes(name)),
  )
  return { ...fields, ownChanges: [...new Set([...before, ...changed])], replaced }
}

/** The cloud's newest record with what was changed here; still to be sent. */
export function underOwnChanges<T extends Tracked>(local: T, cloud: Partial<T>): T {
  const { ownChanges = [] } = local
  const kept = [actionOf(local), ...ownChanges] as const
  const own = Object.fromEntries(kept.map((name) => [name, local[name as keyof T]]))
  const known = ownChanges.filter((name) => name in cloud && name in (local.replaced?.values ?? {}))
  return { ...local, ...cloud, ...own, ownChanges, replaced: withValues(local.replaced, cloud, known) }
}

/** The record as it goes to the cloud. */
export function withoutOwnChanges<T extends OwnChanges>(record: T): Omit<T, keyof OwnChanges> {
  const { ownChanges: _own, replaced: _replaced, ...fields } = record
  return fields
}

/** For a record whose changes the cloud has stored at that time. */
export function asSent({ ownChanges, replaced }: OwnChanges, sentAt: number): OwnChanges {
  return { ownChanges: undefined, replaced: ownChanges && replaced ? { ...replaced, sentAt } : replaced }
}

/**
 * What was changed here and sent waits again, with this action, when the cloud has lost it to an upload that began
 * before. Only once: when both sides insist, the other one's change stays.
 */
export function withLostChanges<T extends Tracked>(local: T, cloud: Partial<T>, cloudTime: number, action: number): T {
  const { ownChanges = [], replaced } = local
  const lost = isWaiting(local) && !local.ownChanges ? [] : lostNow(local, cloud, cloudTime)
  if (!lost.length) return local
  const values = Object.entries(replaced?.values ?? {}).filter(([name]) => !lost.includes(name))
  return {
    ...local,
    [actionOf(local)]: local[actionOf(local)] || action,
    ownChanges: [...new Set([...ownChanges, ...lost])],
    replaced: values.length ? { ...replaced, values: Object.fromEntries(values) } : undefined,
  }
}

/** The fields of a sent change that are in the cloud as they were before it. */
export function lostFields<T extends OwnChanges>({ ownChanges, replaced, ...local }: T, cloud: Partial<T>): string[] {
  if (!replaced?.sentAt) return []
  return Object.entries(replaced.values).flatMap(([name, value]) => {
    const [here, there] = [local[name as keyof typeof local], cloud[name as keyof T]]
    return !ownChanges?.includes(name) && isSame(there, value) && !isSame(there, here) ? [name] : []
  })
}

/** As `lostFields`, when the cloud's record of that time can be an upload that met the change. */
export const lostNow = <T extends OwnChanges>(local: T, cloud: Partial<T>, cloudTime: number): string[] =>
  isFresh(local.replaced, cloudTime) ? lostFields(local, cloud) : []

/** No upload can still be on its way that began before this change went up. */
export const isOutlived = ({ replaced }: OwnChanges, cloudTime: number): boolean =>
  !!replaced?.sentAt && cloudTime - replaced.sentAt > 2 * OVERLAP_MS

const actionOf = (record: Tracked) => ('localAction' in record ? 'localAction' : 'localActionV2')
const isWaiting = (record: Tracked): boolean => !!record[actionOf(record)]

const isFresh = (replaced: ReplacedValues | undefined, cloudTime: number): boolean =>
  !!replaced?.sentAt && cloudTime > replaced.sentAt && cloudTime - replaced.sentAt <= OVERLAP_MS

/** Adds what a record has in these fields. */
export function withValues(
  replaced: ReplacedValues | undefined,
  record: object,
  names: readonly string[],
): ReplacedValues | undefined {
  const values = names.map((name) => [name, (record as Record<string, unknown>)[name] ?? null])
  return names.length ? { ...replaced, values: { ...replaced?.values, ...Object.fromEntries(values) } } : replaced
}

/** Files and the cloud leave out what is empty. */
const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one ?? null) === JSON.stringify(other ?? null)
