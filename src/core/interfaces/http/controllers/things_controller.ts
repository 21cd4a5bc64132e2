import { isRecord } from '../../../../base/is_record.ts'
import { ThingsService } from '../../../domains/things/service/things_service.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { Required, type RouteHandler, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const things = () => ThingsService.getInstance()
const done = ResponseUtils.success<undefined>()

/** To-dos that are not here, not even as deleted ones: what was to be changed of them is not stored. */
const missingOf = (ids: readonly string[]): string[] => ids.filter((id) => !things().getById(id))
const outcomeFor = (ids: string) => (missingOf(ids.split(',')).length ? ResponseUtils.error(404, MISSING) : done)
const MISSING = '任务不存在'

/** To-dos. Most routes take several ids joined by ",". */
export class ThingsController {
  static readonly list: RouteHandler<'/things/list'> = async (request, response) => {
    const { localId, orderBy = 'createTime', order = 'desc' } = params(request)
    response.send(ResponseUtils.success(things().getAllThings(localId, orderBy, order)))
  }

  static readonly listAll: RouteHandler<'/things/listAll'> = async (request, response) => {
    const { localId, orderBy = 'createTime', order = 'desc' } = params(request)
    response.send(ResponseUtils.success(things().getAll(localId, orderBy, order)))
  }

  static readonly todayList: RouteHandler<'/things/todayList'> = async (request, response) => {
    const { localId, orderBy = 'createTime', order = 'desc' } = params(request)
    response.send(ResponseUtils.success(things().getTodayThings(localId, orderBy, order)))
  }

  static readonly add = Required<'/things/add'>(['title'], async (request, response) => {
    const sent = params(request)
    if (sent.id && things().getById(sent.id)) {
      // A line that was deleted comes back: what is not sent stays, and so does where the to-do was made.
      const { fromNote: _fromNote, ...fields } = sent
      await things().updateById(sent.id, { ...fields, delFlag: 0 })
      response.send(ResponseUtils.success(sent.id))
      return
    }
    const id = await things().addThings(
      sent.title,
      sent.localId || '0',
      Number(sent.expireTime) || undefined,
      sent.id,
      Number(sent.doneFlag) || 0,
      Number(sent.fromNote) || 0,
      sent.extInfo,
      numberOrNull(sent.advanceTime),
      numberOrNull(sent.allDayAdvTime),
      String(sent.hasScheduleTime) === 'true',
      String(sent.configTime) === 'true',
    )
    response.send(ResponseUtils.success(id))
  })

  static readonly update = Required<'/things/update'>(['id', 'title'], async (request, response) => {
    const { id, title } = params(request)
    await things().updateThings(id, title)
    response.send(outcomeFor(id))
  })

  static readonly updateThings = Required<'/things/updateThings'>(['id'], async (request, response) => {
    const fields = params(request)
    await things().updateById(String(fields.id), fields)
    response.send(outcomeFor(String(fields.id)))
  })

  static readonly batchUpdateThings = Required<'/things/batchUpdateThings'>(['json'], async (request, response) => {
    try {
      const list: unknown = JSON.parse(params(request).json)
      const changes = Object.values(Object(list) as object).filter(isChange)
      await Promise.all(changes.map((change) => things().updateById(change.id, change)))
      const data = missingOf(changes.map(({ id }) => id))
      response.send(data.length ? { code: 404, msg: MISSING, data } : done)
    } catch (error) {
      LOG_ERR('[things] batch broken off', error)
      response.send(ResponseUtils.error())
    }
  })

  static readonly setIsTop = Required<'/things/setIsTop'>(['id', 'isTop'], async (request, response) => {
    const { id, isTop } = params(request)
    await things().setIsTop(id, Number(isTop) || 0)
    response.send(outcomeFor(id))
  })

  static readonly setIsDel = Required<'/things/setIsDel'>(['id'], async (request, response) => {
    await things().setIsDel(params(request).id)
    response.send(done)
  })

  static readonly setIsDone = Required<'/things/setIsDone'>(['id'], async (request, response) => {
    const { id, isDone = 1 } = params(request)
    await things().setIsDone(id, Number.isNaN(Number(isDone)) ? 1 : Number(isDone))
    response.send(outcomeFor(id))
  })

  static readonly moveFolder = Required<'/things/moveFolder'>(['id', 'localId'], async (request, response) => {
    const { id, localId } = params(request)
    await things().updateDirId(id, localId)
    response.send(things().getById(id) ? ResponseUtils.success(true) : ResponseUtils.error(404, MISSING))
  })

  static readonly getNeedRemindThing = Required<'/things/getNeedRemindThing'>(
    ['day', 'HMTimer'],
    async (request, response) => {
      const { day, HMTimer } = params(request)
      response.send(ResponseUtils.success(things().getNeedRemindThing(day, HMTimer)))
    },
  )

  static readonly getThingAllByRange = Required<'/things/getThingAllByRange'>(
    ['startDay', 'endDay'],
    async (request, response) => {
      const { startDay, endDay } = params(request)
      response.send(ResponseUtils.success(things().getThingAllByRange(Number(startDay), Number(endDay))))
    },
  )

  static readonly getDayAll = Required<'/things/getDayAll'>(['day'], async (request, response) => {
    response.send(ResponseUtils.success(things().getDayAll(params(request).day)))
  })

  static readonly getTheDayAll = Required<'/things/getTheDayAll'>(['day'], async (request, response) => {
    response.send(ResponseUtils.success(things().getTheDayAll(params(request).day)))
  })
}

const isChange = (entry: unknown): entry is { readonly id: string } =>
  isRecord(entry) && !!entry['id'] && typeof entry['id'] === 'string'

/** An absent lead is stored as null. */
const numberOrNull = (value: unknown): number | null => (Number.isNaN(Number(value)) ? null : Number(value))
