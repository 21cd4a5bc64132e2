import { type ChildProcess, fork } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { join } from 'node:path'
import type { MirrorCommand, MirrorEvent } from '../../base/mirror.ts'
import { appFolders, childEnvironment } from '../../base/node/app_folders.ts'
import { findInstallRoot } from '../../base/node/install_root.ts'
import { logger } from '../../base/node/logger.ts'
import { endChild } from './end_child.ts'
import { CHILD_SCRIPTS, distributionFolder, scriptPath } from '../program_files.ts'

/** It may still have to tell a notebook on the cable that the cast is over. */
const END_MS = 5000

/** The process that talks with notebooks. It lives and ends with the mirror window. */
export class MirrorEngineProcess extends EventEmitter<{ event: [MirrorEvent]; gone: [] }> {
  private readonly child: ChildProcess
  private isEnding = false

  constructor() {
    super()
    const usbFolder = join(findInstallRoot(distributionFolder), 'platform', 'win', 'mirror')
    const env = { STRIVO_USB_FOLDER: usbFolder, ...process.env, ...childEnvironment(appFolders()) }
    this.child = fork(scriptPath(CHILD_SCRIPTS.mirrorEngine), { env, execArgv: [] })
    this.child.on('message', (event: MirrorEvent) => this.emit('event', event))
    this.child.on('error', (error) => logger.error('[mirror] the engine', error))
    this.child.on('exit', (code, signal) => {
      if (this.isEnding) return
      logger.error('[mirror] the engine has ended by itself', code, signal)
      this.emit('gone')
    })
  }

  send(command: MirrorCommand): void {
    if (this.child.connected) this.child.send(command)
  }

  /** Ends a cast that still runs; fulfilled when the process is gone. */
  stop(): Promise<void> {
    this.isEnding = true
    return endChild(this.child, END_MS)
  }
}
