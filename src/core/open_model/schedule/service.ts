import { OPEN_MODEL_SCHEDULE_ROUTES, type OpenModelHealth } from '../../../base/open_model_routes.ts'
import { withDateHere } from '../../../base/schedule/due_dates.ts'
import { ThingsService } from '../../domains/things/service/things_service.ts'
import { refusalOf } from '../guard.ts'
import { type OpenModelParams, toText } from '../handler.ts'
import { capabilitiesOf, featureHealth } from '../health.ts'
import { OpenModelNoteService } from '../note/service.ts'
import { EventChanges } from './events.ts'
import { mapEventItem, mapTaskItem } from './items.ts'
import { isNimbleInRange, isTaskLinkedToNimble } from './nimble_query.ts'
import { Nimbles } from './nimbles.ts'
import { dayWindow, eventsByDay, tasksByDay } from './overview.ts'
import { listTasks } from './task_list.ts'
import { TaskChanges } from './tasks.ts'
import { toBoolean, toNumber } from './values.ts'

export type OpenModelScheduleItemRef =
  | { readonly type: 'event'; readonly id: unknown; readonly uuid: string }
  | { readonly type: 'task'; readonly id: string }
  | { readonly type: 'nimble'; readonly localId: string }

export type OperateInput =
  | { readonly type: 'nimble'; readonly action: 'top' | 'untop'; readonly localId: string }
  | { readonly type: 'task'; readonly action: 'complete' | 'uncomplete'; readonly id: string }
  | { readonly type: 'task'; readonly action: 'move'; readonly id: string; readonly localId: string }

/** The calendar for outside tools: events, to-dos and follow-stars. Failures are thrown with a text for the caller. */
export class OpenModelScheduleService {
  private static instance?: OpenModelScheduleService

  static getInstance(): OpenModelScheduleService {
    return (this.instance ??= new OpenModelScheduleService())
  }

  private readonly events = new EventChanges()
  private readonly tasks = new TaskChanges()
  private readonly nimbles = new Nimbles()

  getHealth(): OpenModelHealth {
    const capabilities = capabilitiesOf(OPEN_MODEL_SCHEDULE_ROUTES)
    return featureHealth('schedule', capabilities, capabilities)
  }

  /** The stars that the user follows are listed on every day. */
  async getOverview(input: { readonly day: string } | { readonly startDay: string; readonly endDay: string }) {
    const window = 'day' in input ? dayWindow(input.day, input.day) : dayWindow(input.startDay, input.endDay)
    return {
      scope: 'day' in input ? 'day' : 'range',
      ...input,
      events: await eventsByDay(window),
      tasks: tasksByDay(window),
      nimbles: this.nimbles.getAllVisibleNimbles().filter((item) => item.starFlag || isNimbleInRange(item, window)),
    }
  }

  /** With a day, what holds that occurrence of a series now. */
  getItem(ref: OpenModelScheduleItemRef, occurrenceDay = '') {
    const { type } = ref
    if (type === 'event')
      return { type, item: mapEventItem(this.events.getEventDetail(ref.id, ref.uuid, occurrenceDay)) }
    if (type === 'nimble') return { type, item: this.nimbles.getNimble(ref.localId) }
    return { type, item: mapTaskItem(this.tasks.getThingDetail(ref.id)) }
  }

  getTaskList(query: OpenModelParams) {
    return listTasks(query)
  }

  getNimbleList(query: OpenModelParams) {
    return this.nimbles.getNimbleList(query)
  }

  async getNimbleDetail(localId: string, { includeSourceNote, includeRelatedTasks, taskId }: OpenModelParams) {
    const item = this.nimbles.getNimble(localId)
    return {
      item,
      sourceNote: toBoolean(includeSourceNote) ? await readSourceNote(item.noteId) : undefined,
      relatedTasks: toBoolean(includeRelatedTasks) ? this.getRelatedTasksForNimble(localId, toText(taskId)) : undefined,
    }
  }

  async create(type: 'event' | 'task', payload: OpenModelParams) {
    if (type === 'task') return { type, item: mapTaskItem(await this.tasks.createThing(payload)) }
    return { type, item: mapEventItem(await this.events.createEvent(payload)) }
  }

  async update(ref: OpenModelScheduleItemRef, payload: OpenModelParams) {
    const answer = { type: ref.type, success: true }
    if (ref.type === 'event') return { ...answer, item: mapEventItem(await this.events.updateEvent(payload)) }
    if (ref.type === 'nimble') return { ...answer, item: await this.nimbles.updateNimble(ref.localId, payload) }
    return { ...answer, item: mapTaskItem(await this.tasks.updateThing(ref.id, payload)) }
  }

  async delete(ref: OpenModelScheduleItemRef, occurrenceDay = '') {
    if (ref.type === 'event') {
      await this.events.deleteEvent(ref.id, ref.uuid, occurrenceDay)
      return { type: ref.type, success: true, id: toNumber(ref.id), uuid: ref.uuid || undefined }
    }
    await (ref.type === 'task' ? this.tasks.deleteThing(ref.id) : this.nimbles.deleteNimble(ref.localId))
    return { ...ref, success: true }
  }

  async operate(input: OperateInput) {
    const answer = { ...input, success: true }
    if (input.type === 'nimble')
      return { ...answer, item: await this.nimbles.updateNimble(input.localId, { starFlag: input.action === 'top' }) }
    if (input.action === 'move') await this.tasks.moveThing(input.id, input.localId)
    else await this.tasks.setThingDone(input.id, input.action === 'complete' ? 1 : 0)
    return answer
  }

  private getRelatedTasksForNimble(localId: string, taskId: string) {
    const tasks = taskId ? [this.tasks.getThingDetail(taskId)] : ThingsService.getInstance().getAll().map(withDateHere)
    return tasks.filter((task) => isTaskLinkedToNimble(task, localId)).map(mapTaskItem)
  }
}

/** The calendar is no way around the switch and the permission of the notes; only their range of days does not hold. */
function readSourceNote(noteId: string) {
  const refusal = refusalOf('note')
  if (refusal) throw new Error(refusal.message)
  return OpenModelNoteService.getInstance().getFileContentForInternalConsumer(noteId)
}
