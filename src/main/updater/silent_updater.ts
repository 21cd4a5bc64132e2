/** Fetches newer versions in the background. Only the user's click installs one. */
import * as env from '../../base/env.ts'
import { errorMessage } from '../../base/error_message.ts'
import { logger } from '../../base/node/logger.ts'
import type { SilentUpdaterAnswer, SilentUpdaterMessage, SilentUpdaterState } from '../../base/page_records.ts'
import { InstallMarker, type InstalledVersion } from './install_marker.ts'
import type { DownloadProgress, UpdateClient, UpdateInfo } from './update_client.ts'

type Patch = { [K in keyof SilentUpdaterState]?: SilentUpdaterState[K] | undefined }

interface UpdaterHost {
  readonly channel: string
  readonly currentVersion: string
  readonly client: Pick<UpdateClient, 'findUpdate' | 'download' | 'install' | 'discard'>
  readonly marker?: InstallMarker
  readonly tell: (message: SilentUpdaterMessage) => void
  /** Ends the program in order: what was written last is saved, then the windows close. */
  readonly quit: () => void
}

const NOTHING = { progress: undefined, error: undefined }
/** Pages show that the program is about to restart. */
const WINDOW_CLOSE_MS = 800
const MB = 1024 * 1024

export class SilentUpdater {
  private state: SilentUpdaterState
  private installedVersion: InstalledVersion | undefined
  private availableInfo: UpdateInfo | undefined
  private downloadedInfo: UpdateInfo | undefined
  private download: AbortController | undefined
  private isInstalling = false
  private readonly host: UpdaterHost
  private readonly marker: InstallMarker

  constructor(host: UpdaterHost) {
    this.host = host
    this.marker = host.marker ?? new InstallMarker()
    this.state = { enabled: false, status: 'disabled', currentVersion: host.currentVersion }
  }

  /** Looks whether the last installation has worked; from then on the updater may be used. */
  async enable(): Promise<void> {
    this.installedVersion = await this.marker.confirm(this.host.currentVersion)
    if (this.installedVersion) await this.host.client.discard()
    this.change({ enabled: true, status: 'idle', error: undefined })
  }

  /** The last confirmed installation is told once. */
  getState(): SilentUpdaterState & { installedVersion?: InstalledVersion } {
    const { installedVersion } = this
    this.installedVersion = undefined
    return { ...this.state, ...(installedVersion && { installedVersion }) }
  }

  /** Fetches what it finds. Its failure is the updater's state, never the caller's. */
  async check(): Promise<void> {
    if (this.download || this.isInstalling) return
    try {
      this.change({ status: 'checking', error: undefined })
      this.tell('checking')
      const info = await this.host.client.findUpdate(this.state.currentVersion)
      this.availableInfo = info
      this.downloadedInfo = undefined
      if (!info) {
        this.change({ status: 'idle', targetVersion: undefined, ...NOTHING })
        return this.tell('not-available')
      }
      this.change({ status: 'available', targetVersion: info.version, ...NOTHING })
      this.tell('available', info)
      await this.fetchPackage(info)
    } catch (error) {
      logger.error('[SilentUpdater] check failed', error)
      this.fail(error)
    }
  }

  async downloadNow(): Promise<SilentUpdaterAnswer> {
    const { enabled, status } = this.state
    if (!enabled) return this.refuse('updater-disabled')
    if (this.download || status === 'downloading' || status === 'downloaded') return this.accept()
    const info = this.availableInfo
    if (!info) return this.refuse('no-update-available')
    this.change({ status: 'downloading', error: undefined })
    this.tell('download-requested', info)
    try {
      await this.fetchPackage(info)
      return this.accept()
    } catch (error) {
      logger.error('[SilentUpdater] download failed', error)
      return this.refuse(this.fail(error))
    }
  }

  /** Only for now: the version comes back with the next check. */
  cancel(): SilentUpdaterAnswer {
    const pending = (this.downloadedInfo ?? this.availableInfo)?.version
    this.download?.abort()
    this.availableInfo = undefined
    this.downloadedInfo = undefined
    this.change({ status: 'cancelled', targetVersion: undefined, ...NOTHING })
    this.tell('cancelled')
    logger.info('[SilentUpdater] user cancelled downloaded update for this session', pending)
    return this.accept()
  }

  async installNow(): Promise<SilentUpdaterAnswer> {
    const info = this.downloadedInfo
    if (!info) return this.refuse('update-not-downloaded')
    if (this.isInstalling) return this.accept()
    this.isInstalling = true
    const { channel, client, quit, currentVersion } = this.host
    const isVisible = channel === 'win/stable'
    const mode = isVisible ? 'visible-progress' : 'legacy-silent'
    try {
      await this.marker.save(info, currentVersion)
      logger.info('[SilentUpdater] user clicked update text, launch installer', channel, mode)
      await client.install(info, { isSilent: !isVisible })
    } catch (error) {
      this.isInstalling = false
      logger.error('[SilentUpdater] quitAndInstall failed', error)
      this.downloadedInfo = undefined
      return this.refuse(this.fail(error))
    }
    logger.info('[SilentUpdater] before quit for update, installer is taking over')
    if (isVisible) this.tell('install-exit-preparing', info)
    setTimeout(quit, isVisible ? WINDOW_CLOSE_MS : 0)
    return this.accept()
  }

  /** The user keeps the program running; the next click installs. */
  resume(): void {
    if (!this.isInstalling) return
    this.isInstalling = false
    this.tell('downloaded', this.downloadedInfo)
  }

  private async fetchPackage(info: UpdateInfo): Promise<void> {
    const download = new AbortController()
    this.download = download
    let hasStarted = false
    const onProgress = (progress: DownloadProgress) => {
      if (download.signal.aborted) return
      this.change({ status: 'downloading', progress, error: undefined })
      if (!hasStarted) {
        hasStarted = true
        this.tell('download-started', progress)
        logger.info('[SilentUpdater] download started', progress.total, inMb(progress.total))
      }
      this.tell('download-progress', progress)
      const { percent, transferred, total, bytesPerSecond } = progress
      const parts = [Math.round(percent), percent.toFixed(2), inMb(transferred), inMb(total), bytesPerSecond]
      logger.info('[SilentUpdater] download progress', ...parts)
    }
    try {
      await this.host.client.download(info, onProgress, download.signal)
      if (download.signal.aborted) return
      this.downloadedInfo = info
      this.change({ status: 'downloaded', targetVersion: info.version, ...NOTHING })
      this.tell('downloaded', info)
    } catch (error) {
      if (!download.signal.aborted) throw error
    } finally {
      if (this.download === download) this.download = undefined
    }
  }

  private change(patch: Patch): void {
    const merged = { ...this.state, ...patch, currentVersion: this.host.currentVersion }
    const present = Object.entries(merged).filter(([, value]) => value !== undefined)
    this.state = Object.fromEntries(present) as unknown as SilentUpdaterState
  }

  private fail(error: unknown): string {
    const message = errorMessage(error)
    this.change({ status: 'error', error: message })
    this.tell('error', { message })
    return message
  }

  private tell(event: string, data?: unknown): void {
    this.host.tell({ event, state: { ...this.state }, ...(data === undefined ? {} : { data }) })
  }

  private accept(): SilentUpdaterAnswer {
    return { ok: true, state: { ...this.state } }
  }

  private refuse(error: string): SilentUpdaterAnswer {
    return { ok: false, state: { ...this.state }, error }
  }
}

const inMb = (bytes: number): string => `${(bytes / MB).toFixed(2)} MB`

/** What a person needs to know when a copy does not update itself. */
export function logDisabled(isPackaged: boolean): void {
  const { isMas, isLinux, isHar } = env
  const { platform, arch } = process
  const runtime = JSON.stringify({ isPackaged, isMas, isLinux, isHar, platform, arch })
  logger.info('[SilentUpdater] disabled for current runtime', runtime)
}
