import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { withDateHere } from '../../../base/schedule/due_dates.ts'
import { ThingsDirService } from '../../domains/things/service/things_dir_service.ts'
import { ThingsService } from '../../domains/things/service/things_service.ts'
import { debouncedNotice } from '../change_notice.ts'
import {
  type OpenModelScheduleTaskPayload,
  normalizeThingPayload,
  normalizeThingUpdatePayload,
} from './task_payload.ts'

const NO_SUCH_LIST = '任务清单不存在'
const notifyThingsChanged = debouncedNotice('open-model-things-changed')

/** Makes and changes to-dos. The pages show each change at once; the next sync sends it. */
export class TaskChanges {
  private readonly things = ThingsService.getInstance()
  private readonly lists = ThingsDirService.getInstance()

  getThingDetail(id: string): ThingsRecord {
    const thing = this.things.getById(id)
    if (!thing || thing.delFlag === 1) throw new Error('任务不存在')
    return withDateHere(thing)
  }

  /** A list that does not exist, or no longer, means the inbox. */
  async createThing(payload: OpenModelScheduleTaskPayload): Promise<ThingsRecord> {
    const task = normalizeThingPayload(payload)
    // The store reads a comma as several ids, and would never find this to-do again.
    if (task.id?.includes(',')) throw new Error('任务id不能包含逗号')
    const id = await this.things.addThings(
      task.title,
      this.isLiveList(task.localId) ? task.localId : '0',
      task.expireTime,
      task.id,
      task.doneFlag,
      task.fromNote,
      task.extInfo,
      task.advanceTime,
      task.allDayAdvTime,
      task.hasScheduleTime,
      task.configTime,
    )
    notifyThingsChanged({})
    return this.getThingDetail(id)
  }

  async updateThing(id: string, payload: OpenModelScheduleTaskPayload): Promise<ThingsRecord> {
    const change = normalizeThingUpdatePayload(payload, this.getThingDetail(id))
    if (change.localId !== undefined && !this.isLiveList(change.localId)) throw new Error(NO_SUCH_LIST)
    await this.things.updateById(id, change)
    notifyThingsChanged({})
    return this.getThingDetail(id)
  }

  async deleteThing(id: string): Promise<void> {
    await this.things.setIsDel(this.getThingDetail(id).id)
    notifyThingsChanged({})
  }

  async setThingDone(id: string, doneFlag: number): Promise<void> {
    await this.things.setIsDone(this.getThingDetail(id).id, doneFlag)
    notifyThingsChanged({})
  }

  async moveThing(id: string, listId: string): Promise<void> {
    const list = this.lists.getDirById(listId)
    if (!list || list.delFlag === 1) throw new Error(NO_SUCH_LIST)
    await this.things.updateDirId(this.getThingDetail(id).id, listId)
    notifyThingsChanged({})
  }

  private isLiveList(localId: string): boolean {
    return this.lists.getDirLisNoCount().some((list) => list.localId === localId && list.delFlag !== 1)
  }
}
