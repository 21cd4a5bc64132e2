/**
 * Events made in one time zone and changed in others, by the calendar, by outside tools and by the assistant's, against
 * plain lists of the meetings that they should leave. All runs in this process, with its time zone, so only one walk at
 * a time.
 */
import { once } from 'node:events'
import { mkdtemp } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import express from 'express'
import { Random } from '../../../dev/bench/random.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import { errorMessage } from '../../base/error_message.ts'
import { fieldsOf } from '../../base/is_record.ts'
import type { ScheduleRecord } from '../../base/model/schedule_model.ts'
import { type EventChange, timeFields } from '../../base/schedule/event_changes.ts'
import { isWholeDays } from '../../base/schedule/event_clock.ts'
import { isRuleDay, occurrenceOn, ruleDaysOn } from '../../base/schedule/repeat_rule.ts'
import { startDayOf, timesOf } from '../../base/schedule/schedule_days.ts'
import { endOfDay, localDay, localMinute, shiftDay, timeOn, weekday } from '../../base/utils/local_days.ts'
import { SCHEDULE_TOOLS } from '../capabilities/opencode/function_tools/schedule_tools.ts'
import { ScheduleRepo } from '../domains/schedule/repo/schedule_repo.ts'
import { ScheduleService } from '../domains/schedule/service/schedule_service.ts'
import { openModelScheduleRouter } from '../open_model/schedule/router.ts'
import { UserContext } from '../platform/runtime/user_context.ts'
import type { WalkOutcome } from './random_walk.ts'

const ZONES = ['Asia/Shanghai', 'America/New_York', 'Asia/Kolkata', 'Pacific/Apia', 'UTC']
/** New York changes its clocks on 8 March. */
const DAYS = Array.from({ length: 80 }, (_, place) => shiftDay('2026-02-10', place))
const STEPS = 12
const HOUR_MS = 3_600_000
const KINDS = [
  'rename',
  'rename later',
  'cancel',
  'cancel',
  'last day',
  'remark',
  'remind',
  'write back',
  'move',
  'hour',
] as const

interface Meeting {
  /** An instant, or the date of whole days. */
  readonly start: number | string
  readonly title: string
}
interface Shown extends Meeting {
  readonly event: ScheduleRecord
  /** By the clock here. */
  readonly day: string
  /** By the clock of its series. */
  readonly ownDay: string
}

export async function runEventChanges(seed: number): Promise<WalkOutcome> {
  const folder = await mkdtemp(join(tmpdir(), 'events-'))
  process.chdir(folder)
  Object.assign(UserContext.getInstance(), { userId: 'u1', cachePath: folder, booksPath: folder })
  await ScheduleRepo.getInstance().open()
  const server = createServer(express().use(express.json(), openModelScheduleRouter)).listen(0, '127.0.0.1')
  await once(server, 'listening')
  const api = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  process.env['STRIVO_OPEN_MODEL_BASE_URL'] = api
  const walk = new ChangesWalk(seed, api)
  try {
    const faults = await walk.take()
    return { faults, isSettled: true, shown: [], story: walk.story }
  } finally {
    server.close().closeAllConnections()
    process.chdir(tmpdir())
    await removeFolder(folder)
  }
}

class ChangesWalk {
  readonly story: string[] = []
  private readonly random: Random
  private readonly api: string
  private readonly schedules = ScheduleService.getInstance()
  private expected: readonly Meeting[] = []

  constructor(seed: number, api: string) {
    this.random = new Random(seed)
    this.api = api
  }

  async take(): Promise<string[]> {
    const home = this.comeTo()
    await this.make()
    for (let step = 0; step < STEPS && this.expected.length > 2; step++) {
      const here = this.comeTo()
      await this.change()
      for (const zone of new Set([here, home, this.random.pick(ZONES)])) {
        process.env['TZ'] = zone
        const [shown, expected] = [this.show(), this.expected].map(linesOf)
        const faults = [
          ...(expected ?? []).filter((one) => !shown?.includes(one)).map((one) => `${one} is gone`),
          ...(shown ?? []).filter((one) => !expected?.includes(one)).map((one) => `${one} is too much`),
        ]
        if (faults.length || shown?.length !== expected?.length) return [`in ${zone}:`, ...faults]
      }
    }
    return []
  }

  private comeTo(zone = this.random.pick(ZONES)): string {
    process.env['TZ'] = zone
    return zone
  }

  private async make(): Promise<void> {
    const isWhole = this.random.below(3) === 0
    const day = this.random.pick(DAYS.slice(10, 20))
    const start = isWhole ? timeOn(day) : timeOn(day, this.random.pick(['00:30', '08:00', '12:30', '23:30']))
    const end = isWhole ? endOfDay(timeOn(shiftDay(day, this.random.below(2)))) : start + HOUR_MS
    const weekdays = [weekday(day), ...(this.random.below(2) ? [((weekday(day) + 2) % 7) + 1] : [])]
    const days = weekdays.toSorted((one, other) => one - other).join('_')
    const last = this.random.below(2) ? shiftDay(day, 40) : ''
    const repeat = { repeatDays: days, repeatStartTime: start, repeatEndTime: last ? endOfDay(timeOn(last)) : 0 }
    const lead = { advanceTime: isWhole ? -9 * HOUR_MS : 900_000, hasScheduleTime: true, allDayAdvTime: 900 }
    const fields = { title: '会0', configTime: !isWhole, ...lead, ...timeFields({ start, end }), ...repeat }
    const { data } = await this.schedules.applyChange({ kind: 'create', fields })
    this.story.push(`made in ${process.env['TZ']} ${day} ${localMinute(start)} ${days} until ${last} ${isWhole}`)
    const inRule = DAYS.filter((one) => one >= day && (!last || one <= last) && days.includes(String(weekday(one))))
    const startOn = (one: string) => (isWhole ? one : timeOn(one, localMinute(start)))
    this.expected = inRule.map((one) => ({ start: startOn(one), title: data?.title ?? '' }))
  }

  /** In the order of their days here. */
  private show(): Shown[] {
    const events = this.schedules.getAllSchedule()
    const [from = ''] = DAYS
    return [shiftDay(from, -1), ...DAYS, shiftDay(DAYS.at(-1) ?? '', 1)].flatMap((day) =>
      events.flatMap((event): Shown[] => {
        const ownDays = event.repeatDays
          ? ruleDaysOn(event, day).filter((one) => isRuleDay(event.repeatDays, one))
          : [day].filter((one) => one === startDayOf(event))
        return ownDays.map((ownDay) => {
          const { start } = event.repeatDays ? occurrenceOn(event, ownDay) : timesOf(event)
          return { event, day, ownDay, title: event.title ?? '', start: isWholeDays(event) ? localDay(start) : start }
        })
      }),
    )
  }

  private async change(): Promise<void> {
    const all = this.show().filter(({ day }) => day > (DAYS[3] ?? '') && day < (DAYS.at(-10) ?? ''))
    const meeting = this.random.pick(all)
    const { event, day, title } = meeting
    const { id, uuid, repeatDays } = event
    const kind = this.random.pick(KINDS)
    const place = { id: String(id), uuid, ...(repeatDays && { occurrenceDay: day }) }
    const scope = repeatDays ? { updateScope: 'one' } : {}
    const later = repeatDays ? { updateScope: 'future' } : {}
    const isSame = ({ start }: Meeting) => start === meeting.start
    const replace = (next: (one: Meeting) => Meeting) => (this.expected = this.expected.map((one) => next(one)))
    this.story.push(`${process.env['TZ']} ${kind} ${linesOf([meeting]).join()} ${uuid}`)
    if (kind === 'cancel') {
      this.expected = this.expected.filter((one) => !isSame(one))
      return this.delete(meeting)
    }
    if (kind === 'rename') {
      const next = `会${this.story.length}`
      replace((one) => (isSame(one) ? { ...one, title: next } : one))
      return this.update({ ...place, ...scope, title: next })
    }
    if (kind === 'rename later') {
      const next = `会${this.story.length}`
      const touched = repeatDays
        ? this.show().filter((one) => one.title === title && isNotBefore(one, meeting))
        : [meeting]
      replace((one) => (touched.some(({ start }) => start === one.start) ? { ...one, title: next } : one))
      if (this.random.below(3)) return this.update({ ...place, ...later, title: next })
      const edit = { day: meeting.ownDay, scope: 'future', fields: { title: next } } as const
      return this.changeByHand({ kind: 'edit', event, edit })
    }
    if (kind === 'last day') {
      const isLast = !this.show().some(
        (one) => one.event !== event && one.event.repeatDays && isNotBefore(one, meeting),
      )
      if (!repeatDays || !isLast) return undefined
      const gone = this.show().filter((one) => one.event === event && one.day > day)
      this.expected = this.expected.filter((one) => !gone.some(({ start }) => start === one.start))
      return this.update({ id: String(id), uuid, updateScope: 'all', repeatEndTime: day })
    }
    if (kind === 'remark') return this.update({ ...place, ...later, desc: `带${this.story.length}`, replaceText: true })
    if (kind === 'remind')
      return this.update({ ...place, ...later, ...(isWholeDays(event) ? { allDayAdvTime: 800 } : { advanceTime: 5 }) })
    if (kind === 'write back') return this.writeBack(event, repeatDays ? { ...place, ...scope } : {})
    if (isWholeDays(event)) return undefined
    // A date alone keeps the hour.
    const next = kind === 'move' ? shiftDay(day, this.random.pick([-2, -1, 1, 2])) : `${day} 10:15`
    const start = kind === 'move' ? timeOn(next, localMinute(Number(meeting.start))) : timeOn(day, '10:15')
    if (this.expected.some((one) => one.start === start)) return undefined
    replace((one) => (isSame(one) ? { ...one, start } : one))
    return this.update({ ...place, ...scope, startTime: next })
  }

  /** As the form of the calendar does. */
  private async changeByHand(change: EventChange): Promise<void> {
    this.story.push('  by hand')
    const { code, msg } = await this.schedules.applyChange(change)
    if (code !== 0) throw new Error(msg)
  }

  private async delete({ event, day, ownDay }: Shown): Promise<void> {
    const { id, uuid, repeatDays } = event
    if (!this.random.below(3)) {
      const deletion = { day: ownDay, scope: repeatDays ? 'one' : 'all' } as const
      return this.changeByHand({ kind: 'delete', event, deletion })
    }
    if (this.random.below(2)) {
      const days = repeatDays ? { day } : {}
      return this.callTool('strivo_schedule_delete', { type: 'event', id: String(id), uuid, ...days })
    }
    return this.post('delete', { type: 'event', id, uuid, ...(repeatDays && { occurrenceDay: day }) })
  }

  /** By one of the assistant's tools, or as any other program would. */
  private async update({ replaceText, startTime, ...fields }: Record<string, unknown>): Promise<void> {
    const time = startTime === undefined ? {} : { startTime }
    if (this.random.below(2))
      return this.callTool('strivo_schedule_update', {
        type: 'event',
        ...fields,
        ...time,
        ...(replaceText ? { replaceText } : {}),
      })
    // There a date is midnight, and the day has a field of its own.
    const day = typeof startTime === 'string' && startTime.length === 10 ? { startDay: startTime } : time
    return this.post('update', { type: 'event', ...fields, ...day })
  }

  /** As a whole, or with the day of one of its meetings. */
  private async writeBack({ id, uuid }: ScheduleRecord, meeting: object): Promise<void> {
    const show = () => this.schedules.getAllSchedule().map((event) => JSON.stringify(event))
    const old = show()
    const response = await fetch(`${this.api}/open-model-schedule/item?type=event&id=${id}&uuid=${uuid}`)
    const item = fieldsOf(fieldsOf(fieldsOf(await response.json())['data'])['item'])
    await this.post('update', { ...item, ...(this.random.below(2) && meeting) })
    const now = show()
    const changed = [...old.filter((one) => !now.includes(one)), ...now.filter((one) => !old.includes(one))]
    if (changed.length) throw new Error(['written back, an event has changed:', ...changed].join('\n'))
  }

  private async post(path: string, fields: object): Promise<void> {
    const headers = { 'content-type': 'application/json' }
    const body = JSON.stringify(fields)
    this.story.push(`  ${path} ${body}`)
    const response = await fetch(`${this.api}/open-model-schedule/${path}`, { method: 'POST', headers, body })
    const { code, msg } = fieldsOf(await response.json())
    if (code !== 200) throw new Error(`${path}: ${errorMessage(msg)}`)
  }

  private async callTool(name: 'strivo_schedule_update' | 'strivo_schedule_delete', args: object): Promise<void> {
    this.story.push(`  ${name} ${JSON.stringify(args)}`)
    const context = {
      sessionID: 's',
      messageID: 'm',
      abort: new AbortController().signal,
      ask: () => Promise.resolve(),
    }
    const { code, msg } = fieldsOf(JSON.parse((await SCHEDULE_TOOLS[name].execute(args, context)).output))
    if (code !== 200) throw new Error(`${name}: ${errorMessage(msg)}`)
  }
}

/** Those near the last of the days may lie behind it elsewhere. */
const linesOf = (meetings: readonly Meeting[]): string[] =>
  meetings
    .filter(({ start }) => new Date(start).getTime() < Date.parse(DAYS.at(-5) ?? ''))
    .map(({ start, title }) => `${typeof start === 'string' ? start : new Date(start).toISOString()} ${title}`)
    .toSorted()

const isNotBefore = (one: Meeting, other: Meeting): boolean => one.start >= other.start
