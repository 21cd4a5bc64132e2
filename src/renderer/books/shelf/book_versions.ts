/** The ways out when a document was changed here, in the cloud, or on both sides. */
import { v1 as uuid } from 'uuid'
import { errorMessage } from '../../../base/error_message.ts'
import { type BookRecord, BookStatus, FileMode } from '../../../base/model/book_model.ts'
import { bookLocalFileName } from '../../../base/book_file_name.ts'
import { bookFilePath, localFileOf } from '../../shared/bookshelf/book_files.ts'
import { markLocalEdit, reuploadEditedBook, takeCloudVersion } from '../../shared/bookshelf/book_transfers.ts'
import { bookFileManager } from '../../shared/bookshelf/file_manager.ts'
import { bookById, filesStatus } from '../../shared/bookshelf/files_status.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { fileSize } from '../../shared/local_files.ts'

/** The cloud's newer file, unless the one here has been saved since the shelf last looked: then the user decides. */
export async function fetchNewerVersion(book: BookRecord): Promise<void> {
  if (await markLocalEdit(book)) DoneMessage.warning('云端和本地更新有冲突，请选择同步方式')
  else await takeCloudVersion(book)
}

/** Sends the file that lies here. */
export async function keepLocalVersion({ localId }: BookRecord): Promise<void> {
  const book = bookById(localId)
  if (book) await reuploadEditedBook(book)
}

/** The local file becomes a document of its own first; the cloud's comes only once that is safe. */
export async function keepBothVersions(book: BookRecord): Promise<void> {
  try {
    await addLocalCopy(book)
  } catch (error) {
    shell.logger.error('[bookshelf] the local version was not kept', book.localId, errorMessage(error))
    return DoneMessage.error('本地版本没有保存，请重试')
  }
  await takeCloudVersion(book, '[云端]')
}

async function addLocalCopy(book: BookRecord): Promise<void> {
  const source = localFileOf(book)
  if (!source) throw new Error('the file is gone')
  const localId = uuid()
  const name = `[本地]${book.name}`
  const fileMd5 = await shell.readFileMd5(source)
  const objectName = `${fileMd5}_${Date.now()}`
  const fileUrl = `${objectName}.${book.extension}`
  const fileLocalPath = bookFilePath(localId, bookLocalFileName(name, fileUrl, book.extension))
  await shell.copyFile(source, fileLocalPath)
  const copy = {
    ...book,
    localId,
    name,
    cloudId: '',
    syncTime: 0,
    fileMd5,
    objectName,
    fileUrl,
    fileLocalPath,
    fileSize: await fileSize(fileLocalPath),
    localEdit: '0',
    remoteEdit: '0',
    remoteClashData: '',
    localProgress: 0,
    isSave: '1',
    isLocalUpload: 1,
    isCloudUpload: 0,
    mode: FileMode.Upload,
    transferStatus: BookStatus.Start,
  }
  const answer = await coreApi.addBook(copy)
  if (answer.code !== 200) throw new Error(answer.msg)
  filesStatus.bookList = [copy, ...filesStatus.bookList]
  void bookFileManager.exec(copy)
}
