/** What people expect of a weekly meeting that is changed on several devices without a network. */
import type { ScheduleRecord } from '../../base/model/schedule_model.ts'
import { isRuleDay, occurrenceOn, ruleDaysOn } from '../../base/schedule/repeat_rule.ts'
import { onDay } from '../../base/schedule/schedule_days.ts'
import { localDay, shiftDay } from '../../base/utils/local_days.ts'

const DAY_MS = 86_400_000
const WEEK_MS = 7 * DAY_MS
const WEEKS = Array.from({ length: 8 }, (_, week) => week)
const FIELDS = ['title', 'start', 'links'] as const
type Field = (typeof FIELDS)[number]

export interface Meeting {
  readonly event: ScheduleRecord
  /** By the clock of its series. */
  readonly day: string
  /** Changes move it by less than a week, so it tells which meeting this is. */
  readonly week: number
  readonly start: number
  readonly title: string
  readonly links: string
}

/** Whatever the calendar here draws of the weeks that begin with `first`, as long as they are to come. */
export function meetingsOf(events: readonly ScheduleRecord[], first: number): Meeting[] {
  const from = localDay(first - 3 * DAY_MS)
  const days = Array.from({ length: 7 * WEEKS.length + 3 }, (_, place) => shiftDay(from, place))
  const meetings = days.flatMap((here) =>
    events.filter(onDay(here)).flatMap((event): Meeting[] => {
      const { title = '', extInfo: links = '', startTime, repeatDays } = event
      const ownDays = repeatDays
        ? ruleDaysOn(event, here).filter((day) => isRuleDay(repeatDays, day))
        : [here].filter((day) => day === localDay(startTime))
      return ownDays.map((day) => {
        const start = repeatDays ? occurrenceOn(event, day).start : startTime
        return { event, day, start, week: Math.floor((start - first + 1.5 * DAY_MS) / WEEK_MS), title, links }
      })
    }),
  )
  return meetings.filter(({ week }) => WEEKS.includes(week))
}

export const textOf = ({ week, start, title, links }: Meeting): string =>
  `${week}: ${new Date(start).toISOString().slice(0, 16)} ${title} ${links}`

export class ExpectedMeetings {
  /** What all devices showed when they last were in line. */
  private readonly before: readonly Meeting[]
  private readonly zones: readonly string[]
  private readonly deleted = new Set<number>()
  /** By device: the weeks behind the last day that it has set. */
  private readonly ended = new Map<string, Set<number>>()
  /** By week and field: what each device has put there last. */
  private readonly written = new Map<string, Map<string, readonly unknown[]>>()

  constructor(before: readonly Meeting[], zones: readonly string[]) {
    this.before = before
    this.zones = zones
  }

  delete(meetings: readonly Meeting[]): void {
    for (const { week } of meetings) this.deleted.add(week)
  }

  end(device: string, meetings: readonly Meeting[]): void {
    this.ended.set(device, new Set([...(this.ended.get(device) ?? []), ...meetings.map(({ week }) => week)]))
  }

  /** Several values when a person would not mind which. */
  write(device: string, { week }: Meeting, field: Field, ...values: readonly unknown[]): void {
    const key = `${week} ${field}`
    this.written.set(key, new Map(this.written.get(key)).set(device, values))
  }

  /** The notebook renames a record, over which a change may be on its way already. */
  renameInCloud(meeting: Meeting, title: string): void {
    const before = this.before.find(({ week }) => week === meeting.week)?.title
    this.write('notebook', meeting, 'title', title, before, ...this.valuesOf(meeting.week, 'title'))
  }

  faultsIn(shown: readonly Meeting[]): string[] {
    return WEEKS.flatMap((week) => {
      const old = this.before.find((one) => one.week === week)
      const found = shown.filter((one) => one.week === week)
      const [now] = found
      const texts = found.map(textOf).join(', ')
      const presence = old ? this.presenceOf(week) : 'gone'
      if (presence === 'gone' && now) return `has come back: ${texts}`
      if (presence === 'there' && !now) return `week ${week} is gone`
      if (found.length > 1) return `is there twice: ${texts}`
      return old && now && presence === 'there'
        ? FIELDS.filter((field) => !this.isExpected(field, old, now)).map((one) => `${one} of ${texts}`)
        : []
    })
  }

  private presenceOf(week: number): 'there' | 'gone' | 'any' {
    if (this.deleted.has(week)) return 'gone'
    const ends = [...this.ended.values()]
    const count = ends.filter((weeks) => weeks.has(week)).length
    if (!count) return 'there'
    // One that was moved elsewhere is an event of its own.
    return count === ends.length && !this.written.has(`${week} start`) ? 'gone' : 'any'
  }

  private isExpected(field: Field, old: Meeting, now: Meeting): boolean {
    const values = this.valuesOf(now.week, field)
    if ((values.length ? values : [old[field]]).includes(now[field])) return true
    if (values.length < 2 || field === 'title') return false
    return field === 'links' ? areAllIn(now.links, values as string[]) : this.isJoined(values as number[], now.start)
  }

  /** One has set the day, and the other one the hour. */
  private isJoined(starts: readonly number[], start: number): boolean {
    return this.zones.some((timeZone) => {
      const [day = '', hour = ''] = new Date(start).toLocaleString('sv', { timeZone }).split(' ')
      const texts = starts.map((one) => new Date(one).toLocaleString('sv', { timeZone }))
      return texts.some((one) => one.startsWith(day)) && texts.some((one) => one.endsWith(hour))
    })
  }

  private valuesOf = (week: number, field: Field): unknown[] =>
    [...(this.written.get(`${week} ${field}`)?.values() ?? [])].flat()
}

/** Whoever was first. */
const areAllIn = (links: string, lists: readonly string[]): boolean => {
  const all = lists.flatMap((list) => JSON.parse(list) as unknown[])
  const found = JSON.parse(links || '[]') as unknown[]
  return found.length === all.length && all.every((one) => found.includes(one))
}
