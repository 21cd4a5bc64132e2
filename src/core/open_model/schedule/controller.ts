import { fieldsOf } from '../../../base/is_record.ts'
import { ResponseUtils } from '../../interfaces/http/common/response_utils.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import { localDay } from '../../../base/utils/local_days.ts'
import { type OpenModelHandler, type OpenModelParams, requiredText, toText } from '../handler.ts'
import { type OpenModelScheduleItemRef, OpenModelScheduleService, type OperateInput } from './service.ts'
import { parseDayValue } from './values.ts'

export class OpenModelScheduleController {
  static readonly health = logged('health', (service) => service.getHealth())

  static readonly overview = logged('overview', (service, { day, startDay, endDay }) =>
    service.getOverview(
      toText(day)
        ? { day: toText(day) }
        : { startDay: requiredText('startDay', startDay), endDay: requiredText('endDay', endDay) },
    ),
  )

  static readonly getItem = logged('item', (service, params) =>
    service.getItem(itemRef(params), localDay(parseDayValue(params['occurrenceDay'], NaN))),
  )

  static readonly getTaskList = logged('task list', (service, params) => service.getTaskList(params))

  static readonly getNimbleList = logged('nimble list', (service, params) => service.getNimbleList(params))

  static readonly getNimbleDetail = logged('nimble detail', (service, params) =>
    service.getNimbleDetail(requiredText('id或localId', params['localId'], params['id']), params),
  )

  static readonly create = logged('create', (service, params) => {
    const type = toText(params['type']) || 'event'
    if (type !== 'event' && type !== 'task') throw new Error('type仅支持event或task')
    return service.create(type, params)
  })

  static readonly update = logged('update', (service, params) =>
    // An event that was read has its stored number there.
    service.update(itemRef({ ...params, type: toText(params['type']).replace(/^\d+$/, '') || 'event' }), params),
  )

  static readonly delete = logged('delete', (service, params) => {
    const given = params['occurrenceDay']
    const day = given ? localDay(parseDayValue(given)) : ''
    if (given && !day) throw new Error('occurrenceDay无效')
    return service.delete(itemRef(params), day)
  })

  static readonly operate = logged('operate', (service, params) => service.operate(operateInput(params)))
}

function itemRef(params: OpenModelParams): OpenModelScheduleItemRef {
  const { id, uuid } = params
  const type = requiredText('type', params['type'])
  if (type === 'task') return { type, id: requiredText('id', id) }
  if (type === 'nimble') return { type, localId: nimbleIdOf(params) }
  if (type !== 'event') throw new Error('type仅支持event、task或nimble')
  if (!id && !uuid) throw new Error('缺少参数id或uuid')
  return { type, id, uuid: toText(uuid) }
}

function operateInput(params: OpenModelParams): OperateInput {
  const action = requiredText('action', params['action'])
  if (params['type'] === 'nimble') {
    const localId = nimbleIdOf(params)
    if (action !== 'top' && action !== 'untop') throw new Error('关注星action仅支持top或untop')
    return { type: 'nimble', action, localId }
  }
  const id = requiredText('id', params['id'])
  if (action === 'move') return { type: 'task', action, id, localId: requiredText('localId', params['localId']) }
  if (action !== 'complete' && action !== 'uncomplete') throw new Error('任务action仅支持complete、uncomplete或move')
  return { type: 'task', action, id }
}

function nimbleIdOf({ localId, nimbleId, id }: OpenModelParams): string {
  return requiredText('localId', localId, nimbleId, id)
}

function logged(
  word: string,
  operation: (service: OpenModelScheduleService, params: OpenModelParams) => object | Promise<object>,
): OpenModelHandler {
  return async (params) => {
    try {
      if (word !== 'health') LOG_INF(`[open-model-schedule] ${word} request`, forLog(params))
      const result = await operation(OpenModelScheduleService.getInstance(), params)
      LOG_INF(`[open-model-schedule] ${word} success`, { ...forLog(result), ...forLog(fieldsOf(result)['item']) })
      return ResponseUtils.success(result)
    } catch (error) {
      LOG_ERR(`[open-model-schedule] ${word} error`, error)
      throw error
    }
  }
}

/** Ids, days and counts; never what the user has written. */
function forLog(record: unknown): Record<string, unknown> {
  const { type, action, id, uuid, localId, day, startDay, endDay, total, events, tasks } = fieldsOf(record)
  const fields = Object.entries({ type, action, id, uuid, localId, day, startDay, endDay, total, events, tasks })
  return Object.fromEntries(
    fields.flatMap(([name, value]) =>
      value === undefined ? [] : [[name, Array.isArray(value) ? value.length : value]],
    ),
  )
}
