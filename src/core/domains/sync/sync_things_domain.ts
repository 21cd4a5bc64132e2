import { setTimeout as delay } from 'node:timers/promises'
import { KeyedQueue, limitConcurrency } from '../../../base/async.ts'
import config from '../../../base/config.ts'
import { NOTE_ACTION_V2 } from '../../../base/constants.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { RESULT_CODE, type Result, ResultUtils } from '../../../base/result.ts'
import {
  asSent,
  asTaken,
  isOutlived,
  onItsWay,
  replacedBy,
  withLostChanges,
  withoutOwnChanges,
} from '../../platform/dao/own_changes.ts'
import { flushStores, withLateWrites } from '../../platform/dao/stored_state.ts'
import type { CloudAnswer } from '../../platform/http/cloud_answer.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { syncTimeService } from '../note/service/sync_time_service.ts'
import type { ThingLine } from '../note/shared/thing_lines.ts'
import type { ThingsDirService } from '../things/service/things_dir_service.ts'
import type { ThingsService } from '../things/service/things_service.ts'
import { mergeThing, planThing, thingListOf } from '../things/sync/plan_things.ts'
import { SyncThingsHelper } from '../things/sync/sync_things_helper.ts'
import { thingsAPI } from '../things/sync/things_api.ts'
import type { SyncDomainContext } from './sync_notes_domain.ts'

interface SyncThingsContext extends SyncDomainContext {
  readonly thingsService: ThingsService
  readonly thingsDirService: ThingsDirService
  /** Tells the pages which to-dos have come. */
  readonly sendThings: (things: ThingsRecord[]) => void
}

/** Most of an upload is waiting for its answer. */
const AT_ONCE = 8
/** Enough to answer requests that wait: each takes several turns of the event loop. */
const ANSWERS_MS = 5

/** Brings the to-dos here and in the cloud into line, their lists first. */
export class SyncThingsDomain {
  private readonly context: SyncThingsContext
  private readonly helper: SyncThingsHelper
  private readonly queue = new KeyedQueue()
  /** Lines of notes for which the cloud has no to-do, since that was deleted long ago, or has one of another name. */
  private readonly sought = new Set<string>()
  /** Up to this time the cloud's changes have been taken in; undefined for that of the last run. */
  private fetchedTo: number | undefined

  constructor(context: SyncThingsContext) {
    this.context = context
    this.helper = new SyncThingsHelper(context.thingsService, context.thingsDirService)
  }

  /** `full` asks the cloud for every to-do. */
  async run(full = false): Promise<Result> {
    try {
      const failure = await withLateWrites(() => this.syncAll(full))
      if (failure) return this.fail(failure)
      this.context.sendSyncDone({ msg: '同步完成', event: 'things' })
      return ResultUtils.success()
    } catch (error) {
      LOG_ERR('同步待办失败', error)
      return this.fail('同步待办错误')
    }
  }

  /**
   * Over what others have made of it, up to this moment. The cloud's answer, or a result when nothing was sent. Fails
   * when the cloud is out of reach.
   */
  async pushOne({ id }: Pick<ThingsRecord, 'id'>): Promise<Result | CloudAnswer> {
    const thing = this.context.thingsService.getById(id)
    if (!thing?.localActionV2) return ResultUtils.success()
    UserContext.getInstance().needSignIn()
    if (!ResultUtils.isSuccess(await this.helper.updateThingsRemoteDirList(thing.localId))) {
      LOG_ERR('同步异常，同步单个文件夹错误', thing.localId)
      return ResultUtils.error()
    }
    const isNew = (one: ThingsRecord) =>
      Number(one.synTime ?? 0) > Number(this.context.thingsService.getById(one.id)?.synTime ?? 0)
    if (!(await this.pull(this.fetchedTo ?? syncTimeService.getThingsSyncTime(), isNew))) return ResultUtils.error()
    return (await this.send(id)) ?? ResultUtils.success()
  }

  /** Those of a note, which goes up after them. What fails is logged, and goes with the next run. */
  async pushAll(ids: readonly string[]): Promise<void> {
    try {
      await limitConcurrency(ids, AT_ONCE, async (id) => {
        if (!isSent(await this.pushOne({ id }))) LOG_ERR('更新云端待办列表失败', id)
      })
    } catch (error) {
      LOG_ERR('[things] to-dos of a note not sent', error)
    }
  }

  /** A note may have come before its to-dos, or before their ticks and names. What the cloud does not have is sought once. */
  async fetch(lines: ReadonlyMap<string, ThingLine>): Promise<void> {
    const differing = () =>
      [...lines].flatMap(([id, { title, isDone }]) => {
        const thing = this.context.thingsService.getById(id)
        if (!thing) return id
        const isSame = thing.title === title && !!thing.doneFlag === isDone
        return isSame || thing.localActionV2 || thing.delFlag ? [] : `${id} ${isDone} ${title}`
      })
    if (differing().every((one) => this.sought.has(one)) || !ResultUtils.isSuccess(await this.run())) return
    for (const one of differing()) this.sought.add(one)
  }

  async pushDir(): Promise<Result> {
    const result = await this.helper.updateThingsRemoteDirList()
    if (!ResultUtils.isSuccess(result)) LOG_ERR('同步异常，上传待办文件夹信息出错')
    return result
  }

  /** What has failed, in words for the user; nothing when all went well. */
  private async syncAll(full: boolean): Promise<string | undefined> {
    const { thingsService: things } = this.context
    if (!ResultUtils.isSuccess(await this.helper.updateThingsRemoteDirList())) return '同步异常，上传待办文件夹信息出错'
    if (!ResultUtils.isSuccess(await this.helper.updateThingsLocalDirList())) return '同步异常，获取待办文件夹信息出错'
    // Pulled records first: the cloud may have a newer version of a to-do whose first answer was lost.
    if (!(await this.pull(full ? 0 : syncTimeService.getThingsSyncTime()))) return '同步失败'
    for (const thing of things.getAll(undefined, 'createTime', 'desc').filter(({ localActionV2 }) => localActionV2)) {
      if (isSent(await this.pushOne(thing))) continue
      LOG_ERR('更新云端待办列表失败', thing.id)
      return '同步失败'
    }
    const time = this.fetchedTo ?? 0
    const outlived = things.getAll().filter((thing) => isOutlived(thing, time))
    if (outlived.length) await things.updateQuietly(new Map(outlived.map(({ id }) => [id, { replaced: undefined }])))
    await syncTimeService.setThingsSyncTime(time)
    return undefined
  }

  /** False when the cloud refuses. `isToTell`: of these to-dos the pages hear. */
  private async pull(since: number, isToTell: (thing: ThingsRecord) => boolean = () => true): Promise<boolean> {
    const { data: answer } = await thingsAPI.getAllThings(this.userId, since)
    if (answer.code !== 200 || !Array.isArray(answer.data)) {
      LOG_ERR('获取云端待办列表错误', answer.code)
      return false
    }
    const told = answer.data.filter(isToTell)
    // One may have been moved into a list that is new. Without it the to-do would go to the inbox, also in the cloud.
    const lists = new Set(this.context.thingsDirService.getDirLisNoCount().map(({ dirId }) => dirId))
    const isInNewList = answer.data.some(({ dirId, delFlag }) => dirId && !delFlag && !lists.has(dirId))
    if (isInNewList && !ResultUtils.isSuccess(await this.helper.updateThingsLocalDirList())) return false
    await this.takeIn(answer.data)
    this.fetchedTo = answer.sysTime ?? since
    await delay(ANSWERS_MS) // thousands of to-dos take as long to tell as to take in
    if (told.length) this.context.sendThings(told)
    return true
  }

  /** Undefined when there is nothing to send any more. */
  private async send(id: string): Promise<CloudAnswer | undefined> {
    const { thingsService: things, thingsDirService: folders } = this.context
    return this.queue.run(id, async () => {
      const waiting = things.getById(id)
      if (waiting?.localActionV2) {
        await things.updateQuietly(new Map([[id, onItsWay(waiting)]]))
        await flushStores()
      }
      const thing = things.getById(id)
      if (!thing?.localActionV2) return undefined
      const fields = withoutOwnChanges(thing)
      const dirId = folders.getDirLisNoCount().find((folder) => folder.localId === thing.localId)?.dirId ?? ''
      const sent = { userId: this.userId, sn: config.APP.APP_KEY, ...fields, dirId }
      const { data: answer } = await thingsAPI.saveThings(sent)
      if (answer.code !== 200) return answer
      const { synTime = thing.synTime } = answer.data ?? {}
      // What was changed while the answer came still has to go.
      const now = things.getById(id)
      const known = { synTime: synTime ?? 0, replaced: replacedBy(thing, now?.ownChanges ?? [], []) }
      const settled = { ...asSent(thing, Number(synTime)), localActionV2: NOTE_ACTION_V2.DEFAULT }
      const news = { ...answer.data, localId: thing.localId, dirId, ...settled }
      await things.updateQuietly(new Map([[id, now === thing ? news : known]]))
      // Flushed at once, also in a bulk run: after a crash it would be uploaded again, over other devices' later edits.
      await flushStores()
      return answer
    })
  }

  /** Synchronous, so that no to-do can change between the decision and the write. */
  private async takeIn(cloud: readonly ThingsRecord[]): Promise<void> {
    const { thingsService: things, thingsDirService } = this.context
    const folders = thingsDirService.getDirLisNoCount()
    const known = new Map(things.getAll().map((thing) => [thing.id, thing]))
    const news = cloud.flatMap((thing) => {
      const stored = known.get(thing.id)
      const time = Number(thing.synTime ?? 0)
      const local = stored && withLostChanges(stored, thing, time, NOTE_ACTION_V2.UPDATE)
      const step = planThing(local, thing, folders)
      if (step === 'skip') return local && local !== stored ? [local] : []
      const settled = { ...thing, ...asTaken(stored ?? {}, time), localActionV2: NOTE_ACTION_V2.DEFAULT }
      const placed = { ...settled, localId: thingListOf(settled, folders) }
      return [local && step === 'merge' ? mergeThing(local, placed, time) : placed]
    })
    await things.storeCloud(news)
  }

  private get userId(): string {
    return UserContext.getInstance().userId
  }

  private fail(msg: string): Result {
    this.context.sendSyncError({ msg, event: 'things' })
    return ResultUtils.error()
  }
}

const isSent = ({ code }: Result | CloudAnswer): boolean => code === RESULT_CODE.SUCCESS || code === 200
