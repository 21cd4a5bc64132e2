/**
 * One weekly meeting on two computers. A form or a question to delete stays open on one of them while the series changes,
 * there or on the other one. Both then have to show the meetings that people count on, each of them once.
 */
import { type EventChange, type EventDeletion, timeFields } from '../../base/schedule/event_changes.ts'
import { isRuleDay, occurrenceOn } from '../../base/schedule/repeat_rule.ts'
import { onDay } from '../../base/schedule/schedule_days.ts'
import { localDay, localMinute, shiftDay, timeOn, weekday } from '../../base/utils/local_days.ts'
import { RandomWalk, takeWalk, type WalkOutcome } from './random_walk.ts'
import type { SyncDevice } from './sync_device.ts'

interface Meeting {
  readonly week: number
  readonly day: string
  readonly minute: string
  readonly title: string
  /** Moved to another day, it is an event of its own. */
  readonly isSingle?: boolean
}

/** What somebody has clicked on, as it was then. */
interface Opened {
  readonly event: { readonly id: number; readonly uuid: string }
  readonly meeting: Meeting
}

const WEEKS = Array.from({ length: 9 }, (_, week) => week)
const SCOPES = ['one', 'one', 'future'] as const
const EDITS = ['rename', 'rename', 'retime', 'move', 'move and rename'] as const

export const runRandomSeries = (seed: number): Promise<WalkOutcome> => takeWalk(seed, SeriesWalk, 12)

class SeriesWalk extends RandomWalk {
  private readonly first = shiftDay(localDay(Date.now()), 14)
  private meetings: readonly Meeting[] = []

  protected async step(): Promise<void> {
    const device = this.random.pick(this.devices)
    if (this.meetings.length < 3) await this.announce(device)
    const opened = await this.open(device)
    for (let count = this.random.below(3); count > 0 && this.meetings.length; count--) {
      const other = this.random.pick(this.devices)
      const fresh = await this.open(other)
      if (this.random.below(8)) await this.change(other, fresh)
      else await this.delete(other, fresh, 'all')
    }
    await this.change(device, opened)
    await this.judge()
  }

  protected async sync(device: SyncDevice): Promise<string> {
    return (await device.sync({ event: 'calendar' })).lastSyncError || 'ok'
  }

  protected async show(device: SyncDevice): Promise<string[]> {
    return (await this.entriesOf(device)).map(textOf)
  }

  protected async judge(): Promise<void> {
    const expected = this.meetings.map(textOf)
    for (const device of this.devices) {
      const shown = await this.show(device)
      const gone = expected.filter((one) => !shown.includes(one)).map((one) => `${one} is gone`)
      const more = shown.filter((one) => !expected.includes(one)).map((one) => `${one} is too much`)
      this.faults.push(...[...gone, ...more].map((one) => `${this.nameOf(device)}: ${one}`))
    }
  }

  private async announce(device: SyncDevice): Promise<void> {
    for (const { id, uuid } of await device.ask('/schedule/getScheduleList'))
      await device.ask('/schedule/deleteSchedule', { id, uuid })
    const [title, times] = [this.title(), timesOn(this.first, '10:00')]
    const repeatDays = String(weekday(localDay(times.startTime)))
    const repeat = { repeatDays, repeatStartTime: times.startTime, repeatEndTime: 0 }
    await this.send(device, { kind: 'create', fields: { title, configTime: true, ...times, ...repeat } })
    this.meetings = WEEKS.map((week) => ({ week, day: this.dayOf(week), minute: '10:00', title }))
    this.tell(device, `begins ${title}`)
  }

  private async open(device: SyncDevice): Promise<Opened> {
    const meeting = this.random.pick(this.meetings)
    const entries = await this.entriesOf(device)
    const { id, uuid } = entries.find((entry) => textOf(entry) === textOf(meeting)) ?? { id: 0, uuid: '' }
    this.tell(device, `opens ${textOf(meeting)}`)
    return { event: { id, uuid }, meeting }
  }

  private change(device: SyncDevice, opened: Opened): Promise<void> {
    return this.random.below(2) ? this.edit(device, opened) : this.delete(device, opened)
  }

  private async delete(
    device: SyncDevice,
    { event, meeting }: Opened,
    wanted: EventDeletion['scope'] = this.random.pick(SCOPES),
  ): Promise<void> {
    const { week, isSingle } = meeting
    const scope = isSingle ? 'all' : wanted
    this.tell(device, `deletes ${scope} of ${textOf(meeting)}`)
    const isOne = scope === 'one' || isSingle
    this.meetings = this.meetings.filter((one) => (isOne ? one.week !== week : scope === 'future' && one.week < week))
    await this.send(device, { kind: 'delete', event, deletion: { day: this.dayOf(week), scope } })
  }

  private async edit(device: SyncDevice, { event, meeting }: Opened): Promise<void> {
    const what = this.random.pick(EDITS)
    this.tell(device, `${what} ${textOf(meeting)}`)
    const day = this.dayOf(meeting.week)
    const words = what.includes('rename') ? { title: this.title() } : {}
    const moved = what.includes('move') ? { day: shiftDay(day, 1 + this.random.below(3)), isSingle: true } : {}
    // An hour that the form shows already is no change.
    const hours = ['09:00', '11:30', '16:00'].filter((one) => one !== meeting.minute)
    const timed = what === 'retime' ? { minute: this.random.pick(hours) } : {}
    const place = { day: meeting.day, minute: meeting.minute, ...moved, ...timed }
    const fields = { ...words, ...((moved.day || timed.minute) && timesOn(place.day, place.minute)) }
    const times = timesOn(meeting.day, meeting.minute)
    const shown = { start: times.startTime, end: times.endTime }
    const edit = moved.day
      ? ({ day, scope: 'one', shown, fields, following: words } as const)
      : ({ day, scope: 'future', shown, fields } as const)
    const old = this.meetings.find(({ week }) => week === meeting.week)
    const isTaken = await this.send(device, { kind: 'edit', event, edit })
    if (isTaken !== !!old) this.faults.push(`${textOf(meeting)} was ${isTaken ? 'changed' : 'refused'}`)
    this.meetings = this.meetings.map((one) => {
      if (one === old) return { ...one, ...words, ...timed, ...moved }
      if (!old || meeting.isSingle || one.week < meeting.week) return one
      return { ...one, ...(one.title === old.title && words), ...(one.minute === old.minute && timed) }
    })
  }

  /** What the calendar draws of these weeks, as long as they are to come. */
  private async entriesOf(device: SyncDevice) {
    const records = await device.ask('/schedule/getScheduleList')
    const days = Array.from({ length: 7 * WEEKS.length }, (_, place) => shiftDay(this.first, place))
    return days.flatMap((day) =>
      records.filter(onDay(day)).flatMap((record) => {
        const { uuid, id, title = '', repeatDays } = record
        if (repeatDays && !isRuleDay(repeatDays, day)) return []
        return { uuid, id, day, title, minute: localMinute(occurrenceOn(record, day).start) }
      }),
    )
  }

  private async send(device: SyncDevice, change: EventChange): Promise<boolean> {
    const { code } = await device.core.call('/schedule/applyChange', { changeJson: JSON.stringify(change) })
    for (const one of [device, this.otherThan(device)]) await this.sync(one)
    return code === 200
  }

  private dayOf = (week: number): string => shiftDay(this.first, 7 * week)
  private title = (): string => `会${this.random.below(1000)}`
}

const timesOn = (day: string, minute: string) =>
  timeFields({ start: timeOn(day, minute), end: timeOn(day, minute) + 3_600_000 })
const textOf = ({ day, minute, title }: Pick<Meeting, 'day' | 'minute' | 'title'>): string =>
  `${day} ${minute} ${title}`
