/** Buttons and scripts of a page that work on its own window. */
import type { PageMessages } from '../../base/page_channels.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest, onPageMessage } from '../messaging/page_messages.ts'
import { revealItem } from '../links/reveal_item.ts'
import type { ShellWindow } from '../shell/window.ts'

type Operation = Extract<keyof PageMessages, `win-op-${string}`>

const OPERATIONS: { readonly [K in Operation]: (window: ShellWindow, ...args: PageMessages[K]) => unknown } = {
  'win-op-close'(window) {
    window.closeDevTools()
    window.close()
  },
  'win-op-hide': (window) => window.hide(),
  'win-op-show': (window) => window.show(),
  'win-op-top': (window) => window.setAlwaysOnTop(true),
  'win-op-untop': (window) => window.setAlwaysOnTop(false),
  'win-op-toggle-max': (window) => (window.isMaximized() ? window.unmaximize() : window.maximize()),
  'win-op-max': (window) => window.maximize(),
  'win-op-unmax': (window) => window.unmaximize(),
  'win-op-mini': (window) => window.minimize(),
  'win-op-title': (window, title) => window.setTitle(title),
  'win-op-size'(window, width, height) {
    if (width > 0 && height > 0) return window.fixSize(Math.round(width), Math.round(height))
  },
  'win-op-set-position'(window, { x, y }) {
    if (Number.isFinite(x) && Number.isFinite(y)) return window.setBounds({ x: Math.round(x), y: Math.round(y) })
  },
}

export const windowOperations: MainService = {
  register({ shell }) {
    const { channels } = shell
    for (const [channel, operate] of Object.entries(OPERATIONS)) {
      onPageMessage(channels, channel as Operation, ({ sender }, ...args) => {
        const work = async () => (operate as (window: ShellWindow, ...args: unknown[]) => unknown)(sender, ...args)
        shell.guarded(channel, work())
      })
    }
    handlePageRequest(channels, 'win-op-position', ({ sender }) => {
      const { x, y } = sender.getBounds()
      return [x, y]
    })
    handlePageRequest(channels, 'win-op-show-item-in-folder', ({ sender }, path) => revealItem(path, sender))
  },
}
