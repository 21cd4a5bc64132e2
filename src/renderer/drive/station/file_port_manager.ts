import { delay } from '../../../base/async.ts'
import { OUTSIDE_HOSTS } from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { TransferEvent } from '../../../base/event/tables/book_events.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { TransferRefusal } from '../../shared/clients/object_addresses.ts'
import { webapi } from '../../shared/clients/web_api.ts'
import { type PageTransferTask, TransferQueue } from '../../shared/transfer_queue.ts'
import { ITEM_MODE, ITEM_STATUS, ITEM_TYPE, type StoredStationItem } from './file_station_item.ts'
import { fileStationStore } from './file_station_store.ts'
import { getAttachmentUploadInfo, getFileInfo, getImageUploadUrl, getThumbnailUploadInfo } from './transfer_source.ts'

/** The store needs a moment before it can make public what it has just been given. */
const SETTLE_MS = 1000
/** The rest is the cloud's record, without which no other device has the file. */
const MOST_OF_UPLOAD = 99

/** What listeners learn of a transfer: never its signed address. */
export interface StationTask {
  readonly id: number
  readonly name: string
  readonly size: number
  readonly objectName: string
  readonly docType: string
  readonly filepath: string
  readonly isSave: boolean
  readonly content?: string
  readonly thumbPath?: string
  readonly thumbnail?: string
}

class Cancelled extends Error {}

/** Moves the file station's files, one at a time, and announces each step as the page's event `transfer`. */
class FilePortManager {
  private readonly queue = new TransferQueue()
  private readonly running = new Map<number, AbortController>()

  /** Every way out but a cancellation ends with "success" or "error", and with the status stored. */
  async exec(record: StoredStationItem): Promise<void> {
    const { id, name = '', size = 0, filepath = '', isSave = true, paramsJSON = {} } = record
    const { objectName = '', docType = '', content } = paramsJSON
    const task = { id, name, size, objectName, docType, filepath, isSave, ...(content !== undefined && { content }) }
    if (record.type === ITEM_TYPE.TEXT)
      return this.emitTransfer({ ...task, docType: 'link' }, { what: 'success', isUpload: 'true' })

    const isDownload = record.mode === ITEM_MODE.DOWNLOAD
    const direction = isDownload ? ({ isDownload: 'true' } as const) : ({ isUpload: 'true' } as const)
    // the queue would take the new run for the old one
    this.removeTask(record)
    const run = new AbortController()
    this.running.set(id, run)
    try {
      await fileStationStore.updateStatus(id, ITEM_STATUS.RUNNING)
      this.emitTransfer(task, { what: 'start', ...direction })
      const done = await this.move(record, task, run.signal)
      run.signal.throwIfAborted()
      if (isDownload) await fileStationStore.update(id, { status: ITEM_STATUS.DONE, size: done.size })
      const type = record.type === ITEM_TYPE.PICTURE ? 'img' : 'file'
      this.emitTransfer({ ...task, ...done }, { what: 'success', ...direction, ...(!isDownload && { type }) })
    } catch (error) {
      if (run.signal.aborted) return
      await fileStationStore.updateStatus(id, ITEM_STATUS.FAILED)
      const refusal = error instanceof TransferRefusal ? { refusal: error.message } : {}
      this.emitTransfer(task, { what: 'error', error: errorMessage(error), ...refusal, ...direction })
    } finally {
      if (this.running.get(id) === run) this.running.delete(id)
    }
  }

  removeTask({ id }: Pick<StoredStationItem, 'id'>): void {
    this.running.get(id)?.abort(new Cancelled())
    this.queue.cancel(String(id))
  }

  private move(record: StoredStationItem, task: StationTask, signal: AbortSignal): Promise<Partial<StationTask>> {
    if (record.mode === ITEM_MODE.DOWNLOAD) return this.downloadFile(record, task, signal)
    return record.type === ITEM_TYPE.PICTURE ? this.execUploadImage(task, signal) : this.execUploadFile(task, signal)
  }

  private async downloadFile(record: StoredStationItem, task: StationTask, signal: AbortSignal) {
    const { download_url: url = '', paramsJSON: { key_base64: key, iv_base64: iv } = {} } = record
    const { filepath } = task
    if (!url || !filepath) throw new Error('下载失败，请重试')
    const size = await this.transfer(task, { type: 0, url, filepath }, signal)
    if (key && iv && url.includes(OUTSIDE_HOSTS.weixinFiles))
      await docuTransfer.decryption(filepath, `${filepath}.decode`, key, iv)
    return { size }
  }

  private async execUploadFile(task: StationTask, signal: AbortSignal) {
    const info = await getAttachmentUploadInfo(task.filepath, task.objectName).catch((error: unknown) => {
      shell.logger.error('在文件驿站页面获取预上传链接失败', task.id, errorMessage(error))
      throw error
    })
    await this.transfer(task, { type: 1, filepath: task.filepath, url: info.url, size: info.size }, signal)
    return { name: info.name, size: info.size, docType: info.docType }
  }

  private async execUploadImage(task: StationTask, signal: AbortSignal) {
    const { filepath, objectName } = task
    const { picName: name, size, docType } = await getFileInfo(filepath)
    const { thumbUrl, thumbPath, thumbnailSize, thumbnail } = await getThumbnailUploadInfo(filepath, objectName)
    await this.transfer(task, { type: 1, filepath: thumbPath, url: thumbUrl, size: thumbnailSize }, signal, false)
    await delay(SETTLE_MS)
    signal.throwIfAborted()
    if (!isCloudSuccess(await webapi.setObjectPublic('public', 'image', thumbnail)))
      throw new Error('缩略图设置成公共时出错')
    const url = await getImageUploadUrl(objectName, size)
    await this.transfer(task, { type: 1, filepath, url, size }, signal)
    await fileStationStore.update(task.id, { thumbPath })
    return { name, size, docType, thumbPath, thumbnail: `image/${thumbnail}` }
  }

  /** Answers the size that the server tells. */
  private transfer(
    task: StationTask,
    file: Pick<PageTransferTask, 'type' | 'url' | 'filepath'> & { size?: number },
    signal: AbortSignal,
    isShown = true,
  ): Promise<number> {
    signal.throwIfAborted()
    return new Promise((resolve, reject) => {
      signal.addEventListener('abort', () => reject(new Cancelled()), { once: true })
      this.queue.add({ ...file, id: String(task.id), statProgress: true }, (step) => {
        if (step.what === 'success') resolve(step.size)
        else if (step.what === 'error') reject(new Error(step.msg))
        else if (step.what === 'cancel') reject(new Error('传输中断'))
        else if (step.what === 'progress' && isShown) {
          const progress = file.type ? Math.min(MOST_OF_UPLOAD, step.progress) : step.progress
          this.emitTransfer(task, { what: 'progress', progress })
        }
      })
    })
  }

  private emitTransfer(task: StationTask, event: Omit<TransferEvent, 'transferSource' | 'task'>): void {
    appEvent.emit('transfer', { transferSource: 'fileport', task: JSON.stringify(task), ...event })
  }
}

export const filePortManager = new FilePortManager()
