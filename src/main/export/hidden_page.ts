import { once } from 'node:events'
import { isAbsolute } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { HAND_OVER_PARAMETERS, READ_READINESS } from '#export_in_page'
import type { PageSize } from '../../base/note_export/print_jobs.ts'
import { logger } from '../../base/node/logger.ts'
import type { Policy } from '../shell/content_policy.ts'
import type { Shell } from '../shell/shell.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { ExportedPage } from './export_task_queue.ts'

/** A page that is not ready by then never will be. */
const READY_LIMIT_MS = 60_000
const FIRST_CHECK_MS = 100
const CHECK_MS = 100
/** The browser keeps the pictures of earlier pages in the window's process; a new one begins without them. */
const PAGES_PER_WINDOW = 8

/** A page that was written to be printed shows text and pictures. Notes hold markup from everywhere: nothing runs. */
const PRINTED_DOCUMENT: Policy = {
  'default-src': ["'none'"],
  'img-src': ['file:', 'data:'],
  'style-src': ['file:', "'unsafe-inline'"],
  'font-src': ['file:', 'data:'],
  'base-uri': ["'none'"],
  'form-action': ["'none'"],
}
const WITH_WEB_PICTURES: Policy = { ...PRINTED_DOCUMENT, 'img-src': ['file:', 'data:', 'https:', 'http:'] }

type ShownPage = Pick<ExportedPage, 'template' | 'loadsWebPictures'>

export interface HiddenPageOptions {
  readonly shell: Pick<Shell, 'open'>
  /** Text of the bridge for the program's own pages. */
  readonly bridge: () => string
  readonly readyLimitMs?: number
}

/** A hidden window in which pages are drawn, one after the other, but none with a bridge that is not for it. */
export class HiddenPage {
  isDebug = false
  private readonly options: HiddenPageOptions
  /** How often it was closed: a window that opens meanwhile is not wanted any more. */
  private closes = 0
  private current: { readonly window: ShellWindow; readonly hasBridge: boolean; pages: number } | undefined

  constructor(options: HiddenPageOptions) {
    this.options = options
  }

  get window(): ShellWindow | undefined {
    return this.current?.window
  }

  /** Shows the page at this size; fulfilled when it is final. */
  async load(page: ShownPage, size: PageSize, readyFlag?: string): Promise<ShellWindow> {
    const late = new AbortController()
    const limit = delay(this.options.readyLimitMs ?? READY_LIMIT_MS, undefined, late).then(() => {
      throw new Error('导出页面加载超时')
    })
    try {
      return await Promise.race([this.loadInTime(page, size, readyFlag, late.signal), limit])
    } finally {
      late.abort()
      limit.catch(() => undefined) // nobody waits for it any more
    }
  }

  private async loadInTime(
    { template, loadsWebPictures }: ShownPage,
    size: PageSize,
    readyFlag: string | undefined,
    signal: AbortSignal,
  ): Promise<ShellWindow> {
    const isDocument = isAbsolute(template)
    const window = await this.open(!isDocument)
    await whileAlive(window, window.setViewport(size))
    logger.info('templatePath', template)
    const loaded = once(window, 'did-finish-load')
    const policy = loadsWebPictures ? WITH_WEB_PICTURES : PRINTED_DOCUMENT
    const load = isDocument ? window.loadDocument(template, policy) : window.load(template)
    await whileAlive(window, Promise.all([load, loaded]))
    await this.setQueryParams(window, template)
    if (readyFlag) await waitForCustomReady(window, readyFlag, signal)
    return window
  }

  /** Closes the window; the next page gets a new one. */
  close(): void {
    if (this.isDebug) return
    this.closes++
    this.window?.destroy()
    this.current = undefined
  }

  private async open(hasBridge: boolean): Promise<ShellWindow> {
    const { current } = this
    const isUsable = current && !current.window.destroyed && !current.window.isCrashed
    if (isUsable && current.hasBridge === hasBridge && current.pages < PAGES_PER_WINDOW) {
      current.pages++
      return current.window
    }
    const { closes } = this
    const window = await this.options.shell.open({
      show: this.isDebug,
      skipTaskbar: !this.isDebug,
      minimizable: false,
      maximizable: false,
      ...(hasBridge && { bridge: this.options.bridge() }),
    })
    // the program ends with its last window, so the new one comes first
    current?.window.destroy()
    if (closes !== this.closes) {
      window.destroy()
      throw new Error('导出页面意外关闭')
    }
    window.on('page-error', (text) => logger.warn('[export] page error', text))
    this.current = { window, hasBridge, pages: 1 }
    if (this.isDebug) await window.openDevTools()
    return window
  }

  private async setQueryParams(window: ShellWindow, template: string): Promise<void> {
    const query = template.includes('?') ? template.slice(template.indexOf('?')) : ''
    try {
      await run(window, HAND_OVER_PARAMETERS, Object.fromEntries(new URLSearchParams(query)))
    } catch (error) {
      logger.error('设置查询参数失败:', error)
    }
  }
}

/** Runs a function of `in_page` in the page; fails at once when the page dies, for nothing in it would answer. */
export function run(window: ShellWindow, script: string, ...args: readonly unknown[]): Promise<unknown> {
  return whileAlive(window, window.evaluate(`(${script})(${args.map((one) => JSON.stringify(one)).join()})`))
}

export async function whileAlive<T>(window: ShellWindow, work: Promise<T>): Promise<T> {
  const end = Promise.withResolvers<never>()
  const fail = () => end.reject(new Error('导出页面意外关闭'))
  window.once('render-process-gone', fail)
  window.once('closed', fail)
  if (window.destroyed || window.isCrashed) fail()
  try {
    return await Promise.race([work, end.promise])
  } finally {
    window.off('render-process-gone', fail)
    window.off('closed', fail)
    end.promise.catch(() => undefined)
    work.catch(() => undefined) // when the page went first
  }
}

async function waitForCustomReady(window: ShellWindow, flag: string, signal: AbortSignal): Promise<void> {
  for (let wait = FIRST_CHECK_MS; ; wait = CHECK_MS) {
    await delay(wait, undefined, { signal })
    const { isReady, error } = (await run(window, READ_READINESS, flag)) as { isReady: boolean; error: string }
    if (error) throw new Error(error)
    if (isReady) return logger.info(`自定义准备标识 window.${flag} 已就绪`)
  }
}
