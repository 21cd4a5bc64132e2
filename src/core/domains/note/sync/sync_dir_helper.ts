import { DIR_ACTION } from '../../../../base/constants.ts'
import { ipcServer } from '../../../../base/ipc/ipc_server.ts'
import { type NoteFolder, withPlace } from '../../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { type Result, ResultUtils } from '../../../../base/result.ts'
import {
  asSent,
  isOutlived,
  onItsWay,
  underOwnChanges,
  withLostChanges,
  withoutOwnChanges,
} from '../../../platform/dao/own_changes.ts'
import { flushStores } from '../../../platform/dao/stored_state.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { DEFAULT_FOLDER_ID, DirDao } from '../repo/dir_dao.ts'
import { DirService } from '../service/dir_service.ts'
import { NoteListService, escapeName } from '../service/note_list_service.ts'
import { syncTimeService } from '../service/sync_time_service.ts'
import { inTimeSlices } from '../shared/time_slices.ts'
import { isLocalId } from '../shared/note_id_map.ts'
import { type NoteApi, noteApi } from './note_api.ts'

/**
 * Keeps the folders of notes and the cloud's in step. A cloud that refuses is no failure, for notes can go on without;
 * the result's data tells whether it has agreed.
 */
export class SyncDirHelper {
  private static instance?: SyncDirHelper

  static getInstance(): SyncDirHelper {
    return (this.instance ??= new SyncDirHelper())
  }

  private readonly api: NoteApi
  private readonly dirService = DirService.getInstance()
  private readonly dirDao = DirDao.getInstance()
  private readonly noteListService = NoteListService.getInstance()
  private remoteDirSyncTask: Promise<Result<boolean>> | undefined

  constructor(api = noteApi) {
    this.api = api
  }

  /** One push at a time; each caller is answered by one that began after the call. */
  async updateRemoteDirList(): Promise<Result<boolean>> {
    while (this.remoteDirSyncTask) {
      await this.remoteDirSyncTask
    }
    this.remoteDirSyncTask = this.doUpdateRemoteDirList().finally(() => (this.remoteDirSyncTask = undefined))
    return this.remoteDirSyncTask
  }

  async updateLocalDirList(): Promise<Result<boolean>> {
    const since = syncTimeService.getNoteDirSyncTime()
    const { data: answer } = await this.api.getDirList(this.userId, since)
    if (answer.code !== 200 || !Array.isArray(answer.data)) {
      LOG_ERR('更新本地文件夹失败', answer.code)
      return ResultUtils.success(false)
    }
    const folders = answer.data
    const notesByFolder = Map.groupBy(
      folders.length ? this.noteListService.getAllList() : [],
      (note) => note.dir ?? DEFAULT_FOLDER_ID,
    )
    let hasLost = false
    await inTimeSlices(folders, async (folder) => {
      if (await this.markLost(folder)) hasLost = true
      else await this.takeIn(folder, notesByFolder.get(folder.dirId) ?? [])
    })
    await this.useCloudIds()
    // A folder that waits is taken in before its push, which asks from this time.
    const waiting = folders.filter(({ dirId }) => this.dirDao.getByDirId(dirId)?.localAction)
    const timeOf = ({ updateTime }: NoteFolder) => Number(updateTime) || 0
    const latest = Math.max(since, Math.min(Math.max(...folders.map(timeOf)), Math.min(...waiting.map(timeOf)) - 1))
    if (latest > since) await syncTimeService.setNoteDirSyncTime(latest)
    const outlived = this.dirDao
      .getDirAllList()
      .filter((folder) => isOutlived(folder, Math.max(latest, syncTimeService.getNoteSyncTime())))
    await Promise.all(outlived.map(({ dirId }) => this.dirDao.updateById(dirId, { replaced: undefined })))
    return hasLost ? this.updateRemoteDirList() : ResultUtils.success(true)
  }

  getPendingFolders(): NoteFolder[] {
    return this.dirDao
      .getDirAllList()
      .filter((folder) => folder.dirId !== DEFAULT_FOLDER_ID && folder.localAction !== DIR_ACTION.DEFAULT)
  }

  private get userId(): string {
    return UserContext.getInstance().userId
  }

  private async doUpdateRemoteDirList(): Promise<Result<boolean>> {
    try {
      if (!this.getPendingFolders().length) return ResultUtils.success(true)
      if (!(await this.catchUp())) return ResultUtils.success(false)
      const sent = this.getPendingFolders()
      const copies = sent.map(withoutOwnChanges).map(({ dirId, ...folder }) => ({
        ...folder,
        ...(dirId ? { dirId } : {}),
        sort: folder.dragEndIdx ?? folder.sort,
      }))
      const { data: answer } = await this.api.updateDirListNew(this.userId, copies)
      if (answer.code !== 200 || !Array.isArray(answer.data)) {
        LOG_ERR('更新云端文件夹失败', answer.code)
        return ResultUtils.success(false)
      }
      return ResultUtils.success(await this.takeAnswers(sent, answer.data))
    } catch (error) {
      LOG_ERR('更新云端文件夹失败', error)
      return ResultUtils.error()
    }
  }

  /**
   * A push replaces a folder whole: what others have changed of it is taken in before, unless it was deleted on one
   * side. False when the cloud refuses.
   */
  private async catchUp(): Promise<boolean> {
    const changed = this.getPendingFolders().filter((folder) => folder.dirId && folder.ownChanges)
    if (!changed.length) return true
    const { data: answer } = await this.api.getDirList(this.userId, syncTimeService.getNoteDirSyncTime())
    if (answer.code !== 200 || !Array.isArray(answer.data)) {
      LOG_ERR('[note_sync] the cloud does not list its folders', answer.code)
      return false
    }
    const cloud = new Map(answer.data.map((folder) => [folder.dirId, folder]))
    await Promise.all(
      changed.map(async ({ dirId }) => {
        const newest = cloud.get(dirId)
        // it may have been changed once more while the cloud answered
        const own = this.dirDao.getByDirId(dirId)
        if (!own?.ownChanges) return
        const next = newest ? keptOver(newest, own) : own
        await this.dirDao.updateById(dirId, { ...next, ...onItsWay(next) })
      }),
    )
    return true
  }

  /** True when a change that had gone up has been lost to another upload: it waits again. */
  private async markLost(folder: NoteFolder): Promise<boolean> {
    const known = this.dirDao.getByDirId(folder.dirId)
    const own = known && withLostChanges(known, withPlace(folder), Number(folder.updateTime), DIR_ACTION.UPDATE)
    if (!own || own === known) return false
    await this.dirDao.updateById(folder.dirId, keptOver(folder, own))
    return true
  }

  /** `sent` are the stored records themselves: one that has been replaced since was changed while the answer came. */
  private async takeAnswers(sent: readonly NoteFolder[], answers: readonly NoteFolder[]): Promise<boolean> {
    const present = new Set(this.dirDao.getDirAllList())
    const pairs = sent.flatMap((folder, place) => {
      const answer = answers[place]
      return answer?.dirId ? [{ folder, answer }] : []
    })
    const writes = pairs.map(({ folder, answer }) => {
      const { pid: _pid, ...fields } = answer
      const id = folder.dirId || folder.tempId
      const sent = asSent(folder, Number(answer.updateTime))
      return present.has(folder)
        ? this.dirService.updateByRomoteId(id, { ...fields, ...sent })
        : this.takeId(id, answer.dirId)
    })
    await Promise.all(writes)
    await this.useCloudIds()
    for (const { folder, answer } of pairs)
      if (!folder.dirId) ipcServer.send('sync_new_dir', { tempId: folder.tempId, dirId: answer.dirId })
    return this.correctParents(pairs.map(({ answer }) => answer))
  }

  /** A folder that has got its id is no longer new, whatever else still has to be sent of it. */
  private async takeId(id: string, dirId: string): Promise<void> {
    const folder = this.dirDao.getByDirId(id)
    if (!folder || folder.dirId) return
    const isNew = folder.localAction === DIR_ACTION.CREATE
    await this.dirDao.updateById(id, { dirId, ...(isNew ? { localAction: DIR_ACTION.UPDATE } : {}) })
  }

  /** Notes and folders that still name a folder by its first id. Also mends what a crash has left half done. */
  private async useCloudIds(): Promise<void> {
    const ids = new Map(
      this.dirDao
        .getDirAllList()
        .filter(({ tempId, dirId }) => dirId && isLocalId(tempId ?? ''))
        .map(({ tempId, dirId }) => [tempId, dirId]),
    )
    if (!ids.size) return
    // On disk first: after a crash, a note in a folder that the list does not know would be in none.
    await flushStores()
    const children = this.dirDao.getDirAllList().filter((folder) => ids.has(folder.pid))
    const notes = this.noteListService.getMatchingList((note) => ids.has(note.dir ?? ''))
    await Promise.all([
      ...children.map((child) =>
        this.dirDao.updateById(child.dirId || child.tempId, { pid: ids.get(child.pid) ?? child.pid }),
      ),
      inTimeSlices(notes, (note) => this.noteListService.updateDirId(note.noteId, ids.get(note.dir ?? '') ?? '')),
    ])
  }

  /** The cloud may have stored a folder below its parent's first id. Answers whether all are in their place. */
  private async correctParents(answers: readonly NoteFolder[]): Promise<boolean> {
    const pairs = answers.flatMap((answer) => {
      const pid = this.dirDao.getByDirId(answer.dirId)?.pid
      const parent = this.dirDao.getDirAllList().find((one) => pid && (one.dirId === pid || one.tempId === pid))
      return parent?.dirId ? [{ dirId: answer.dirId, pId: parent.dirId, isWrong: parent.dirId !== answer.pid }] : []
    })
    const relations = pairs.map(({ dirId, pId }) => ({ dirId, pId }))
    const answer = await this.api
      .updateDirRelationship(relations)
      .catch((error: unknown) => ({ data: { code: String(error) } }))
    if (answer.data.code === 200) return true
    LOG_ERR('更新文件夹父子之间的关系失败', answer.data.code)
    // They go up once more, now below the right id.
    const wrong = pairs.filter((pair) => pair.isWrong)
    // One that was changed meanwhile goes up anyway.
    const settled = wrong.filter(({ dirId }) => this.dirDao.getByDirId(dirId)?.localAction === DIR_ACTION.DEFAULT)
    await Promise.all(
      settled.map(({ dirId }) =>
        this.dirDao.updateById(dirId, { localAction: DIR_ACTION.UPDATE, ownChanges: ['pid'] }),
      ),
    )
    return !wrong.length
  }

  private async takeIn(folder: NoteFolder, notes: readonly StoredNote[]): Promise<void> {
    const { dirId, tempId } = folder
    if (!dirId || dirId === DEFAULT_FOLDER_ID) return
    const known = this.dirDao.getByDirId(dirId)
    if (!known) {
      // The answer to its first push was lost.
      const own = tempId ? this.dirDao.getDirAllList().find((one) => !one.dirId && one.tempId === tempId) : undefined
      await (own ? this.takeId(own.tempId, dirId) : this.dirService.createDirByRemote(folder))
      if (own) ipcServer.send('sync_new_dir', { tempId, dirId })
      return
    }
    // A push may have gone up since the cloud has listed its folders.
    const isOld = Number(folder.updateTime) < known.updateTime
    if (known.localAction !== DIR_ACTION.DEFAULT || isOld) return
    const name = escapeName(folder.dirName)
    const renamed = notes.filter((note) => note.isDel !== 1 && note.dirName !== name)
    const stored = this.dirService.updateByRomoteId(dirId, folder)
    const writes = renamed.map((note) =>
      this.noteListService.updateLocalDirName(note.noteId, folder.dirName, note.appDel ? dirId : undefined),
    )
    await Promise.all([stored, ...writes])
  }
}

/**
 * A folder whose change waits, over the cloud's. What was deleted on one side and changed on the other stays as it is here,
 * unless the change is only its place, which each moved neighbour gives it.
 */
const keptOver = (cloud: NoteFolder, own: NoteFolder): NoteFolder =>
  Number(cloud.isDel) === own.isDel || own.ownChanges?.every((name) => name === 'dragEndIdx')
    ? underOwnChanges(own, withPlace(cloud), Number(cloud.updateTime))
    : own
