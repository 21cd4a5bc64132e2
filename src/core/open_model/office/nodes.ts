/** Office documents and their folders as outside tools see them, and how the records name each other. */
import { existsSync } from 'node:fs'
import { extname } from 'node:path'
import {
  type BookFolderRecord,
  type BookRecord,
  BookStatus,
  FileMode,
  FolderSourceFrom,
} from '../../../base/model/book_model.ts'

export const OFFICE_ROOT_ID = '0'
/** The book store's name for the top of the office side. */
export const OFFICE_ROOT_ALIAS_ID = '1'

export const isInOffice = ({ sourceFrom, status }: BookRecord | BookFolderRecord): boolean =>
  Number(sourceFrom) === FolderSourceFrom.Office && Number(status) !== 1

/** A folder names its parent by the cloud id, or by the local id while the cloud does not know that one. */
export const isChildFolder = (child: BookFolderRecord, { localId, cloudId }: BookFolderRecord): boolean =>
  child.parentLocalId === localId || child.parentFolderId === localId || (!!cloudId && child.parentFolderId === cloudId)

export const isFiledIn = (document: BookRecord, { localId, cloudId }: BookFolderRecord): boolean =>
  document.localDirId === localId || (!!cloudId && document.parentFolderId === cloudId)

/** The folder and all below it, parents first. */
export function folderTree(folders: readonly BookFolderRecord[], top: BookFolderRecord): BookFolderRecord[] {
  const tree = new Map([[top.localId, top]])
  for (const parent of tree.values())
    for (const child of folders) if (isChildFolder(child, parent)) tree.set(child.localId, child)
  return [...tree.values()]
}

/** A file that is on its way to the cloud is whole. */
export const isFileHere = ({ fileLocalPath = '', mode, transferStatus }: BookRecord): boolean =>
  existsSync(fileLocalPath.trim()) && (mode === FileMode.Upload || Number(transferStatus) === BookStatus.Success)

export const toFolderNode = (folder: BookFolderRecord) => ({
  id: folder.localId,
  kind: 'folder',
  name: folder.name || '',
  parentId: folder.parentLocalId || folder.parentFolderId || OFFICE_ROOT_ID,
  sourceFrom: FolderSourceFrom.Office,
  updatedAt: Number(folder.lastModified || folder.updateTime || folder.createTime) || 0,
})

export function toDocumentNode(book: BookRecord) {
  const [name, localPath] = [book.name || '', book.fileLocalPath?.trim() || undefined]
  const transferStatus = Number(book.transferStatus) || 0
  return {
    id: book.localId,
    kind: 'document',
    name,
    parentId: book.localDirId || OFFICE_ROOT_ID,
    sourceFrom: FolderSourceFrom.Office,
    extension: book.extension || extname(name).slice(1),
    size: Number(book.fileSize) || 0,
    localPath,
    downloaded: transferStatus === BookStatus.Success && !!localPath && existsSync(localPath),
    transferStatus,
    updatedAt: Number(book.lastModified || book.createTime) || 0,
  }
}
