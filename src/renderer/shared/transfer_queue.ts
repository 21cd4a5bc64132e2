import { errorMessage } from '../../base/error_message.ts'
import { isRecord } from '../../base/is_record.ts'
import type { TransferFailure } from '../../base/transfer.ts'

export interface PageTransferTask {
  readonly id: string
  /** 0 downloads, any other value uploads. */
  readonly type: number
  readonly url: string
  readonly filepath: string
  /** Goes before all that wait. */
  readonly isTop?: boolean
  readonly [field: string]: unknown
}

/** What became of a task; "cancel" comes only from the server, for a task that was running there. */
export type TransferStep =
  | { readonly what: 'start' }
  | { readonly what: 'cancel' }
  | { readonly what: 'progress'; readonly progress: number }
  | { readonly what: 'success'; readonly size: number }
  | { readonly what: 'error'; readonly msg: string }

interface Entry {
  readonly task: PageTransferTask
  readonly onStep: (step: TransferStep) => void
}

/** Hands one task at a time to the transfer server, over the page's connection. */
export class TransferQueue {
  static readonly MAX_TRANSFER_THREAD = 1

  private taskList: readonly Entry[] = []
  /** By the id under which the server knows the run: a task that comes again must not hear of its earlier run. */
  private readonly runningTask = new Map<string, Entry>()
  private runs = 0

  /** A file that waits or runs for the same id already is not taken twice. */
  add(task: PageTransferTask, onStep: Entry['onStep']): void {
    const isSame = (one: Entry) => one.task.id === task.id && one.task.filepath === task.filepath
    if (![...this.taskList, ...this.runningTask.values()].some(isSame)) {
      const entry = { task, onStep }
      this.taskList = task.isTop ? [entry, ...this.taskList] : [...this.taskList, entry]
    }
    this.runNext()
  }

  has(id: string): boolean {
    return [...this.taskList, ...this.runningTask.values()].some(({ task }) => task.id === id)
  }

  /** The next task goes out at once; the server itself takes one after the other. */
  cancel(id: string): void {
    this.taskList = this.taskList.filter(({ task }) => task.id !== id)
    for (const [runId, { task }] of this.runningTask) {
      if (task.id !== id) continue
      this.runningTask.delete(runId)
      shell.cancel(
        { id: runId, removeTask: 1 },
        () => {},
        () => {},
      )
    }
    this.runNext()
  }

  private runNext(): void {
    const [entry, ...others] = this.taskList
    if (!entry || this.runningTask.size >= TransferQueue.MAX_TRANSFER_THREAD) return
    this.taskList = others
    const runId = `${entry.task.id}#${(this.runs += 1)}`
    this.runningTask.set(runId, entry)
    const tell = (step: TransferStep) => {
      if (!this.runningTask.has(runId)) return
      if (step.what !== 'start' && step.what !== 'progress') {
        this.runningTask.delete(runId)
        this.runNext()
      }
      entry.onStep(step)
    }
    const fail = (error?: unknown) => tell({ what: 'error', msg: error ? errorMessage(error) : '传输中断' })
    try {
      shell.transfer({ ...entry.task, id: runId }, (text) => tell(readStep(text)), fail)
    } catch (error) {
      fail(error)
    }
  }
}

function readStep(text: string): TransferStep {
  const reply: unknown = JSON.parse(text)
  const { what, progress, task, msg } = isRecord(reply) ? reply : {}
  if (what === 'start') return { what }
  if (what === 'cancel') return { what }
  if (what === 'progress') return { what, progress: Number(progress) || 0 }
  if (what === 'success') return { what, size: (isRecord(task) && Number(task['size'])) || 0 }
  return { what: 'error', msg: failureText(msg as TransferFailure | undefined) }
}

const failureText = (msg: TransferFailure | undefined): string => (typeof msg === 'string' ? msg : (msg?.message ?? ''))
