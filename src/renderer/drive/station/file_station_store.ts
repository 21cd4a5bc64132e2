import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { pathFormat } from '../../../base/utils/string_utils.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { filePortApi } from '../../shared/clients/file_port_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { DocumentDao } from './document_dao.ts'
import { type FileStationItem, ITEM_MODE, ITEM_STATUS, ITEM_TYPE, type StoredStationItem } from './file_station_item.ts'

const PAGE_SIZE = 100
const syncTimeKey = (userId: string) => `last_file_sync_time_${userId}`
const createdAt = ({ createTime = 0 }: FileStationItem) => createTime
const oldestFirst = (a: FileStationItem, b: FileStationItem) =>
  a.createTime === undefined || b.createTime === undefined ? 0 : a.createTime - b.createTime

interface FilePortPage {
  readonly list?: readonly FileStationItem[]
  readonly sysTime?: number
}

interface RemoteList {
  readonly remoteList: readonly FileStationItem[]
  readonly hasErr: boolean
  readonly sysTime: number
}

/** The file station on this computer. It only ever learns of new records in the cloud; it takes none back. */
class FileStationStore {
  initFlag = false
  inMerge = false
  private dao = new DocumentDao<FileStationItem>('')
  private opening: Promise<void> | undefined

  /** Fails when nobody is signed in; a later call tries again. */
  async init(): Promise<void> {
    this.opening ??= this.open()
    try {
      await this.opening
    } catch (error) {
      this.opening = undefined
      throw error
    }
  }

  private async open(): Promise<void> {
    const userId = storag.getUserId()
    if (!userId) throw new Error('nobody is signed in')
    this.dao = new DocumentDao(userId)
    await this.dao.init()
    this.initFlag = true
  }

  close(): void {
    this.dao.close()
    this.opening = undefined
    this.initFlag = false
  }

  /** The newest first. */
  async getAll(): Promise<StoredStationItem[]> {
    return (await this.dao.getAll()).toSorted((a, b) => createdAt(b) - createdAt(a))
  }

  add(record: FileStationItem): Promise<number> {
    return this.dao.add(withoutId(record))
  }

  /** The key of the record with this `fileId`, which is added when there is none. */
  async addOnce(record: FileStationItem): Promise<number> {
    let known: number | undefined
    const [added] = await this.dao.addTo((stored) => {
      known = stored.find(({ fileId }) => fileId !== undefined && fileId === record.fileId)?.id
      return known === undefined ? [withoutId(record)] : []
    })
    return known ?? added ?? 0
  }

  update(id: number, fields: FileStationItem): Promise<void> {
    return this.dao.change(id, (stored) => ({ ...stored, ...fields }))
  }

  updateStatus(id: number, status: number): Promise<void> {
    return this.update(id, { status })
  }

  async has(id: number): Promise<boolean> {
    return (await this.dao.get(id)) !== undefined
  }

  remove(id: number | undefined): Promise<void> {
    return this.dao.remove(id)
  }

  removeAll(): Promise<void> {
    return this.dao.clear()
  }

  /** What was on its way. */
  async getListByStatus2(): Promise<StoredStationItem[]> {
    return this.select(({ status }) => status === ITEM_STATUS.REQUESTED || status === ITEM_STATUS.RUNNING)
  }

  /** What waits, of one type and direction. */
  getListByStatus(type: number = ITEM_TYPE.PICTURE, mode: number = ITEM_MODE.UPLOAD): Promise<StoredStationItem[]> {
    return this.select((item) => item.status === ITEM_STATUS.WAITING && item.type === type && item.mode === mode)
  }

  /** What waits, pictures and files alike. */
  getListByStatusAll(mode: number = ITEM_MODE.UPLOAD): Promise<StoredStationItem[]> {
    return this.select(
      (item) => item.status === ITEM_STATUS.WAITING && item.type !== ITEM_TYPE.TEXT && item.mode === mode,
    )
  }

  private async select(isWanted: (item: FileStationItem) => boolean): Promise<StoredStationItem[]> {
    return (await this.dao.getAll()).filter(isWanted).toSorted(oldestFirst)
  }

  /** `onFirstPage` gets the first page as soon as it is there, when more follow. */
  async getFilePortList(
    userId: string,
    beginTime: number,
    onFirstPage?: (list: readonly FileStationItem[]) => Promise<void>,
  ): Promise<RemoteList> {
    const remoteList: FileStationItem[] = []
    let sysTime = beginTime
    for (let page = 1; ; page += 1) {
      const reply = await filePortApi
        .getFilePortList<FilePortPage>(userId, page, PAGE_SIZE, beginTime)
        .catch((error: unknown) => shell.logger.error('[file_station] the list was not read', error))
      if (!reply) return { remoteList, hasErr: true, sysTime }
      if (!isCloudSuccess(reply)) {
        DoneMessage.error(reply.data.message || '网络连接失败')
        return { remoteList, hasErr: true, sysTime }
      }
      const { list, sysTime: time } = reply.data.data ?? {}
      // Nobody would ask again for what such an answer lacks.
      if (!list || !time) return { remoteList, hasErr: true, sysTime }
      remoteList.push(...list)
      sysTime = time
      if (list.length < PAGE_SIZE) return { remoteList, hasErr: false, sysTime }
      if (page === 1) await onFirstPage?.(list)
    }
  }

  /**
   * An own upload that the cloud may have recorded, though its answer did not come: sent again, it would be there twice.
   * One that `isOld` may be older than the last merge.
   */
  async findRecorded(userId: string, objectName: string, isOld = false): Promise<FileStationItem | null | undefined> {
    const since = isOld ? 0 : Number(pageStorage.getText(syncTimeKey(userId))) || 0
    return recordIn(await this.getFilePortList(userId, since), objectName)
  }

  /**
   * Adds the cloud's records that are not here yet: since the last merge, or with `full` all of them. A long list takes
   * seconds; `onFirstPage` is called when its first page is stored.
   */
  async mergeRemoteDB(userId: string, full = false, onFirstPage?: () => Promise<void>): Promise<void> {
    if (this.inMerge) return
    this.inMerge = true
    try {
      const since = full ? 0 : Number(pageStorage.getText(syncTimeKey(userId))) || 0
      const add = (list: readonly FileStationItem[]) => this.dao.addTo((stored) => newRecords(stored, list))
      const { remoteList, hasErr, sysTime } = await this.getFilePortList(userId, since, async (list) => {
        await add(list)
        await onFirstPage?.()
      })
      if (remoteList.length) await add(remoteList)
      if (!hasErr) pageStorage.setText(syncTimeKey(userId), String(sysTime))
    } finally {
      this.inMerge = false
    }
  }
}

export const fileStationStore = new FileStationStore()

/** The cloud's record of an own upload; null when the list is not whole, so that it may have one. */
export const recordIn = ({ remoteList, hasErr }: RemoteList, objectName = ''): FileStationItem | null | undefined =>
  remoteList.find(({ paramsJSON }) => paramsJSON?.objectName === objectName) ?? (hasErr ? null : undefined)

function newRecords(stored: readonly FileStationItem[], remote: readonly FileStationItem[]): FileStationItem[] {
  const ids = new Set(stored.map(({ fileId }) => fileId).filter(Boolean))
  // an own upload whose record comes back before this computer has heard of it
  const uploads = new Set(stored.filter(({ fileId }) => !fileId).map(({ paramsJSON }) => paramsJSON?.objectName))
  return remote
    .filter(({ fileId, paramsJSON }) => {
      const isNew = !ids.has(fileId) && !(paramsJSON?.objectName && uploads.has(paramsJSON.objectName))
      ids.add(fileId)
      return isNew
    })
    .map(receivedItem)
}

/** The cloud's record as it first lies in the store. */
export const receivedItem = (record: FileStationItem): FileStationItem => ({
  mode: ITEM_MODE.DOWNLOAD,
  status: ITEM_STATUS.WAITING,
  isLocalUpload: 0,
  ...withoutId(record),
  name: pathFormat(record.name),
})

function withoutId({ id: _id, ...record }: FileStationItem): FileStationItem {
  return record
}
