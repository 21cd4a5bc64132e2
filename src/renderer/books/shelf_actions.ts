/** What the reading page does with books: it takes them in, moves, flags and deletes them. */
import { type BookRecord, BookStatus, BookTypeUtils, FileMode, FolderSourceFrom } from '../../base/model/book_model.ts'
import type { BookFolderNode } from '../shared/bookshelf/book_folders.ts'
import { addLocalBooks } from '../shared/bookshelf/book_transfers.ts'
import { bookFileManager } from '../shared/bookshelf/file_manager.ts'
import {
  bookById,
  changeBook,
  deleteBooks,
  filesStatus,
  isNameTaken,
  moveBooks,
  pushBooks,
  targetDirId,
} from '../shared/bookshelf/files_status.ts'
import { coreApi } from '../shared/clients/core_api.ts'
import { confirmDeletion } from '../shared/dialogs/confirm_deletion.ts'
import { DoneMessage } from '../shared/reset_message.ts'
import { currentPlace } from './current_place.ts'
import { ACCEPTED_EXTENSIONS } from './import/book_file_types.ts'
import { extensionOf, findFiles } from '../shared/local_files.ts'

const CHOOSE_FIRST = '请选择一个书籍'
/** Large files are copied first, and only then stand on the shelf. */
const TELL_AFTER_MS = 500

export async function uploadFiles(paths: readonly string[]): Promise<void> {
  const supported = paths.filter((path) => ACCEPTED_EXTENSIONS.includes(extensionOf(path)))
  const names = new Set<string>()
  const accepted = supported.filter((path) => {
    const name = shell.basename(path)
    const isThere = names.has(name) || isNameTaken(name, targetDirId.value)
    if (isThere) DoneMessage.error(`${name} 已存在`, false)
    names.add(name)
    return !isThere
  })
  if (supported.length < paths.length) DoneMessage.error('存在不支持上传的文件类型', false)
  if (!accepted.length) return
  const notice = window.setTimeout(() => DoneMessage.info('正在导入，请稍候'), TELL_AFTER_MS)
  const failed = await addLocalBooks(accepted, currentPlace())
  window.clearTimeout(notice)
  for (const name of failed) DoneMessage.error(`${name} 导入失败`, false)
}

/** Files without a path, folders and empty files are left out. */
export async function uploadDropped(files: readonly File[]): Promise<void> {
  const paths = files.filter(({ size }) => size > 0).map((file) => shell.getPathForFile(file))
  const chosen = await findFiles(paths)
  if (chosen.length) await uploadFiles(chosen.map(({ path }) => path))
}

/** Answers whether any book is ticked, and says so if none is. */
export function hasChecked(): boolean {
  if (!filesStatus.checkedBookIds.length) DoneMessage.error(CHOOSE_FIRST)
  return filesStatus.checkedBookIds.length > 0
}

type BookPlace = Pick<BookFolderNode, 'localId' | 'label' | 'sourceFrom'>

export async function moveTo(localIds: readonly string[], folder: BookPlace): Promise<void> {
  const books = localIds.flatMap((localId) => bookById(localId) ?? [])
  const isForOffice = folder.sourceFrom === FolderSourceFrom.Office
  const movable = books.filter(({ bookSource }) => !isForOffice || !BookTypeUtils.isStore(bookSource))
  const hasStoreBooks = movable.length < books.length
  if (hasStoreBooks) DoneMessage.error('不支持移动到文档中心')
  const wanted = movable.filter(({ name, localId }) => {
    const isThere = isNameTaken(name, folder.localId, localId)
    if (isThere) DoneMessage.error(`${name} 已存在`, false)
    return !isThere
  })
  if (!wanted.length) return
  const answer = await moveBooks(wanted.map(({ localId }) => localId).join(','), folder.localId)
  if (answer.code !== 200) return DoneMessage.error(answer.msg)
  filesStatus.checkedBookIds = []
  if (!hasStoreBooks) DoneMessage.success(`已移动至 ${folder.label}`, false)
}

export async function removeBooks(localIds: readonly string[], isBatch = false): Promise<void> {
  const book = bookById(localIds[0] ?? '')
  if (!book) return
  const asked = isBatch
    ? {
        question: localIds.length > 1 ? `你确定要删除这 ${localIds.length} 个文件吗？` : '你确定要删除此文件吗？',
        hint: '删除此文件不会影响设备上的原文件',
      }
    : { question: deletionWarning(book) }
  if (!(await confirmDeletion({ title: '删除', ...asked, action: '删除', isForGood: true }))) return
  for (const localId of localIds) if (bookFileManager.isBusy(localId)) bookFileManager.removeTask(localId)
  const answer = await deleteBooks(localIds.join(','))
  if (answer.code !== 200) DoneMessage.error(answer.msg)
  filesStatus.checkedBookIds = []
}

const deletionWarning = ({ transferStatus, mode }: BookRecord): string =>
  transferStatus === BookStatus.Wait && mode === FileMode.Download
    ? '该文件尚未下载到本地，删除云端副本后，文件将被彻底删除。确认删除吗？'
    : '该文件已存在云端副本，删除此文件同时也会删除云端副本，确认删除吗？'

/** False when the core has refused, which the user has been told. */
export async function setFlag(localIds: readonly string[], isTop: 0 | 1): Promise<boolean> {
  const answer = await coreApi.updateBookTop(localIds.join(','), isTop)
  if (answer.code !== 200) {
    DoneMessage.error(answer.msg)
    return false
  }
  // the core counts only a new flag as a change of the book
  for (const localId of localIds) changeBook(localId, { isTop, ...(isTop && { lastModified: Date.now() }) })
  filesStatus.checkedBookIds = []
  pushBooks(localIds.join(','))
  return true
}
