import { isRecord } from '../../../../base/is_record.ts'
import { withDateHere } from '../../../../base/schedule/due_dates.ts'
import { ThingsService } from '../../../domains/things/service/things_service.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { Answers, answering } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const things = () => ThingsService.getInstance()
const done = ResponseUtils.success<undefined>()

/** To-dos that are not here, not even as deleted ones: what was to be changed of them is not stored. */
const missingOf = (ids: readonly string[]): string[] => ids.filter((id) => !things().getById(id))
const outcomeFor = (ids: string) => (missingOf(ids.split(',')).length ? ResponseUtils.error(404, MISSING) : done)
const MISSING = '任务不存在'

/** To-dos. Most routes take several ids joined by ",". */
export class ThingsController {
  static readonly list = answering<'/things/list'>(({ localId, orderBy = 'createTime', order = 'desc' }) =>
    ResponseUtils.success(things().getAllThings(localId, orderBy, order)),
  )

  static readonly listAll = answering<'/things/listAll'>(({ localId, orderBy = 'createTime', order = 'desc' }) =>
    ResponseUtils.success(things().getAll(localId, orderBy, order).map(withDateHere)),
  )

  static readonly todayList = answering<'/things/todayList'>(({ localId, orderBy = 'createTime', order = 'desc' }) =>
    ResponseUtils.success(things().getTodayThings(localId, orderBy, order)),
  )

  static readonly add = Answers<'/things/add'>(['title'], async (sent) => {
    if (sent.id && things().getById(sent.id)) {
      // A line that was deleted comes back: what is not sent stays, and so does where the to-do was made.
      const { fromNote: _fromNote, ...fields } = sent
      await things().updateById(sent.id, { ...fields, delFlag: 0 })
      return ResponseUtils.success(sent.id)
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
    return ResponseUtils.success(id)
  })

  static readonly update = Answers<'/things/update'>(['id', 'title'], async ({ id, title }) => {
    await things().updateThings(id, title)
    return outcomeFor(id)
  })

  static readonly updateThings = Answers<'/things/updateThings'>(['id'], async (fields) => {
    const { id, title } = fields
    // while they were typed, the to-do may have been deleted elsewhere
    const hasNewWords = !!title && title !== things().getById(id)?.title
    await things().updateById(id, { ...(hasNewWords && { delFlag: 0 }), ...fields })
    return outcomeFor(id)
  })

  static readonly batchUpdateThings = Answers<'/things/batchUpdateThings'>(['json'], async ({ json }) => {
    try {
      const list: unknown = JSON.parse(json)
      const changes = Object.values(Object(list) as object).filter(isChange)
      await Promise.all(changes.map((change) => things().updateById(change.id, change)))
      const data = missingOf(changes.map(({ id }) => id))
      return data.length ? { code: 404, msg: MISSING, data } : done
    } catch (error) {
      LOG_ERR('[things] batch broken off', error)
      return ResponseUtils.error()
    }
  })

  static readonly setIsTop = Answers<'/things/setIsTop'>(['id', 'isTop'], async ({ id, isTop }) => {
    await things().setIsTop(id, Number(isTop) || 0)
    return outcomeFor(id)
  })

  static readonly setIsDel = Answers<'/things/setIsDel'>(['id'], async ({ id }) => {
    await things().setIsDel(id)
    return done
  })

  static readonly setIsDone = Answers<'/things/setIsDone'>(['id'], async ({ id, isDone = 1 }) => {
    await things().setIsDone(id, Number.isNaN(Number(isDone)) ? 1 : Number(isDone))
    return outcomeFor(id)
  })

  static readonly moveFolder = Answers<'/things/moveFolder'>(['id', 'localId'], async ({ id, localId }) => {
    await things().updateDirId(id, localId)
    return things().getById(id) ? ResponseUtils.success(true) : ResponseUtils.error(404, MISSING)
  })

  static readonly getNeedRemindThing = Answers<'/things/getNeedRemindThing'>(['day', 'HMTimer'], ({ day, HMTimer }) =>
    ResponseUtils.success(things().getNeedRemindThing(day, HMTimer)),
  )

  static readonly getThingAllByRange = Answers<'/things/getThingAllByRange'>(
    ['startDay', 'endDay'],
    ({ startDay, endDay }) => ResponseUtils.success(things().getThingAllByRange(Number(startDay), Number(endDay))),
  )

  static readonly getDayAll = Answers<'/things/getDayAll'>(['day'], ({ day }) =>
    ResponseUtils.success(things().getDayAll(day)),
  )

  static readonly getTheDayAll = Answers<'/things/getTheDayAll'>(['day'], ({ day }) =>
    ResponseUtils.success(things().getTheDayAll(day)),
  )
}

const isChange = (entry: unknown): entry is { readonly id: string } =>
  isRecord(entry) && !!entry['id'] && typeof entry['id'] === 'string'

/** An absent lead is stored as null. */
const numberOrNull = (value: unknown): number | null => (Number.isNaN(Number(value)) ? null : Number(value))
