/** Random edits and deletions of events, against plain lists of the days that they should leave. `SEED=7` repeats a run. */
import { afterEach, expect, test, vi } from 'vitest'
import { Random } from '../../../dev/bench/random.ts'
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { endOfDay, localDay, localMinute, middayOf, shiftDay, timeOn, weekday } from '../utils/local_days.ts'
import { type EventEdit, type EventFields, planEventDeletion, planEventEdit, timeFields } from './event_changes.ts'
import { occurrenceOn } from './repeat_rule.ts'
import { onDay } from './schedule_days.ts'

const SEED = Number(process.env['SEED']) || Date.now() % 1e6
/** Both clock changes of New York lie in it. */
const DAYS = Array.from({ length: 300 }, (_, place) => shiftDay('2026-02-01', place))
const NOW_DAY = '2026-05-20'

interface Meeting {
  readonly day: string
  readonly minute: string
  readonly title: string
}

/** By hand, not by the rules under test: whoever reads a calendar counts so. */
function meetingsOf(record: ScheduleRecord): Meeting[] {
  const { repeatDays, repeatStartTime = 0, repeatEndTime, startTime, title = '' } = record
  const [first, last] = [
    localDay(repeatDays ? repeatStartTime : startTime),
    repeatEndTime ? localDay(repeatEndTime) : '9',
  ]
  const isOn = (day: string) => day === first || (!!repeatDays && day > first && day <= last && inRule(repeatDays, day))
  return DAYS.filter(isOn).map((day) => ({ day, minute: localMinute(startTime), title }))
}

const inRule = (repeatDays: string, day: string) => repeatDays.split('_').includes(String(weekday(middayOf(day))))
const sorted = (meetings: readonly Meeting[]) =>
  meetings.map(({ day, minute, title }) => `${day} ${minute} ${title}`).toSorted()
/** Where the rules place the records; an event that lasts past midnight counts on its first day. */
const shown = (records: readonly ScheduleRecord[]) =>
  sorted(
    DAYS.flatMap((day) =>
      records.filter(onDay(day)).flatMap((record) => {
        const { start } = record.repeatDays ? occurrenceOn(record, day) : { start: record.startTime }
        return localDay(start) === day ? [{ day, minute: localMinute(start), title: record.title ?? '' }] : []
      }),
    ),
  )

class Calendar {
  private readonly random: Random
  private readonly now = timeOn(NOW_DAY, '12:00')
  private lastId = 0
  records: ScheduleRecord[] = []

  constructor(seed: number) {
    this.random = new Random(seed)
  }

  /** One change; answers the meetings that should be there after it. */
  step(): Meeting[] {
    const before = this.records.flatMap(meetingsOf)
    const old = this.records[this.random.below(this.records.length + 1)]
    const own = old ? meetingsOf(old) : []
    const opened = own[this.random.below(own.length)]
    if (!old || !opened || this.records.length > 12 * this.random.next()) {
      if (old && this.records.length > 6) {
        this.records = this.records.filter((one) => one !== old)
        return this.records.flatMap(meetingsOf)
      }
      const made = this.make()
      this.records.push(made)
      return [...before, ...meetingsOf(made)]
    }
    const others = this.records.filter((one) => one !== old)
    const left = old.repeatDays ? this.changeSeries(old, own, opened) : this.moveSingle(old, opened)
    return [...others.flatMap(meetingsOf), ...left]
  }

  private changeSeries(old: ScheduleRecord, own: readonly Meeting[], opened: Meeting): Meeting[] {
    const { day } = opened
    const [earlier, later] = [own.filter((one) => one.day < day), own.filter((one) => one.day > day)]
    const kind = this.random.pick(['delete', 'delete future', 'move', 'edit', 'rule', 'off'] as const)
    if (kind.startsWith('delete')) {
      const scope = kind === 'delete' ? 'one' : 'future'
      this.carryOut(old, planEventDeletion(old, { day, scope }))
      return scope === 'one' ? [...earlier, ...later] : earlier
    }
    const moved = { ...opened, ...this.words(), day: kind === 'move' ? this.near(day) : day }
    const content = { title: moved.title, ...this.times(moved) }
    if (kind === 'move') {
      this.edit(old, { day, scope: 'one', fields: content })
      return [...earlier, moved, ...later]
    }
    if (kind === 'edit') {
      this.edit(old, { day, scope: 'future', fields: content })
      return [...earlier, ...[opened, ...later].map((one) => ({ ...moved, day: one.day }))]
    }
    // What has begun stays; the rest follows the new rule.
    const open = this.now < timeOn(NOW_DAY, opened.minute) ? NOW_DAY : shiftDay(NOW_DAY, 1)
    const from = day < open ? open : day
    const kept = own.filter((one) => one.day < from)
    const repeatDays = kind === 'off' ? '' : this.rule(old.repeatDays)
    this.edit(old, { day, scope: 'future', fields: { repeatDays } })
    if (!repeatDays) return day < open ? kept : [...kept, opened]
    const days = DAYS.filter((one) => one >= from && inRule(repeatDays, one))
    const last = old.repeatEndTime ? localDay(old.repeatEndTime) : '9'
    return [...kept, ...days.filter((one, place) => !place || one <= last).map((one) => ({ ...opened, day: one }))]
  }

  private moveSingle(old: ScheduleRecord, opened: Meeting): Meeting[] {
    const moved = { ...this.words(), day: this.near(opened.day) }
    this.edit(old, { scope: 'future', fields: { title: moved.title, ...this.times(moved) } })
    return [moved]
  }

  private edit(old: ScheduleRecord, edit: EventEdit): void {
    const plan = planEventEdit(old, edit, this.now)
    if (!plan) throw new Error('refused')
    this.carryOut(old, plan)
  }

  private carryOut(old: ScheduleRecord, { create, update }: ReturnType<typeof planEventDeletion>): void {
    const kept = update ? [{ ...old, ...update }] : []
    this.records = [
      ...this.records.filter((one) => one !== old),
      ...kept,
      ...create.map((fields) => this.withId(fields)),
    ]
  }

  private make(): ScheduleRecord {
    const meeting = { ...this.words(), day: this.random.pick(DAYS.slice(20, -60)) }
    const fields = { title: meeting.title, configTime: true, ...this.times(meeting) }
    if (this.random.below(4) === 0) return this.withId(fields)
    const end = endOfDay(timeOn(this.near(shiftDay(meeting.day, 60))))
    const repeatEndTime = this.random.below(2) ? end : 0
    return this.withId({ ...fields, repeatDays: this.rule(), repeatStartTime: fields.startTime, repeatEndTime })
  }

  private times({ day, minute }: { day: string; minute: string }) {
    const start = timeOn(day, minute)
    return timeFields({ start, end: start + 3_600_000 })
  }

  private rule(old?: string): string {
    const rule = [1, 2, 3, 4, 5, 6, 7].filter(() => this.random.below(3) === 0).join('_')
    return rule && rule !== old ? rule : this.rule(old)
  }

  private withId = (fields: EventFields): ScheduleRecord => ({
    ...fields,
    id: (this.lastId += 1),
    uuid: String(this.lastId),
    delFlag: 0,
  })
  private near = (day: string) => shiftDay(day, this.random.pick([-12, -3, -2, -1, 1, 2, 3, 12]))
  private words = () => ({
    title: `会${this.random.below(1e6)}`,
    minute: `${String(this.random.pick([0, 8, 12, 19, 23])).padStart(2, '0')}:30`,
  })
}

afterEach(() => vi.unstubAllEnvs())

test.each(['Asia/Shanghai', 'America/New_York'])(`in %s (seed ${SEED})`, (zone) => {
  vi.stubEnv('TZ', zone)
  for (let walk = 0; walk < 20; walk++) {
    const calendar = new Calendar(SEED + walk)
    for (let step = 0; step < 40; step++) {
      const expected = sorted(calendar.step())
      expect(shown(calendar.records), `seed ${SEED + walk}, step ${step}`).toEqual(expected)
    }
  }
})
