import { ThingsService } from '../../../domains/things/service/things_service.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { Required, type RouteHandler, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const things = () => ThingsService.getInstance()
const done = ResponseUtils.success<undefined>()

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
    response.send(done)
  })

  static readonly updateThings = Required<'/things/updateThings'>(['id'], async (request, response) => {
    const fields = params(request)
    await things().updateById(String(fields.id), fields)
    response.send(done)
  })

  static readonly batchUpdateThings = Required<'/things/batchUpdateThings'>(['json'], async (request, response) => {
    try {
      const list: unknown = JSON.parse(params(request).json)
      const writes: Promise<void>[] = []
      for (const entry of Object.values(Object(list) as object) as unknown[])
        if (typeof entry === 'object' && entry && 'id' in entry && entry.id && typeof entry.id === 'string')
          writes.push(things().updateById(entry.id, entry))
      await Promise.all(writes)
      response.send(done)
    } catch (error) {
      LOG_ERR('[things] batch broken off', error)
      response.send(ResponseUtils.error())
    }
  })

  static readonly setIsTop = Required<'/things/setIsTop'>(['id', 'isTop'], async (request, response) => {
    const { id, isTop } = params(request)
    await things().setIsTop(id, Number(isTop) || 0)
    response.send(done)
  })

  static readonly setIsDel = Required<'/things/setIsDel'>(['id'], async (request, response) => {
    await things().setIsDel(params(request).id)
    response.send(done)
  })

  static readonly setIsDone = Required<'/things/setIsDone'>(['id'], async (request, response) => {
    const { id, isDone = 1 } = params(request)
    await things().setIsDone(id, Number.isNaN(Number(isDone)) ? 1 : Number(isDone))
    response.send(done)
  })

  static readonly moveFolder = Required<'/things/moveFolder'>(['id', 'localId'], async (request, response) => {
    const { id, localId } = params(request)
    await things().updateDirId(id, localId)
    response.send(ResponseUtils.success(true))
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

/** An absent lead is stored as null. */
const numberOrNull = (value: unknown): number | null => (Number.isNaN(Number(value)) ? null : Number(value))
