import { KeyedQueue } from '../../../../base/async.ts'
import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { ThingsDirRecord, ThingsRecord } from '../../../../base/model/things_model.ts'
import { RESULT_CODE, type Result, ResultUtils } from '../../../../base/result.ts'
import { changedHere, onItsWay, underOwnChanges } from '../../../platform/dao/own_changes.ts'
import { flushStores } from '../../../platform/dao/stored_state.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { INBOX_ID } from '../repo/things_dir_dao.ts'
import { ThingsDirService } from '../service/things_dir_service.ts'
import { ThingsService } from '../service/things_service.ts'
import { thingListOf } from './plan_things.ts'
import { thingsAPI } from './things_api.ts'

const SENT_FIELDS = ['dirId', 'localId', 'userId', 'name', 'createTime', 'updateTime', 'synTime', 'delFlag'] as const

/** Keeps the lists of to-dos and the cloud's in step. */
export class SyncThingsHelper {
  private readonly things: ThingsService
  private readonly folders: ThingsDirService
  private readonly queue = new KeyedQueue()

  constructor(things = ThingsService.getInstance(), folders = ThingsDirService.getInstance()) {
    this.things = things
    this.folders = folders
  }

  /** Sends the lists that have changed, and the given one when the cloud does not know it yet. */
  updateThingsRemoteDirList(localId?: string): Promise<Result> {
    return this.queue.run('folders', async () => {
      try {
        const getWaiting = () =>
          this.folders
            .getDirLisNoCount()
            .filter((folder) => folder.localId !== INBOX_ID)
            .filter((folder) => folder.localActionV2 || (folder.localId === localId && !folder.dirId))
        if (!getWaiting().length) return ResultUtils.success()
        // Lists go up whole, and others may have renamed or deleted them.
        const { data: newest } = await thingsAPI.getThingsDirList(this.userId)
        if (newest.code !== 200 || !newest.data) return ResultUtils.error()
        const inCloud = new Map(newest.data.map((folder) => [folder.localId, folder]))
        await Promise.all(getWaiting().map((folder) => this.mergeNewest(folder, inCloud.get(folder.localId))))
        await flushStores()
        const sent = getWaiting()
        const list = sent.map((folder) => Object.fromEntries(SENT_FIELDS.map((name) => [name, folder[name]])))
        const { data: answer } = await thingsAPI.saveThingsDir(this.userId, list)
        if (answer.code !== 200 || !Array.isArray(answer.data)) {
          LOG_ERR('更新待办云端文件夹失败', answer.code)
          return ResultUtils.error()
        }
        await this.takeAnswers(sent, answer.data)
        return ResultUtils.success()
      } catch (error) {
        LOG_ERR('更新待办云端文件夹失败 catch', error)
        return ResultUtils.error()
      }
    })
  }

  private async mergeNewest(folder: ThingsDirRecord, cloud: ThingsDirRecord | undefined): Promise<void> {
    const { localId, ownChanges } = folder
    const newest = cloud && ownChanges ? underOwnChanges(folder, cloud, Number(cloud.synTime ?? 0)) : folder
    if (!cloud || ownChanges) await this.folders.updateQuietly(localId, { ...newest, ...onItsWay(newest) })
  }

  /** The cloud lists its folders whole: what it lacks has been deleted elsewhere. Fails when the cloud is out of reach. */
  updateThingsLocalDirList(): Promise<Result> {
    return this.queue.run('folders', async () => {
      const { data: answer } = await thingsAPI.getThingsDirList(this.userId)
      if (answer.code !== 200 || !Array.isArray(answer.data)) {
        LOG_ERR('更新待办本地文件夹失败', answer.code)
        return ResultUtils.error()
      }
      const cloud = new Map(answer.data.map((folder) => [folder.localId, folder]))
      cloud.delete(INBOX_ID)
      const writes: Promise<unknown>[] = []
      for (const { localId, localActionV2 } of this.folders.getDirLisNoCount()) {
        const folder = cloud.get(localId)
        cloud.delete(localId)
        if (localId === INBOX_ID || localActionV2) continue
        if (folder) writes.push(this.folders.updateByRomoteId(localId, folder))
        else if (!answer.hasGaps) writes.push(this.folders.deleteDir(localId))
      }
      for (const folder of cloud.values()) writes.push(this.folders.createDirByRemote(folder))
      await Promise.all([...writes, this.settleThings()])
      return ResultUtils.success()
    })
  }

  async createByRemote(cloud: ThingsRecord): Promise<Result> {
    const placed = { ...cloud, localActionV2: NOTE_ACTION_V2.DEFAULT }
    await this.things.createByRemote({ ...placed, localId: thingListOf(placed, this.folders.getDirLisNoCount()) })
    return ResultUtils.success()
  }

  async doRemoteDelete({ id }: ThingsRecord): Promise<Result<{ id: string } | { noteId: string }>> {
    const { data: answer } = await thingsAPI.delThings(this.userId, id)
    return answer.code === 200
      ? ResultUtils.success({ id })
      : ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId: id })
  }

  /** A list that has come or gone changes where its to-dos are shown; the cloud need not hear of that. */
  private settleThings(): Promise<void> {
    const folders = this.folders.getDirLisNoCount()
    const moved = this.things.getAll().flatMap((thing) => {
      const localId = thingListOf(thing, folders)
      return localId === thing.localId ? [] : [[thing.id, { localId }] as const]
    })
    return this.things.updateQuietly(new Map(moved))
  }

  private get userId(): string {
    return UserContext.getInstance().userId
  }

  /** `sent` are the stored records themselves: one that has been replaced since was changed while the answer came. */
  private async takeAnswers(sent: readonly ThingsDirRecord[], answers: readonly ThingsDirRecord[]): Promise<void> {
    const present = new Set(this.folders.getDirLisNoCount())
    const writes: Promise<unknown>[] = []
    const dirIds = new Map<string, string>()
    for (const answer of answers) {
      const folder = sent.find((one) => one.localId === answer.localId)
      const { localId, dirId, synTime } = answer
      if (!folder) continue
      if (dirId) dirIds.set(localId, dirId)
      writes.push(
        present.has(folder)
          ? this.folders.updateByRomoteLocalId(localId, answer)
          : this.folders.updateQuietly(localId, { dirId, synTime } as Partial<ThingsDirRecord>),
      )
    }
    const moved = this.things.getAll().flatMap((thing) => {
      const dirId = dirIds.get(thing.localId)
      if (!dirId || dirId === thing.dirId) return []
      return [[thing.id, changedHere(thing, { dirId, localActionV2: NOTE_ACTION_V2.UPDATE })] as const]
    })
    await Promise.all([...writes, this.things.updateQuietly(new Map(moved))])
  }
}
