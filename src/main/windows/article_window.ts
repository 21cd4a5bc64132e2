/** Collected web pages are other people's: they show in a frame of their own that reaches nothing of the program. */
import { logger } from '../../base/node/logger.ts'
import { isWebAddress } from '../../base/web_address.ts'
import type { MainService } from '../main_context.ts'
import { mainReady } from '../main_context.ts'
import { handlePageRequest, onPageMessage } from '../messaging/page_messages.ts'
import { askToOpen, openOrTell } from '../links/open_outside.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { WindowOptions } from '../shell/window_options.ts'
import { nameOfWindow, PersistentWindow } from './window.ts'

/** The page's own list, title bar and tools stand left of and above the web page. */
const LEFT = 251
const TOP = 91
const PLACE = `left:${LEFT}px;top:${TOP}px;width:calc(100% - ${LEFT}px);height:calc(100% - ${TOP}px)`
/** A text that the user has collected; the page shows it itself. */
const TEXT_CLIP = 4

/** The collection in a window of its own. A web page in it never goes elsewhere: its links open outside, if the user agrees. */
class ArticleWindow extends PersistentWindow<unknown> {
  protected readonly bridge = 'main_api'
  private isViewAdded = false
  /** The address of the web page; "" before the first one. */
  private shownUrl = ''

  name(): string {
    return 'article'
  }

  protected initWindow(): WindowOptions {
    return { width: 800, height: 600 }
  }

  protected override onCreated(window: ShellWindow): void {
    this.isViewAdded = false
    this.shownUrl = ''
    window.on('did-finish-load', () => {
      window.setTitle('网文收藏').catch(() => undefined) // the window has just closed
    })
    followLinks(window)
    window.on('view-state', (state) => {
      if (state === 'failed') {
        // the page says so in the browser's place
        this.hideBrowserView()
        this.shownUrl = ''
      }
      this.notify('web-page-state', state)
    })
    window.on(
      'view-refused',
      (what, detail) => void ask(window, '权限请求', detail, () => tellRefusal(window, what, detail)),
    )
  }

  setArticleBadge({ url, type }: { url: string; type: number }): void {
    const isPage = type !== TEXT_CLIP && isWebAddress(url)
    this.shownUrl = isPage ? url.trim() : ''
    this.isViewAdded = isPage
    this.change(this.window?.setView(this.shownUrl || null, { place: PLACE }))
  }

  hideBrowserView(): void {
    if (!this.isViewAdded) return
    this.isViewAdded = false
    this.change(this.window?.setViewVisible(false))
  }

  showBrowserView(): void {
    if (this.isViewAdded || !this.shownUrl) return
    this.isViewAdded = true
    this.change(this.window?.setViewVisible(true))
  }

  /** The web page as a picture, to stand in its place; "" when there is none to see. */
  async captureBrowserViewDataUrl(): Promise<string> {
    try {
      const picture = await this.window?.captureView()
      return picture ? `data:image/png;base64,${picture.toString('base64')}` : ''
    } catch (error) {
      logger.error('capture article BrowserView failed', error)
      return ''
    }
  }

  private change(work: Promise<void> | undefined): void {
    work?.catch((error: unknown) => logger.error('[article] the web page was not changed', error))
  }
}

export const articleWindow = new ArticleWindow()

export const articleWindows: MainService = {
  register({ shell: { channels } }) {
    onPageMessage(channels, 'set-article-badge', (_event, article) => articleWindow.setArticleBadge(article))
    onPageMessage(channels, 'hide-article-browserview', () => articleWindow.hideBrowserView())
    onPageMessage(channels, 'show-article-browserview', () => articleWindow.showBrowserView())
    handlePageRequest(channels, 'capture-article-browserview', () => articleWindow.captureBrowserViewDataUrl())
    onPageMessage(channels, 'show-web-page', ({ sender }, page) => showWebPage(sender, page))
  },
}

const followed = new WeakSet<ShellWindow>()

/** The collection's tab in the main window: here a web page may be left for the next one. */
function showWebPage(window: ShellWindow, { url, element }: { url?: string; element: string }): void {
  if (nameOfWindow(window) !== 'main' || (url !== undefined && !isWebAddress(url))) return
  if (!followed.has(window)) {
    followed.add(window)
    followLinks(window)
    window.on('view-state', (state) => window.send('web-page-state', state))
  }
  window.setView(url ?? null, { inside: element, follows: true }).catch((error: unknown) => {
    logger.error('[article] the web page is not shown', error)
  })
}

function followLinks(window: ShellWindow): void {
  window.on('view-navigate', (url) => {
    void ask(window, '导航拦截', url, async () => {
      if (await askToOpen(url, window)) await openOrTell(url, window)
    })
  })
}

async function tellRefusal(window: ShellWindow, what: 'media' | 'file', detail: string): Promise<void> {
  const { shell } = await mainReady
  await shell.showMessageBox(
    window,
    what === 'media'
      ? {
          title: '安全提示',
          message: '远程页面尝试访问多媒体设备',
          detail: '为防止安全问题，已禁用摄像头和麦克风访问权限！',
          buttons: ['确定'],
        }
      : {
          title: '下载被阻止',
          message: '禁止下载本地文件',
          detail: `尝试下载: ${detail}\n为防止安全问题，已阻止此操作！`,
          buttons: ['确定'],
        },
  )
}

/** One question at a time, however many a page would cause. */
const isDialogShowing = new WeakSet<ShellWindow>()

async function ask(window: ShellWindow, event: string, what: string, question: () => Promise<void>): Promise<void> {
  logger.info(`${event}:`, what)
  if (isDialogShowing.has(window)) return logger.info('对话框已显示，忽略重复的导航请求:', what)
  isDialogShowing.add(window)
  try {
    await question()
  } catch (error) {
    logger.error('对话框显示错误:', error)
  } finally {
    isDialogShowing.delete(window)
  }
}
