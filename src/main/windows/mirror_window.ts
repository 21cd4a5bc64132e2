/** The window in which a notebook's screen is seen. Only while it is open do notebooks find this computer. */
import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { isLinux, isMac } from '../../base/env.ts'
import type { MirrorEvent, MirrorState } from '../../base/mirror.ts'
import { findInstallRoot } from '../../base/node/install_root.ts'
import { logger } from '../../base/node/logger.ts'
import { userFolder } from '../../base/node/user_folder.ts'
import { MirrorEngineProcess } from '../child_processes/mirror_engine.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest, onPageMessage } from '../messaging/page_messages.ts'
import { distributionFolder } from '../program_files.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { WindowOptions } from '../shell/window_options.ts'
import { shortcutRegister } from './shortcuts.ts'
import { Window } from './window.ts'

const SIZE = { width: 600, height: 360 }
/** macOS cannot minimise a window that is on its way out of full screen. */
const MAC_LEAVES_MS = 500

class MirrorWindow extends Window {
  protected readonly bridge = 'common_api'
  private static instance?: MirrorWindow

  static getInstance(): MirrorWindow {
    return (this.instance ??= new MirrorWindow())
  }

  private engine: MirrorEngineProcess | undefined
  /** Plays the notebook's sound in the page's place, where somebody has supplied such a program. */
  private thread: ChildProcess | undefined
  private state: MirrorState | undefined
  private ending: Promise<void> = Promise.resolve()

  name(): string {
    return 'mirror'
  }

  protected initWindow(): WindowOptions {
    return { ...SIZE, minWidth: SIZE.width, minHeight: SIZE.height, resizable: false }
  }

  override background(): string {
    return '#000000'
  }

  protected override onCreated(window: ShellWindow): void {
    shortcutRegister(window, 'F11', () => window.setFullScreen(true))
    shortcutRegister(window, 'ESC', () => window.setFullScreen(false))
    window.on('did-finish-load', () => this.state && this.notify('mirror-state', this.state))
    window.once('closed', () => void this.stop())
    void this.startEngine(window)
  }

  protected override onShow(): boolean {
    const player = join(findInstallRoot(distributionFolder), 'platform', 'linux', 'pcm_player_linux')
    if (isLinux && existsSync(player)) {
      this.thread = spawn(player, { stdio: 'ignore' })
      this.thread.on('error', (error) => logger.warn('[mirror] the sound player cannot be started', error))
    }
    return false
  }

  send(...[command]: Parameters<MirrorEngineProcess['send']>): void {
    this.engine?.send(command)
  }

  minimize(): void {
    const { window } = this
    if (!window || !isMac) return window?.minimize()
    this.leaveFullScreen(window)
    window.once('restore', () => this.state?.cast && this.enterFullScreen(window))
    setTimeout(() => window.minimize(), MAC_LEAVES_MS)
  }

  /** Fulfilled when the notebook has been told and nothing listens any more. */
  stop(): Promise<void> {
    this.thread?.kill()
    this.thread = undefined
    if (this.engine) this.ending = this.engine.stop()
    this.engine = undefined
    this.state = undefined
    return this.ending
  }

  private async startEngine(window: ShellWindow): Promise<void> {
    // the one before may still hold the ports
    await this.ending
    if (window.destroyed) return
    const engine = new MirrorEngineProcess()
    this.engine = engine
    engine.on('event', (event) => this.onEvent(window, event))
    engine.on('gone', () => window.destroy())
  }

  private onEvent(window: ShellWindow, event: MirrorEvent): void {
    if (event.kind === 'pen') return this.notify('mirror-pen', event)
    const wasMirror = this.state?.cast
    this.state = event
    this.notify('mirror-state', event)
    if (event.cast) this.enterFullScreen(window)
    else if (wasMirror) this.leaveFullScreen(window)
  }

  private enterFullScreen(window: ShellWindow): void {
    window.setResizable(true)
    window.setFullScreen(true)
  }

  private leaveFullScreen(window: ShellWindow): void {
    const shrink = () => {
      window.setResizable(false)
      window.setBounds(SIZE).catch((error: unknown) => logger.warn('[mirror] the window keeps its size', error))
    }
    window.setFullScreen(false)
    if (window.isMinimized()) window.once('restore', shrink)
    else shrink()
  }
}

export const mirrorWindow: MainService = {
  register({ shell: { channels } }) {
    const window = MirrorWindow.getInstance()
    onPageMessage(channels, 'mirror', () => {
      window.show().catch((error: unknown) => logger.error('[mirror] the window could not be opened', error))
    })
    onPageMessage(channels, 'mirror-touch', (_event, touch) => window.send({ ...touch, kind: 'touch' }))
    onPageMessage(channels, 'mirror-close', () => window.send({ kind: 'close' }))
    onPageMessage(channels, 'mirror-minimize', () => window.minimize())
    handlePageRequest(channels, 'mirror-save-picture', (_event, picture) => savePicture(picture))
  },
  stop: () => MirrorWindow.getInstance().stop(),
}

/** Gives the new file's path. */
async function savePicture(picture: Uint8Array): Promise<string> {
  const folder = userFolder(isMac ? 'DOWNLOAD' : 'DESKTOP')
  const file = join(folder, `${Date.now()}.jpg`)
  await mkdir(folder, { recursive: true }) // not every desktop has made it
  await writeFile(file, picture, { flag: 'wx' })
  return file
}
