import { appEvent } from '../../../base/event/app_event.ts'
import type { TransferEvent } from '../../../base/event/tables/book_events.ts'
import { isOfficeFile } from '../../../base/book_file_name.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import { type BookRecord, BookStatus } from '../../../base/model/book_model.ts'
import { uploadBookThumb, uploadDownloadedCloudFile } from './book_transfers.ts'
import { bookFileManager } from './file_manager.ts'
import { bookById, changeBook, reloadBook, reloadBookList, transferProgress } from './files_status.ts'
import { coreApi } from '../clients/core_api.ts'
import { DoneMessage } from '../reset_message.ts'

interface BookTask {
  readonly id: string
  readonly isSave?: boolean
  /** When the uploaded file had last been changed as its upload began. */
  readonly fileTime?: number
}

let isFollowing = false

/** From now on, and once for the page: whoever starts a transfer need not wait for its end. */
export function followBookTransfers(): void {
  if (isFollowing) return
  isFollowing = true
  appEvent.on('transfer', function followBookTransfer(event: TransferEvent) {
    followTransfer(event).catch((error: unknown) => {
      shell.logger.error('[bookshelf] a transfer was not followed', error)
    })
  })
}

/** Shows each step of a book's transfer, and does what follows from its end. */
async function followTransfer(event: TransferEvent): Promise<void> {
  if (event.transferSource !== 'book') return
  const task = JSON.parse(event.task) as BookTask
  if (!bookById(task.id)) await reloadBookList()
  if (!bookById(task.id)) return
  switch (event.what) {
    case 'start':
      transferProgress.set(task.id, 0)
      return changeBook(task.id, { transferStatus: BookStatus.Ongoing })
    case 'progress':
      return void transferProgress.set(task.id, event.progress ?? 0)
    case 'error':
      transferProgress.delete(task.id)
      await reloadBook(task.id)
      shell.logger.error(event.isUpload ? '云书架文件上传失败' : '云书架下载传输文件时出错', task.id, event.error)
      return DoneMessage.error(event.isUpload ? '上传失败' : '下载失败')
    case 'success': {
      transferProgress.delete(task.id)
      const book = await reloadBook(task.id)
      if (book) await (event.isUpload ? finishUpload(book, task) : finishDownload(book, task))
    }
  }
}

async function finishUpload(book: BookRecord, { isSave, fileTime = 0 }: BookTask): Promise<void> {
  const { localId, name, fileLocalPath = '' } = book
  const [latest = 0] = isOfficeFile(book.extension) ? await shell.fileTimes([fileLocalPath]) : []
  // saved while it went up: the cloud has an older version, or a mixture of two
  const localEdit = latest > fileTime ? '1' : '0'
  await coreApi.updateBook(localId, {
    fileLastModified: fileTime,
    localFileTime: Math.max(fileTime, latest),
    localEdit,
    localProgress: 100,
    ...(isSave && { lastModified: Date.now() }),
  })
  const pushed = (await coreApi.pushOneBook(localId)).data?.[0]
  // another device was faster: no record in the cloud names the file from here, so the user has to choose
  if (pushed?.remoteEdit === '1') await coreApi.updateBook(localId, { localEdit: '1' })
  // other devices know of the book only once it has its record in the cloud
  if (!pushed?.cloudId) await bookFileManager.updateStatus(localId, BookStatus.Fail)
  else {
    await coreApi.addBookMapping(localId)
    if (book.isCloudUpload) DoneMessage.success(`${name || '文件'} 上传成功`, false)
    if (book.thumbPath && !book.thumb) void uploadBookThumb(book)
  }
  await reloadBook(localId)
}

async function finishDownload(book: BookRecord, { isSave }: BookTask): Promise<void> {
  const { localId, fileLocalPath = '', extension } = book
  const [localFileTime = 0] = await shell.fileTimes([fileLocalPath])
  await coreApi.updateBook(localId, { localFileTime, localEdit: '0', localProgress: 100 })
  const isConverted = /^(?:mobi|azw3)$/i.test(extension)
  if (isConverted) ipcClient.send('mobi2epub', { srcPath: fileLocalPath, localId })
  // from the cloud drive: the shelf has no copy of its own yet
  if (book.isCloudUpload && !book.fileUrl) return uploadDownloadedCloudFile(book)
  if (isSave) await coreApi.pushOneBook(localId)
  if (book.cloudId) await coreApi.addBookMapping(localId)
  await reloadBook(localId)
  if (!isConverted) appEvent.emit('book-arrived', localId)
}
