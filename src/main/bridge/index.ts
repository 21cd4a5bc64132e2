import type { BridgeConstants } from '../../base/bridge_calls.ts'
import type { MenuItem as PageMenuItem, TransferCommand } from '../../base/bridge_types.ts'
import { logger } from '../../base/node/logger.ts'
import type { PageMessages } from '../../base/page_channels.ts'
import type { MenuItem } from '../shell/menu.ts'
import type { ShellWindow } from '../shell/window.ts'
import { accountCalls } from './account_calls.ts'
import { record, text } from './arguments.ts'
import type { AllBridgeCalls } from './calls.ts'
import { bridgeConstants } from './constants.ts'
import { desktopCalls } from './desktop_calls.ts'
import { fileCalls } from './file_calls.ts'
import type { BridgeServices } from './services.ts'
import { TransferLink } from './transfer_link.ts'

type OwnMessages = Extract<keyof PageMessages, `bridge:${string}`>
type MessageHandlers = { readonly [K in OwnMessages]: (page: ShellWindow, ...args: unknown[]) => void }

/** Registers the main process's side of the page bridges. The channel table calls it once, before windows open. */
export function registerBridge(services: BridgeServices): void {
  const { channels } = services.shell
  const calls: AllBridgeCalls = { ...fileCalls(services), ...accountCalls(services), ...desktopCalls(services) }
  channels.handle('bridge:start', () => bridgeConstants(services))
  for (const [name, call] of Object.entries(calls)) {
    channels.handle(`bridge:${name}`, ({ sender }, ...args) => call(sender, ...args))
  }
  for (const [channel, handler] of Object.entries(messageHandlers(services))) {
    channels.on(channel, ({ sender }, ...args) => {
      try {
        handler(sender, ...args)
      } catch (error) {
        logger.error(`[page_bridge] ${channel} refused`, error)
      }
    })
  }
}

/** Tells every page that a constant of its bridge has changed, such as the core's port after each start of the core. */
export function announceToBridges({ shell }: Pick<BridgeServices, 'shell'>, changed: Partial<BridgeConstants>): void {
  for (const window of shell.windows) window.send('bridge:changed', changed)
}

function messageHandlers(services: BridgeServices): MessageHandlers {
  const { shell } = services
  const links = new WeakMap<ShellWindow, TransferLink>()
  return {
    'bridge:log'(_page, level, values) {
      if (level === 'system') logger.system()
      else if (level === 'warn' || level === 'error') logger[level](...(values as unknown[]))
      else logger.info(...(values as unknown[]))
    },
    'bridge:open-external': (page, url) => report('open', services.openOutside(withScheme(text(url)), page)),
    'bridge:show-item-in-folder': (page, path) => report('show', services.showInFolder(text(path), page)),
    'bridge:write-clipboard-text': (_page, copied) => report('copy', shell.clipboard.writeText(text(copied))),
    'bridge:transfer'(page, command) {
      const link = links.get(page) ?? new TransferLink(page, services.transferAccess)
      links.set(page, link)
      link.send(record(command) as unknown as TransferCommand)
    },
    'bridge:context-menu'(page, menu) {
      const { id, items, place } = record(menu) as unknown as PageMessages['bridge:context-menu'][0]
      report('menu', shell.popUpMenu(page, toMenu(page, id, items), place))
    },
  }
}

/** Notes and messages name web pages as people do, without their scheme. */
const withScheme = (url: string): string => (/^[\w-]+(\.[\w-]+)+(:\d+)?([/?#]|$)/.test(url) ? `http://${url}` : url)

function toMenu(page: ShellWindow, id: number, items: readonly PageMenuItem[], above: number[] = []): MenuItem[] {
  return items.map(({ submenu, ...item }, index) => {
    const path = [...above, index]
    return {
      ...item,
      ...(submenu && { submenu: toMenu(page, id, submenu, path) }),
      click: () => page.send('bridge:context-menu-choose', { id, path }),
    }
  })
}

function report(what: string, work: Promise<unknown>): void {
  work.catch((error: unknown) => logger.error(`[page_bridge] ${what} failed`, error))
}
