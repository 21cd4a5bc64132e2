/** Events, to-dos and follow-stars as outside tools see them. A field without a value is left out of the answer. */
import type { NimbleRecord } from '../../../base/model/nimble_model.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { remarkOf } from '../../../base/schedule/event_changes.ts'
import { isWholeDays } from '../../../base/schedule/event_clock.ts'
import { timesOf } from '../../../base/schedule/schedule_days.ts'
import { toText } from '../handler.ts'
import { toDoneFlag } from './task_payload.ts'
import { toBoolean, toNumber, toOptionalBoolean, toOptionalNumber } from './values.ts'

export type OpenModelScheduleEventItem = ReturnType<typeof mapEventItem>
export type OpenModelScheduleTaskItem = ReturnType<typeof mapTaskItem>
export type OpenModelScheduleNimbleItem = ReturnType<typeof mapNimbleItem>

export function mapEventItem(event: ScheduleRecord) {
  const { start, end } = timesOf(event)
  const [startTime, endTime] = [toNumber(start), toNumber(end)]
  const [advanceTime, remindTime] = [toNumber(event.advanceTime), toNumber(event.remindTime)]
  return {
    id: toNumber(event.id),
    uuid: toText(event.uuid),
    type: toNumber(event.type),
    title: event.title || event.summary || '',
    summary: event.summary || event.title || '',
    // A change of it replaces all of it, so it has to be readable first.
    desc: remarkOf(event) || undefined,
    startTime,
    endTime,
    startDay: isWholeDays(event) ? startTime : toNumber(event.startDay, startTime),
    endDay: isWholeDays(event) ? endTime : toNumber(event.endDay, endTime),
    remindTime: remindTime > 0 ? remindTime : timeBefore(startTime || undefined, advanceTime),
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
