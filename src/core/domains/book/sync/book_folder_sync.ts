import { KeyedQueue } from '../../../../base/async.ts'
import { DIR_ACTION, NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { BookFolderRecord } from '../../../../base/model/book_model.ts'
import { type Result, ResultUtils } from '../../../../base/result.ts'
import {
  asSent,
  asTaken,
  changedHere,
  onItsWay,
  underOwnChanges,
  withLostChanges,
  withoutOwnChanges,
} from '../../../platform/dao/own_changes.ts'
import { flushStores } from '../../../platform/dao/stored_state.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { TOP_FOLDER } from '../repo/book_dir_dao.ts'
import { BookDirService } from '../service/book_dir_service.ts'
import { BookService } from '../service/book_service.ts'
import { bookAPI } from './book_api.ts'
import { folderOf, parentsOf } from './place_folders.ts'

type Changes = Map<string, Partial<BookFolderRecord>>

const SETTLED = { localActionV2: DIR_ACTION.DEFAULT, sentAs: undefined }

/**
 * Keeps the folders of the shelf and the cloud's in step. The cloud knows nothing of local ids, so what has gone up
 * without an answer is found again by the time when it was made, else by its name and place.
 */
export class BookFolderSync {
  private readonly folders: BookDirService
  private readonly books: BookService
  private readonly queue = new KeyedQueue()

  constructor(folders = BookDirService.getInstance(), books = BookService.getInstance()) {
    this.folders = folders
    this.books = books
  }

  /**
   * Parents before their children: the cloud has to know what a folder lies in. A refusal is no failure, for books
   * can go on without; the data tells whether the cloud has agreed, here and below.
   */
  updateBookRemoteDirList(): Promise<Result<boolean>> {
    return this.queue.run('folders', async () => {
      try {
        if (this.folders.getPendingFolders().some((folder) => folder.sentAs || folder.ownChanges)) await this.catchUp()
        const done = new Set<string>()
        for (;;) {
          const sent = this.folders
            .getPendingFolders()
            .filter(({ localId, parentLocalId }) => !parentLocalId && !done.has(localId))
          if (done.size && !sent.length) return ResultUtils.success(true)
          const isTaken = await this.send(sent)
          if (!isTaken || !sent.length) return ResultUtils.success(isTaken)
          for (const { localId } of sent) done.add(localId)
        }
      } catch (error) {
        LOG_ERR('更新云书架云端文件夹失败 catch', error)
        return ResultUtils.error()
      }
    })
  }

  /** The cloud lists its folders whole: what it lacks has been deleted elsewhere. Fails when the cloud is out of reach. */
  async updateBookLocalDirList(): Promise<Result<boolean>> {
    let hasLost = false
    const result = await this.queue.run('folders', async () => {
      const { data: answer } = await bookAPI.getBookGroupList(this.userId)
      if (answer.code !== 200 || !Array.isArray(answer.data)) {
        LOG_ERR('更新云书架本地文件夹失败', answer.code)
        return ResultUtils.success(false)
      }
      hasLost = await this.takeIn(answer.data, !answer.hasGaps)
      return ResultUtils.success(true)
    })
    return hasLost ? this.updateBookRemoteDirList() : result
  }

  private get userId(): string {
    return UserContext.getInstance().userId
  }

  /** False when the cloud refuses. */
  private async send(pending: readonly BookFolderRecord[]): Promise<boolean> {
    // Deleted before the cloud heard of it.
    const isKnown = ({ status, cloudId }: BookFolderRecord) => !status || !!cloudId
    for (const { localId } of pending.filter((folder) => !isKnown(folder))) await this.folders.deleteDir(localId)
    const fresh = pending.filter((folder) => !folder.cloudId && !folder.status)
    if (fresh.length) {
      const marks = fresh.map(({ localId, name, parentFolderId }) => [localId, { sentAs: { name, parentFolderId } }])
      await this.folders.updateQuietly(new Map(marks as [string, Partial<BookFolderRecord>][]))
      await flushStores()
    }
    const ids = new Set(pending.map((folder) => folder.localId))
    const sent = this.folders.getDirList().filter((folder) => ids.has(folder.localId))
    const list = sent.map(withoutOwnChanges).map(({ sentAs: _sentAs, parentLocalId: _parent, ...folder }) => folder)
    const { data: answer } = await bookAPI.saveBookGroupList(this.userId, list)
    if (answer.code !== 200 || !Array.isArray(answer.data)) {
      LOG_ERR('更新云书架云端文件夹失败', answer.code)
      return false
    }
    await this.takeAnswers(sent, answer.data)
    await flushStores()
    return true
  }

  /** `sent` are the stored records themselves: one that has been replaced since was changed while the answer came. */
  private async takeAnswers(sent: readonly BookFolderRecord[], answers: readonly BookFolderRecord[]): Promise<void> {
    const present = new Set(this.folders.getDirList())
    const waiting = new Set(sent)
    const changes: Changes = new Map()
    for (const answer of answers) {
      const folder =
        [...waiting].find((one) => one.cloudId && one.cloudId === answer.cloudId) ??
        [...waiting].find((one) => !one.cloudId && isSamePlace(one, answer))
      if (!folder) continue
      waiting.delete(folder)
      changes.set(
        folder.localId,
        present.has(folder)
          ? ({ ...answer, ...SETTLED, ...asSent(folder, Number(answer.syncTime)) } as Partial<BookFolderRecord>)
          : idsOf(answer, this.folders.getDirById(folder.localId)),
      )
    }
    await this.folders.updateQuietly(changes)
    await this.useCloudIds()
  }

  /** Books and folders that still name a folder by its local id alone. */
  private async useCloudIds(): Promise<void> {
    const folders = this.folders.getDirList()
    const live = new Map(folders.filter(({ cloudId, status }) => cloudId && !status).map((one) => [one.localId, one]))
    const children: Changes = new Map()
    for (const folder of folders) {
      const { localId, parentFolderId, parentLocalId, localActionV2 } = folder
      const parent = live.get(parentLocalId ?? parentFolderId)
      const isGone = parentLocalId && !parent && !folders.some((one) => one.localId === parentLocalId && !one.status)
      if (parent || isGone)
        children.set(
          localId,
          changedHere(folder, {
            parentFolderId: parent?.cloudId ?? TOP_FOLDER,
            parentLocalId: undefined,
            localActionV2: localActionV2 || DIR_ACTION.UPDATE,
          } as Partial<BookFolderRecord>),
        )
    }
    const books = this.books.getAll().flatMap((book) => {
      const cloudId = live.get(book.localDirId)?.cloudId
      if (!cloudId || cloudId === book.parentFolderId) return []
      const localActionV2 = book.localActionV2 || NOTE_ACTION_V2.UPDATE
      return [[book.localId, changedHere(book, { parentFolderId: cloudId, localActionV2 })] as const]
    })
    await Promise.all([this.folders.updateQuietly(children), this.books.updateQuietly(new Map(books))])
  }

  /**
   * What others have made of the folders that are about to go. Of those whose push was cut off some have arrived, under
   * the name that they had then.
   */
  private async catchUp(): Promise<void> {
    const { data: answer } = await bookAPI.getBookGroupList(this.userId)
    if (answer.code !== 200 || !Array.isArray(answer.data)) throw new Error('the cloud does not list its folders')
    const changes: Changes = new Map()
    const inCloud = new Map(answer.data.map((folder) => [folder.cloudId, folder]))
    for (const folder of this.folders.getPendingFolders()) {
      const newest = inCloud.get(folder.cloudId)
      if (!newest || !folder.ownChanges) continue
      const next = underOwnChanges(folder, newest, Number(newest.syncTime ?? 0))
      changes.set(folder.localId, { ...next, ...onItsWay(next) })
    }
    const known = new Set(this.folders.getDirList().map((folder) => folder.cloudId))
    for (const folder of this.folders.getPendingFolders().filter((one) => one.sentAs && !one.cloudId)) {
      const found = findArrived(
        folder,
        answer.data.filter((one) => !known.has(one.cloudId)),
      )
      if (found) known.add(found.cloudId)
      changes.set(folder.localId, found ? adopt(found, folder) : ({ sentAs: undefined } as Partial<BookFolderRecord>))
    }
    await this.folders.updateQuietly(changes)
  }

  /** True when a change that had gone up has been lost to another upload, and waits again. */
  private async takeIn(cloud: readonly BookFolderRecord[], isWhole: boolean): Promise<boolean> {
    const parents = parentsOf(cloud)
    const waiting = new Map(cloud.map((folder) => [folder.cloudId, folder]))
    const changes: Changes = new Map()
    const gone: string[] = []
    let hasLost = false
    for (const own of this.folders.getDirList()) {
      const { localId, cloudId, localActionV2 } = own
      if (!cloudId || cloudId === TOP_FOLDER || cloudId === '1') continue
      const folder = waiting.get(cloudId)
      waiting.delete(cloudId)
      if (localActionV2 !== DIR_ACTION.DEFAULT) continue
      if (!folder && isWhole) gone.push(localId)
      if (!folder) continue
      const time = Number(folder.syncTime ?? 0)
      const placed = { ...folder, parentFolderId: parents.get(cloudId) ?? TOP_FOLDER }
      const kept = withLostChanges(own, folder, time, DIR_ACTION.UPDATE)
      hasLost ||= kept !== own
      changes.set(localId, kept === own ? { ...placed, ...asTaken(own, time) } : underOwnChanges(kept, placed, time))
    }
    for (const folder of this.folders.getPendingFolders().filter((one) => !one.cloudId && one.sentAs)) {
      const found = findArrived(folder, [...waiting.values()])
      if (!found) continue
      waiting.delete(found.cloudId)
      changes.set(folder.localId, adopt(found, folder))
    }
    const created = [...waiting.values()].map((folder) =>
      this.folders.createDirByRemote({ ...folder, parentFolderId: parents.get(folder.cloudId) ?? TOP_FOLDER }),
    )
    await Promise.all([
      this.folders.updateQuietly(changes),
      ...created,
      ...gone.map((localId) => this.folders.deleteDir(localId)),
      this.settleBooks(),
    ])
    return hasLost
  }

  /** A folder that has come or gone changes where its books are shown; the cloud need not hear of that. */
  private settleBooks(): Promise<void> {
    const folders = this.folders.getDirList()
    const moved = this.books.getAll().flatMap((book) => {
      const localDirId = folderOf(book, folders)
      const isAtTop = localDirId === TOP_FOLDER && book.localDirId === '1'
      return localDirId === book.localDirId || isAtTop ? [] : [[book.localId, { localDirId }] as const]
    })
    return this.books.updateQuietly(new Map(moved))
  }
}

/** As the cloud would tell folders apart that come without a cloud id. */
function isSamePlace(own: BookFolderRecord, cloud: BookFolderRecord): boolean {
  const { name, parentFolderId } = own.sentAs ?? own
  return (
    name === cloud.name && parentFolderId === cloud.parentFolderId && (own.sourceFrom ?? 0) === (cloud.sourceFrom ?? 0)
  )
}

/** Others may have renamed or moved the folder since it arrived, but not the moment when it was made. */
const findArrived = (own: BookFolderRecord, cloud: readonly BookFolderRecord[]): BookFolderRecord | undefined =>
  cloud.find((one) => own.createTime && Number(one.createTime) === own.createTime) ??
  cloud.find((one) => isSamePlace(own, one))

/** One that has not been changed here since it was made is as the cloud has it. */
function adopt(cloud: BookFolderRecord, own: BookFolderRecord): Partial<BookFolderRecord> {
  if (own.localActionV2 !== DIR_ACTION.CREATE) return idsOf(cloud, own)
  return { ...cloud, ...idsOf(cloud, own), localActionV2: DIR_ACTION.DEFAULT }
}

/** A folder that has got its id is no longer new, whatever else still has to be sent of it. */
function idsOf(cloud: BookFolderRecord, own: BookFolderRecord | undefined): Partial<BookFolderRecord> {
  const isNew = own?.localActionV2 === DIR_ACTION.CREATE
  return {
    cloudId: cloud.cloudId,
    sentAs: undefined,
    ...(cloud.syncTime ? { syncTime: cloud.syncTime } : {}),
    ...(isNew ? { localActionV2: DIR_ACTION.UPDATE } : {}),
  } as Partial<BookFolderRecord>
}
