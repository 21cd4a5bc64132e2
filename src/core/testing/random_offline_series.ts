/**
 * A weekly meeting on two computers that are without a network for some changes each, while a notebook renames it, the
 * cloud fails and people travel. In the end both have to show each meeting where a person would expect it, once. All
 * runs in this process, with its clock and time zone, so only one walk at a time.
 */
import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { mock } from 'node:test'
import { Random } from '../../../dev/bench/random.ts'
import { Calendar } from '../../../dev/cloud/planner/calendar.ts'
import { Faults } from '../../../dev/cloud/server/faults.ts'
import type { Push } from '../../../dev/cloud/server/push.ts'
import { Store } from '../../../dev/cloud/server/store.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import type { ScheduleRecord } from '../../base/model/schedule_model.ts'
import { type EventChange, type EventEdit, timeFields } from '../../base/schedule/event_changes.ts'
import { endOfRuleDay } from '../../base/schedule/repeat_rule.ts'
import { localDay, shiftDay, timeOn } from '../../base/utils/local_days.ts'
import { UserContext } from '../platform/runtime/user_context.ts'
import { CalendarCopy, cloudInProcess } from './calendar_copy.ts'
import { ExpectedMeetings, type Meeting, meetingsOf, textOf } from './expected_meetings.ts'
import type { WalkOption, WalkOutcome } from './random_walk.ts'

const USER = 'u1'
const HOME = 'Asia/Shanghai'
const ABROAD = ['America/New_York', 'Pacific/Auckland', 'UTC']
const DAY_MS = 86_400_000
const HOUR_MS = 3_600_000
/** A Tuesday, 10:00 at home. No clocks change in the weeks from then on. */
const FIRST = Date.UTC(2026, 5, 2, 2)
const ROUNDS = 4
/**
 * saveRepeatSchedule stands twice, so a random pick hits it in two of six cases.
 */
const PATHS =
  'getUserAllSchedule getUserDaySchedule synUserSchedule getRepeatScheduleList saveRepeatSchedule saveRepeatSchedule'.split(
    ' ',
  )
const FAULTS = [{ cut: 'before' }, { cut: 'after' }, { code: 500 }, { body: '{"code":200}' }] as const
/**
 * Repeated entries are weights: two of the ten are a delete, two a rename and two a move, the
 * others one each.
 */
const KINDS = ['delete', 'delete', 'delete later', 'rename', 'rename', 'link', 'retime', 'move', 'move', 'end'] as const

export async function runOfflineSeries(seed: number, options: readonly WalkOption[] = []): Promise<WalkOutcome> {
  UserContext.getInstance().userId = USER
  process.env['TZ'] = HOME
  // Only Date is faked, so real timers and promises go on as usual. Time moves only through pass:
  // at most 23 calls a round, 92 in four rounds, which is under eight hours. The walk therefore
  // ends long before the first meeting.
  mock.timers.enable({ apis: ['Date'], now: FIRST - 14 * DAY_MS })
  const folder = await mkdtemp(join(tmpdir(), 'cloud-'))
  const walk = new OfflineWalk(seed, options, folder)
  try {
    return await walk.run()
  } catch (cause) {
    // The story becomes the message, so a walk that throws still tells which steps led there, with
    // the first error as its cause.
    throw new Error(walk.story.join('\n'), { cause })
  } finally {
    await removeFolder(folder)
    mock.timers.reset()
  }
}

/**
 * Each change is carried out on a device and also noted in expected. After both devices have
 * settled, expected judges what they show. Every random choice comes from the one seeded
 * generator.
 */
class OfflineWalk {
  readonly story: string[] = []
  private readonly random: Random
  private readonly options: readonly WalkOption[]
  private readonly faults = new Faults()
  private readonly store: Store
  private readonly calendar: Calendar
  private devices: readonly CalendarCopy[] = []
  /**
   * Shared by titles and links, so no value is written twice and an old one can't pass for a new
   * one.
   */
  private lastName = 0
  private settled: readonly Meeting[] = []
  private expected = new ExpectedMeetings([], [])

  constructor(seed: number, options: readonly WalkOption[], folder: string) {
    this.random = new Random(seed)
    this.options = options
    this.store = new Store(folder)
    // The calendar's notices go nowhere here, so the walk calls syncEvents itself where a device
    // has to hear of something.
    this.calendar = new Calendar(this.store, { changed: () => undefined } as unknown as Push)
  }

  /**
   * Ends at the first round that does not settle or has faults, and then returns what both devices
   * show. The devices are closed in either case, also when a step throws.
   */
  async run(): Promise<WalkOutcome> {
    const cloud = cloudInProcess(this.calendar, this.faults, USER)
    this.devices = await Promise.all([1, 2].map(() => CalendarCopy.open(cloud, USER, HOME)))
    try {
      for (let round = 0; round < ROUNDS; round++) {
        if (this.settled.length < 4) await this.announce()
        // Built anew from what the last settling showed, so each round is judged only by its own
        // changes. It has to exist before the first step, since the steps write into it.
        this.expected = new ExpectedMeetings(this.settled, [HOME, ...ABROAD])
        this.story.push('-- without a network')
        for (let count = 1 + this.random.below(6); count > 0; count--) await this.step()
        if (this.options.includes('overlaps')) await this.sendTogether()
        const isSettled = await this.settle()
        const faults = this.expected.faultsIn(this.settled)
        if (!isSettled || faults.length)
          return { faults, isSettled, story: this.story, shown: this.devices.map((one) => this.show(one)) }
      }
      return { faults: [], isSettled: true, story: this.story, shown: [] }
    } finally {
      await Promise.all(this.devices.map((device) => device.close()))
    }
  }

  /**
   * Clears the first device, creates the weekly series there and settles, so that both devices
   * start from the same meetings. That settling also fills settled, which run reads next.
   */
  private async announce(): Promise<void> {
    const [device] = this.devices
    if (!device) return
    for (const one of this.devices) one.zone = HOME
    for (const event of device.events())
      await device.change({ kind: 'delete', event, deletion: { day: '', scope: 'all' } })
    const times = device.here(() => timeFields({ start: FIRST, end: FIRST + HOUR_MS }))
    const fields = { title: this.name(), configTime: true, ...times }
    const repeat = { repeatDays: '2', repeatStartTime: FIRST, repeatEndTime: 0 }
    await device.change({ kind: 'create', fields: { ...fields, ...repeat } })
    this.story.push(`-- begins ${fields.title}`)
    await this.settle()
  }

  /**
   * With all options, 0 is a journey, 1 the notebook, 2 to 4 a sync with a fault, and the other
   * seven of twelve numbers a change. A number whose option is off falls through: with only faults
   * on, 0 and 1 become faulty syncs too.
   */
  private async step(): Promise<void> {
    this.pass()
    const device = this.random.pick(this.devices)
    const what = this.random.below(12)
    if (what === 0 && this.options.includes('journeys')) {
      device.zone = this.random.pick([HOME, ...ABROAD])
      this.story.push(`${this.nameOf(device)} comes to ${device.zone}`)
    } else if (what === 1 && this.options.includes('notebook')) this.renameOnNotebook()
    else if (what < 5 && this.options.includes('faults')) {
      const fault = { ...this.random.pick(FAULTS), path: this.random.pick(PATHS), count: 1 + this.random.below(2) }
      this.faults.add(fault)
      this.story.push(`${this.nameOf(device)} syncs with ${JSON.stringify(fault)}: ${await device.syncEvents()}`)
      // A fault that this sync did not use up must not hit a later one.
      this.faults.clear()
      this.story.push(...this.show(device))
    } else await this.change(device)
  }

  /** No time passes within a step. */
  private pass(): void {
    mock.timers.setTime(Date.now() + 300_000)
  }

  private async sendTogether(): Promise<void> {
    this.pass()
    // One process has one time zone.
    for (const device of this.devices) device.zone = HOME
    await Promise.all(this.devices.map((device) => device.syncEvents()))
    for (const device of this.devices) this.story.push(`-- sent together, ${this.nameOf(device)}`, ...this.show(device))
    // The cloud tells each at once that the other one has sent something.
    for (const device of this.devices) await device.syncEvents()
  }

  /** Both sync until they show the same and nothing waits. */
  private async settle(): Promise<boolean> {
    for (let round = 0; round < 8; round++) {
      this.pass()
      const results: boolean[] = []
      for (const device of this.devices) results.push(await device.syncEvents())
      this.story.push(`settling: ${results.join()}`)
      this.settled = this.meetingsOn(this.devices[0])
      const isSame = new Set(this.devices.map((device) => this.show(device).toSorted().join())).size === 1
      const isQuiet = this.devices.every(({ schedules }) => !schedules.getPending().length)
      if (round && isSame && isQuiet && results.every(Boolean)) return true
    }
    return false
  }

  private meetingsOn = (device?: CalendarCopy): Meeting[] =>
    device?.here(() => meetingsOf(device.events(), FIRST)) ?? []

  private show = (device: CalendarCopy): string[] => this.meetingsOn(device).map((one) => `    ${textOf(one)}`)
  private nameOf = (device: CalendarCopy): string => 'AB'[this.devices.indexOf(device)] ?? ''
  private name = (): string => `会${(this.lastName += 1)}`

  /**
   * Writes straight into the cloud's calendar, past both devices. The record is drawn from the
   * first three live ones, so with a single live series two of three draws do nothing.
   */
  private renameOnNotebook(): void {
    const series = (this.store.dump(USER)['repeatSchedules'] ?? []) as ScheduleRecord[]
    const record = series.filter(({ delFlag }) => !delFlag)[this.random.below(3)]
    if (!record) return
    const title = this.name()
    this.calendar.saveRepeating(USER, { ...record, title, summary: title })
    const meetings = this.devices[0]?.here(() => meetingsOf([record], FIRST)) ?? []
    for (const one of meetings) this.expected.renameInCloud(one, title)
    this.story.push(`notebook renames ${meetings.map(({ week }) => week).join()} ${title}`)
  }

  private async change(device: CalendarCopy): Promise<void> {
    const meetings = this.meetingsOn(device)
    if (!meetings.length) return
    const meeting = this.random.pick(meetings)
    const { event, day, start } = meeting
    const isSingle = !event.repeatDays
    // Holds the chosen meeting too. With A, B and C in this order, choosing B gives B and C.
    const later = isSingle ? [meeting] : meetings.filter((one) => one.start >= start)
    const kind = this.random.pick(KINDS)
    if (kind === 'delete' || kind === 'delete later') {
      const isOne = kind === 'delete' || isSingle
      this.expected.delete(isOne ? [meeting] : later)
      const scope = isSingle ? 'all' : isOne ? 'one' : 'future'
      return this.send(device, kind, meeting, { kind: 'delete', event, deletion: { day, scope } })
    }
    // editOf has already noted the edit in expected. It returns undefined only before noting
    // anything, so an edit that is not sent leaves no expectation behind.
    const edit = this.editOf(device, kind, meeting, later)
    return edit && this.send(device, `${kind} ${JSON.stringify(edit.fields)}`, meeting, { kind: 'edit', event, edit })
  }

  private editOf(
    device: CalendarCopy,
    kind: Exclude<(typeof KINDS)[number], 'delete' | 'delete later'>,
    meeting: Meeting,
    later: readonly Meeting[],
  ): EventEdit | undefined {
    const by = this.nameOf(device)
    const { event, day, week, start } = meeting
    const isSingle = !event.repeatDays
    // Only later meetings that still share the chosen one's value are expected to change. With
    // titles 会1, 会1, 会2, renaming from the first to 会3 should give 会3, 会3, 会2.
    const write = (field: 'title' | 'links', value: string) => {
      for (const one of later) if (one[field] === meeting[field]) this.expected.write(by, one, field, value)
      return { day, scope: 'future', fields: field === 'title' ? { title: value } : { extInfo: value } } as const
    }
    if (kind === 'rename') return write('title', this.name())
    if (kind === 'link') return write('links', `[${(this.lastName += 1)}]`)
    if (kind === 'end') {
      // Tools set the last day of the last part only.
      if (isSingle || later.some((one) => one.event.repeatDays && one.event !== event)) return undefined
      // Never picks from an empty list, since the chosen meeting itself belongs to this event.
      // Single meetings after the new end are left out of expected.end and so stay.
      const last = this.random.pick(later.filter((one) => one.event === event))
      this.expected.end(
        by,
        later.filter((one) => one.start > last.start && one.event.repeatDays),
      )
      return { day, scope: 'future', fields: { repeatEndTime: device.here(() => endOfRuleDay(event, last.day)) } }
    }
    const isMove = kind === 'move'
    // A move goes one to three days past the series' day in that week, at home Wednesday to
    // Friday. A retime keeps the day and changes the hour.
    const next = device.here(() => {
      const inWeek = shiftDay(localDay(FIRST + week * 7 * DAY_MS), 1 + this.random.below(3))
      return timeOn(isMove ? inWeek : localDay(start), this.random.pick(['08:00', '11:30', '15:00']))
    })
    if (next === start) return undefined
    // One that was moved to another day, at the same hour, may come along.
    for (const one of isMove ? [meeting] : later) {
      // Say a Tuesday series goes from 08:00 to 11:30. Next Tuesday at 08:00 is whole weeks away
      // and has to follow. One moved to Thursday at 08:00 is whole days away and may follow or
      // stay. One on Thursday at 15:00 is neither, and nothing is noted for it.
      const [isSameHour, isSameDay] = [1, 7].map((days) => (one.start - start) % (days * DAY_MS) === 0)
      const mayStay = isSameDay && (one.event.repeatDays || one === meeting) ? [] : [one.start]
      if (isSameHour) this.expected.write(by, one, 'start', one.start + next - start, ...mayStay)
    }
    const fields = device.here(() => timeFields({ start: next, end: next + HOUR_MS }))
    return { day, fields, ...(isMove ? { scope: 'one', following: {} } : { scope: 'future' }) }
  }

  /**
   * The story gets its line first, so a change that the device refuses is the last one told before
   * the error.
   */
  private async send(device: CalendarCopy, what: string, meeting: Meeting, change: EventChange): Promise<void> {
    this.story.push(`${this.nameOf(device)} ${what} ${textOf(meeting)}`)
    const { code, msg } = await device.change(change)
    if (code !== 0) throw new Error(msg)
  }
}
