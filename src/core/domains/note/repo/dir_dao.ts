import { DIR_ACTION } from '../../../../base/constants.ts'
import type { NoteFolder } from '../../../../base/model/folder_model.ts'
import { changedHere } from '../../../platform/dao/own_changes.ts'
import { RecordDao } from '../../../platform/dao/record_dao.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { isLocalId } from '../shared/note_id_map.ts'

export const DEFAULT_FOLDER_ID = '0'

/** The folders of notes, `dir.json`. Records are frozen; deleted folders stay until the cloud knows. */
export class DirDao extends RecordDao<NoteFolder> {
  private static instance?: DirDao

  static getInstance(): DirDao {
    return (this.instance ??= new DirDao())
  }

  protected override readonly kind = { idOf: (folder: NoteFolder) => folder.tempId || folder.dirId }
  override dbName = 'dir.json'

  createDir(folder: NoteFolder): Promise<void> {
    return this.records.append(folder)
  }

  /** Looks only below `pid`, if there is one. */
  getByDirName(name: string, pid = ''): NoteFolder | undefined {
    return this.records.list.find(
      (folder) => folder.isDel === 0 && folder.dirName === name && (!pid || folder.pid === pid),
    )
  }

  getByDirId(id: string): NoteFolder | undefined {
    return this.records.list.find(byId(id))
  }

  /** Deleted folders included. */
  getByPidDir(pid: string): NoteFolder[] {
    return this.records.list.filter((folder) => folder.pid === pid)
  }

  getDirAllList(): readonly NoteFolder[] {
    return this.records.list
  }

  /** All folders as stored; or the live ones, newest first, behind the default folder. */
  getDirList(onlyLive = false): NoteFolder[] {
    if (!onlyLive) return [...this.records.list]
    const first = this.getByDirId(DEFAULT_FOLDER_ID)
    const others = this.records.list.filter((folder) => folder.isDel === 0 && folder.dirId !== DEFAULT_FOLDER_ID)
    return [...(first ? [{ ...first, dragEndIdx: 0 }] : []), ...others.toSorted((a, b) => b.createTime - a.createTime)]
  }

  async updateByName(name: string, patch: Partial<NoteFolder>): Promise<void> {
    await (this.records.mergeFirst((folder) => folder.isDel === 0 && folder.dirName === name, patch) ??
      LOG_ERR('updateNoteList fail'))
  }

  async updateById(id: string, patch: Partial<NoteFolder>): Promise<void> {
    const stored = this.getByDirId(id)
    const isOwn = stored && patch.localAction && !('ownChanges' in patch)
    await (this.records.mergeFirst(byId(id), isOwn ? changedHere(stored, patch) : patch) ??
      LOG_ERR('updateNoteList fail', id))
  }

  deleteDir(dirId: string): Promise<void> {
    return this.records.remove((folder) => folder.dirId === dirId)
  }

  protected override defaults(): { list: NoteFolder[] } {
    const now = Date.now()
    return {
      list: [
        {
          dirId: DEFAULT_FOLDER_ID,
          tempId: DEFAULT_FOLDER_ID,
          createTime: now,
          updateTime: now,
          dirName: '默认',
          pid: DEFAULT_FOLDER_ID,
          userId: '',
          sort: 0,
          encrypt: 0,
          isDel: 0,
          localAction: DIR_ACTION.DEFAULT,
        },
      ],
    }
  }
}

function byId(id: string): (folder: NoteFolder) => boolean {
  return isLocalId(id) ? (folder) => folder.tempId === id : (folder) => folder.dirId === id
}
