/** Prints what the core asks for, and pictures of mixture pages that a page asks for. */
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { MEASURE_PAGE } from '#export_in_page'
import { errorMessage } from '../../base/error_message.ts'
import { appEvent } from '../../base/event/app_event.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { appFolders } from '../../base/node/app_folders.ts'
import { logger } from '../../base/node/logger.ts'
import { removeLeftover } from '../../base/node/whole_file.ts'
import type { PagesDrawing, PdfPrint } from '../../base/note_export/print_jobs.ts'
import type { CapturePngRequest } from '../../base/page_records.ts'
import { bridgeScript } from '../bridge/script.ts'
import { NoteServer } from '../child_processes/note_server.ts'
import type { MainService } from '../main_context.ts'
import { onPageMessage } from '../messaging/page_messages.ts'
import { pageBridgeFile } from '../program_files.ts'
import type { Shell } from '../shell/shell.ts'
import { mainWindow } from '../windows/first_windows.ts'
import { getDevToolsEnable } from '../windows/shortcuts.ts'
import type { ExportTaskOptions } from './export_task_queue.ts'
import { HiddenPage, run } from './hidden_page.ts'
import { HtmlExporter, PRINT_WINDOWS } from './html_exporter.ts'
import {
  MIXTURE_PDF_A4_PAGE_SIZE,
  MIXTURE_PRINT_PAGE,
  mixturePages,
  normalizeMixtureExtraHtmls,
  pagesToDraw,
  withQuery,
} from './mixture_pages.ts'
import { removeWrittenPage } from './written_pages.ts'

const MIXTURE = '20'
const RECORDING = '2'
const EXTRA_HEIGHT = 24
const TALLEST_MEASURING_WINDOW = 1000

type PendingPrint =
  | (PdfPrint & { readonly _type: 'export' })
  | (CapturePngRequest & { readonly _type: 'capture' })
  | { readonly _type: 'pages'; readonly orderId: string; readonly files: readonly string[] }

/** The exporter's tasks, with what was asked for. */
const mixTureTaskMap = new Map<string, PendingPrint>()

export const printRequests: MainService = {
  async register({ shell, folders }) {
    // what a crash has left holds notes that anybody could read
    await removeLeftover(join(folders.cacheRoot, 'temp', 'export-note'))
    const exporter = createExporter(shell)
    appEvent.on('print_to_pdf', (data) => {
      const request = data as PdfPrint
      void queue({ ...request, _type: 'export' }, () => exportPDF(exporter, shell, request))
    })
    appEvent.on('draw_pages', (data) => {
      const order = data as PagesDrawing
      void queue({ _type: 'pages', orderId: order.orderId, files: [] }, () => drawPages(exporter, order))
    })
    onPageMessage(shell.channels, 'mixture_capturePNG', (_event, request) => {
      void queue({ ...request, _type: 'capture' }, () => exportCapturePNG(exporter, request))
    })
    appEvent.on('capturePNG_result', (result) => mainWindow.notify('capturePNG_result', result))
  },
}

function createExporter(shell: Shell): HtmlExporter {
  const exporter = new HtmlExporter({ shell, bridge: () => bridgeScript(pageBridgeFile, 'export_api') })
  exporter.on('taskCompleted', ({ taskId, result }) => {
    logger.info('PDF导出完成:', JSON.stringify(result))
    finish(taskId, result)
  })
  exporter.on('taskFailed', ({ taskId, error }) => {
    logger.error('PDF导出失败:', error)
    finish(taskId, { failure: error ?? new Error('文件写入失败') })
  })
  return exporter
}

/** Whoever asked hears of it, too, when the work cannot even begin. */
async function queue(request: PendingPrint, begin: () => unknown): Promise<void> {
  try {
    await begin()
  } catch (error) {
    logger.error('[export] the print could not be queued', error)
    answer(request, { failure: error })
  }
}

/** The folder for what is made on the way. */
export function getExportTempPath(): string {
  const path = join(appFolders().cacheRoot, 'temp', 'export-note')
  mkdirSync(path, { recursive: true })
  return path
}

async function exportPDF(exporter: HtmlExporter, shell: Shell, request: PdfPrint): Promise<void> {
  exporter.setDebug(getDevToolsEnable())
  const { filepath: savePath } = request
  const label = request.noteType === RECORDING ? request.aigcMetadata : undefined
  const place = { savePath, tempPath: getExportTempPath(), properties: { title: request.title, label } }
  let options: ExportTaskOptions
  if (request.noteType === MIXTURE) {
    const htmls = await mixturePages(request, {
      port: NoteServer.getInstance().getPort(),
      cachePath: appFolders().cacheRoot,
      printers: PRINT_WINDOWS,
      measureHeight: (...page) => measureMixtureExtraHtmlHeight(shell, ...page),
    })
    if (!htmls.length) throw new Error('没有可导出内容')
    options = { ...place, htmls, waitForReady: 'ready' }
  } else {
    const { pageSize = 'A4', htmlPath, loadsWebPictures } = request
    options = { ...place, pageSize, htmls: [{ template: htmlPath, loadsWebPictures }] }
  }
  logger.info('exportPDF options:', JSON.stringify(options))
  remember(exporter.addTask(options), { ...request, _type: 'export' })
}

function drawPages(exporter: HtmlExporter, order: PagesDrawing): void {
  const savePath = getExportTempPath()
  const source = { port: NoteServer.getInstance().getPort(), cachePath: appFolders().cacheRoot }
  const htmls = pagesToDraw(order, source, savePath)
  const task = {
    savePath,
    tempPath: savePath,
    htmls,
    waitForReady: 'ready',
    type: 'captures',
    captureMode: 'fixed',
  } as const
  remember(exporter.addTask(task), {
    _type: 'pages',
    orderId: order.orderId,
    files: htmls.map((page) => page.savePath),
  })
}

function exportCapturePNG(exporter: HtmlExporter, request: CapturePngRequest): void {
  const { noteId, filepath, pageIndex, pageId } = request
  const query = {
    noteId,
    pageIndex,
    pageId,
    port: NoteServer.getInstance().getPort(),
    cachePath: appFolders().cacheRoot,
    type: 'capture',
    captureMode: 'fixed',
  }
  const options: ExportTaskOptions = {
    savePath: filepath,
    tempPath: getExportTempPath(),
    pageSize: MIXTURE_PDF_A4_PAGE_SIZE,
    htmls: [{ template: withQuery(MIXTURE_PRINT_PAGE, query) }],
    waitForReady: 'ready',
    type: 'capture',
    captureMode: 'fixed',
  }
  remember(exporter.addTask(options), { ...request, _type: 'capture' })
}

function remember(taskId: string, request: PendingPrint): void {
  mixTureTaskMap.set(taskId, request)
  logger.info(`开始导出PDF，任务ID: ${taskId}`)
}

interface PrintOutcome {
  readonly failure?: unknown
  readonly missingPictures?: number
}

function finish(taskId: string, outcome: PrintOutcome): void {
  const request = mixTureTaskMap.get(taskId)
  mixTureTaskMap.delete(taskId)
  if (!request) return logger.warn('[export] nobody asked for this task', taskId)
  answer(request, outcome)
}

/** Tells whoever asked how it went; success only after the last step of the work. */
function answer(request: PendingPrint, { failure, missingPictures = 0 }: PrintOutcome): void {
  if (request._type === 'capture') {
    const { filepath, noteId, pageIndex, pageId } = request
    appEvent.emit('capturePNG_result', { event: failure ? 'error' : 'success', filepath, noteId, pageIndex, pageId })
    return
  }
  if (request._type === 'pages') {
    const { orderId, files } = request
    if (failure) ipcClient.send('draw_pages', { event: 'error', orderId, msg: errorMessage(failure) })
    else ipcClient.send('draw_pages', { event: 'success', orderId, files, missingPictures })
    return
  }
  const { filepath, noteId, missingTexts } = request
  void cleanupWrittenPages(request)
  if (failure) ipcClient.send('print_to_pdf', { event: 'error', msg: errorMessage(failure), filepath, noteId })
  else ipcClient.send('print_to_pdf', { event: 'success', filepath, noteId, missingPictures, missingTexts })
}

async function cleanupWrittenPages(request: PdfPrint): Promise<void> {
  const written =
    request.noteType === MIXTURE
      ? normalizeMixtureExtraHtmls(request).map(({ htmlPath }) => htmlPath)
      : [request.htmlPath]
  for (const path of written) await removeWrittenPage(path)
}

/** A transcript becomes one long sheet, at least as tall as `least`. */
async function measureMixtureExtraHtmlHeight(
  shell: Shell,
  htmlPath: string,
  width: number,
  least: number,
): Promise<number> {
  const page = new HiddenPage({ shell, bridge: () => '' })
  try {
    const size = {
      width: Math.max(1, Math.ceil(width)),
      height: Math.max(1, Math.min(TALLEST_MEASURING_WINDOW, Math.ceil(least))),
    }
    const window = await page.load({ template: htmlPath }, size)
    const { content } = (await run(window, MEASURE_PAGE)) as { content: number }
    return Number.isFinite(content) ? Math.max(least, Math.ceil(content) + EXTRA_HEIGHT) : least
  } catch (error) {
    logger.warn('[export] the transcript could not be measured', error)
    return least
  } finally {
    page.close()
  }
}
