/**
 * The cloud keeps events, not what somebody wanted of them, and two computers' events cannot be joined without guessing.
 * So every change is kept until the cloud has all of it. When others have changed the same event meanwhile, it is made
 * once more on what they have left; what it has come to already stays.
 */
import { randomUUID } from 'node:crypto'
import { isDeepStrictEqual } from 'node:util'
import { SCHEDULE_ACTION } from '../../../../base/constants.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import type { ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import { timeZoneHere } from '../../../../base/schedule/event_clock.ts'
import {
  type EventEdit,
  type EventFields,
  type EventPlan,
  type Patch,
  type PendingChange,
  remarkOf,
  subjectOf,
} from '../../../../base/schedule/event_changes.ts'
import { joinLinks } from '../../../../base/schedule/linked_items.ts'
import type { OpenedEvent } from '../../../../base/schedule/opened_event.ts'
import type { FormerEdit } from '../../../../base/schedule/own_edit.ts'
import { planDeletion, planEdit } from '../../../../base/schedule/series_changes.ts'
import { planOverlaps } from '../../../../base/schedule/series_overlaps.ts'
import { asInCloud } from '../../../platform/dao/own_changes.ts'
import { asStored } from '../../../platform/dao/stored_record.ts'
import { inTimeZone } from '../../../platform/runtime/time_zone.ts'
import { areOver, changedRecord, deletionOf, newRecord } from '../repo/schedule_repo.ts'
import { partOf, partUuid, partsOf, repeatedOccurrences, seriesOf } from './series_parts.ts'

type Events = readonly ScheduleRecord[]
type NextId = () => number

export interface Outcome {
  /** All that was made of one event, deleted ones included. */
  readonly events: Events
  /** The event that was meant, as it is now. */
  readonly answer: ScheduleRecord
}

interface Made extends Outcome {
  /** What held the occurrence that was meant. */
  readonly held: ScheduleRecord
  readonly hasCreated: boolean
}

/** `events`: all that was made of `event`. Undefined when there is nothing left to change. */
export function makeChange(
  events: Events,
  change: PendingChange['change'],
  event: ScheduleRecord,
  at: number,
  nextId: NextId,
): Outcome | undefined {
  // A whole record would bring along the changes that it keeps itself.
  const asked = { ...change, event: { id: event.id, uuid: event.uuid } }
  const token = randomUUID().slice(0, 8)
  const parts = partsOf(event, events.filter(isLive))
  const moved = parts.flatMap(({ record, cutDay }) => (record.repeatDays ? [] : cutDay))
  const repeated = repeatedOccurrences(event, events.filter(isLive)).map(({ cutDay }) => cutDay)
  const timeZone = timeZoneHere()
  const extInfo = change.kind === 'edit' && change.edit.shownLinks
  const opened = { ...bare(event), ...(extInfo && { extInfo }) }
  const pending: PendingChange = { change: asked, opened, at, moved, repeated, timeZone, token }
  const made = carryOut(events, pending, nextId)
  if (!made) return undefined
  const { hasCreated, held, answer } = made
  // What others do not know of yet goes up as a whole, without what has led to it.
  if (events.every(isUnsent) || made.events.every((one) => events.includes(one))) return { events: made.events, answer }
  const waiting = waitingChangesOf(events)
  const last = waiting.at(-1)
  const joined = !hasCreated && last && !events.some((one) => isCreatedBy(one, last)) && joinEdits(last, pending)
  const next = joined
    ? [...waiting.slice(0, -1), ...joined]
    : [...waiting, held.uuid === event.uuid ? pending : { ...pending, held: bare(held) }]
  return { events: withWaiting(made.events, next), answer }
}

/** The changes that wait, once each, in their order. One of the events keeps them for all. */
export const waitingChangesOf = (events: Events): readonly PendingChange[] =>
  events.flatMap(({ pendingChanges = [] }) => pendingChanges)

const withWaiting = (events: Events, changes: readonly PendingChange[]): Events =>
  events.map((one, place) => {
    const pendingChanges = place || !changes.length ? undefined : changes
    return one.pendingChanges === pendingChanges ? one : asStored({ ...one, pendingChanges })
  })

const bare = ({
  pendingChanges: _pending,
  ownChanges: _own,
  replaced: _replaced,
  ...event
}: ScheduleRecord): ScheduleRecord => event

/**
 * Edits of the same fields in a row become one, or they would pile up while the cloud is out of reach: from the times that
 * the first one saw to what the last one wants. None is left when that was there before.
 */
function joinEdits(last: PendingChange, next: PendingChange): PendingChange[] | undefined {
  if (last.isOnItsWay || last.change.kind !== 'edit' || next.change.kind !== 'edit') return undefined
  const [before, after] = [last.change.edit, next.change.edit]
  const kindOf = ({ opened, timeZone }: PendingChange, { day, scope, fields, following }: EventEdit) => [
    opened.uuid,
    timeZone,
    day,
    scope,
    Object.keys(fields).toSorted(),
    following,
  ]
  if (!isDeepStrictEqual(kindOf(last, before), kindOf(next, after))) return undefined
  if (hasFields(last.opened, after.fields)) return []
  return [{ ...last, at: next.at, change: { ...next.change, edit: { ...after, shown: before.shown } } }]
}

/** `later`: when the change is made once more, those that were made after it. */
function carryOut(
  events: Events,
  pending: PendingChange,
  nextId: NextId,
  later?: readonly PendingChange[],
): Made | undefined {
  const { change, at, token, opened } = pending
  const event = later ? openedThen(events, pending, later) : openedNow(events, opened)
  const plans =
    change.kind === 'delete'
      ? planDeletion(event, change.deletion)
      : planEdit(event, change.edit, at, later && formerEditOf(events, pending, event.opened))
  const last = plans.at(-1)
  if (!last) return undefined
  const next = new Map(events.map((one) => [one.uuid, one]))
  let answer = last.record
  for (const { record: old, plan } of plans) {
    const created = plan.create.map((planned) => {
      const fields = withLinks(planned, opened, old)
      const uuid = partUuid(old, token, !!fields.repeatDays, plan.cutDay)
      const known = next.get(uuid)
      if (known) return createdAgain(known, fields, pending.held ?? opened)
      const { userId } = old
      return newRecord({ userId, ...fields, id: nextId(), uuid, lastModified: at })
    })
    for (const one of created) next.set(one.uuid, one)
    const changed = replaced(old, plan.update && withLinks(plan.update, opened, old), at)
    next.set(old.uuid, changed)
    answer = created[0] ?? changed
  }
  const hasCreated = plans.some(({ plan }) => plan.create.length)
  return { events: withoutOverlaps([...next.values()]), answer, held: last.record, hasCreated }
}

function openedNow(events: Events, opened: ScheduleRecord): OpenedEvent {
  const record = events.find(({ uuid }) => uuid === opened.uuid) ?? opened
  return { opened: record, parts: partsOf(record, events.filter(isLive)) }
}

/** The event as it was opened for a change that is made once more, with what there is of it now. */
function openedThen(events: Events, pending: PendingChange, later: readonly PendingChange[]): OpenedEvent {
  const { opened, moved, repeated: knownDays } = pending
  const isThere = events.some(({ uuid }) => uuid === opened.uuid)
  const again = isThere ? undefined : madeAgain(opened, events)
  const record = again?.repeatDays ? { ...opened, uuid: again.uuid } : opened
  // What a later change has created was made of an event that had this one already.
  const found = events.filter((one) => isLive(one) && !later.some((other) => isCreatedBy(one, other)))
  const parts = partsOf(record, found)
  const repeated = knownDays ? repeatedOccurrences(record, found) : []
  return {
    opened: record,
    parts:
      again && !again.repeatDays
        ? [{ record: again, cutDay: '' }, ...parts.filter((one) => one.record !== again)]
        : parts,
    isAgain: true,
    moved,
    repeated: repeated.filter(({ cutDay }) => !knownDays?.includes(cutDay)),
  }
}

const formerEditOf = (events: Events, pending: PendingChange, event: ScheduleRecord): FormerEdit => ({
  held: pending.held ?? pending.opened,
  made: partsOf(event, events).flatMap(({ record }) => (isCreatedBy(record, pending) ? record : [])),
  isSent: !!pending.sentAt,
})

const withLinks = <T extends Patch>(fields: T, opened: ScheduleRecord, now: ScheduleRecord): T =>
  fields.extInfo === undefined ? fields : { ...fields, extInfo: joinLinks(fields.extInfo, opened.extInfo, now.extInfo) }

/**
 * An event that an earlier change has made, when that is made once more: where others have changed the series, its uuid
 * tells another day.
 */
function madeAgain(opened: ScheduleRecord, events: Events): ScheduleRecord | undefined {
  const isSame = (one: ScheduleRecord) => isLive(one) && !one.repeatDays === !opened.repeatDays
  const made = events.filter((one) => isSame(one) && one.uuid.slice(-8) === opened.uuid.slice(-8))
  const distanceOf = ({ startTime }: ScheduleRecord) => Math.abs(startTime - opened.startTime)
  return made.toSorted((one, other) => distanceOf(one) - distanceOf(other))[0]
}

/** When two computers insist on different things, one has to give way. */
const MOST_REPEATS = 3

const asRepeated = ({ sentAt: _time, repeats = 0, ...change }: PendingChange): PendingChange => ({
  ...change,
  repeats: repeats + 1,
})

/** For changes that the cloud has all of now: once more they are made only if an upload takes them back that began before. */
export function asSentChanges(changes: readonly PendingChange[] = [], sentAt: number) {
  const kept = changes.filter(({ repeats = 0 }) => repeats < MOST_REPEATS).map((one) => ({ ...one, sentAt }))
  return kept.length ? kept : undefined
}

const CONTENT = ['title', 'summary', 'desc', 'extInfo', 'hasScheduleTime', 'advanceTime', 'allDayAdvTime'] as const

/** `created`: by the same change before. It takes over what others have changed meanwhile where it was cut off. */
function createdAgain(created: ScheduleRecord, planned: EventFields, old: ScheduleRecord): ScheduleRecord {
  // Deleted here in favour of another computer's twin, which is gone: it comes back.
  if (created.delFlag && created.ownChanges?.includes('delFlag'))
    return changedRecord(created, { ...planned, delFlag: 0 })
  const isNew = (name: (typeof CONTENT)[number], event: EventFields) => (event[name] || '') !== (old[name] || '')
  const names = CONTENT.filter((name) => isNew(name, planned) && !isNew(name, created))
  return names.length ? replaced(created, Object.fromEntries(names.map((name) => [name, planned[name]]))) : created
}

/** The events with all changes that wait, on what the cloud has now; the newest of it has come there at that time. */
export function replayChanges(events: Events, cloudTime: number, nextId: NextId): Events {
  const waiting = waitingChangesOf(events)
  if (areOver(waiting, cloudTime)) return withoutOverlaps(withWaiting(events, []))
  const isOwn = (event: ScheduleRecord) => waiting.some((one) => isCreatedBy(event, one))
  const inCloud = events.flatMap((one) => (isUnsent(one) && !isOwn(one) ? one : sentVersionOf(one)))
  const after = waiting.reduce<Events>(
    (now, one, place) =>
      inTimeZone(one.timeZone, () => carryOut(now, one, nextId, waiting.slice(place + 1))?.events ?? now),
    withoutOverlaps(inCloud),
  )
  const now = withoutTwins(after, isOwn).map((one) => {
    const was = events.find(({ uuid }) => uuid === one.uuid)
    return was ? asBefore(one, was) : one
  })
  const isWaiting = now.some(({ localActionV2 }) => localActionV2)
  const isSent = waiting.every(({ sentAt }) => sentAt)
  if (isWaiting) return withWaiting(now, isSent ? waiting.map(asRepeated) : waiting)
  // Others have deleted the same.
  return withWaiting(now, isSent ? waiting : (asSentChanges(waiting, cloudTime) ?? []))
}

/**
 * The same record when nothing has changed. What has waited goes on waiting, since its upload may never have arrived, but
 * for what the cloud has deleted.
 */
function asBefore(now: ScheduleRecord, was: ScheduleRecord): ScheduleRecord {
  const isWaiting = !!was.localActionV2 && !now.localActionV2 && isLive(now)
  const marks = isWaiting ? { localActionV2: was.localActionV2, ownChanges: was.ownChanges && [] } : {}
  const next = asStored({ ...now, ...marks, id: was.id, pendingChanges: was.pendingChanges })
  const withoutTimes = ({ replaced: values = {}, ...fields }: ScheduleRecord) => ({
    ...fields,
    lastModified: 0,
    replaced: Object.entries(values).map(([name, { value }]) => [name, value]),
  })
  return isDeepStrictEqual(withoutTimes(was), withoutTimes(next)) ? was : next
}

/** Each part ends where the next one was cut off. */
function withoutOverlaps(events: Events): Events {
  const parts = events.filter((one) => one.repeatDays && isLive(one))
  const changes = [...Map.groupBy(parts, seriesOf).values()].flatMap((series) => planOverlaps(series.map(partOf)))
  const ends = new Map(changes.map(({ record, update }) => [record, update]))
  return events.map((one) => (ends.has(one) ? replaced(one, ends.get(one), one.lastModified) : one))
}

/**
 * One occurrence that was moved twice is two events, when two computers have done so at the same moment, or an upload has
 * brought the first one back: the one made last stays. Each computer takes back only its own, since the other one may just
 * be taking back the one that is here.
 */
function withoutTwins(events: Events, isOwn: (event: ScheduleRecord) => boolean): Events {
  const moved = events.filter((one) => isLive(one) && !one.repeatDays)
  const isTwin = (one: ScheduleRecord) => (other: ScheduleRecord) =>
    (one.id < other.id || (one.id === other.id && one.uuid < other.uuid)) &&
    isOwn(one) &&
    seriesOf(one) === seriesOf(other) &&
    partOf(one).cutDay === partOf(other).cutDay
  return events.map((one) => (moved.includes(one) && moved.some(isTwin(one)) ? replaced(one, undefined) : one))
}

/** Not even on its way. What the cloud has waits with the names of its changed fields. */
export const isUnsent = ({ localActionV2, ownChanges }: ScheduleRecord): boolean => !!localActionV2 && !ownChanges

/** As the cloud has it; nothing when it was never sent. */
export function sentVersionOf(event: ScheduleRecord): ScheduleRecord[] {
  if (isUnsent(event)) return []
  if (!event.localActionV2) return [event]
  const others = Object.entries(event.replaced ?? {}).filter(([name]) => !event.ownChanges?.includes(name))
  return [
    asStored({
      ...asInCloud(event),
      localActionV2: SCHEDULE_ACTION.DEFAULT,
      ownChanges: undefined,
      replaced: others.length ? Object.fromEntries(others) : undefined,
    }),
  ]
}

/** Whether the cloud has more than what went up from here. */
export function isNews(cloud: ScheduleRecord, known: ScheduleRecord | undefined): boolean {
  if (!known) return true
  const before = fieldsOf(sentVersionOf(known)[0] ?? known)
  return Object.entries(cloud).some(
    ([name, value]) => !BOOKKEEPING.includes(name) && textOf(value || '') !== textOf(before[name] || ''),
  )
}

const hasFields = (event: ScheduleRecord, fields: Patch): boolean =>
  Object.entries(fields).every(([name, value]) => textOf(value) === textOf(fieldsOf(event)[name]))

/** The cloud may answer a number as text. */
const textOf = (value: unknown): string => JSON.stringify(value ?? '').replaceAll('"', '')

const BOOKKEEPING = 'id uuid userId lastModified syncTime localActionV2 cloudDay'.split(' ')

const isCreatedBy = ({ uuid }: ScheduleRecord, { token }: PendingChange): boolean => uuid.endsWith(token)

function replaced(old: ScheduleRecord, update: EventPlan['update'], lastModified?: number): ScheduleRecord {
  if (!update) return asStored({ ...old, ...deletionOf(old) })
  // On a notebook's event a new remark would take the place of the subject.
  const title = 'summary' in update && !update.title ? { title: subjectOf(old) } : {}
  // A summary that repeats the old subject would pass for the remark.
  const isRenamed = !!update.title && !('summary' in update) && !old.sn && old.summary === old.title
  const remark = isRenamed ? { summary: remarkOf(old), desc: remarkOf(old) } : {}
  const fields = { ...update, ...title, ...remark }
  if (hasFields(old, fields)) return old
  return changedRecord(old, { ...fields, ...(lastModified && { lastModified }) })
}

const isLive = ({ delFlag }: ScheduleRecord): boolean => delFlag === 0
