/** Events, to-dos and follow-stars as outside tools see them. A field without a value is left out of the answer. */
import type { NimbleRecord } from '../../../base/model/nimble_model.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { bringHere, remarkOf, subjectOf } from '../../../base/schedule/event_changes.ts'
import { isWholeDays } from '../../../base/schedule/event_clock.ts'
import { NO_REMINDER, reminderMoment } from '../../../base/schedule/reminders.ts'
import { firstDayOf, occurrenceOn, ruleDaysOn } from '../../../base/schedule/repeat_rule.ts'
import { timesOf } from '../../../base/schedule/schedule_days.ts'
import { toText } from '../handler.ts'
import { toDoneFlag } from './task_payload.ts'
import { toBoolean, toNumber, toOptionalBoolean, toOptionalNumber } from './values.ts'

export type OpenModelScheduleEventItem = ReturnType<typeof mapEventItem>
export type OpenModelScheduleTaskItem = ReturnType<typeof mapTaskItem>
export type OpenModelScheduleNimbleItem = ReturnType<typeof mapNimbleItem>

/** All by the clock here. A series has the times of its first occurrence, and of the one on `day` the start. */
export function mapEventItem(stored: ScheduleRecord, day = '') {
  const first = stored.repeatDays && firstDayOf(stored)
  const event = first ? bringHere(stored, first).series : stored
  const { start, end } = first ? occurrenceOn(stored, first) : timesOf(stored)
  const [startTime, endTime, advanceTime] = [toNumber(start), toNumber(end), toNumber(event.advanceTime)]
  const [ruleDay] = first && day ? ruleDaysOn(stored, day) : []
  return {
    id: toNumber(event.id),
    uuid: toText(event.uuid),
    type: toNumber(event.type),
    title: subjectOf(event),
    summary: event.summary || event.title || '',
    // A change of it replaces all of it, so it has to be readable first.
    desc: remarkOf(event) || undefined,
    startTime,
    endTime,
    occurrenceTime: ruleDay && occurrenceOn(stored, ruleDay).start,
    startDay: first || isWholeDays(event) ? startTime : toNumber(event.startDay, startTime),
    endDay: first || isWholeDays(event) ? endTime : toNumber(event.endDay, endTime),
    remindTime: startTime && advanceTime !== NO_REMINDER ? reminderMoment(event, startTime) : undefined,
    advanceTime,
    allDayAdvTime: toOptionalNumber(event.allDayAdvTime),
    hasScheduleTime: toOptionalBoolean(event.hasScheduleTime),
    configTime: toOptionalBoolean(event.configTime),
    // Of a series only.
    repeatDays: event.repeatDays || undefined,
    repeatStartTime: event.repeatDays ? toNumber(event.repeatStartTime, startTime) : undefined,
    repeatEndTime: event.repeatDays ? event.repeatEndTime || undefined : undefined,
  }
}

export function mapTaskItem(task: ThingsRecord) {
  const [expireTime, advanceTime] = [toOptionalNumber(task.expireTime), toOptionalNumber(task.advanceTime)]
  return {
    id: toText(task.id),
    title: toText(task.title),
    localId: toText(task.localId) || undefined,
    doneFlag: toDoneFlag(task.doneFlag),
    expireTime,
    remindTime: timeBefore(expireTime, advanceTime),
    advanceTime,
    allDayAdvTime: toOptionalNumber(task.allDayAdvTime),
    hasScheduleTime: toOptionalBoolean(task.hasScheduleTime),
    configTime: toOptionalBoolean(task.configTime),
  }
}

export function mapNimbleItem(nimble: NimbleRecord, noteName: string) {
  return {
    id: nimble.localId,
    localId: nimble.localId,
    content: toText(nimble.content),
    updateTime: toNumber(nimble.updateTime),
    deleteFlag: toBoolean(nimble.deleteFlag),
    starFlag: toBoolean(nimble.starFlag),
    noteId: toText(nimble.noteId),
    pageId: toNumber(nimble.pageId),
    noteType: toNumber(nimble.type),
    noteName: noteName || undefined,
    sourceId: nimble.src['id'] ?? undefined,
  }
}

function timeBefore(time: number | undefined, advance: number | undefined): number | undefined {
  return time !== undefined && advance !== undefined && advance >= 0 ? time - advance : undefined
}
