import { KeyedQueue } from '../../../base/async.ts'
import { type NoteFolder, folderId } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { DirService } from '../../domains/note/service/dir_service.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'
import { RichNoteService } from '../../domains/note/service/rich_note_service.ts'
import { inTimeSlices } from '../../domains/note/shared/time_slices.ts'
import { SyncManager } from '../../domains/sync/sync_manager.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { debouncedNotice } from '../change_notice.ts'
import { accepted } from '../handler.ts'
import { assertOpenModelNoteOperationAllowed, createOpenModelNoteCliAccessContext } from './access.ts'
import {
  ROOT_FOLDER_ID,
  ROOT_FOLDER_NAME,
  collectChildFolderIds,
  getAvailableFolderName,
  getFolderIdAliases,
} from './folder_tree.ts'
import { convertMarkdown } from './helpers/markdown_html.ts'
import { OpenModelNoteService } from './service.ts'

const notifyFolderChanged = debouncedNotice('open-model-note-folder-changed')
const notifyFileChanged = debouncedNotice('open-model-note-file-changed')

/**
 * What outside tools change of notes and folders. Each operation checks all of its targets before it changes one, and
 * is fulfilled when the change is on disk. Only a new note is pushed at once; the rest waits for the next sync.
 */
export class OpenModelNoteChanges {
  private static instance?: OpenModelNoteChanges

  static getInstance(): OpenModelNoteChanges {
    return (this.instance ??= new OpenModelNoteChanges())
  }

  private readonly notes = NoteListService.getInstance()
  private readonly dirs = DirService.getInstance()
  private readonly queue = new KeyedQueue()

  createFolder(parentId: string, name: string): Promise<NoteFolder> {
    return this.serially(async () => {
      const folder = accepted(await this.dirs.createLocalDir(name, folderId(this.getDirById(parentId))))
      notifyFolderChanged({ action: 'create', folderIds: [folderId(folder)], parentId })
      return folder
    })
  }

  async createFile(parentId: string, name: string, markdown: string): Promise<{ id: string; name: string }> {
    const { html, text } = await convertMarkdown(markdown, name)
    return this.serially(async () => {
      const { dir, dirName } = placeIn(this.getDirById(parentId))
      const { noteId } = await RichNoteService.getInstance().createNote(0, dir, dirName, name, html, text)
      notifyFileChanged({ action: 'create', fileIds: [noteId], parentId })
      SyncManager.getInstance()
        .pushOneNote(this.notes.getNoteByNoteId(noteId))
        .catch((error: unknown) => LOG_ERR('[open-model-note] push created file failed', noteId, error))
      return { id: noteId, name }
    })
  }

  renameFile(id: string, noteName: string): Promise<void> {
    return this.serially(async () => {
      await inTimeSlices(await this.changeableNotes([id]), (noteId) => this.notes.updateNoteProp({ noteId, noteName }))
      notifyFileChanged({ action: 'rename', fileIds: [id] })
    })
  }

  moveFiles(ids: readonly string[], parentId: string): Promise<void> {
    return this.serially(async () => {
      const noteIds = await this.changeableNotes(ids)
      const place = placeIn(this.getDirById(parentId))
      await inTimeSlices(noteIds, (noteId) => this.notes.updateNoteProp({ noteId, ...place }))
      notifyFileChanged({ action: 'move', fileIds: ids, parentId })
    })
  }

  /** Into the recycle bin. */
  deleteFiles(ids: readonly string[]): Promise<void> {
    return this.serially(async () => {
      await inTimeSlices(await this.changeableNotes(ids), (noteId) => this.notes.recycleNote(noteId))
      notifyFileChanged({ action: 'delete', fileIds: ids })
    })
  }

  renameFolder(id: string, name: string): Promise<void> {
    return this.serially(async () => {
      for (const folder of this.preflightFolderOperations([id], '不支持重命名根目录').folders)
        await this.rename(folder, name)
      notifyFolderChanged({ action: 'rename', folderIds: [id] })
    })
  }

  /** Two folders of one name stay two: the moved one is renamed. */
  moveFolders(ids: readonly string[], parentId: string): Promise<void> {
    return this.serially(async () => {
      const target = this.getDirById(parentId)
      const { folders, lookupIds } = this.preflightFolderOperations(ids, '不支持移动根目录')
      if (ids.includes(parentId)) throw new Error('不能移动到自身目录')
      if (lookupIds.has(folderId(target))) throw new Error('不能移动到自身或子文件夹下')
      for (const folder of folders) {
        const name = getAvailableFolderName(this.liveFolders(), folder, target)
        if (name !== folder.dirName) await this.rename(folder, name)
        accepted(await this.dirs.updateSortById(folderId(folder), 0, folderId(target)))
      }
      notifyFolderChanged({ action: 'move', folderIds: ids, parentId })
    })
  }

  /** With the folders below them; the notes go into the recycle bin. */
  deleteFolders(ids: readonly string[]): Promise<void> {
    return this.serially(async () => {
      const { lookupIds, notes } = this.preflightFolderOperations(ids, '不支持删除根目录')
      const folders = this.liveFolders().filter((folder) => lookupIds.has(folderId(folder)))
      await inTimeSlices(notes, (note) => this.notes.recycleNote(note.noteId))
      await inTimeSlices(folders, async (folder) => accepted(await this.dirs.deleteById(folderId(folder))))
      notifyFolderChanged({ action: 'delete', folderIds: ids })
    })
  }

  /** A change waits for the disk between its steps, and what it has checked must still hold then. */
  private serially<T>(change: () => Promise<T>): Promise<T> {
    return this.queue.run('changes', change)
  }

  private async rename(folder: NoteFolder, name: string): Promise<void> {
    accepted(await this.dirs.renameById(folderId(folder), name))
    const notes = getFolderIdAliases(folder).flatMap((id) => this.notes.getNoteListInDir(id))
    await inTimeSlices(notes, (note) => this.notes.updateDirName(note.noteId, name))
  }

  /** Their current ids, each once. */
  private async changeableNotes(ids: readonly string[]): Promise<string[]> {
    const notes = await Promise.all(ids.map((id) => OpenModelNoteService.getInstance().getExistingNote(id)))
    assertAllowed(notes)
    return [...new Set(notes.map((note) => note.noteId))]
  }

  /** The named folders, every id in their trees, and the notes there. */
  private preflightFolderOperations(ids: readonly string[], rootRefusal: string) {
    const folders = [...new Set(ids.map((id) => this.getDirById(id)))]
    if (folders.some((folder) => folderId(folder) === ROOT_FOLDER_ID)) throw new Error(rootRefusal)
    const live = this.liveFolders()
    const lookupIds = new Set(folders.flatMap((folder) => collectChildFolderIds(live, folderId(folder)).lookupIds))
    const notes = this.notes.getRecentList().filter((note) => lookupIds.has(note.dir ?? ''))
    assertAllowed(notes)
    return { folders, lookupIds, notes }
  }

  private getDirById(id: string): NoteFolder {
    const folder = this.dirs.getDirById(id || ROOT_FOLDER_ID)
    if (!folder || folder.isDel === 1) throw new Error('文件夹不存在')
    return folder
  }

  private liveFolders(): NoteFolder[] {
    return this.dirs.listAll().filter((folder) => folder.isDel === 0)
  }
}

const placeIn = (folder: NoteFolder) => ({ dir: folderId(folder), dirName: folder.dirName || ROOT_FOLDER_NAME })

function assertAllowed(notes: readonly StoredNote[]): void {
  const context = createOpenModelNoteCliAccessContext()
  for (const note of notes) assertOpenModelNoteOperationAllowed(note, context)
}
