import type { PageSize } from '../../base/note_export/print_jobs.ts'
import type { PdfProperties } from './pdf_files.ts'

export const ExportTaskStatus = {
  PENDING: 'pending',
  RUNNING: 'running',
  COMPLETED: 'completed',
  FAILED: 'failed',
} as const
export type ExportTaskStatus = (typeof ExportTaskStatus)[keyof typeof ExportTaskStatus]

export interface ExportedPage {
  /**
   * "name.html?query" is a page of the program, which gets its bridge. An absolute path is a document that was written
   * to be printed: it runs no scripts.
   */
  readonly template: string
  readonly pageSize?: string | PageSize
  /** Whether pictures of a written document may come from the web: their host learns that somebody reads it. */
  readonly loadsWebPictures?: boolean
  /** It is several sheets, whose sizes stand in its style sheet; `pageSize` is that of the window. */
  readonly hasOwnSheets?: boolean
  /** Name of a global, which the page sets to true when it can be printed. Without one, the end of loading counts. */
  readonly waitForReady?: string
  readonly savePath?: string
}

export interface ExportTaskOptions {
  /** The final file; for pictures of many pages, their folder. */
  readonly savePath: string
  /** Folder for what is made on the way. */
  readonly tempPath?: string
  readonly pageSize?: string | PageSize
  readonly htmls: readonly ExportedPage[]
  readonly waitForReady?: string
  /** A PNG of the first page in place of a PDF, or one of each page under the name that the page has. */
  readonly type?: 'capture' | 'captures'
  /** "auto" grows the picture to the whole page. */
  readonly captureMode?: 'fixed' | 'auto'
  /** What a PDF says of itself. */
  readonly properties?: PdfProperties
  readonly pdfMethod?: 'printToPDF' | 'screenshot'
}

export interface ExportTask {
  readonly id: string
  readonly options: ExportTaskOptions
  status: ExportTaskStatus
  readonly createdAt: number
  startedAt?: number
  completedAt?: number
  progress: { readonly current: number; readonly total: number; readonly currentFile?: string }
  error?: unknown
}

/** The exporter's tasks, first in, first out. */
export class ExportTaskQueue {
  private readonly tasks = new Map<string, ExportTask>()
  private readonly waiting: string[] = []
  private isRunning = false
  private currentId: string | undefined

  addTask(options: ExportTaskOptions): string {
    const id = this.generateTaskId()
    const progress = { current: 0, total: options.htmls.length }
    this.tasks.set(id, { id, options, status: ExportTaskStatus.PENDING, createdAt: Date.now(), progress })
    this.waiting.push(id)
    return id
  }

  /** The next one that waits, marked as running. */
  getNextTask(): ExportTask | undefined {
    for (let id = this.waiting.shift(); id !== undefined; id = this.waiting.shift()) {
      const task = this.tasks.get(id)
      if (task?.status !== ExportTaskStatus.PENDING) continue
      task.status = ExportTaskStatus.RUNNING
      task.startedAt = Date.now()
      this.currentId = id
      return task
    }
    return undefined
  }

  updateTaskStatus(id: string, status: ExportTaskStatus, error?: unknown): void {
    const task = this.tasks.get(id)
    if (!task) return
    task.status = status
    if (error !== undefined) task.error = error
    if (status !== ExportTaskStatus.COMPLETED && status !== ExportTaskStatus.FAILED) return
    task.completedAt = Date.now()
    if (this.currentId === id) this.currentId = undefined
  }

  updateTaskProgress(id: string, current: number, total: number, currentFile: string): void {
    const task = this.tasks.get(id)
    if (task) task.progress = { current, total, currentFile }
  }

  getTask(id: string): ExportTask | undefined {
    return this.tasks.get(id)
  }

  getAllTasks(): ExportTask[] {
    return [...this.tasks.values()]
  }

  getPendingTasksCount(): number {
    return this.waiting.length
  }

  getCurrentTask(): ExportTask | undefined {
    return this.currentId === undefined ? undefined : this.tasks.get(this.currentId)
  }

  setRunning(isRunning: boolean): void {
    this.isRunning = isRunning
  }

  getRunning(): boolean {
    return this.isRunning
  }

  clearCompletedTasks(): void {
    for (const { id, completedAt } of this.getAllTasks()) if (completedAt !== undefined) this.tasks.delete(id)
  }

  generateTaskId(): string {
    return `task_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`
  }
}
