import { limitConcurrency } from '../../../base/async.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { onDay } from '../../../base/schedule/schedule_days.ts'
import { endOfDay, localDay, middayOf, timeOn } from '../../../base/utils/local_days.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { calendarDataStatus as state } from '../calendar_state.ts'
import { linkedNotesOf, type LinkedNoteRef } from '../dialog/linked_notes.ts'
import { hasMinutes } from './meeting_minutes.ts'
import { periodAfter, type ReportPeriod } from './report_period.ts'

/** One line of what a report is made of. */
export interface ReportItem {
  readonly name: string
  /** Ids of linked notes with meeting minutes, joined by ",". */
  readonly id: string
}

interface PeriodRecords {
  readonly events: readonly ScheduleRecord[]
  readonly todos: readonly ThingsRecord[]
}

type ReportMaterial = Record<'current' | 'next' | 'currentTask' | 'nextTask', readonly ReportItem[]>

const READ_AT_ONCE = 6

/** What cannot be read counts as nothing. */
async function readPeriod(days: ReportPeriod): Promise<PeriodRecords> {
  const [first = ''] = days
  const last = days.at(-1) ?? first
  const [from, to] = [timeOn(first), endOfDay(middayOf(last).getTime())]
  const [events, todos] = await (days.length > 1
    ? Promise.all([coreApi.getScheduleAllByRange(from, to), coreApi.getThingAllByRange(from, to)])
    : Promise.all([coreApi.dayAllSchedule(first), coreApi.getTheDayAll(first)]))
  return {
    events: events.code === 200 ? (events.data ?? []) : [],
    todos: todos.code === 200 ? (todos.data ?? []) : [],
  }
}

/** What the lists that the calendar holds have on these days: a week of daily events would be hundreds of records to read. */
export function recordsOn(days: ReportPeriod): readonly (ScheduleRecord | ThingsRecord)[] {
  const tests = days.map(onDay)
  return [
    ...state.localSchedules.filter((event) => tests.some((isOn) => isOn(event))),
    ...state.periodDueTodos.filter(({ expireTime }) => expireTime && days.includes(localDay(expireTime))),
  ]
}

/** The period and the one after it. */
const readPeriods = (days: ReportPeriod): Promise<[PeriodRecords, PeriodRecords]> =>
  Promise.all([readPeriod(days), readPeriod(periodAfter(days))])

export async function collectMaterial(days: ReportPeriod): Promise<ReportMaterial> {
  const [current, next] = await readPeriods(days)
  const records = [current, next].flatMap(({ events, todos }) => [...events, ...todos])
  const links = new Map(records.flatMap(({ extInfo }) => linkedNotesOf(extInfo)).map((link) => [link.noteId, link]))
  const withMinutes = new Set<string>()
  await limitConcurrency(links.values(), READ_AT_ONCE, async (link: LinkedNoteRef) => {
    if (await hasMinutes(link)) withMinutes.add(link.noteId)
  })

  const itemOf = (record: ScheduleRecord | ThingsRecord, mark = ''): ReportItem => {
    const { title, extInfo } = record
    const summary = 'summary' in record ? record.summary : ''
    const ids = linkedNotesOf(extInfo).map(({ noteId }) => noteId)
    return { name: `${title || summary || ''}${mark}`, id: ids.filter((id) => withMinutes.has(id)).join() }
  }
  // A week lists an event over several days on each of them, as it does the occurrences of a series.
  const isFirst = ({ uuid, repeatDays }: ScheduleRecord, place: number, events: readonly ScheduleRecord[]) =>
    !!repeatDays || events.findIndex((event) => event.uuid === uuid) === place
  const eventItems = ({ events }: PeriodRecords) => events.filter(isFirst).map((event) => itemOf(event))
  const todoItems = ({ todos }: PeriodRecords) =>
    todos.map((todo) => itemOf(todo, todo.doneFlag ? '【已完成】' : '【未完成】'))
  return {
    current: eventItems(current),
    next: eventItems(next),
    currentTask: todoItems(current),
    nextTask: todoItems(next),
  }
}
