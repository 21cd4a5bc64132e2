/** What starts a transfer of a book: files that are added, fetched, changed on disk, or tried again. */
import { v1 as uuid } from 'uuid'
import { tryEach } from '../../../base/async.ts'
import { bookLocalFileName, isOfficeFile } from '../../../base/book_file_name.ts'
import config from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { isRecord } from '../../../base/is_record.ts'
import {
  BOOK_CLOUD_FIELDS,
  type BookRecord,
  BookStatus,
  BookType,
  FileMode,
  knownFileTime,
} from '../../../base/model/book_model.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { coreApi } from '../clients/core_api.ts'
import { DoneMessage } from '../reset_message.ts'
import { syncBookAction } from '../sync/push_one.ts'
import { bookFilePath, fileForCloud, userBookFolder } from './book_files.ts'
import { bookFileManager } from './file_manager.ts'
import { changeBook, filesStatus, refreshBookshelf } from './files_status.ts'
import { extensionOf, fileSize, findFiles, isFileHere } from '../local_files.ts'

/** Where new books go. */
export interface BookPlace {
  readonly parentFolderId: string
  readonly localDirId: string
  readonly flagged: boolean
}

/** A file as the cloud drive lists it. */
interface CloudDriveFile {
  readonly fileName: string
  readonly fileExt?: string
  readonly fileSize?: number
  readonly url?: string
}

/** Copies the files into the shelf, one after the other, and sends each to the cloud. Answers the names that failed. */
export async function addLocalBooks(paths: readonly string[], place: BookPlace): Promise<string[]> {
  return (await tryEach(paths, (path) => addLocalBook(path, place), logFailure)).map((path) => shell.basename(path))
}

const logFailure = (_book: unknown, error: unknown): void =>
  shell.logger.error('添加下载任务失败===========', errorMessage(error))

async function addLocalBook(path: string, place: BookPlace): Promise<void> {
  const name = shell.basename(path)
  const extension = extensionOf(path)
  const localId = uuid()
  const fileMd5 = await shell.readFileMd5(path)
  const objectName = `${fileMd5}_${Date.now()}`
  const fileUrl = `${objectName}.${extension}`
  const fileLocalPath = bookFilePath(localId, bookLocalFileName(name, fileUrl, extension))
  await shell.copyFile(path, fileLocalPath)
  const [fileLastModified = 0] = await shell.fileTimes([fileLocalPath])
  const size = await fileSize(fileLocalPath)
  await storeAndTransfer({
    ...newBook({ localId, name, extension, fileSize: size }, place),
    fileMd5,
    objectName,
    fileUrl,
    fileLocalPath,
    fileLastModified,
    localFileTime: fileLastModified,
    mode: FileMode.Upload,
    isLocalUpload: 1,
  })
}

/** Fetches files of the cloud drive into the shelf, which then stores them as its own. Answers the names that failed. */
export async function addCloudDriveBooks(files: readonly CloudDriveFile[], place: BookPlace): Promise<string[]> {
  const failed = await tryEach(files, (file) => addCloudDriveBook(file, place), logFailure)
  return failed.map(({ fileName }) => fileName)
}

async function addCloudDriveBook(file: CloudDriveFile, place: BookPlace): Promise<void> {
  const { fileName: name, fileExt: extension = '', fileSize = 0, url = '' } = file
  const localId = uuid()
  const objectName = url.replace(/^(?:attachment|images?)\//, '')
  const fileLocalPath = bookFilePath(localId, bookLocalFileName(name, objectName, extension))
  await storeAndTransfer({
    ...newBook({ localId, name, extension, fileSize }, place),
    fileMd5: '',
    objectName,
    fileLocalPath,
    fileLastModified: 0,
    mode: FileMode.Download,
    isLocalUpload: 0,
    isCloudUpload: 1,
  })
}

async function storeAndTransfer(book: BookRecord): Promise<void> {
  const answer = await coreApi.addBook({ ...book })
  if (answer.code !== 200 || !answer.data) throw new Error(answer.msg)
  filesStatus.bookList = [book, ...filesStatus.bookList]
  // nobody waits for the transfer: the next file can be copied meanwhile
  void bookFileManager.exec(book)
}

type NewFile = Pick<BookRecord, 'localId' | 'name' | 'extension'> & { fileSize: number }

function newBook(file: NewFile, { parentFolderId, localDirId, flagged }: BookPlace): BookRecord {
  const { name, extension, fileSize } = file
  const now = Date.now()
  const userId = storag.getUserId()
  const isPdf = extension.toLowerCase() === 'pdf'
  const place = isPdf
    ? { pdfBookJson: JSON.stringify({ curPage: 0, totalPage: 0 }) }
    : { vexoBookJson: JSON.stringify({ chapterIndex: 0, chapterOffset: 0, chapterPercent: 0 }) }
  const bookReadInfo = {
    engine: isPdf ? 1 : 2,
    bookName: name,
    bookSource: 0,
    createTime: now,
    lastModified: now,
    extension,
    fileSize,
    readProgress: 0,
    userId,
    sn: config.APP.APP_KEY,
    curPage: 0,
    ...place,
  }
  return {
    ...file,
    cloudId: '',
    bookId: '',
    bookSource: isOfficeFile(extension) ? BookType.Office : BookType.Local,
    fileUrl: '',
    thumb: '',
    downloadUrl: '',
    transferStatus: BookStatus.Start,
    progress: 0,
    isSave: '1',
    sourceFrom: filesStatus.kind,
    localDirId,
    parentFolderId,
    isTop: flagged ? 1 : 0,
    topTime: flagged ? now : 0,
    status: 0,
    createTime: now,
    lastModified: now,
    syncTime: 0,
    isEncryptedPdf: 0,
    userId,
    localActionV2: 0,
    filePath: config.APP.APP_KEY,
    bookReadInfo: JSON.stringify(bookReadInfo),
  }
}

/** Fetches the book's file. Books of the stores have none that could be fetched here. */
export async function startBookDownload(book: BookRecord): Promise<void> {
  const { localId, bookSource, name, extension, fileUrl, objectName = '' } = book
  if ((bookSource !== BookType.Local && bookSource !== BookType.Office) || bookFileManager.isBusy(localId)) return
  // another device has replaced the file since
  if (book.remoteEdit === '1') return takeCloudVersion(book)
  shell.logger.info('开始下载书籍文件===========', localId)
  const changes = {
    mode: FileMode.Download,
    transferStatus: BookStatus.Start,
    fileLocalPath: bookFilePath(localId, bookLocalFileName(name, fileUrl || objectName, extension)),
  }
  await coreApi.updateBook(localId, changes)
  changeBook(localId, changes)
  await bookFileManager.exec({ ...book, ...changes })
}

/** Replaces the file here by the cloud's. */
export async function takeCloudVersion(book: BookRecord, prefix = ''): Promise<void> {
  const { localId } = book
  const cloud = cloudVersion(book)
  const changes = {
    ...cloud,
    name: prefix + (cloud.name ?? book.name),
    isSave: '1',
    localEdit: '0',
    remoteEdit: '0',
    remoteClashData: '',
    localProgress: 0,
    mode: FileMode.Download,
    // until the file has come, the one that lies here is not the record's
    transferStatus: BookStatus.Wait,
  }
  const answer = await coreApi.updateBook(localId, changes)
  if (answer.code !== 200) return DoneMessage.error(answer.msg)
  changeBook(localId, changes)
  await startBookDownload({ ...book, ...changes })
}

/** What the cloud has of the book; it knows nothing of files on this computer. */
function cloudVersion({ remoteClashData }: BookRecord): Partial<BookRecord> {
  if (!remoteClashData) return {}
  const cloud: unknown = JSON.parse(remoteClashData)
  if (!isRecord(cloud)) return {}
  return Object.fromEntries(BOOK_CLOUD_FIELDS.filter((name) => name in cloud).map((name) => [name, cloud[name]]))
}

/** Books from the cloud drive are copied: the shelf has a storage of its own. */
export const uploadDownloadedCloudFile = (book: BookRecord): Promise<void> => uploadAnew(book, '添加云盘上传任务失败')

/** The edited mark stays until the file is up, since the sync leaves out records that carry it. */
export const reuploadEditedBook = (book: BookRecord): Promise<void> => uploadAnew(book, '文件变更重新上传任务失败')

/** Under a new name in the cloud, so that other devices see that the file is another one. */
async function uploadAnew(book: BookRecord, failure: string): Promise<void> {
  const { localId, extension } = book
  if (bookFileManager.isBusy(localId)) return
  const path = fileForCloud(book)
  const [file] = await findFiles([path ?? ''])
  if (!path || !file) return DoneMessage.error(`${book.name} 的本地文件已不存在，无法上传`)
  const fileMd5 = await shell.readFileMd5(path)
  const objectName = `${fileMd5}_${Date.now()}`
  const changes = {
    transferStatus: BookStatus.Start,
    mode: FileMode.Upload,
    objectName,
    fileUrl: `${objectName}.${extension}`,
    fileMd5,
    isSave: '1',
    fileSize: file.size,
    remoteEdit: '0',
  }
  const answer = await coreApi.updateBook(localId, changes)
  if (answer.code !== 200) {
    shell.logger.error(failure, localId, answer.msg)
    return DoneMessage.error(answer.msg)
  }
  changeBook(localId, changes)
  await bookFileManager.exec({ ...book, ...changes })
}

export async function uploadBookThumb(book: BookRecord): Promise<void> {
  if (!(await isFileHere(book.thumbPath ?? ''))) return
  await bookFileManager.execUploadThumb(book).catch((error: unknown) => {
    shell.logger.error('上传缩略图遇到错误---------', book.localId, errorMessage(error))
  })
}

/** True when the document was saved on this computer since the record last matched it; the record then says so too. */
export async function markLocalEdit(book: BookRecord): Promise<boolean> {
  if (book.transferStatus !== BookStatus.Success || !book.fileLocalPath || !isOfficeFile(book.extension)) return false
  const [time = 0] = await shell.fileTimes([book.fileLocalPath])
  if (time <= knownFileTime(book)) return book.localEdit === '1'
  shell.logger.info('文件变化', book.localId)
  const changes = { localEdit: '1', localFileTime: time }
  await coreApi.updateBook(book.localId, changes)
  changeBook(book.localId, changes)
  return true
}

/** Reads the shelf again, and looks for documents that other programs have changed. */
export async function checkLocalEdits(): Promise<void> {
  await refreshBookshelf()
  await markLocalEdits()
}

export async function markLocalEdits(): Promise<void> {
  const documents = filesStatus.bookList.filter(
    ({ transferStatus, fileLocalPath, extension }) =>
      transferStatus === BookStatus.Success && fileLocalPath && isOfficeFile(extension),
  )
  const times = await shell.fileTimes(documents.map(({ fileLocalPath = '' }) => fileLocalPath))
  const changed = documents.filter((book, i) => (times[i] ?? 0) > knownFileTime(book))
  for (const book of changed) await markLocalEdit(book)
}

/** Transfers end with the program: what it left under way can be tried again. The shelf has been read before. */
export async function resetInterruptedTransfers(): Promise<void> {
  shell.mkdirs(userBookFolder())
  const interrupted = filesStatus.bookList.filter(
    ({ transferStatus, localId }) =>
      (transferStatus === BookStatus.Start || transferStatus === BookStatus.Ongoing) &&
      !bookFileManager.isBusy(localId),
  )
  for (const { localId } of interrupted) {
    shell.logger.info('初始化，文件上传失败===========', localId)
    const changes = { transferStatus: BookStatus.Fail, localProgress: 0 }
    await coreApi.updateBook(localId, changes)
    changeBook(localId, changes)
  }
}

/** The transfers of its books end first. */
export async function deleteBookFolder(localId: string) {
  for (const book of filesStatus.bookList)
    if (book.localDirId === localId && bookFileManager.isBusy(book.localId)) bookFileManager.removeTask(book.localId)
  const answer = await coreApi.deleteBookDir(localId)
  if (answer.code === 200) void syncBookAction()
  return answer
}
