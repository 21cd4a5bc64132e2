import { join } from 'node:path'
import { appEvent } from '../../base/event/app_event.ts'
import { logger } from '../../base/node/logger.ts'
import { type MainContext, type MainService, mainReady } from '../main_context.ts'
import { handlePageRequest, sendToPage } from '../messaging/page_messages.ts'
import { outsideFetch } from '../network/outside_fetch.ts'
import { clientVersion, distributionFolder, runsFromSources } from '../program_files.ts'
import { logDisabled, SilentUpdater } from './silent_updater.ts'
import { UpdateClient } from './update_client.ts'
import { getRuntimeChannel, getUpdaterBaseUrl, joinUrl, shouldEnableSilentUpdater } from './update_feed.ts'

const DEFAULT_CHECK_DELAY_MS = 0
const DEFAULT_CHECK_INTERVAL_MS = 6 * 60 * 60 * 1000

let timers: NodeJS.Timeout[] = []

/** Answers the pages in every copy; only a copy that can replace itself looks for newer versions. */
export function initSilentAutoUpdater(context: MainContext): void {
  const { shell, folders } = context
  const channel = getRuntimeChannel()
  const base = getUpdaterBaseUrl()
  const feed = base && joinUrl(base, channel)
  const updater = new SilentUpdater({
    channel,
    currentVersion: clientVersion(),
    client: new UpdateClient(
      outsideFetch(shell),
      join(folders.cacheRoot, 'updater'),
      feed,
      join(distributionFolder, 'app-update.yml'),
    ),
    tell(message) {
      for (const window of shell.windows) if (!window.destroyed) sendToPage(window, 'silent_updater', message)
    },
    quit: () => context.quit(),
  })
  appEvent.on('quit-refused', () => updater.resume())
  const { channels } = shell
  handlePageRequest(channels, 'silent-updater-get-state', () => updater.getState())
  handlePageRequest(channels, 'silent-updater-download', () => updater.downloadNow())
  handlePageRequest(channels, 'silent-updater-cancel-pending-install', () => updater.cancel())
  handlePageRequest(channels, 'silent-updater-install-now', () => updater.installNow())

  if (!shouldEnableSilentUpdater()) return logDisabled(!runsFromSources)
  if (feed) logger.info('[SilentUpdater] feed url configured from env', channel, feed)
  else logger.info('[SilentUpdater] feed url uses packaged app-update.yml')
  // the first window comes first
  void mainReady.then(async () => {
    await updater.enable()
    const check = () => void updater.check()
    timers = [setTimeout(check, DEFAULT_CHECK_DELAY_MS), setInterval(check, DEFAULT_CHECK_INTERVAL_MS)]
    for (const timer of timers) timer.unref()
  })
}

export const silentUpdater: MainService = {
  register: initSilentAutoUpdater,
  stop() {
    for (const timer of timers) clearTimeout(timer)
  },
}
