/** Decides which records an edit or a deletion of an event comes to. */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { endOfDay, localDay, timeOn } from '../utils/local_days.ts'
import { filterTime } from '../utils/time_utils.ts'
import { type Occurrence, firstDayOf, nextRuleDay, occurrenceOn } from './repeat_rule.ts'

/** An event but for its identity. */
export type EventFields = Omit<ScheduleRecord, 'id' | 'uuid' | 'delFlag'>

/** To be carried out in this order: nothing is cut or deleted before its successors are stored. */
export interface EventChange {
  readonly create: readonly EventFields[]
  readonly update?: ScheduleRecord
  readonly remove?: ScheduleRecord
}

export const RepeatDeleteScope = [
  { label: 1, value: '仅删除此事件', name: 'current' },
  { label: 2, value: '删除所有将来事件', name: 'future' },
  { label: 3, value: '全部删除', name: 'all_repeat' },
] as const
export type RepeatDeleteChoice = (typeof RepeatDeleteScope)[number]

/** The notebook keeps its subject in `summary`. */
export const subjectOf = (event: Partial<ScheduleRecord>): string => event.title || event.summary || ''

export const remarkOf = (event: Partial<ScheduleRecord>): string => (event.sn ? event.desc : event.summary) ?? ''

export const timeFields = ({ start, end }: Occurrence) => ({
  startTime: start,
  startDay: start,
  startTimeStr: filterTime(start),
  endTime: end,
  endDay: end,
  endTimeStr: filterTime(end),
})

/** `day` is that of the occurrence which was opened. */
export function planEventEdit(old: ScheduleRecord, day: string, edited: EventFields): EventChange {
  const isSameStartDay = localDay(edited.startDay) === localDay(old.startDay)
  // The cloud keeps single events by day and series apart from them, so neither can be changed in place.
  if (!!old.repeatDays !== !!edited.repeatDays || (!old.repeatDays && !isSameStartDay))
    return { create: [edited], remove: old }
  if (isSameStartDay) return { create: [], update: { ...old, ...edited } }

  // A series that ended before its start would be shown on no day.
  const repeatEndTime = old.repeatEndTime ? Math.max(old.repeatEndTime, endOfDay(edited.startTime)) : 0
  const create = [{ ...edited, repeatStartTime: edited.startTime, repeatEndTime }]
  if (day <= firstDayOf(old)) return { create, remove: old }
  const advance = edited.advanceTime === undefined ? {} : { advanceTime: edited.advanceTime }
  return { create, update: { ...old, ...advance, repeatEndTime: timeOn(day) - 1 } }
}

/** Without a choice the whole record goes. */
export function planEventDeletion(event: ScheduleRecord, day: string, choice?: RepeatDeleteChoice): EventChange {
  if (!choice || choice.name === 'all_repeat') return { create: [], remove: event }
  // A new record has no `sn`, which would turn a notebook's subject into its remark.
  const copy = { ...event, title: subjectOf(event), summary: remarkOf(event), desc: remarkOf(event) }
  const create: EventFields[] = day > firstDayOf(event) ? [{ ...copy, repeatEndTime: timeOn(day) - 1 }] : []
  const next = nextRuleDay(event.repeatDays, day)
  if (choice.name === 'current' && next && timeOn(next) <= (event.repeatEndTime || Infinity))
    create.push({ ...copy, ...timeFields(occurrenceOn(event, next)), repeatStartTime: timeOn(next) })
  return { create, remove: event }
}
