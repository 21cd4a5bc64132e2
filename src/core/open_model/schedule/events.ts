import type { OpenModelScheduleChangeNotice } from '../../../base/open_model_routes.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { Result } from '../../../base/result.ts'
import { timeZoneHere } from '../../../base/schedule/event_clock.ts'
import { firstDayOf } from '../../../base/schedule/repeat_rule.ts'
import { localDay } from '../../../base/utils/local_days.ts'
import { ScheduleService } from '../../domains/schedule/service/schedule_service.ts'
import { debouncedNotice } from '../change_notice.ts'
import { toText } from '../handler.ts'
import {
  type OpenModelScheduleEventPayload,
  normalizeEventPayload,
  validateEventCreatePayload,
} from './event_payload.ts'
import { readEventUpdate, ruleDayOn } from './event_update.ts'
import { parseDayValue, toNumber } from './values.ts'

const notifyScheduleChanged = debouncedNotice('open-model-schedule-changed')

/** Makes, changes and deletes events. Each change is announced to the pages. */
export class EventChanges {
  private readonly schedules = ScheduleService.getInstance()

  /** By uuid when there is one; with a day, what holds that occurrence of a series now. */
  getEventDetail(id: unknown, uuid: string, day = ''): ScheduleRecord {
    const event = this.schedules.findLive(refOf(id, uuid))
    if (!event) throw new Error('日程不存在')
    const held = event.repeatDays && day ? this.schedules.findPartOn(event, day) : event
    if (!held) throw new Error('这一天没有这个日程')
    return held
  }

  async createEvent(payload: OpenModelScheduleEventPayload): Promise<ScheduleRecord> {
    validateEventCreatePayload(payload)
    const fields = { ...normalizeEventPayload(payload), timeZone: timeZoneHere() }
    const identity = refOf(payload['id'], toText(payload['uuid']))
    const created = done(await this.schedules.applyChange({ kind: 'create', fields, ...identity }))
    notify('create', created)
    return created
  }

  /** Answers the event as it is now; after a move or a split that is a new one. */
  async updateEvent(payload: OpenModelScheduleEventPayload): Promise<ScheduleRecord> {
    const isWhole = toText(payload['updateScope']).trim() === 'all'
    const day = isWhole ? '' : localDay(parseDayValue(payload['occurrenceDay'], NaN))
    const old = this.getEventDetail(payload['id'], toText(payload['uuid']), day)
    const edit = (newest: ScheduleRecord) => {
      const change = readEventUpdate(newest, payload)
      const isEndNew = newest.repeatDays && change.fields.repeatEndTime !== undefined
      const next = isEndNew && this.schedules.findNextPart(newest)
      if (next) throw new Error(`这个重复日程从 ${firstDayOf(next)} 起由另一个接续，请查询那天的日程，改接续的那一个`)
      return change
    }
    const updated = done(await this.schedules.applyChange({ kind: 'edit', event: old, edit }))
    notify(updated.uuid === old.uuid ? 'update' : 'create', updated)
    return updated
  }

  /**
   * Of a series only the occurrence on `day`; without one all of this record and of what goes on after it. Where a series
   * was cut, that is how a tool ends it there.
   */
  async deleteEvent(id: unknown, uuid: string, day = ''): Promise<void> {
    const event = this.schedules.findLive(refOf(id, uuid)) && this.getEventDetail(id, uuid, day)
    if (!event) throw new Error('删除日程失败')
    const deletion = day
      ? ({ day: ruleDayOn(event, day), scope: 'one' } as const)
      : ({ day: firstDayOf(event), scope: 'future' } as const)
    const { data } = await this.schedules.applyChange({ kind: 'delete', event, deletion })
    if (!data) throw new Error('删除日程失败')
    notify('delete', data)
  }
}

const refOf = (id: unknown, uuid: string) => ({ id: toNumber(id), uuid })

function done({ data, msg }: Result<ScheduleRecord>): ScheduleRecord {
  if (!data) throw new Error(msg)
  return data
}

function notify(action: OpenModelScheduleChangeNotice['action'], event: ScheduleRecord): void {
  const { id, uuid } = event
  const day = localDay(event.startDay || event.startTime || Date.now())
  notifyScheduleChanged({ action, ids: id ? [id] : [], uuids: uuid ? [uuid] : [], day })
}
