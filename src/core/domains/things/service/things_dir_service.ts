import { v1 as timeUuid } from 'uuid'
import { DIR_ACTION, NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { ListedThingsDir, ThingsDirRecord } from '../../../../base/model/things_model.ts'
import { changedHere } from '../../../platform/dao/own_changes.ts'
import type { DirResult } from '../../note/service/dir_service.ts'
import { escapeName } from '../../note/service/note_list_service.ts'
import { ThingsDao } from '../repo/things_dao.ts'
import { INBOX_ID, ThingsDirDao } from '../repo/things_dir_dao.ts'

/** The lists of to-dos. */
export class ThingsDirService {
  private static instance?: ThingsDirService

  static getInstance(): ThingsDirService {
    return (this.instance ??= new ThingsDirService())
  }

  private readonly dirDao: ThingsDirDao
  private readonly thingsDao: ThingsDao

  constructor(dirDao = ThingsDirDao.getInstance(), thingsDao = ThingsDao.getInstance()) {
    this.dirDao = dirDao
    this.thingsDao = thingsDao
  }

  /** Every folder as stored; or the inbox and then the live ones, newest first. */
  getDirList(sorted = false): ListedThingsDir[] {
    const things = Map.groupBy(this.thingsDao.getAllThings(), (thing) => thing.localId)
    return this.dirDao.getDirList(sorted).map((folder) => {
      const own = things.get(folder.localId) ?? []
      return { ...folder, length: own.length, doneLength: own.filter((thing) => thing.doneFlag === 1).length }
    })
  }

  getPendingFolders = () =>
    this.getDirLisNoCount().filter(({ localId, localActionV2 }) => localId !== INBOX_ID && localActionV2)

  getDirLisNoCount = (): readonly ThingsDirRecord[] => this.dirDao.getDirList()

  /** Names by cloud id; the inbox has none. */
  getDirMap(sorted = false): Map<string | undefined, string> {
    return new Map(
      this.dirDao.getDirList(sorted).map(({ dirId, name }) => [dirId, dirId === INBOX_ID ? '' : name] as const),
    )
  }

  getDirById = (id: string): ThingsDirRecord | undefined => this.dirDao.getByDirId(id)

  async createLocalDir(name: string): Promise<DirResult<ThingsDirRecord>> {
    const now = Date.now()
    const folder: ThingsDirRecord = {
      localId: timeUuid(),
      userId: this.dirDao.userId,
      name: escapeName(name),
      createTime: now,
      updateTime: now,
      delFlag: 0,
      localActionV2: DIR_ACTION.CREATE,
    }
    return { data: await this.dirDao.createDir(folder) }
  }

  async renameByDirId(localId: string, name: string): Promise<DirResult<true>> {
    const fields = { name: escapeName(name), updateTime: Date.now(), localActionV2: DIR_ACTION.UPDATE }
    const folder = this.dirDao.getByDirId(localId)
    await this.dirDao.updateById(localId, folder ? changedHere(folder, fields) : fields)
    return { data: true }
  }

  async deleteById(id: string): Promise<DirResult<true>> {
    const folder = this.dirDao.getByDirId(id)
    if (!folder) return { refused: '文件夹不存在' }
    const fields = { delFlag: 1, updateTime: Date.now(), localActionV2: DIR_ACTION.DELETE }
    await this.dirDao.updateById(folder.localId, changedHere(folder, fields))
    return { data: true }
  }

  /** Without its to-dos deleted, they move to the inbox: nobody would find them in a folder that is gone. */
  async deleteDirWithThings(localId: string, withThings: boolean): Promise<DirResult<true>> {
    if (localId === INBOX_ID) return { refused: '不能删除默认文件夹' }
    const fields = withThings ? { delFlag: 1 } : { localId: INBOX_ID }
    const change = { ...fields, updateTime: Date.now(), localActionV2: NOTE_ACTION_V2.UPDATE }
    const things = this.thingsDao.getAllThings({ localId })
    await this.thingsDao.updateAll(new Map(things.map((thing) => [thing.id, changedHere(thing, change)])))
    return this.deleteById(localId)
  }

  createDirByRemote(cloud: ThingsDirRecord): Promise<ThingsDirRecord> {
    return this.dirDao.createDir({ ...cloud, localActionV2: DIR_ACTION.DEFAULT })
  }

  updateByRomoteId = (localId: string, cloud: Partial<ThingsDirRecord>): Promise<void> =>
    this.dirDao.updateById(localId, {
      ...cloud,
      ownChanges: undefined,
      replaced: undefined,
      localActionV2: DIR_ACTION.DEFAULT,
    })
  updateByRomoteLocalId = (localId: string, cloud: Partial<ThingsDirRecord>): Promise<void> =>
    this.updateByRomoteId(localId, cloud)
  updatelocalAction = (localId: string): Promise<void> =>
    this.dirDao.updateById(localId, { localActionV2: DIR_ACTION.DEFAULT })
  /** For what the cloud gives a folder while its own change still has to go. */
  updateQuietly = (localId: string, fields: Partial<ThingsDirRecord>): Promise<void> =>
    this.dirDao.updateById(localId, fields)
  deleteDir = (localId: string): Promise<void> => this.dirDao.deleteDir(localId)
}
