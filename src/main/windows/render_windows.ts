/** Hidden windows whose pages draw for the core. A page reports to the core itself before it closes its window. */
import { delay, KeyedQueue } from '../../base/async.ts'
import { appEvent } from '../../base/event/app_event.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { logger } from '../../base/node/logger.ts'
import type { CanvasJob, ImagePrint } from '../../base/note_export/print_jobs.ts'
import { removeWrittenPage } from '../export/written_pages.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest } from '../messaging/page_messages.ts'
import type { ShellWindow } from '../shell/window.ts'
import { Window } from './window.ts'
import { captureToFile } from '../export/long_picture.ts'

/** For loading and drawing the longest note. A page that has said nothing by then never will. */
const ANSWER_LIMIT_MS = 180_000
/** A page that hangs may never be created to its end, and others wait for their turn. */
const CREATION_LIMIT_MS = 5000

abstract class RenderWindow<Job> extends Window<Job> {
  private params: Job | undefined
  private onEnd: (hasAnswered: boolean) => void = () => {}

  protected initWindow() {
    return { width: 1, height: 1 }
  }

  /** It becomes part of the pictures. */
  override background(): string {
    return '#ffffff'
  }

  /** Hands the job to a page of its own; false when that died, hung or is missing, so that nobody has been answered. */
  protected async draw(job: Job): Promise<boolean> {
    const ended = Promise.withResolvers<boolean>()
    const late = setTimeout(() => ended.resolve(false), ANSWER_LIMIT_MS)
    this.params = job
    this.onEnd = ended.resolve
    const creation = this.createWindow(job).catch((error: unknown) => {
      logger.error(`[Window: ${this.name()}] the job could not be handed over`, error)
      ended.resolve(false)
    })
    const hasAnswered = await ended.promise
    clearTimeout(late)
    this.destroy()
    await Promise.race([creation, delay(CREATION_LIMIT_MS)])
    return hasAnswered
  }

  protected override onCreated(window: ShellWindow): void {
    const { onEnd } = this
    window.once('render-process-gone', () => onEnd(false))
    window.once('closed', () => onEnd(true))
  }

  protected override onShow(window: ShellWindow): boolean {
    window.send('get_data', this.params)
    return true
  }
}

/** Long pictures of notes and exports of mind maps, one after the other, each in a window of its own. */
export class PrintImageWindow extends RenderWindow<ImagePrint> {
  protected readonly bridge = 'export_api'
  private readonly queue = new KeyedQueue()

  name(): string {
    return 'print-image'
  }

  protected override initWindow() {
    return { width: 450, height: 520 }
  }

  exportJPG(job: ImagePrint): Promise<void> {
    return this.queue.run('job', async () => {
      const { filepath, noteId } = job
      if (!(await this.draw(job)))
        ipcClient.send('print_to_jpg', { event: 'error', msg: '文件写入失败', filepath, noteId })
      if ('htmlPath' in job) await removeWrittenPage(job.htmlPath)
    })
  }
}

class CanvasWindow extends RenderWindow<CanvasJob> {
  protected readonly bridge = 'canvas_api'
  private readonly page: string

  constructor(page: string) {
    super()
    this.page = page
  }

  name(): string {
    return this.page
  }

  async run(job: CanvasJob): Promise<void> {
    if (!(await this.draw(job))) ipcClient.send('canvas2image', { event: 'error', eventId: job.eventId })
  }
}

/** Jobs on a canvas run side by side, one window for each. One that is being worked on is not handed over again. */
function canvasJobs(page: string): (job: CanvasJob) => Promise<void> {
  const running = new Set<string>()
  return async (job) => {
    const { eventId } = job
    if (running.has(eventId)) return
    if (eventId) running.add(eventId)
    try {
      await new CanvasWindow(page).run(job)
    } finally {
      running.delete(eventId)
    }
  }
}

export const renderWindows: MainService = {
  register({ shell: { channels } }) {
    const printImageWindow = new PrintImageWindow()
    const imageJobs = canvasJobs('image-canvas')
    const mindJobs = canvasJobs('mind-canvas')
    const report = (work: Promise<void>) => {
      work.catch((error: unknown) => logger.error('[render_windows] a job failed', error))
    }
    appEvent.on('print_to_image', (job) => report(printImageWindow.exportJPG(job as ImagePrint)))
    appEvent.on('image_canvas', (job) => report(imageJobs(job as CanvasJob)))
    appEvent.on('mind_canvas', (job) => report(mindJobs(job as CanvasJob)))
    // only the browser itself draws a page exactly as it looks
    handlePageRequest(channels, 'capture-page', async ({ sender }, part, scale, path) => {
      await captureToFile(sender, part, scale, path)
      return true as const
    })
  },
}
