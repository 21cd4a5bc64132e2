/** Opens links into the program that come from outside. */
import { isMac } from '../../base/env.ts'
import { logger } from '../../base/node/logger.ts'
import { STRIVO_PROTOCOL_SCHEME, buildStrivoLinkNotifyPayload } from '../../base/strivo_links.ts'
import { type MainService, mainReady } from '../main_context.ts'
import { onPageMessage, sendToPage } from '../messaging/page_messages.ts'
import { iconFile } from '../program_files.ts'
import { registerScheme } from '../shell/links.ts'
import { showMain } from '../windows/first_windows.ts'
import { getMainBrowserWindow } from '../windows/window.ts'

const FIRST_MS = 300
const AGAIN_MS = 500

/** In the order of their arrival; each waits until somebody is signed in and the main page listens. */
const pendingExternalStrivoLinks: string[] = []
/** Windows whose page has begun to listen. It does so only some time after it has loaded. */
const listening = new WeakSet<object>()
let pendingStrivoFlushTimer: NodeJS.Timeout | undefined

export const externalLinks: MainService = {
  register({ shell: { channels } }) {
    // the first word of the notes' own layout
    onPageMessage(channels, 'show-tray', ({ sender }) => void listening.add(sender))
  },
}

/** False when the text is no link into the program. */
export function handleExternalStrivoLink(url: string): boolean {
  if (!buildStrivoLinkNotifyPayload(url)) return false
  pendingExternalStrivoLinks.push(url)
  mainReady.then(showMain).then(
    () => scheduleFlushPendingExternalStrivoLinks(FIRST_MS),
    (error: unknown) => logger.error('[Protocol] failed to handle external strivo link', url, error),
  )
  return true
}

function scheduleFlushPendingExternalStrivoLinks(delay = AGAIN_MS): void {
  pendingStrivoFlushTimer ??= setTimeout(() => {
    pendingStrivoFlushTimer = undefined
    flushPendingExternalStrivoLinks()
  }, delay)
}

/** Delivers one link at most. */
function flushPendingExternalStrivoLinks(): void {
  if (!pendingExternalStrivoLinks.length) return
  const main = getMainBrowserWindow()
  if (!main || main.loading || !listening.has(main)) return scheduleFlushPendingExternalStrivoLinks()
  main.show()
  const notice = buildStrivoLinkNotifyPayload(pendingExternalStrivoLinks.shift() ?? '')
  if (notice) {
    sendToPage(main, 'notify_main', notice)
    logger.info('[Protocol] handled external strivo link', notice)
  }
  scheduleFlushPendingExternalStrivoLinks(0)
}

/** Makes this program the one that opens links of its scheme. Copies for development and tests leave that alone. */
export async function registerStrivoProtocolClient(): Promise<void> {
  if (isMac || process.env.STRIVO_TEMP) return
  const [, script = ''] = process.argv
  try {
    const isDone = await registerScheme({
      scheme: STRIVO_PROTOCOL_SCHEME,
      name: '墨笺笔记',
      command: [process.execPath, script],
      icon: iconFile(),
    })
    logger.info('[Protocol] registered as the handler of strivo links:', isDone)
  } catch (error) {
    logger.error('[Protocol] the handler of strivo links could not be registered', error)
  }
}
