import { v1 as uuid } from 'uuid'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { type CloudTransferTask, isPending, TASK_STATUS } from './transfer_task.ts'

/** Page storage is small, and unsaved notes are kept in it too. */
const STORED_DONE_TASKS = 1000

/** One user's transfer list. It is read once; changes reach page storage with `save`. */
export class CloudTransferDao {
  private readonly key: string
  private readonly tasks: Map<string, CloudTransferTask>

  constructor(userId: string) {
    this.key = `lowdb${userId}`
    const { list } = fieldsOf(pageStorage.getJson(this.key))
    const stored = (Array.isArray(list) ? list : []).filter((task) => isRecord(task)) as unknown as CloudTransferTask[]
    this.tasks = new Map(stored.map((task) => [task.id, task]))
  }

  /** Oldest first. */
  filter(isWanted: (task: CloudTransferTask) => boolean): CloudTransferTask[] {
    return [...this.tasks.values()].filter(isWanted).toSorted((a, b) => a.createTime - b.createTime)
  }

  getById(id: string): CloudTransferTask | undefined {
    return this.tasks.get(id)
  }

  add(task: Omit<CloudTransferTask, 'id'>): void {
    const id = uuid()
    this.tasks.set(id, { ...task, id })
  }

  remove(id: string): void {
    this.tasks.delete(id)
  }

  updateObj(fields: Partial<CloudTransferTask> & { id: string }): void {
    const task = this.tasks.get(fields.id)
    if (task) this.tasks.set(task.id, { ...task, ...fields })
  }

  /** No transfer survives a restart: what was waiting or running has failed. */
  resetErrorList(): CloudTransferTask[] {
    const interrupted = this.filter(isPending)
    for (const { id } of interrupted) this.updateObj({ id, status: TASK_STATUS.FAILED })
    if (interrupted.length) this.save()
    return interrupted
  }

  /** Without the signed addresses, which open the files to anyone; a retry asks for new ones. */
  save(): void {
    const forgotten = new Set(this.filter(({ status }) => status === TASK_STATUS.DONE).slice(0, -STORED_DONE_TASKS))
    const list = this.filter((task) => !forgotten.has(task)).map(({ downloadUrl: _down, ...task }) => task)
    try {
      pageStorage.setJson(this.key, { list })
    } catch (error) {
      shell.logger.error(`[drive] the transfer list could not be stored tasks=${list.length}`, error)
    }
  }
}
