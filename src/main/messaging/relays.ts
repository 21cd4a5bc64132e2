/** Notices that windows send each other by way of the main process. A window that is not open misses them. */
import { appEvent } from '../../base/event/app_event.ts'
import type { MainMessages, PageMessages } from '../../base/page_channels.ts'
import type { MainService } from '../main_context.ts'
import { onPageMessage } from './page_messages.ts'
import type { Shell } from '../shell/shell.ts'
import type { ShellWindow } from '../shell/window.ts'
import { mainWindow } from '../windows/first_windows.ts'
import { nameOfWindow } from '../windows/window.ts'

type Relayed = Extract<keyof PageMessages, keyof MainMessages & `notify_${string}`>

/** Each notice reaches these kinds of window on the channel that it came on. */
const RECEIVERS = {
  notify_main: ['main'],
  notify_docu: ['main'],
  notify_cloud: ['main', 'cloud'],
  notify_article: ['main', 'article'],
  notify_person: ['personal-center'],
} as const satisfies Partial<Record<Relayed, readonly string[]>>

export const relays: MainService = {
  register(context) {
    const { shell } = context
    const { channels } = shell
    const sendTo = (name: string, channel: string, payload: unknown) => {
      for (const window of shell.windows) if (nameOfWindow(window) === name) window.send(channel, payload)
    }
    for (const [channel, names] of Object.entries(RECEIVERS)) {
      onPageMessage(channels, channel as keyof typeof RECEIVERS, (_event, notice) => {
        for (const name of names) sendTo(name, channel, notice)
      })
    }
    relayToTransferList(channels)
    onPageMessage(channels, 'set_sync', (_event, view) => mainWindow.setCurrentMenu(view))
    const quit = () => {
      console.log('get quit-app request')
      context.quit()
    }
    onPageMessage(channels, 'quit-app', quit)
    appEvent.on('quit-app', quit)
  },
}

/** Messages wait until the page listens, or a file that is dropped in its first second would be lost. */
function relayToTransferList(channels: Shell['channels']): void {
  let listener: ShellWindow | undefined
  const waiting: [channel: string, payload: unknown][] = []
  onPageMessage(channels, 'notify_trans_list', (_event, [channel, payload]) => {
    if (listener && !listener.destroyed) listener.send(channel, payload)
    else waiting.push([channel, payload])
  })
  onPageMessage(channels, 'transfer-list-ready', ({ sender }) => {
    listener = sender
    sender.once('render-process-gone', () => (listener = undefined))
    for (const [channel, payload] of waiting.splice(0)) sender.send(channel, payload)
  })
  appEvent.on('signed-out', () => void waiting.splice(0))
}
