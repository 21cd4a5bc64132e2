import { DIR_ACTION } from '../../../../base/constants.ts'
import type { ThingsDirRecord } from '../../../../base/model/things_model.ts'
import { EncryptedRecordDao } from '../../../platform/dao/encrypted_record_dao.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'

export const INBOX_ID = '0'

/** The lists of to-dos, `things_dir_db.json`. */
export class ThingsDirDao extends EncryptedRecordDao<ThingsDirRecord> {
  private static instance?: ThingsDirDao

  static getInstance(): ThingsDirDao {
    return (this.instance ??= new ThingsDirDao())
  }

  protected override readonly kind = { idOf: (folder: ThingsDirRecord) => folder.localId }
  override dbName = 'things_dir_db.json'

  async createDir(folder: ThingsDirRecord): Promise<ThingsDirRecord> {
    await this.records.append(folder)
    return folder
  }

  getByDirId(id: string): ThingsDirRecord | undefined {
    return this.records.list.find((folder) => folder.localId === id || folder.dirId === id)
  }

  /** Every folder as stored; or the inbox and then the live ones, newest first. */
  getDirList(sorted = false): readonly ThingsDirRecord[] {
    if (!sorted) return this.records.list
    const inbox = this.records.list.filter(({ localId }) => localId === INBOX_ID)
    const others = this.records.list.filter(({ localId, delFlag }) => localId !== INBOX_ID && delFlag === 0)
    return [...inbox, ...others.toSorted((a, b) => b.createTime - a.createTime)]
  }

  async updateById(localId: string, fields: Partial<ThingsDirRecord>): Promise<void> {
    await (this.records.mergeFirst((folder) => folder.localId === localId, fields) ??
      LOG_ERR('updateById things dir fail', localId))
  }

  deleteDir(localId: string): Promise<void> {
    return this.records.remove((folder) => folder.localId === localId)
  }

  protected override defaults(): { list: ThingsDirRecord[]; version: number } {
    const now = Date.now()
    const inbox: ThingsDirRecord = {
      dirId: INBOX_ID,
      localId: INBOX_ID,
      userId: this.userId,
      name: '收集箱',
      createTime: now,
      updateTime: now,
      delFlag: 0,
      localActionV2: DIR_ACTION.DEFAULT,
    }
    return { list: [inbox], version: 1 }
  }
}
