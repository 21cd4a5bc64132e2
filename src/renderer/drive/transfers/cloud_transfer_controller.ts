import { errorMessage } from '../../../base/error_message.ts'
import { EventEmitter } from '../../../base/event/event_emitter.ts'
import { TransferRefusal } from '../../shared/clients/object_addresses.ts'
import type { CloudId } from '../cloud_apis.ts'
import { CloudTransferDao } from './cloud_transfer_dao.ts'
import { recordUpload, runTask } from './run_task.ts'
import { type CloudTransferTask, isPending, TASK_MODE, TASK_STATUS } from './transfer_task.ts'

/** Changes are stored and announced together; a folder brings thousands of them. */
const BATCH_MS = 100
const LONG_LIST_BATCH_MS = 1000
const LONG_LIST = 500

interface TransferEvents {
  change: []
  /** Somebody wants to see what has failed. */
  showFailure: []
  /** A task of the list has ended, done or failed; a download that is done brings its path. */
  manageStatus: [task: CloudTransferTask, filepath?: string]
}

/** The drive's queue, with one transfer at a time in each direction. Only the transfer list's window has one. */
export class CloudTransferController extends EventEmitter<TransferEvents> {
  readonly userId: string
  private readonly dao: CloudTransferDao
  private readonly run: typeof runTask
  /** By mode. */
  private readonly running = new Map<number, { readonly id: string; readonly abort: AbortController }>()
  private batch: number | undefined
  private pendingCount = 0

  constructor(userId: string, run = runTask) {
    super()
    this.userId = userId
    this.run = run
    this.dao = new CloudTransferDao(userId)
    for (const task of this.dao.resetErrorList())
      if (task.mode === TASK_MODE.UPLOAD && task.status === TASK_STATUS.RUNNING) void this.recordArrived(task)
  }

  /** Modes 0 and 1: what waits or runs in that direction, oldest first. Any other: what has ended, newest first. */
  getList(mode: number): CloudTransferTask[] {
    if (mode > TASK_MODE.DOWNLOAD) return this.dao.filter((task) => !isPending(task)).toReversed()
    return this.dao.filter((task) => isPending(task) && task.mode === mode)
  }

  add(task: Omit<CloudTransferTask, 'id' | 'status' | 'createTime'>): void {
    this.dao.add({ ...task, status: TASK_STATUS.WAITING, createTime: Date.now() })
    this.exec(task.type)
  }

  /** A failed task waits again, behind the others. */
  retry(id: string, addresses: Pick<CloudTransferTask, 'downloadUrl'> = {}): void {
    const task = this.dao.getById(id)
    if (task?.status !== TASK_STATUS.FAILED) return
    this.dao.updateObj({ id, ...addresses, status: TASK_STATUS.WAITING, progress: 0, createTime: Date.now() })
    this.exec(task.type)
  }

  /** Removes tasks; those that run are cancelled. */
  remove(tasks: readonly CloudTransferTask[]): void {
    for (const { id, mode } of tasks) {
      this.dao.remove(id)
      if (this.running.get(mode)?.id !== id) continue
      this.running.get(mode)?.abort.abort()
      this.running.delete(mode)
    }
    if (tasks[0]) this.exec(tasks[0].type)
  }

  /** Within one folder: elsewhere the same file is a task of its own. */
  deleteByUrl(url: string, dirId: CloudId | undefined): void {
    this.remove(this.dao.filter((task) => task.url === url && task.dirId === dirId))
  }

  sendCurrentStatus(): void {
    this.pendingCount = this.dao.filter(isPending).length
    const error = this.dao.filter(({ status }) => status === TASK_STATUS.FAILED).length
    shell.send('notify_cloud', { event: 'update_number', data: { download: this.pendingCount, error } })
  }

  /** Stores and announces now what would wait for its batch. */
  flush(): void {
    clearTimeout(this.batch)
    this.batch = undefined
    this.dao.save()
    this.sendCurrentStatus()
    this.emit('change')
  }

  /** Fills the free slots, with the given type of task while one of it waits. */
  private exec(type: number): void {
    for (const mode of Object.values(TASK_MODE)) {
      if (this.running.has(mode)) continue
      const waiting = this.dao.filter((task) => task.mode === mode && task.status === TASK_STATUS.WAITING)
      const next = waiting.find((task) => task.type === type) ?? waiting[0]
      if (next) void this.start(next)
    }
    this.batch ??= window.setTimeout(() => this.flush(), this.pendingCount > LONG_LIST ? LONG_LIST_BATCH_MS : BATCH_MS)
  }

  private async start(task: CloudTransferTask): Promise<void> {
    const { id, mode } = task
    const abort = new AbortController()
    const { signal } = abort
    this.running.set(mode, { id, abort })
    this.dao.updateObj({ id, status: TASK_STATUS.RUNNING })
    let status: number = TASK_STATUS.DONE
    let failure: string | undefined
    let filepath: string | undefined
    try {
      filepath = await this.run(this.userId, task, {
        signal,
        onProgress: (percent) => this.showProgress(id, percent),
        onFile: (file) => this.dao.updateObj({ id, ...file }),
      })
    } catch (error) {
      status = TASK_STATUS.FAILED
      if (error instanceof TransferRefusal) failure = error.message
      if (!signal.aborted) shell.logger.error(`[drive] transfer failed id=${id} mode=${mode} ${errorMessage(error)}`)
    }
    if (signal.aborted) return // removed: its slot belongs to the next task already
    this.dao.updateObj({ id, status, failure })
    this.running.delete(mode)
    this.emit('manageStatus', { ...task, status }, filepath)
    this.exec(task.type)
  }

  /** The core may have ended the upload after this window's predecessor had gone. */
  private async recordArrived(task: CloudTransferTask): Promise<void> {
    try {
      await recordUpload(this.userId, task)
    } catch {
      return // it can be retried
    }
    this.dao.updateObj({ id: task.id, status: TASK_STATUS.DONE })
    this.emit('manageStatus', { ...task, status: TASK_STATUS.DONE })
    this.flush()
  }

  /** Never goes back, although a picture begins anew after its thumbnail. */
  private showProgress(id: string, percent: number): void {
    if (!(percent > (this.dao.getById(id)?.progress ?? 0))) return
    this.dao.updateObj({ id, progress: Math.min(100, Math.round(percent)) })
    this.emit('change')
  }
}
