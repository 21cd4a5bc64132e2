/**
 * Random edits and deletions of events, by somebody who travels, against plain lists of the meetings that they should
 * leave. `SEED=7` repeats a run.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { Random } from '../../../dev/bench/random.ts'
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { daysBetween, endOfDay, localDay, localMinute, shiftDay, timeOn, weekday } from '../utils/local_days.ts'
import { timeZoneHere } from './event_clock.ts'
import { type EventEdit, type EventFields, timeFields } from './event_changes.ts'
import type { PartPlan } from './later_parts.ts'
import type { OpenedEvent } from './opened_event.ts'
import { occurrenceOn, ruleDaysOn } from './repeat_rule.ts'
import { onDay } from './schedule_days.ts'
import { planDeletion, planEdit } from './series_changes.ts'

const SEED = Number(process.env['SEED']) || Date.now() % 1e6
/** Both clock changes of New York lie in it. */
const DAYS = Array.from({ length: 300 }, (_, place) => shiftDay('2026-02-01', place))
const [FROM, TO] = [Date.UTC(2026, 1, 4), Date.UTC(2026, 10, 20)]
const NOW = Date.UTC(2026, 4, 20, 12)

interface Meeting {
  readonly start: number
  readonly title: string
}

function inZone<T>(zone: string, work: () => T): T {
  const here = timeZoneHere()
  vi.stubEnv('TZ', zone)
  const result = work()
  vi.stubEnv('TZ', here)
  return result
}

const inRule = (repeatDays: string, day: string) => repeatDays.split('_').includes(String(weekday(day)))

/** By hand and at the place where it was made, not by the rules under test. */
function meetingsOf(record: ScheduleRecord): Meeting[] {
  const { repeatDays, repeatStartTime = 0, repeatEndTime, startTime, title = '', timeZone = '' } = record
  if (!repeatDays) return [{ start: startTime, title }]
  return inZone(timeZone, () => {
    const [first, last] = [localDay(repeatStartTime), repeatEndTime ? localDay(repeatEndTime) : '9']
    const isOn = (day: string) => day === first || (day > first && day <= last && inRule(repeatDays, day))
    return DAYS.filter(isOn).map((day) => ({ start: timeOn(day, localMinute(startTime)), title }))
  })
}

const listed = (meetings: readonly Meeting[]) =>
  meetings
    .filter(({ start }) => FROM < start && start < TO)
    .map(({ start, title }) => `${new Date(start).toISOString()} ${title}`)
    .toSorted()

/** Where the rules place the records here; an event that lasts past midnight counts on its first day. */
function shown(records: readonly ScheduleRecord[]): string[] {
  const onOneDay = (day: string) =>
    records.filter(onDay(day)).flatMap((record) => {
      const starts = record.repeatDays
        ? ruleDaysOn(record, day).map((ruleDay) => occurrenceOn(record, ruleDay).start)
        : [record.startTime].filter((start) => localDay(start) === day)
      return starts.map((start) => ({ start, title: record.title ?? '' }))
    })
  return listed(DAYS.flatMap(onOneDay))
}

const originOf = ({ uuid }: ScheduleRecord) => uuid.split(' ')[0]

class Calendar {
  private readonly random: Random
  private lastId = 0
  records: ScheduleRecord[] = []

  constructor(seed: number) {
    this.random = new Random(seed)
  }

  /** One change; answers the meetings that should be there after it. */
  step(): Meeting[] {
    const old = this.records[this.random.below(this.records.length + 1)]
    const own = old ? meetingsOf(old) : []
    const opened = own[this.random.below(own.length)]
    if (!old || !opened || this.random.below(6) === 0) {
      if (this.records.length > 6) this.records = this.records.slice(1)
      this.records.push(this.make())
      return this.records.flatMap(meetingsOf)
    }
    const isPart = (one: ScheduleRecord) => originOf(one) === originOf(old) && !!old.repeatDays
    const parts = this.records.filter((one) => one !== old && isPart(one)).flatMap(meetingsOf)
    const others = this.records.filter((one) => one !== old && !isPart(one)).flatMap(meetingsOf)
    const changed = old.repeatDays ? this.changeSeries(old, own, opened, parts) : this.moveSingle(old, opened)
    return [...others, ...changed]
  }

  /** `parts`: the meetings of the other events that were made of this one. */
  private changeSeries(
    old: ScheduleRecord,
    own: readonly Meeting[],
    opened: Meeting,
    parts: readonly Meeting[],
  ): Meeting[] {
    const { start } = opened
    const [earlier, later] = [own.filter((one) => one.start < start), own.filter((one) => one.start > start)]
    const day = inZone(old.timeZone ?? '', () => localDay(start))
    const dayHere = localDay(start)
    const kinds = ['delete', 'delete future', 'rename', 'move', 'edit', 'rule', 'off'] as const
    // What the last three come to on later parts stands in the tests of the service.
    const kind = this.random.pick(parts.some((one) => one.start > start) ? kinds.slice(0, 4) : kinds)
    if (kind === 'delete' || kind === 'delete future') {
      const scope = kind === 'delete' ? 'one' : 'future'
      this.carryOut(planDeletion(this.open(old), { day, scope }))
      return scope === 'one'
        ? [...parts, ...earlier, ...later]
        : [...parts, ...earlier].filter((one) => one.start < start)
    }
    const title = this.title()
    const renamed = (one: Meeting) => (one.start > start && one.title === opened.title ? { ...one, title } : one)
    if (kind === 'rename') {
      this.edit(old, { day, scope: 'future', fields: { title } })
      return [...earlier, { ...opened, title }, ...[...later, ...parts].map(renamed)]
    }
    if (kind === 'move') {
      const moved = { title, start: timeOn(this.near(dayHere), this.minute()) }
      const following = this.random.below(2) ? { title } : undefined
      this.edit(old, { day, scope: 'one', fields: { title, ...this.times(moved) }, following })
      return [...earlier, moved, ...[...later, ...parts].map((one) => (following ? renamed(one) : one))]
    }
    // With another hour the series goes by the clock here from then on.
    const shift = daysBetween(day, dayHere)
    const rule = (old.repeatDays ?? '').split('_').map((code) => String(((Number(code) + shift + 13) % 7) + 1))
    const end = old.repeatEndTime ?? 0
    const lastOwn = end ? inZone(old.timeZone ?? '', () => localDay(end)) : '9'
    const last = end ? shiftDay(lastOwn, shift) : '9'
    const follow = (from: string, repeatDays: string, minute: string, name: string, until: string) =>
      DAYS.filter((one) => one >= from && inRule(repeatDays, one))
        .filter((one, place) => !place || one <= until)
        .map((one) => ({ start: timeOn(one, minute), title: name }))
    if (kind === 'edit') {
      const moved = { title, start: timeOn(dayHere, this.minute()) }
      this.edit(old, { day, scope: 'future', fields: { title, ...this.times(moved) } })
      const rest = follow(shiftDay(dayHere, 1), rule.join('_'), localMinute(moved.start), title, last)
      return [...parts, ...earlier, moved, ...rest.filter((one) => localDay(one.start) <= last)]
    }
    const repeatDays = kind === 'off' ? '' : this.rule(rule.toSorted().join('_'))
    this.edit(old, { day, scope: 'future', fields: { repeatDays } })
    const begun = own.filter((one) => one.start <= NOW)
    if (!repeatDays) return [...parts, ...(start <= NOW ? begun : [...earlier, opened])]
    // Other weekdays alone leave it the clock of its own place.
    const ownDays = repeatDays.split('_').map((code) => String(((Number(code) - shift + 13) % 7) + 1))
    const rest = inZone(old.timeZone ?? '', () => {
      const [today, minute] = [localDay(NOW), localMinute(start)]
      const open = timeOn(today, minute) > NOW ? today : shiftDay(today, 1)
      return follow(day > open ? day : open, ownDays.join('_'), minute, opened.title, lastOwn)
    })
    return [...parts, ...(start <= NOW ? begun : earlier), ...rest]
  }

  private moveSingle(old: ScheduleRecord, opened: Meeting): Meeting[] {
    const moved = { title: this.title(), start: timeOn(this.near(localDay(opened.start)), this.minute()) }
    this.edit(old, { scope: 'future', fields: { title: moved.title, ...this.times(moved) } })
    return [moved]
  }

  private edit(old: ScheduleRecord, edit: EventEdit): void {
    const plans = planEdit(this.open(old), edit, NOW)
    if (!plans.length) throw new Error('refused')
    this.carryOut(plans)
  }

  private open(old: ScheduleRecord): OpenedEvent {
    const parts = this.records
      .filter((record) => originOf(record) === originOf(old))
      .map((record) => ({ record, cutDay: record.uuid.split(' ')[1] ?? '' }))
    return { parts: old.repeatDays ? parts : [{ record: old, cutDay: '' }], opened: old }
  }

  private carryOut(plans: readonly PartPlan[]): void {
    for (const { record, plan } of plans) {
      const { create, update, cutDay = record.uuid.split(' ')[1] } = plan
      const made = create.map((one) => this.withId(one, `${originOf(record)} ${cutDay}`))
      const kept = update ? [{ ...record, ...update }] : []
      this.records = [...this.records.filter((one) => one !== record), ...kept, ...made]
    }
  }

  private make(): ScheduleRecord {
    const start = timeOn(this.random.pick(DAYS.slice(20, -60)), this.minute())
    const fields = { title: this.title(), configTime: true, ...this.times({ start }) }
    if (this.random.below(4) === 0) return this.withId(fields)
    const end = endOfDay(timeOn(this.near(shiftDay(localDay(start), 60))))
    const repeatEndTime = this.random.below(2) ? end : 0
    return this.withId({ ...fields, repeatDays: this.rule(), repeatStartTime: start, repeatEndTime })
  }

  private rule(old?: string): string {
    const rule = [1, 2, 3, 4, 5, 6, 7].filter(() => this.random.below(3) === 0).join('_')
    return rule && rule !== old ? rule : this.rule(old)
  }

  /** The uuid: of which event it was made, at which day, and a number of its own. */
  private withId = (fields: EventFields, origin?: string): ScheduleRecord => {
    this.lastId += 1
    return { ...fields, id: this.lastId, uuid: `${origin ?? `${this.lastId} `} ${this.lastId}`, delFlag: 0 }
  }
  private times = ({ start }: { start: number }) => timeFields({ start, end: start + 3_600_000 })
  private near = (day: string) => shiftDay(day, this.random.pick([-12, -3, -2, -1, 1, 2, 3, 12]))
  private title = () => `会${this.random.below(1e6)}`
  private minute = () => this.random.pick(['00:30', '08:30', '12:30', '19:30', '23:30'])
}

afterEach(() => vi.unstubAllEnvs())

test.each([
  ['at home', ['Asia/Shanghai']],
  ['where the clocks change', ['America/New_York']],
  ['on a journey', ['Asia/Shanghai', 'America/New_York', 'UTC', 'Pacific/Kiritimati']],
])(`%s (seed ${SEED})`, (_case, zones) => {
  for (let walk = 0; walk < 10; walk++) {
    const calendar = new Calendar(SEED + walk)
    for (let step = 0; step < 40; step++) {
      vi.stubEnv('TZ', zones[Math.floor(step / 5) % zones.length])
      const expected = listed(calendar.step())
      expect(shown(calendar.records), `seed ${SEED + walk}, step ${step}`).toEqual(expected)
    }
  }
})
