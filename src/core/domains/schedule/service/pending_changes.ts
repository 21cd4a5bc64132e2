/**
 * The cloud keeps events, not what somebody wanted of them, and two computers' events cannot be joined without guessing.
 * So every change is kept until the cloud has all of it. When others have changed the same series meanwhile, it is made once
 * more on what they have left, as if its event had been opened just now.
 */
import { randomUUID } from 'node:crypto'
import { isDeepStrictEqual } from 'node:util'
import { SCHEDULE_ACTION } from '../../../../base/constants.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import type { ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import {
  type EventPlan,
  type PendingChange,
  remarkOf,
  subjectOf,
  timeFields,
} from '../../../../base/schedule/event_changes.ts'
import { firstDayOf, nextDayOf, occurrenceOn } from '../../../../base/schedule/repeat_rule.ts'
import { planDeletion, planEdit } from '../../../../base/schedule/series_changes.ts'
import { planOverlaps } from '../../../../base/schedule/series_overlaps.ts'
import { asStored } from '../../../platform/dao/stored_record.ts'
import { changedRecord, deletionOf, newRecord } from '../repo/schedule_repo.ts'
import { ownUuid, partOf, partUuid } from './series_parts.ts'

type Events = readonly ScheduleRecord[]

export interface Outcome {
  /** All that was made of one event, deleted ones included. */
  readonly events: Events
  /** The event that was meant, as it is now. */
  readonly answer: ScheduleRecord | undefined
}

export function pendingChangeOf(change: PendingChange['change'], event: ScheduleRecord, at: number): PendingChange {
  // Its first occurrence may be moved away later.
  const isAll = change.kind === 'delete' && change.deletion.scope === 'all' && event.repeatDays
  const asked = isAll ? { ...change, deletion: { day: firstDayOf(event), scope: 'future' } as const } : change
  return { change: asked, opened: bare(event), at, token: randomUUID().slice(0, 8) }
}

const bare = ({
  pendingChanges: _pending,
  ownChanges: _own,
  replaced: _replaced,
  ...event
}: ScheduleRecord): ScheduleRecord => event

/** Undefined when there is nothing left to change. `own`: what the cloud has already of all that the change creates. */
export function applyPending(
  events: Events,
  asked: PendingChange,
  nextId: () => number,
  own: Events = [],
): Outcome | undefined {
  const { change, at, token } = asked
  const record = events.find(({ uuid }) => uuid === asked.opened.uuid) ?? asked.opened
  const parts = events.filter(isLive).map(partOf)
  const event = { parts, opened: parts.find((part) => part.record === record) ?? partOf(record) }
  const plans =
    change.kind === 'delete' ? planDeletion(event, change.deletion) : planEdit(event, change.edit, at, asked.held)
  const last = plans.at(-1)
  if (!last) return undefined
  const held = asked.held ?? bare(last.record)
  const isFirst = !asked.held && !plans.some(({ plan }) => plan.create.length)
  const previous = inOrderOf(events).at(-1)
  const isAgain = isFirst && previous && !events.some((one) => isCreatedBy(one, previous))
  const pending = (isAgain && asSameEdit(previous, asked)) || { ...asked, held }
  // What others do not know of yet goes up as a whole, without what has led to it.
  const isKnown = !!asked.held || events.every((one) => one.pendingChanges ?? !one.localActionV2)
  const by = ({ pendingChanges = [] }: ScheduleRecord) =>
    isKnown ? { pendingChanges: [...pendingChanges.filter((one) => one.token !== pending.token), pending] } : {}
  const next = new Map([...events, ...own].map((one) => [one.uuid, one]))
  let answer: ScheduleRecord | undefined
  for (const { record: old, plan } of plans) {
    const created = plan.create.map((fields) => {
      const isOwnSeries = !!fields.repeatDays && !old.repeatDays && !!partOf(old).cutDay
      const uuid = isOwnSeries ? ownUuid(old.uuid, token) : partUuid(old.uuid, token, !!fields.repeatDays, plan.cutDay)
      const pendingChanges = isKnown && !isOwnSeries ? [pending] : undefined
      const { userId } = old
      return next.get(uuid) ?? newRecord({ userId, ...fields, id: nextId(), uuid, lastModified: at, pendingChanges })
    })
    for (const one of created) next.set(one.uuid, one)
    const changed = asStored({ ...replaced(old, plan.update, at), ...by(old) })
    next.set(old.uuid, changed)
    answer = created[0] ?? changed
  }
  return { events: withoutOverlaps([...next.values()]), answer }
}

/** Of edits of the same fields in a row only the last one counts, or the records would grow with each of them. */
function asSameEdit(last: PendingChange, next: PendingChange): PendingChange | undefined {
  const kindOf = ({ change, opened }: PendingChange) =>
    change.kind === 'edit' && !change.edit.following
      ? JSON.stringify([opened.uuid, change.edit.day, change.edit.scope, Object.keys(change.edit.fields).toSorted()])
      : undefined
  const isSame = kindOf(last) && kindOf(last) === kindOf(next)
  return isSame ? { ...last, change: next.change, at: next.at } : undefined
}

/** Each change once, in the newest form that any record has of it. */
function inOrderOf(events: Events): PendingChange[] {
  const byTime = (one: PendingChange, other: PendingChange) => one.at - other.at
  const all = events.flatMap(({ pendingChanges = [] }) => pendingChanges).toSorted(byTime)
  return [...new Map(all.map((one) => [one.token, one])).values()].toSorted(byTime)
}

/** The events with all changes that wait, on what the cloud has now. */
export function replayChanges(events: Events, nextId: () => number): Events {
  const inOrder = inOrderOf(events)
  if (!inOrder.length) return withoutOverlaps(events)
  const inCloud = events.flatMap(asInCloud)
  // Half of a change may be there already, and others may have gone on from it.
  const ownOf = (pending: PendingChange) => inCloud.filter((one) => isCreatedBy(one, pending))
  const others = inCloud.filter((one) => !inOrder.some((pending) => isCreatedBy(one, pending)))
  const after = inOrder.reduce<Events>((now, pending) => {
    const own = ownOf(pending)
    const next =
      applyPending(now, pending, nextId, own) ??
      (own.length ? undefined : applyPending(now, fromNext(pending, now), nextId))
    return next?.events ?? withoutOverlaps([...now, ...own])
  }, withoutOverlaps(others))
  return withoutOverlaps(after).map((one) => {
    const was = events.find(({ uuid }) => uuid === one.uuid)
    const now = was ? asStored({ ...one, id: was.id }) : one
    return was && isDeepStrictEqual(was, now) ? was : now
  })
}

/** What holds from an occurrence on that is gone by now holds from the next one on. */
function fromNext(pending: PendingChange, events: Events): PendingChange {
  const { change } = pending
  if (change.kind !== 'edit' || !change.edit.day || !pending.opened.repeatDays) return pending
  const { day, scope, following = {} } = change.edit
  const fields = scope === 'one' ? following : change.edit.fields
  if (!Object.keys(fields).length) return pending
  const next = events
    .filter((one) => isLive(one) && one.repeatDays)
    .flatMap((opened) => ({ opened, day: nextDayOf(opened, day) ?? '' }))
    .filter((one) => one.day)
    .toSorted((one, other) => one.day.localeCompare(other.day))[0]
  if (!next) return pending
  const times =
    fields.startTime === undefined ? {} : timeFields(occurrenceOn({ ...pending.opened, ...fields }, next.day))
  const edit = { day: next.day, scope: 'future', fields: { ...fields, ...times } } as const
  return { ...pending, opened: next.opened, change: { ...change, edit } }
}

/**
 * Each part ends where the next one was cut off, also by a part that is deleted but still in the cloud: another computer
 * may just have given the earlier one its old end back.
 */
function withoutOverlaps(events: Events): Events {
  const parts = events.filter((one) => one.repeatDays && (isLive(one) || one.localActionV2)).map(partOf)
  const ends = new Map(planOverlaps(parts).map(({ record, update }) => [record, update]))
  return events.map((one) => {
    if (!isLive(one) || !ends.has(one)) return one
    const pendingChanges = one.pendingChanges ?? (one.localActionV2 ? undefined : [])
    return asStored({ ...replaced(one, ends.get(one), one.lastModified), pendingChanges })
  })
}

/** As the cloud has it; nothing when it was made here. */
export function asInCloud(event: ScheduleRecord): ScheduleRecord[] {
  const { pendingChanges, ownChanges = [], replaced: values = {} } = event
  if (!pendingChanges) return [event]
  if (pendingChanges.some((one) => isCreatedBy(event, one))) return []
  const own = new Set(ownChanges)
  const before = ownChanges.map((name) => [name, values[name]?.value ?? undefined])
  const others = Object.entries(values).filter(([name]) => !own.has(name))
  return [
    asStored({
      ...event,
      ...Object.fromEntries(before),
      localActionV2: SCHEDULE_ACTION.DEFAULT,
      ownChanges: undefined,
      pendingChanges: undefined,
      replaced: others.length ? Object.fromEntries(others) : undefined,
    }),
  ]
}

/** Whether the cloud has more than what went up from here. */
export function isNews(cloud: ScheduleRecord, known: ScheduleRecord | undefined): boolean {
  if (!known) return true
  const before = fieldsOf(asInCloud(known)[0] ?? known)
  return Object.entries(cloud).some(
    ([name, value]) =>
      !BOOKKEEPING.includes(name) && JSON.stringify(value || null) !== JSON.stringify(before[name] || null),
  )
}

const BOOKKEEPING = 'id uuid userId lastModified syncTime localActionV2 cloudDay'.split(' ')

export const isCreatedBy = ({ uuid }: ScheduleRecord, { token }: PendingChange): boolean => uuid.endsWith(token)

function replaced(old: ScheduleRecord, update: EventPlan['update'], lastModified?: number): ScheduleRecord {
  if (!update) return asStored({ ...old, ...deletionOf(old) })
  // On a notebook's event a new remark would take the place of the subject.
  const title = 'summary' in update && !update.title ? { title: subjectOf(old) } : {}
  // A summary that repeats the old subject would pass for the remark.
  const isRenamed = !!update.title && !('summary' in update) && !old.sn && old.summary === old.title
  const remark = isRenamed ? { summary: remarkOf(old), desc: remarkOf(old) } : {}
  return changedRecord(old, { ...update, ...title, ...remark, ...(lastModified && { lastModified }) })
}

const isLive = ({ delFlag }: ScheduleRecord): boolean => delFlag === 0
