import { KeyedQueue } from '../../../base/async.ts'
import type { OpenModelScheduleChangeNotice } from '../../../base/open_model_routes.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import { eventUuid, nextItemId } from '../../../base/schedule/item_ids.ts'
import { localDay } from '../../../base/utils/local_days.ts'
import { ScheduleService } from '../../domains/schedule/service/schedule_service.ts'
import { SyncManager } from '../../domains/sync/sync_manager.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { debouncedNotice } from '../change_notice.ts'
import { toText } from '../handler.ts'
import {
  type NormalizedEvent,
  type OpenModelScheduleEventPayload,
  normalizeEventPayload,
  validateEventCreatePayload,
} from './event_payload.ts'
import { planEventUpdate } from './event_update.ts'
import { toNumber } from './values.ts'

const notifyScheduleChanged = debouncedNotice('open-model-schedule-changed')

/** Makes, changes and deletes events. Each change is announced to the pages, and its day is pushed at once. */
export class EventChanges {
  private readonly schedules: ScheduleService
  /** A move takes two writes; a second one of the same event in between would leave it there twice. */
  private readonly queue = new KeyedQueue()

  constructor(schedules = ScheduleService.getInstance()) {
    this.schedules = schedules
  }

  /** By uuid when there is one. */
  getEventDetail(id: unknown, uuid: string): ScheduleRecord {
    const event = this.findEvent(id, uuid)
    if (!event) throw new Error('日程不存在')
    return event
  }

  createEvent(payload: OpenModelScheduleEventPayload): Promise<ScheduleRecord> {
    return this.queue.run('events', async () => {
      validateEventCreatePayload(payload)
      const event = this.withFreshEventIdentity(normalizeEventPayload(payload), toNumber(payload['id']))
      const uuid = toText(payload['uuid']) || event.uuid
      const created = stored(await this.schedules.createScheduleLocal({ ...event, uuid }), '创建日程失败')
      notifyAndPushEventChange('create', created)
      return created
    })
  }

  /** Answers the event as it is now; after a move or a split that is a new one. */
  updateEvent(payload: OpenModelScheduleEventPayload): Promise<ScheduleRecord> {
    return this.queue.run('events', async () => {
      const old = this.getEventDetail(payload['id'], toText(payload['uuid']))
      const { id, uuid } = old
      const plan = planEventUpdate(old, payload)
      if (plan.kind === 'recreate')
        return this.replace(plan.event, 'delete', async () =>
          stored(await this.schedules.deleteScheduleById(id, uuid), '删除原日程失败'),
        )
      if (plan.kind === 'split')
        return this.replace(plan.event, 'update', async () =>
          stored(await this.schedules.updateSchedule({ id, uuid, ...plan.truncated }), '截断原重复日程失败'),
        )
      const updated = stored(await this.schedules.updateSchedule({ id, uuid, ...plan.event }), '更新日程失败')
      notifyAndPushEventChange('update', updated)
      return updated
    })
  }

  /** A series is deleted whole. */
  deleteEvent(id: unknown, uuid: string): Promise<void> {
    return this.queue.run('events', async () => {
      const event = this.findEvent(id, uuid)
      const deleted = event && (await this.schedules.deleteScheduleById(event.id, event.uuid))
      if (typeof deleted !== 'object') throw new Error('删除日程失败')
      notifyAndPushEventChange('delete', deleted)
    })
  }

  /** The new event is stored first: whatever fails, the user still has one of the two. */
  private async replace(
    event: NormalizedEvent,
    action: 'update' | 'delete',
    endOld: () => Promise<ScheduleRecord>,
  ): Promise<ScheduleRecord> {
    const created = stored(await this.schedules.createScheduleLocal(this.withFreshEventIdentity(event)), '更新日程失败')
    try {
      notifyAndPushEventChange(action, await endOld())
    } catch (error) {
      await this.schedules.deleteScheduleById(created.id, created.uuid)
      throw error
    }
    notifyAndPushEventChange('create', created)
    return created
  }

  private findEvent(id: unknown, uuid: string): ScheduleRecord | undefined {
    const number = toNumber(id, Number.NaN)
    return this.schedules.getAllSchedule().find((event) => (uuid ? event.uuid === uuid : event.id === number))
  }

  private withFreshEventIdentity(event: NormalizedEvent, givenId = 0) {
    const id = givenId || this.nextFallbackEventId()
    return { id, uuid: eventUuid(id, event.repeatDays), ...event }
  }

  /** The time in seconds, which an earlier run or another device may have used already. */
  private nextFallbackEventId(): number {
    const live = new Set(this.schedules.getAllSchedule().map((event) => event.id))
    return nextItemId((id) => live.has(id) || !!this.schedules.getByUUid(String(id)))
  }
}

/** The store answers a refusal with its text, or with nothing. */
function stored(answer: ScheduleRecord | string | undefined, failure: string): ScheduleRecord {
  if (typeof answer !== 'object') throw new Error(answer ?? failure)
  return answer
}

function notifyAndPushEventChange(action: OpenModelScheduleChangeNotice['action'], event: ScheduleRecord): void {
  const { id, uuid } = event
  const day = localDay(event.startDay || event.startTime || Date.now())
  notifyScheduleChanged({ action, ids: id ? [id] : [], uuids: uuid ? [uuid] : [], day })
  const failure = `[open-model-schedule] push ${action === 'create' ? 'created event' : 'event change'} failed`
  SyncManager.getInstance()
    .pushOneSchedule(day)
    .catch((error: unknown) => LOG_ERR(failure, { id, uuid }, error))
}
