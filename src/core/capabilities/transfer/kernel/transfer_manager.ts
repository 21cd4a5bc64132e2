import { createHash } from 'node:crypto'
import type { QueuedTransferTask, TransferReply, TransferTask } from '../../../../base/transfer.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'
import { FileDownloader, FileUploader, type WorkerLimits } from './workers.ts'

/** The tasks of one connection. They run one at a time, the newest first. */
export class TransferManager {
  private queue: QueuedTransferTask[] = []
  private running: { readonly id: TransferTask['id']; readonly abort: AbortController } | undefined
  private readonly reply: (reply: TransferReply) => void
  private readonly limits: WorkerLimits

  constructor(reply: (reply: TransferReply) => void, limits: WorkerLimits) {
    this.reply = reply
    this.limits = limits
  }

  /** A second task for a path that is queued already is dropped without a reply. */
  addTask(task: TransferTask & { clientId: string }): void {
    if (typeof task.filepath !== 'string' || typeof task.url !== 'string')
      return this.reply({ what: 'error', task: { ...task, fileId: '' }, msg: '后台异常' })
    if (!this.hasTask(task.filepath))
      this.queue.push({ ...task, fileId: createHash('md5').update(task.filepath).digest('hex') })
    this.runNext()
  }

  /** A running task answers "cancel"; a queued one goes without a reply. */
  removeTask(id: TransferTask['id']): void {
    this.queue = this.queue.filter((task) => task.id !== id)
    if (this.running?.id === id) this.running.abort.abort()
  }

  hasTask(filepath: string): boolean {
    return this.queue.some((task) => task.filepath === filepath)
  }

  private runNext(): void {
    const task = this.running ? undefined : this.queue.pop()
    if (task) void this.transferFile(task)
  }

  private async transferFile(task: QueuedTransferTask): Promise<void> {
    const abort = new AbortController()
    this.running = { id: task.id, abort }
    this.reply({ what: 'start', task })
    const isDownload = task.type === 0
    const outcome = await (isDownload ? FileDownloader : FileUploader).start(task, {
      signal: abort.signal,
      limits: this.limits,
      onProgress: (progress) => this.reply({ what: 'progress', task, progress }),
    })
    if (outcome.what === 'error') {
      LOG_ERR(
        `[transfer] ${isDownload ? '下载失败' : '上传出错'} id=${task.id} path="${task.filepath}" ${outcome.reason}`,
      )
      this.reply({ what: 'error', task, msg: outcome.msg })
    } else if (outcome.what === 'cancel') {
      LOG_INF(`[transfer] 文件被取消>> id=${task.id}`)
      this.reply({ what: 'cancel', task })
    } else this.reply({ what: 'success', task: { ...task, size: task.size || outcome.size } })
    this.running = undefined
    this.runNext()
  }
}
