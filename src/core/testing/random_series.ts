/**
 * One weekly meeting on two computers. A form or a question to delete stays open on one of them while the series changes,
 * there or on the other one. Both then have to show the meetings that people count on, each of them once.
 */
import { Random } from '../../../dev/bench/random.ts'
import { startCloud } from '../../../dev/cloud/cloud.ts'
import { type EventChange, type EventDeletion, timeFields } from '../../base/schedule/event_changes.ts'
import { occurrenceOn } from '../../base/schedule/repeat_rule.ts'
import { onDay } from '../../base/schedule/schedule_days.ts'
import { localDay, localMinute, shiftDay, timeOn, weekday } from '../../base/utils/local_days.ts'
import type { PlannerOutcome } from './random_planner.ts'
import { SyncDevice } from './sync_device.ts'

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
  /** Of the record that holds it. */
  readonly firstWeek: number
}

const WEEKS = Array.from({ length: 9 }, (_, week) => week)
const SCOPES = ['one', 'one', 'future'] as const
const EDITS = ['rename', 'rename', 'retime', 'move', 'move and rename'] as const

/** Ends with the first step after which a computer shows something else. */
export async function runRandomSeries(seed: number, steps = 12): Promise<PlannerOutcome> {
  const cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  const devices = await Promise.all([SyncDevice.open(cloud, userId), SyncDevice.open(cloud, userId)])
  const walk = new SeriesWalk(new Random(seed), devices)
  try {
    for (let step = 1; ; step++) {
      await walk.step()
      const { faults, story } = walk
      const shown = await Promise.all(devices.map((device) => walk.shownOn(device)))
      for (const [place, texts] of shown.entries()) {
        const expected = walk.expected()
        faults.push(...expected.filter((one) => !texts.includes(one)).map((one) => `${'AB'[place]}: ${one} is gone`))
        faults.push(
          ...texts.filter((one) => !expected.includes(one)).map((one) => `${'AB'[place]}: ${one} is too much`),
        )
      }
      if (faults.length || step === steps) return { shown, faults, story, isSettled: true }
    }
  } finally {
    await Promise.all(devices.map((device) => device.close()))
    await cloud.close()
  }
}

class SeriesWalk {
  readonly story: string[] = []
  readonly faults: string[] = []
  private readonly random: Random
  private readonly devices: readonly SyncDevice[]
  private readonly first = shiftDay(localDay(Date.now()), 14)
  private meetings: readonly Meeting[] = []

  constructor(random: Random, devices: readonly SyncDevice[]) {
    this.random = random
    this.devices = devices
  }

  async step(): Promise<void> {
    const device = this.random.pick(this.devices)
    if (this.meetings.length < 3) await this.begin(device)
    const opened = await this.open(device)
    for (let count = this.random.below(3); count > 0 && this.meetings.length; count--) {
      const other = this.random.pick(this.devices)
      const fresh = await this.open(other)
      if (this.random.below(8)) await this.change(other, fresh)
      else await this.delete(other, fresh, 'all')
    }
    await this.change(device, opened)
  }

  expected = (): string[] => this.meetings.map(textOf)

  shownOn = async (device: SyncDevice): Promise<string[]> => (await this.entriesOf(device)).map(textOf)

  private async begin(device: SyncDevice): Promise<void> {
    for (const { id, uuid } of await device.ask('/schedule/getScheduleList'))
      await device.ask('/schedule/deleteSchedule', { id, uuid })
    const [title, times] = [this.title(), timesOn(this.first, '10:00')]
    const repeatDays = String(weekday(new Date(times.startTime)))
    const repeat = { repeatDays, repeatStartTime: times.startTime, repeatEndTime: 0 }
    await this.send(device, { kind: 'create', fields: { title, configTime: true, ...times, ...repeat } })
    this.meetings = WEEKS.map((week) => ({ week, day: this.dayOf(week), minute: '10:00', title }))
    this.tell(device, 'begins', title)
  }

  private async open(device: SyncDevice): Promise<Opened> {
    const meeting = this.random.pick(this.meetings)
    const entries = await this.entriesOf(device)
    const { id, uuid } = entries.find((entry) => textOf(entry) === textOf(meeting)) ?? { id: 0, uuid: '' }
    const days = entries.filter((entry) => entry.uuid === uuid).map(({ day }) => day)
    this.tell(device, 'opens', textOf(meeting))
    return { event: { id, uuid }, meeting, firstWeek: WEEKS.findIndex((week) => days.includes(this.dayOf(week))) }
  }

  private change(device: SyncDevice, opened: Opened): Promise<void> {
    return this.random.below(2) ? this.edit(device, opened) : this.delete(device, opened)
  }

  private async delete(
    device: SyncDevice,
    { event, meeting, firstWeek }: Opened,
    wanted: EventDeletion['scope'] = this.random.pick(SCOPES),
  ): Promise<void> {
    const { week, isSingle } = meeting
    const scope = isSingle ? 'all' : wanted
    this.tell(device, `deletes ${scope} of`, textOf(meeting))
    const from = scope === 'all' ? firstWeek : week
    const isOne = scope === 'one' || isSingle
    this.meetings = this.meetings.filter((one) => (isOne ? one.week !== week : one.week < from))
    await this.send(device, { kind: 'delete', event, deletion: { day: this.dayOf(week), scope } })
  }

  private async edit(device: SyncDevice, { event, meeting }: Opened): Promise<void> {
    const what = this.random.pick(EDITS)
    this.tell(device, what, textOf(meeting))
    const day = this.dayOf(meeting.week)
    const words = what.includes('rename') ? { title: this.title() } : {}
    const moved = what.includes('move') ? { day: shiftDay(day, 1 + this.random.below(3)), isSingle: true } : {}
    const timed = what === 'retime' ? { minute: this.random.pick(['09:00', '11:30', '16:00']) } : {}
    const place = { day: meeting.day, minute: meeting.minute, ...moved, ...timed }
    const fields = { ...words, ...((moved.day || timed.minute) && timesOn(place.day, place.minute)) }
    const edit = moved.day
      ? ({ day, scope: 'one', fields, following: words } as const)
      : ({ day, scope: 'future', fields } as const)
    const old = this.meetings.find(({ week }) => week === meeting.week)
    const isTaken = await this.send(device, { kind: 'edit', event, edit })
    if (isTaken !== !!old) this.faults.push(`${textOf(meeting)} was ${isTaken ? 'changed' : 'refused'}`)
    this.meetings = this.meetings.map((one) => {
      if (one === old) return { ...one, ...words, ...((moved.day || timed.minute) && place), ...moved }
      if (!old || meeting.isSingle || one.week < meeting.week) return one
      return { ...one, ...(one.title === old.title && words), ...(one.minute === old.minute && timed) }
    })
  }

  /** What the calendar shows of these weeks. */
  private async entriesOf(device: SyncDevice) {
    const records = await device.ask('/schedule/getScheduleList')
    const days = Array.from({ length: 7 * WEEKS.length }, (_, place) => shiftDay(this.first, place))
    return days.flatMap((day) =>
      records.filter(onDay(day)).map((record) => {
        const { uuid, id, title = '' } = record
        return { uuid, id, day, title, minute: localMinute(occurrenceOn(record, day).start) }
      }),
    )
  }

  private async send(device: SyncDevice, change: EventChange): Promise<boolean> {
    const { code } = await device.core.call('/schedule/applyChange', { changeJson: JSON.stringify(change) })
    const others = this.devices.filter((one) => one !== device)
    for (const one of [device, ...others]) await one.sync({ event: 'calendar' })
    return code === 200
  }

  private tell(device: SyncDevice, what: string, meeting: string): void {
    this.story.push(`${'AB'[this.devices.indexOf(device)]} ${what} ${meeting}`)
  }

  private dayOf = (week: number): string => shiftDay(this.first, 7 * week)
  private title = (): string => `会${this.random.below(1000)}`
}

const timesOn = (day: string, minute: string) =>
  timeFields({ start: timeOn(day, minute), end: timeOn(day, minute) + 3_600_000 })
const textOf = ({ day, minute, title }: Pick<Meeting, 'day' | 'minute' | 'title'>): string =>
  `${day} ${minute} ${title}`
