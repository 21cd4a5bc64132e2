import type { CoreRoute } from '../../../../base/core_routes.ts'
import type { ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import { ResultUtils } from '../../../../base/result.ts'
import { ScheduleService } from '../../../domains/schedule/service/schedule_service.ts'
import { followTimeZone } from '../../../platform/runtime/time_zone.ts'
import { readEventChange } from './event_change_reader.ts'
import { Required, type RouteHandler, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

type Fields = Readonly<Record<string, unknown>>

const schedules = () => ScheduleService.getInstance()

/** The events of the calendar. What the service says, a record or a text, is the answer's data. */
export class ScheduleController {
  static readonly applyChange = Required<'/schedule/applyChange'>(['changeJson'], async (request, response) => {
    const result = await schedules().applyChange(readEventChange(params(request).changeJson))
    const answer = ResultUtils.isSuccess(result)
      ? ResponseUtils.success(result.data)
      : ResponseUtils.error(ResponseUtils.CODE_ERROR, result.msg)
    response.send(answer)
  })

  static readonly getScheduleList: RouteHandler<'/schedule/getScheduleList'> = async (_request, response) => {
    response.send(ResponseUtils.success(schedules().getAllSchedule()))
  }

  static readonly createSchedule: RouteHandler<'/schedule/createSchedule'> = async (request, response) => {
    const fields = scheduleFields(params(request))
    response.send(ResponseUtils.success(await schedules().createScheduleLocal(fields)))
  }

  static readonly updateSchedule: RouteHandler<'/schedule/updateSchedule'> = async (request, response) => {
    const sent: Fields = params(request)
    const fields = scheduleFields(sent)
    const change = { ...fields, id: fields.id || Date.now(), extInfo: fields.extInfo || '' }
    if (change.repeatDays) Object.assign(change, absentAsNull(sent, ['repeatStartTime', 'repeatEndTime']))
    response.send(ResponseUtils.success(await schedules().updateSchedule(change)))
  }

  static readonly deleteSchedule = Required<'/schedule/deleteSchedule'>(['id'], async (request, response) => {
    const { id, uuid } = params(request)
    response.send(ResponseUtils.success(await schedules().deleteScheduleById(Number(id) || 0, uuid)))
  })

  static readonly daySchedule = ofDay<'/schedule/daySchedule'>((day) => schedules().getDaySchedule(day))
  static readonly dayAllSchedule = ofDay<'/schedule/dayAllSchedule'>((day) => schedules().getDayAll(day))

  static readonly needRemindSchedule = Required<'/schedule/needRemindSchedule'>(
    ['day', 'HMTimer'],
    async (request, response) => {
      const { day, HMTimer, timeZone = '' } = params(request)
      followTimeZone(timeZone)
      response.send(ResponseUtils.success(schedules().getNeedRemindSchedule(day, HMTimer)))
    },
  )

  static readonly getScheduleDate: RouteHandler<'/schedule/getScheduleDate'> = async (_request, response) => {
    response.send(ResponseUtils.success(schedules().getScheduleDate()))
  }

  static readonly getScheduleAllByRange = Required<'/schedule/getScheduleAllByRange'>(
    ['startDay', 'endDay'],
    async (request, response) => {
      const { startDay, endDay } = params(request)
      response.send(ResponseUtils.success(schedules().getScheduleAllByRange(Number(startDay), Number(endDay))))
    },
  )
}

function ofDay<R extends CoreRoute & ('/schedule/daySchedule' | '/schedule/dayAllSchedule')>(
  find: (day: string) => ScheduleRecord[],
): RouteHandler<R> {
  return Required<R>(['day'], async (request, response) => {
    const { day } = params(request) as { day: string }
    response.send(ResponseUtils.success(find(day)) as Parameters<typeof response.send>[0])
  })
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
