/** Keeps the computer awake while it runs on mains power, and has the open note saved before it sleeps. */
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { logger } from '../../base/node/logger.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest, sendToPage } from '../messaging/page_messages.ts'
import { canKeepAwake, keepAwake } from '../shell/keep_awake.ts'
import { PowerMonitor, isOnBattery } from '../shell/power.ts'
import { getMainBrowserWindow } from '../windows/window.ts'
import { saveWindows } from './last_save.ts'

interface PowerSource {
  readonly isOnBattery: () => boolean
  readonly keepAwake: (reason: string) => { stop(): void }
}

/** Not stored: each start begins with it on. */
export class SleepPrevention {
  private isEnabled = false
  private blocker: { stop(): void } | undefined
  private readonly source: PowerSource

  constructor(source: PowerSource = { isOnBattery, keepAwake }) {
    this.source = source
  }

  /** What is no boolean keeps the setting as it is. */
  applyPowerSleepPreventionConfig(setting: { enabled?: unknown } = {}): { enabled: boolean } {
    if (typeof setting.enabled === 'boolean') this.isEnabled = setting.enabled
    this.syncBlockerWithPowerSource()
    return { enabled: this.isEnabled }
  }

  /** On battery the computer may sleep. */
  syncBlockerWithPowerSource(isBattery = this.source.isOnBattery()): void {
    if (!this.isEnabled || isBattery) return this.stop()
    if (this.blocker) return
    this.blocker = this.source.keepAwake('墨笺笔记正在运行')
    logger.info('power save blocker start')
  }

  stop(): void {
    if (!this.blocker) return
    this.blocker.stop()
    this.blocker = undefined
    logger.info('power save blocker stop')
  }
}

const prevention = new SleepPrevention()
let monitor: PowerMonitor | undefined

/** Starts a process, which is best done before the first window opens. */
export const keepComputerAwake = () => void prevention.applyPowerSleepPreventionConfig({ enabled: true })

export const powerSource: MainService = {
  register({ shell: { channels } }) {
    const apply = (setting?: { enabled?: unknown }) => {
      const { enabled } = prevention.applyPowerSleepPreventionConfig(setting)
      return { enabled: enabled && canKeepAwake() }
    }
    handlePageRequest(channels, 'power-sleep-prevention-get', () => apply())
    handlePageRequest(channels, 'power-sleep-prevention-save', (_event, setting) => apply(setting))
    // the first window does not wait for what the system may tell later
    watchPower().catch((error: unknown) => logger.error('[PowerSleepPrevention] the system tells nothing', error))
  },
  stop() {
    prevention.stop()
    monitor?.stop()
  },
}

async function watchPower(): Promise<void> {
  monitor = await PowerMonitor.start()
  monitor.on('on-battery', () => prevention.syncBlockerWithPowerSource(true))
  monitor.on('on-ac', () => prevention.syncBlockerWithPowerSource(false))
  // the system waits for nobody, so the notebook has the last words only if that is fast enough
  monitor.on('suspend', () => void saveWindows().then(() => ipcClient.send('send_last_notes')))
  for (const event of ['suspend', 'shutdown', 'lock-screen'] as const) {
    monitor.on(event, () => sendToPage(getMainBrowserWindow(), 'save-note-from-power', ''))
  }
}
