import { Constants } from '../../../base/constants.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { TransferEvent } from '../../../base/event/tables/book_events.ts'
import { type BookRecord, BookStatus, FileMode } from '../../../base/model/book_model.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { isCloudSuccess } from '../clients/cloud_http_client.ts'
import { coreApi } from '../clients/core_api.ts'
import { downloadAddress, uploadAddress } from '../clients/object_addresses.ts'
import { webapi } from '../clients/web_api.ts'
import { type PageTransferTask, TransferQueue, type TransferStep } from '../transfer_queue.ts'
import { fileForCloud } from './book_files.ts'
import { changeBook, pushBooks, reloadBook } from './files_status.ts'
import { extensionOf, fileSize } from '../local_files.ts'

const PICTURE_KINDS: readonly string[] = Constants.imgReg

type Announced = Omit<TransferEvent, 'transferSource' | 'task'>
type Direction = Pick<TransferEvent, 'isUpload' | 'isDownload'>

/** Moves the files of books, one at a time, and announces each step as the page's event `transfer`. */
class FileManager {
  private readonly queue = new TransferQueue()
  /** Books whose transfer address is being asked for. */
  private readonly preparing = new Set<string>()

  isBusy(localId: string): boolean {
    return this.preparing.has(localId) || this.queue.has(localId)
  }

  /** Sends or fetches the book's file, as its `mode` says. */
  async exec(book: BookRecord): Promise<void> {
    const { localId, mode, transferStatus, fileLocalPath = '' } = book
    const isUpload = mode === FileMode.Upload
    if (this.isBusy(localId) || (!isUpload && transferStatus !== BookStatus.Start)) return
    const direction: Direction = isUpload ? { isUpload: 'true' } : { isDownload: 'true' }
    const failure = isUpload ? '获取预上传链接失败' : '没获取到预下载链接'
    this.preparing.add(localId)
    const task = await (isUpload ? this.prepareUpload(book) : this.prepareDownload(book)).catch((error: unknown) => {
      shell.logger.error(failure, localId, errorMessage(error))
    })
    // the book may have been deleted meanwhile
    if (!this.preparing.delete(localId)) return
    if (task) this.queue.add(task, (step) => void this.follow(task, step, direction))
    else await this.fail({ id: localId, filepath: fileLocalPath }, failure, direction)
  }

  /** Drops what waits or runs for the book. */
  removeTask(localId: string): void {
    this.preparing.delete(localId)
    this.queue.cancel(localId)
  }

  async updateStatus(localId: string, transferStatus: BookStatus): Promise<void> {
    const { code, msg } = await coreApi.updateBookStatus(localId, transferStatus)
    if (code !== 200) shell.logger.error('updateBookStatus 更新书架上传/下载状态失败', localId, msg)
    changeBook(localId, { transferStatus })
  }

  /** A failed cover fails its book, so that the user can try again. */
  async execUploadThumb({ localId, thumbPath: filepath = '' }: BookRecord): Promise<void> {
    const objectName = `${await shell.readFileMd5(filepath)}_${Date.now()}${shell.extname(filepath)}`
    const size = await fileSize(filepath)
    const url = await uploadAddress('public', 'image', objectName, size)
    const task = { id: localId, type: 1, url, filepath, statProgress: true, size }
    this.queue.add(task, (step) => {
      if (step.what === 'success') void this.setObjectPublic(localId, objectName)
      if (step.what === 'error') void this.fail(task, step.msg, { isUpload: 'true' })
    })
  }

  private async prepareUpload(book: BookRecord): Promise<PageTransferTask> {
    const { localId: id, fileUrl, name, isSave } = book
    const filepath = fileForCloud(book) ?? ''
    await this.updateStatus(id, BookStatus.Ongoing)
    // what is saved from now on is newer than the file in the cloud
    const [fileTime = 0] = await shell.fileTimes([filepath])
    const size = await fileSize(filepath)
    const url = await uploadAddress(storag.getUserId(), 'attachment', fileUrl, size)
    const docType = extensionOf(filepath)
    return { id, type: 1, url, filepath, size, name, docType, statProgress: true, isSave: !!isSave, fileTime }
  }

  private async prepareDownload(book: BookRecord): Promise<PageTransferTask> {
    const { localId: id, fileLocalPath: filepath = '', fileUrl, extension, isSave } = book
    const objectName = fileUrl || (book.objectName ?? '')
    await this.updateStatus(id, BookStatus.Ongoing)
    const folder = PICTURE_KINDS.includes(extension) ? 'image' : 'attachment'
    const url = await downloadAddress(storag.getUserId(), folder, objectName)
    return { id, type: 0, url, filepath, objectName, statProgress: true, isSave: isSave === '1' }
  }

  private async follow(task: PageTransferTask, step: TransferStep, direction: Direction): Promise<void> {
    if (step.what === 'start' || step.what === 'progress') return emitTransfer(task, step)
    if (step.what === 'error') return this.fail(task, step.msg, direction)
    if (step.what === 'cancel') return undefined
    const size = direction.isDownload ? { fileSize: step.size } : {}
    await coreApi.updateBook(task.id, { transferStatus: BookStatus.Success, ...size })
    emitTransfer(task, { what: 'success', ...direction, ...(direction.isUpload && { type: 'file' }) })
  }

  private async fail(task: Pick<PageTransferTask, 'id' | 'filepath'>, error: string, direction: Direction) {
    await this.updateStatus(task.id, BookStatus.Fail)
    emitTransfer(task, { what: 'error', error, ...direction })
  }

  private async setObjectPublic(localId: string, thumb: string): Promise<void> {
    const reply = await webapi.setObjectPublic('public', 'image', thumb)
    if (!isCloudSuccess(reply)) return shell.logger.error('封面设置成公共时出错', localId, reply.data.code)
    await coreApi.updateBook(localId, { thumb })
    await reloadBook(localId)
    pushBooks(localId)
  }
}

export const bookFileManager = new FileManager()

/** Without the signed address, which listeners don't need and might log. */
function emitTransfer(task: { readonly [field: string]: unknown }, step: Announced): void {
  const { url: _url, ...told } = task
  appEvent.emit('transfer', { transferSource: 'book', task: JSON.stringify(told), ...step })
}
