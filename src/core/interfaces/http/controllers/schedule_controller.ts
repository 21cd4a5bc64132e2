import type { CoreRoute } from '../../../../base/core_routes.ts'
import type { ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import { ResultUtils } from '../../../../base/result.ts'
import { ScheduleService } from '../../../domains/schedule/service/schedule_service.ts'
import { followTimeZone } from '../../../platform/runtime/time_zone.ts'
import { readEventChange } from './event_change_reader.ts'
import { Answers, type RouteHandler, answering } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

type Fields = Readonly<Record<string, unknown>>

const schedules = () => ScheduleService.getInstance()

/** The events of the calendar. What the service says, a record or a text, is the answer's data. */
export class ScheduleController {
  static readonly applyChange = Answers<'/schedule/applyChange'>(['changeJson'], async ({ changeJson }) => {
    const result = await schedules().applyChange(readEventChange(changeJson))
    const answer = ResultUtils.isSuccess(result)
      ? ResponseUtils.success(result.data)
      : ResponseUtils.error(ResponseUtils.CODE_ERROR, result.msg)
    return answer
  })

  static readonly getScheduleList = answering<'/schedule/getScheduleList'>(() =>
    ResponseUtils.success(schedules().getAllSchedule()),
  )

  static readonly createSchedule = answering<'/schedule/createSchedule'>(async (sent) => {
    const fields = scheduleFields(sent)
    return ResponseUtils.success(await schedules().createScheduleLocal(fields))
  })

  static readonly updateSchedule = answering<'/schedule/updateSchedule'>(async (sent) => {
    const fields = scheduleFields(sent)
    const change = { ...fields, id: fields.id || Date.now(), extInfo: fields.extInfo || '' }
    if (change.repeatDays) Object.assign(change, absentAsNull(sent, ['repeatStartTime', 'repeatEndTime']))
    return ResponseUtils.success(await schedules().updateSchedule(change))
  })

  static readonly deleteSchedule = Answers<'/schedule/deleteSchedule'>(['id'], async ({ id, uuid }) =>
    ResponseUtils.success(await schedules().deleteScheduleById(Number(id) || 0, uuid)),
  )

  static readonly daySchedule = ofDay<'/schedule/daySchedule'>((day) => schedules().getDaySchedule(day))
  static readonly dayAllSchedule = ofDay<'/schedule/dayAllSchedule'>((day) => schedules().getDayAll(day))

  static readonly needRemindSchedule = Answers<'/schedule/needRemindSchedule'>(
    ['day', 'HMTimer'],
    ({ day, HMTimer, timeZone = '' }) => {
      followTimeZone(timeZone)
      return ResponseUtils.success(schedules().getNeedRemindSchedule(day, HMTimer))
    },
  )

  static readonly getScheduleDate = answering<'/schedule/getScheduleDate'>(() =>
    ResponseUtils.success(schedules().getScheduleDate()),
  )

  static readonly getScheduleAllByRange = Answers<'/schedule/getScheduleAllByRange'>(
    ['startDay', 'endDay'],
    ({ startDay, endDay }) =>
      ResponseUtils.success(schedules().getScheduleAllByRange(Number(startDay), Number(endDay))),
  )
}

function ofDay<R extends CoreRoute & ('/schedule/daySchedule' | '/schedule/dayAllSchedule')>(
  find: (day: string) => ScheduleRecord[],
): RouteHandler<R> {
  return Answers<R>(['day'], (sent) => ResponseUtils.success(find((sent as { day: string }).day)))
}

const NUMBERS = ['id', 'startTime', 'endTime', 'advanceTime', 'startDay', 'endDay', 'allDayAdvTime']
const FLAGS = ['hasScheduleTime', 'configTime']
const TEXTS = ['uuid', 'startTimeStr', 'endTimeStr', 'summary', 'title', 'sn', 'desc', 'extInfo']
const REPEATS = ['repeatStartTime', 'repeatEndTime']

/** What an event takes of a request; an absent text clears the stored one. */
function scheduleFields(sent: Fields): Partial<ScheduleRecord> {
  const numbers = (names: readonly string[]) => names.map((name) => [name, Number(sent[name]) || 0])
  const repeats = sent['repeatDays'] ? [['repeatDays', sent['repeatDays']], ...numbers(REPEATS)] : []
  return Object.fromEntries([
    ...numbers(NUMBERS),
    ...FLAGS.map((name) => [name, sent[name] === 'true' || sent[name] === true]),
    ...TEXTS.map((name) => [name, sent[name]]),
    ...repeats,
  ]) as Partial<ScheduleRecord>
}

const absentAsNull = (sent: Fields, names: readonly string[]): Fields =>
  Object.fromEntries(names.map((name) => [name, Number.isNaN(Number(sent[name])) ? null : Number(sent[name])]))
