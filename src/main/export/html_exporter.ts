import { removeLeftover, renameWhenFree } from '../../base/node/whole_file.ts'
import { existsSync } from 'node:fs'
import { copyFile, mkdir, writeFile } from 'node:fs/promises'
import { availableParallelism } from 'node:os'
import { dirname, extname, join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { COUNT_MISSING_PICTURES, MEASURE_PAGE } from '#export_in_page'
import { limitConcurrency } from '../../base/async.ts'
import type { PageSize } from '../../base/note_export/print_jobs.ts'
import { logger } from '../../base/node/logger.ts'
import type { ShellWindow } from '../shell/window.ts'
import { ExportEventEmitter } from './export_event_emitter.ts'
import { type ExportTask, type ExportTaskOptions, ExportTaskQueue, ExportTaskStatus } from './export_task_queue.ts'
import { HiddenPage, type HiddenPageOptions, run, whileAlive } from './hidden_page.ts'
import { describePdf, mergePDFs } from './pdf_files.ts'
import { printWindowToPdf } from './print_to_pdf.ts'
import { assertCaptureSize, resolveWindowSize, screenshotViewport } from './page_sizes.ts'

const SETTLE_MS = 100
/** Each print keeps a processor busy; three of them are left to everything else. */
export const PRINT_WINDOWS = Math.max(2, Math.min(5, availableParallelism() - 3))

/** What makes PDF files of pictures is large, and the program starts sooner without it. */
const pdfCaptures = () => import('./paged_screenshot.ts')

interface ExporterEvents {
  taskAdded: [{ taskId: string; position: number }]
  taskStarted: [{ taskId: string }]
  taskProgress: [{ taskId: string; current: number; total: number; file: string }]
  /** A page could not be drawn; "taskFailed" follows. */
  error: [{ taskId: string; error: unknown }]
  taskCompleted: [{ taskId: string; result: { merged: string; missingPictures: number } }]
  taskFailed: [{ taskId: string; error: unknown }]
  queueEmpty: [Record<string, never>]
}

/** Turns pages into PDF files and pictures, one task after the other, in windows that nobody sees. */
export class HtmlExporter extends ExportEventEmitter<ExporterEvents> {
  private readonly queue = new ExportTaskQueue()
  /** They share the pages of a task: each page waits longer than it works. */
  private readonly pages: readonly HiddenPage[]

  constructor(options: HiddenPageOptions) {
    super()
    this.pages = Array.from({ length: PRINT_WINDOWS }, () => new HiddenPage(options))
  }

  addTask(options: ExportTaskOptions): string {
    const isCapture = options.type === 'capture'
    const taskId = this.queue.addTask(isCapture ? { ...options, htmls: options.htmls.slice(0, 1) } : options)
    this.emit('taskAdded', { taskId, position: this.queue.getPendingTasksCount() })
    void this.run()
    return taskId
  }

  getTask(id: string): ExportTask | undefined {
    return this.queue.getTask(id)
  }

  getAllTasks(): ExportTask[] {
    return this.queue.getAllTasks()
  }

  clearCompletedTasks(): void {
    this.queue.clearCompletedTasks()
  }

  /** Lets a developer watch the window, which then stays open. */
  setDebug(isDebug: boolean): void {
    for (const page of this.pages) {
      if (page.isDebug === isDebug) continue
      page.isDebug = isDebug
      if (isDebug)
        page.window?.openDevTools().catch((error: unknown) => logger.error('[export] no developer tools', error))
      else page.window?.closeDevTools()
    }
  }

  private async run(): Promise<void> {
    if (this.queue.getRunning()) return
    this.queue.setRunning(true)
    for (let task = this.queue.getNextTask(); task; task = this.queue.getNextTask()) {
      const { id: taskId, options } = task
      try {
        this.emit('taskStarted', { taskId })
        const missingPictures = await this.executeTask(task)
        this.queue.updateTaskStatus(taskId, ExportTaskStatus.COMPLETED)
        this.emit('taskCompleted', { taskId, result: { merged: options.savePath, missingPictures } })
      } catch (error) {
        this.queue.updateTaskStatus(taskId, ExportTaskStatus.FAILED, error)
        this.tellFailure(taskId, error)
      }
    }
    this.queue.setRunning(false)
    this.closePages()
    this.emit('queueEmpty', {})
  }

  /** A listener that throws must not keep the next task from running. */
  private tellFailure(taskId: string, error: unknown): void {
    try {
      this.emit('taskFailed', { taskId, error })
    } catch (failure) {
      logger.error('[export] the failure could not be reported', taskId, failure)
    }
  }

  /** How many pictures could not be had. */
  private async executeTask({ id, options }: ExportTask): Promise<number> {
    const { tempPath, htmls, savePath } = options
    const stem = tempPath ? join(tempPath, `temp_${id}`) : savePath.replace(/\.pdf$/, '')
    const made = htmls.map((page, index) => page.savePath ?? `${stem}_${index + 1}.pdf`)
    const isSet = options.type === 'captures'
    let isWhole = false
    try {
      if (tempPath && !existsSync(tempPath)) {
        await mkdir(tempPath, { recursive: true })
        logger.info(`创建临时目录: ${tempPath}`)
      }
      const missingPictures = await this.exportPages(id, options, made)
      isWhole = true
      if (isSet) return missingPictures
      const [first, ...others] = made
      if (!first) return 0
      let whole = first
      if (others.length) made.push((whole = `${stem}_all.pdf`))
      if (others.length) await mergePDFs([first, ...others], whole)
      if (options.properties) await describePdf(whole, options.properties)
      await saveExportFile(whole, savePath)
      return missingPictures
    } catch (error) {
      logger.error(`任务 ${id} 执行失败，开始清理中间文件...`, error)
      throw error
    } finally {
      const unneeded = isSet && isWhole ? [] : [...made].filter((file) => file !== savePath)
      for (const file of unneeded) if (!(await removeLeftover(file))) logger.warn(`删除中间文件失败: "${file}"`)
    }
  }

  /** The windows share the pages. After a failure nothing is written any more. */
  private async exportPages(taskId: string, task: ExportTaskOptions, files: readonly string[]): Promise<number> {
    const free = [...this.pages]
    let current = 0
    let missingPictures = 0
    try {
      await limitConcurrency(files.entries(), free.length, async ([index, file]) => {
        const [page] = free.splice(0, 1)
        if (!page) throw new Error('There is no free window')
        await this.exportSinglePage(page, index, task, file).catch((error: unknown) => {
          this.closePages() // the others need not finish
          throw error
        })
        const missing = page.window ? Number(await run(page.window, COUNT_MISSING_PICTURES)) : 0
        missingPictures += missing // only now: pages that are counted side by side would lose what the others found
        free.unshift(page)
        this.queue.updateTaskProgress(taskId, ++current, files.length, file)
        this.emit('taskProgress', { taskId, current, total: files.length, file })
      })
    } catch (error) {
      this.emit('error', { taskId, error })
      throw error
    }
    return missingPictures
  }

  private async exportSinglePage(page: HiddenPage, index: number, task: ExportTaskOptions, file: string) {
    if (task.type) return this.executePngGeneration(page, index, task, file)
    const window = await loadPage(page, index, task)
    await delay(SETTLE_MS)
    logger.info(`PDF导出方式: ${task.pdfMethod ?? 'printToPDF'}`)
    const size = pageSizeOf(task, index)
    if (task.pdfMethod === 'screenshot') await (await pdfCaptures()).captureToPdf(window, size, file)
    else await printWindowToPdf(window, task.htmls[index]?.hasOwnSheets ? undefined : size, file)
  }

  private closePages(): void {
    for (const page of this.pages) page.close()
  }

  private async executePngGeneration(
    page: HiddenPage,
    index: number,
    task: ExportTaskOptions,
    file: string,
  ): Promise<void> {
    const isFixed = task.captureMode === 'fixed'
    const size = pageSizeOf(task, index)
    if (typeof size === 'string')
      throw new Error(isFixed ? '固定截图模式要求 pageSize 使用 width/height 对象' : '导出截图的宽高必须是固定值')
    if (isFixed) assertCaptureSize(size)
    const window = await loadPage(page, index, task)
    await delay(SETTLE_MS)
    const whole = isFixed ? size : await growToPage(window, size)
    const picture = await whileAlive(window, window.capture({ x: 0, y: 0, ...whole }))
    if (!picture.length) throw new Error('截图生成失败')
    await writeFile(file, picture)
  }
}

function loadPage(page: HiddenPage, index: number, task: ExportTaskOptions): Promise<ShellWindow> {
  const html = task.htmls[index]
  if (!html) throw new Error(`There is no page ${index}`)
  const size = pageSizeOf(task, index)
  const isPaged = !task.type && task.pdfMethod === 'screenshot'
  const viewport = isPaged ? screenshotViewport(size) : resolveWindowSize(size)
  return page.load(html, viewport, html.waitForReady ?? task.waitForReady)
}

const pageSizeOf = ({ htmls, pageSize }: ExportTaskOptions, index: number): string | PageSize =>
  htmls[index]?.pageSize ?? pageSize ?? 'A4'

async function growToPage(window: Parameters<typeof run>[0], size: PageSize): Promise<PageSize> {
  const { scrollable } = (await run(window, MEASURE_PAGE)) as { scrollable: PageSize }
  const whole = { width: Math.max(size.width, scrollable.width), height: Math.max(size.height, scrollable.height) }
  if (whole.width === size.width && whole.height === size.height) return whole
  logger.info(`截图尺寸调整: ${size.width}x${size.height} -> ${whole.width}x${whole.height}`)
  await whileAlive(window, window.setViewport(whole))
  await delay(SETTLE_MS)
  return whole
}

/** The old target stays until the new file is complete. */
async function saveExportFile(source: string, target: string): Promise<void> {
  if (source === target) return
  const beside = besideTarget(target)
  try {
    await mkdir(dirname(target), { recursive: true })
    await copyFile(source, beside)
    await renameWhenFree(beside, target)
    logger.info(`文件已保存: "${source}" -> "${target}"`)
  } catch (error) {
    logger.error(`文件保存失败: ${source} -> ${target}`, error)
    await removeLeftover(beside)
    throw error
  }
}

const besideTarget = (path: string): string => {
  const extension = extname(path)
  return `${path.slice(0, path.length - extension.length)}.${process.pid}-${Date.now()}.part${extension}`
}
