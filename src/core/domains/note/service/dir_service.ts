import { v1 as timeUuid } from 'uuid'
import { DIR_ACTION, NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import {
  type ListedFolder,
  type NoteFolder,
  childrenInTree,
  folderId,
  foldersBelow,
  shownFolderOf,
  withPlace,
} from '../../../../base/model/folder_model.ts'
import { DEFAULT_FOLDER_ID, DirDao } from '../repo/dir_dao.ts'
import { NoteListDao } from '../repo/note_list_dao.ts'
import { getRealId, isLocalId } from '../shared/note_id_map.ts'
import { inTimeSlices } from '../shared/time_slices.ts'
import { NoteListService, escapeName } from './note_list_service.ts'

const REFUSED = {
  sameName: '同名文件夹已存在',
  missing: '文件夹不存在',
  defaultFolder: '默认文件夹不能修改',
  belowItself: '不能移动到自身或子文件夹下',
} as const

/** What a folder operation came to: a value, or why it was refused. */
export type DirResult<T> = { readonly data: T } | { readonly refused: string }

/** The folders of notes. Changes are marked, and go to the cloud with the next folder sync. */
export class DirService {
  private static instance?: DirService

  static getInstance(): DirService {
    return (this.instance ??= new DirService())
  }

  private readonly dirDao: DirDao
  private readonly noteListDao: NoteListDao
  private readonly notes: NoteListService

  constructor(
    dirDao = DirDao.getInstance(),
    noteListDao = NoteListDao.getInstance(),
    notes = NoteListService.getInstance(),
  ) {
    this.dirDao = dirDao
    this.noteListDao = noteListDao
    this.notes = notes
  }

  async createLocalDir(dirName: string, parent = ''): Promise<DirResult<NoteFolder>> {
    const pid = this.presentId(parent)
    if (this.dirDao.getByDirName(dirName, pid)) return { refused: REFUSED.sameName }
    const now = Date.now()
    const folder: NoteFolder = {
      dirName,
      tempId: `local${timeUuid()}`,
      dirId: '',
      createTime: now,
      updateTime: now,
      userId: '',
      sort: 0,
      encrypt: 0,
      isDel: 0,
      dragEndIdx: 0,
      pid: pid || DEFAULT_FOLDER_ID,
      localAction: DIR_ACTION.CREATE,
    }
    await this.dirDao.createDir(folder)
    return { data: folder }
  }

  async renameById(id: string, newName: string): Promise<DirResult<true>> {
    const folder = this.dirDao.getByDirId(id)
    if (!folder) return { refused: REFUSED.missing }
    const namesake = this.dirDao.getByDirName(newName, folder.pid)
    // a page that got no answer asks again
    if (namesake && namesake !== folder) return { refused: REFUSED.sameName }
    await this.dirDao.updateById(id, { dirName: newName, updateTime: Date.now(), localAction: DIR_ACTION.UPDATE })
    return { data: true }
  }

  /** Drops a folder into a place among the folders of `parent`; a namesake there takes its notes and folders in. */
  async updateSortById(id: string, dragEndIdx: number, parent: string): Promise<DirResult<true>> {
    const pid = this.presentId(parent)
    const moved = this.dirDao.getByDirId(id)
    if (!moved) return { refused: REFUSED.missing }
    if (pid !== moved.pid && folderId(moved) === DEFAULT_FOLDER_ID) return { refused: REFUSED.defaultFolder }
    if (pid !== moved.pid && this.isWithin(pid, folderId(moved))) return { refused: REFUSED.belowItself }
    const namesake = moved.pid === pid ? undefined : this.dirDao.getByDirName(moved.dirName, pid)
    const target = folderId(namesake ?? moved)
    const writes = [this.dirDao.updateById(target, { pid, dragEndIdx, localAction: DIR_ACTION.UPDATE })]
    if (namesake) writes.push(this.mergeInto(moved, namesake))
    this.childrenInOrder(pid, target, dragEndIdx).forEach((folder, place) => {
      writes.push(this.dirDao.updateById(folderId(folder), { dragEndIdx: place, localAction: DIR_ACTION.UPDATE }))
    })
    await Promise.all(writes)
    return { data: true }
  }

  /** Renames the folder, and what its notes say of it. */
  async renameFolder(id: string, newName: string): Promise<DirResult<true>> {
    const result = await this.renameById(id, newName)
    if ('data' in result)
      await inTimeSlices(this.notes.getNoteListInDir(this.presentId(id)), (note) =>
        this.notes.updateDirName(note.noteId, newName),
      )
    return result
  }

  /** A page may offer a folder that has been deleted meanwhile; then the notes stay where they are. */
  async moveNotes(noteIds: readonly string[], dir: string, dirName: string): Promise<DirResult<true>> {
    const shownIn = shownFolderOf(this.dirDao.getDirAllList())(dir)
    if (dir !== DEFAULT_FOLDER_ID && shownIn === DEFAULT_FOLDER_ID) return { refused: REFUSED.missing }
    await inTimeSlices(noteIds, (noteId) => this.notes.updateNoteProp({ noteId, dir: shownIn, dirName }))
    return { data: true }
  }

  /** Deletes the folder; its notes move to the default folder, folders below it stay as they are. */
  async deleteFolder(id: string): Promise<DirResult<true>> {
    if (id === DEFAULT_FOLDER_ID) return { refused: REFUSED.defaultFolder }
    const notes = this.notes.getNoteListInDir(this.presentId(id))
    await inTimeSlices(notes, (note) => this.notes.updateDirId(note.noteId, DEFAULT_FOLDER_ID))
    return this.deleteById(id)
  }

  /** Deletes a folder and all below it. Their notes land in the recycle bin. */
  async recycleFolder(id: string): Promise<DirResult<true>> {
    if (id === DEFAULT_FOLDER_ID) return { refused: REFUSED.defaultFolder }
    const top = this.presentId(id)
    const folders = new Set([top, ...this.getDirChildAllList(top)])
    const folderOf = shownFolderOf(this.dirDao.getDirAllList())
    const notes = this.notes.getRecentList().filter((note) => folders.has(folderOf(note.dir)))
    // The notes first: their records take the path of folders that are still there.
    await inTimeSlices(notes, (note) => this.notes.recycleNote(note.noteId))
    await Promise.all(Array.from(folders, (folder) => this.deleteById(folder)))
    return { data: true }
  }

  /** Notes and folders below it stay where they are. */
  async deleteById(id: string): Promise<DirResult<true>> {
    const folder = this.dirDao.getByDirId(id)
    if (!folder) return { refused: REFUSED.missing }
    if (folderId(folder) === DEFAULT_FOLDER_ID) return { refused: REFUSED.defaultFolder }
    await this.dirDao.updateById(id, deletion())
    return { data: true }
  }

  /** Each folder with the number of live notes in it. */
  getDirList(onlyLive = false): ListedFolder[] {
    const counts = new Map<string, number>()
    const folderOf = shownFolderOf(this.dirDao.getDirAllList())
    for (const note of this.noteListDao.selectNoteList({ appDel: 0, isDel: 0 })) {
      const dir = folderOf(note.dir)
      counts.set(dir, (counts.get(dir) ?? 0) + 1)
    }
    return this.dirDao.getDirList(onlyLive).map((folder) => ({
      ...folder,
      length: counts.get(folderId(folder)) ?? 0,
    }))
  }

  listAll(): readonly NoteFolder[] {
    return this.dirDao.getDirAllList()
  }

  getDirLisNoCount(): readonly NoteFolder[] {
    return this.listAll()
  }

  getDirById(id: string): NoteFolder | undefined {
    return this.dirDao.getByDirId(id)
  }

  getDirMap(onlyLive = false): Map<string, string> {
    const folders = this.dirDao.getDirList(onlyLive).filter((folder) => folder.dirId)
    return new Map([
      ...folders.map(({ dirId, dirName }): [string, string] => [dirId, dirName]),
      [DEFAULT_FOLDER_ID, ''],
    ])
  }

  /** The folder ids of everything live below the folder. */
  getDirChildAllList(id: string): string[] {
    const live = this.dirDao.getDirList(true).filter((folder) => folder.isDel === 0)
    return foldersBelow(id, childrenInTree(live)).map(folderId)
  }

  /** Undeletes a folder and those above it. Where a live one has the same name, that one is taken instead. */
  async recoverById(id: string): Promise<NoteFolder> {
    const writes: Promise<void>[] = []
    const folder = this.revive(id, writes)
    await Promise.all(writes)
    return folder
  }

  /** Files a restored note in its folder again. */
  async recoverDir(noteId: string): Promise<NoteFolder> {
    const id = getRealId(noteId)
    const note = this.noteListDao.selectOne(id)
    if (!note) throw new Error(`笔记不存在 ${id}`)
    const writes: Promise<void>[] = []
    const folder = this.revive(note.dir ?? '', writes)
    const fields = { noteId: id, dir: folderId(folder) || DEFAULT_FOLDER_ID, dirName: escapeName(folder.dirName) }
    writes.push(this.noteListDao.updateNoteListV2({ ...fields, localActionV2: NOTE_ACTION_V2.UPDATE_PROP }))
    await Promise.all(writes)
    return folder
  }

  /** The live folder of that name, made at the top when there is none. */
  async recoverByName(name: string): Promise<NoteFolder> {
    if (!name) return this.recoverById(DEFAULT_FOLDER_ID)
    const found = this.dirDao.getByDirName(name)
    if (found) {
      const writes: Promise<void>[] = []
      const folder = this.stamp(found, writes)
      await Promise.all(writes)
      return folder
    }
    const created = await this.createLocalDir(name, DEFAULT_FOLDER_ID)
    if ('refused' in created) throw new Error(created.refused)
    return created.data
  }

  createDirByRemote(folder: NoteFolder): Promise<void> {
    return this.dirDao.createDir({ ...withPlace(folder), localAction: DIR_ACTION.DEFAULT })
  }

  async updateByRomoteId(id: string, folder: Partial<NoteFolder>): Promise<void> {
    const settled = { ownChanges: undefined, localAction: DIR_ACTION.DEFAULT }
    const stored = this.dirDao.updateById(id, { ...withPlace(folder), ...settled })
    // Whoever deleted it has moved the notes that the cloud knows, and never heard of the others.
    const unknown = folder.isDel === 1 ? this.notes.getNoteListInDir(id).filter((note) => isLocalId(note.noteId)) : []
    await Promise.all([stored, inTimeSlices(unknown, (note) => this.notes.updateDirId(note.noteId, DEFAULT_FOLDER_ID))])
  }

  deleteDir(dirId: string): Promise<void> {
    return this.dirDao.deleteDir(dirId)
  }

  /** How notes and folders name the folder now; a page may still hold the id that it had before its first push. */
  private presentId(id: string): string {
    const folder = id ? this.dirDao.getByDirId(id) : undefined
    return folder ? folderId(folder) : id
  }

  /** Whether the folder is the other one or stands below it, be it below a deleted folder: that one may come back. */
  private isWithin(id: string, other: string, met = new Set<string>()): boolean {
    if (id === other) return true
    const pid = id === DEFAULT_FOLDER_ID || met.has(id) ? undefined : this.dirDao.getByDirId(id)?.pid
    return !!pid && this.isWithin(pid, other, met.add(id))
  }

  /** Moves what is in the folder into its namesake, and deletes it. */
  private async mergeInto(moved: NoteFolder, namesake: NoteFolder): Promise<void> {
    const writes: Promise<void>[] = []
    const targets = new Map<string, string>()
    this.mergeFolders(moved, namesake, targets, writes)
    const notes = this.notes.getRecentList().filter((note) => targets.has(note.dir ?? ''))
    await inTimeSlices(notes, (note) => this.notes.updateDirId(note.noteId, targets.get(note.dir ?? '') ?? ''))
    await Promise.all(writes)
  }

  /** Folders of one name below the two merge too; `targets` tells where the notes of each folder go. */
  private mergeFolders(
    moved: NoteFolder,
    namesake: NoteFolder,
    targets: Map<string, string>,
    writes: Promise<void>[],
  ): void {
    const [source, target] = [folderId(moved), folderId(namesake)]
    targets.set(source, target)
    // First of all: it may lie in its namesake, and must not take in a folder of the same name below it.
    writes.push(this.dirDao.updateById(source, deletion()))
    for (const child of this.dirDao.getByPidDir(source)) {
      if (child.isDel !== 0) continue
      const other = this.dirDao.getByDirName(child.dirName, target)
      if (other) this.mergeFolders(child, other, targets, writes)
      else writes.push(this.dirDao.updateById(folderId(child), { pid: target, localAction: DIR_ACTION.UPDATE }))
    }
  }

  /** The live folders of a parent, with one of them put at its new place. */
  private childrenInOrder(pid: string, movedId: string, place: number): NoteFolder[] {
    const siblings = this.dirDao.getDirList(true).filter((folder) => folder.pid === pid)
    const moved = siblings.find((folder) => folderId(folder) === movedId)
    if (!moved) return siblings
    const order = siblings.filter((folder) => folder !== moved)
    order.splice(Math.max(0, place || 0), 0, moved)
    return order
  }

  private revive(id: string, writes: Promise<void>[], met = new Set<string>()): NoteFolder {
    const found = id && id !== DEFAULT_FOLDER_ID ? this.dirDao.getByDirId(id) : undefined
    const first = this.dirDao.getByDirId(DEFAULT_FOLDER_ID)
    if (!found || met.has(folderId(found))) {
      if (!first) throw new Error('no default folder')
      return { ...first, pid: DEFAULT_FOLDER_ID }
    }
    met.add(folderId(found))
    const pid = folderId(this.revive(found.pid, writes, met))
    // Looked for below the parent that came back: a namesake may have stood in for the old one.
    const isInPlace = found.isDel === 0 && found.pid === pid
    const namesake = this.dirDao
      .getByPidDir(pid)
      .findLast((folder) => folder.isDel === 0 && folder.dirName === found.dirName)
    if (isInPlace || !namesake) return this.stamp(found, writes, pid)
    if (found.isDel === 0) writes.push(this.mergeInto(found, namesake))
    return namesake
  }

  private stamp(folder: NoteFolder, writes: Promise<void>[], pid = folder.pid): NoteFolder {
    const fields = { updateTime: Date.now(), isDel: 0, pid, localAction: DIR_ACTION.UPDATE }
    writes.push(this.dirDao.updateById(folderId(folder), fields))
    return { ...folder, ...fields }
  }
}

const deletion = () => ({ updateTime: Date.now(), isDel: 1, localAction: DIR_ACTION.DELETE })
