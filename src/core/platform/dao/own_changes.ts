/**
 * Records that the cloud keeps whole are changed on several devices. Each remembers which of its fields were changed here
 * since the cloud had it, and only those go over what others have made of it.
 *
 * Of two uploads at the same moment the later one takes back what the earlier one has changed. So a record also knows
 * for a while what the cloud had before: when that comes back, the change is made once more.
 */
import type { OwnChanges, ReplacedValue, ReplacedValues } from '../../../base/model/own_changes.ts'

interface Tracked extends OwnChanges {
  readonly localActionV2?: number
  /** Of folders of notes. */
  readonly localAction?: number
}

/** What every change sets. */
const BOOKKEEPING = new Set(
  'localActionV2 localAction ownChanges replaced lastModified updateTime synTime syncTime cloudDay userId'.split(' '),
)
/** What each kind of record is marked with when it has been deleted. */
const DELETED = ['delFlag', 'isDel', 'status']
/** No person sees a change that was made elsewhere and takes it back as fast as this. */
export const OVERLAP_MS = 10_000

/** A change made here, with the names of the fields that really differ. */
export function changedHere<T extends Tracked>(record: T, fields: Partial<T>): Partial<T> {
  // Of a record that waits without names the whole is new to the cloud.
  if (isWaiting(record) && !record.ownChanges) return { ...fields, ownChanges: undefined, replaced: undefined }
  const before = isWaiting(record) ? (record.ownChanges ?? []) : []
  const changed = Object.keys(fields).filter(
    (name) => !BOOKKEEPING.has(name) && !isSame(fields[name as keyof T], record[name as keyof T]),
  )
  const back = takenBack(record, fields, before)
  const ownChanges = [...new Set([...before, ...changed])].filter((name) => !back.includes(name))
  return { ...fields, ownChanges, replaced: withoutFields(replacedBy(record, changed, before), back) }
}

/**
 * Fields that were changed `before` and get back what the cloud has. After an upload without an answer nobody knows that,
 * and what was deleted and restored is to stay also when others have deleted it.
 */
export function takenBack<T extends OwnChanges>(record: T, fields: Partial<T>, before: readonly string[]): string[] {
  return before.filter((name) => {
    const known = DELETED.includes(name) ? undefined : record.replaced?.[name]
    return name in fields && known && !known.isOnItsWay && isSame(fields[name as keyof T], known.value)
  })
}

/**
 * What the cloud has in the changed fields; those in `before` have been changed since it had the record. `times` are
 * stored with it.
 */
export function replacedBy<T extends OwnChanges>(
  record: T,
  changed: readonly string[],
  before: readonly string[],
  times: { readonly madeAt?: number } = {},
): ReplacedValues | undefined {
  const values = changed.map((name) => {
    const known = before.includes(name) ? record.replaced?.[name] : undefined
    const { value, isOnItsWay } = known ?? { value: record[name as keyof T] }
    return [name, { value: value ?? null, ...(isOnItsWay && { isOnItsWay }), ...times }]
  })
  return changed.length ? { ...record.replaced, ...Object.fromEntries(values) } : record.replaced
}

/** The cloud's newest record, of that time, with what was changed here; still to be sent. */
export function underOwnChanges<T extends Tracked>(local: T, cloud: Partial<T>, cloudTime: number): T {
  const { ownChanges = [] } = local
  const replaced = withoutSeen(local.replaced, cloudTime, ownChanges)
  const kept = [actionOf(local), ...ownChanges] as const
  const own = Object.fromEntries(kept.map((name) => [name, local[name as keyof T]]))
  const values = Object.entries(replaced ?? {}).map(([name, one]) => {
    const isNewer = ownChanges.includes(name) && name in cloud
    return [name, isNewer ? { ...one, value: cloud[name as keyof T] ?? null } : one]
  })
  return { ...local, ...cloud, ...own, ownChanges, replaced: replaced && Object.fromEntries(values) }
}

/** The record as the cloud had it before the changes that wait. */
export function asInCloud<T extends OwnChanges>(record: T): T {
  const values = Object.entries(record.replaced ?? {}).filter(([name]) => record.ownChanges?.includes(name))
  return { ...record, ...Object.fromEntries(values.map(([name, { value }]) => [name, value ?? undefined])) }
}

/**
 * For a record that is about to be sent, stored before. Should the answer be lost, the cloud may have these changes, and
 * of a new record only later ones go over the cloud's.
 */
export const onItsWay = ({ ownChanges = [], replaced }: OwnChanges): OwnChanges => ({
  ownChanges,
  replaced: noted(replaced, ownChanges, { isOnItsWay: true }),
})

/** The record as it goes to the cloud. */
export function withoutOwnChanges<T extends OwnChanges>(record: T): Omit<T, keyof OwnChanges> {
  const { ownChanges: _own, replaced: _replaced, ...fields } = record
  return fields
}

/** For a record whose place the cloud's takes, which was stored at that time. */
export const asTaken = ({ replaced }: OwnChanges, cloudTime: number): OwnChanges => ({
  ownChanges: undefined,
  replaced: withoutSeen(replaced, cloudTime),
})

/** For a record whose changes the cloud has stored at that time. */
export const asSent = ({ ownChanges, replaced }: OwnChanges, sentAt: number): OwnChanges => ({
  ownChanges: undefined,
  replaced: noted(replaced, ownChanges, { sentAt }),
})

/**
 * What was changed here and sent waits again, with this action, when the cloud has lost it to an upload that began
 * before. Only once: when both sides insist, the other one's change stays.
 */
export function withLostChanges<T extends Tracked>(local: T, cloud: Partial<T>, cloudTime: number, action: number): T {
  const { ownChanges = [] } = local
  const lost = isWaiting(local) && !local.ownChanges ? [] : lostFields(local, cloud, cloudTime)
  if (!lost.length) return local
  return {
    ...local,
    [actionOf(local)]: local[actionOf(local)] || action,
    ownChanges: [...new Set([...ownChanges, ...lost])],
    replaced: asRepeated(local.replaced, lost),
  }
}

/** The fields of sent changes that are in the cloud as they were before, by an upload that can have met the change. */
export function lostFields<T extends OwnChanges>(local: T, cloud: Partial<T>, cloudTime?: number): string[] {
  const { ownChanges, replaced } = local
  // Made once more, a change would bring back what somebody has deleted since.
  if (DELETED.some((name) => Number(cloud[name as keyof T]))) return []
  return Object.entries(replaced ?? {}).flatMap(([name, { value, sentAt, isRepeated }]) => {
    if (!sentAt || isRepeated || ownChanges?.includes(name)) return []
    const isOverlap = cloudTime === undefined || (cloudTime > sentAt && cloudTime - sentAt <= OVERLAP_MS)
    const there = cloud[name as keyof T]
    return isOverlap && isSame(there, value) && !isSame(there, local[name as keyof T]) ? [name] : []
  })
}

/** These changes are made once more, and not again. */
export const asRepeated = (
  replaced: ReplacedValues | undefined,
  names: readonly string[],
): ReplacedValues | undefined => noted(replaced, names, { isRepeated: true })

/** No upload can still be on its way that began before these changes went up. */
export const isOutlived = ({ replaced }: OwnChanges, cloudTime: number): boolean =>
  !!replaced && Object.values(replaced).every(({ sentAt }) => sentAt && cloudTime - sentAt > 2 * OVERLAP_MS)

/** Whoever has sent the record after these changes, and has not taken them back, knows them. */
function withoutSeen(
  replaced: ReplacedValues | undefined,
  cloudTime: number,
  waiting: readonly string[] = [],
): ReplacedValues | undefined {
  const values = Object.entries(replaced ?? {}).filter(
    ([name, { sentAt }]) => waiting.includes(name) || !sentAt || sentAt >= cloudTime,
  )
  return values.length ? Object.fromEntries(values) : undefined
}

export function withoutFields(
  replaced: ReplacedValues | undefined,
  names: readonly string[],
): ReplacedValues | undefined {
  const values = Object.entries(replaced ?? {}).filter(([name]) => !names.includes(name))
  return values.length ? Object.fromEntries(values) : undefined
}

function noted(
  replaced: ReplacedValues | undefined,
  names: readonly string[] = [],
  news: Partial<ReplacedValue>,
): ReplacedValues | undefined {
  const values = Object.entries(replaced ?? {}).map(([name, one]) => [
    name,
    names.includes(name) ? { ...one, ...news } : one,
  ])
  return replaced && Object.fromEntries(values)
}

const actionOf = (record: Tracked) => ('localAction' in record ? 'localAction' : 'localActionV2')
const isWaiting = (record: Tracked): boolean => !!record[actionOf(record)]

/** Files, pages and the cloud fill in or leave out what is empty. */
const isSame = (one: unknown, other: unknown): boolean => textOf(one) === textOf(other)
const textOf = (value: unknown): string => JSON.stringify(value === '' ? null : (value ?? null))
