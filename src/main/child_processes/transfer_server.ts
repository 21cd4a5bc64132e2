import { type ChildProcess, fork } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { setTimeout as delay } from 'node:timers/promises'
import { appFolders, childEnvironment } from '../../base/node/app_folders.ts'
import { logger } from '../../base/node/logger.ts'
import { endChild } from './end_child.ts'
import { CHILD_SCRIPTS, scriptPath } from '../program_files.ts'

const START_MS = 500
const END_MS = 2000

/** Starts and stops the process that moves the files of the cloud drive. */
export class TransferServer {
  /** Every command to the running server carries it. */
  token = ''
  private child: ChildProcess | undefined
  private startPromise: Promise<void> | undefined
  private readonly script: string | undefined

  constructor(script = CHILD_SCRIPTS.transferServer && scriptPath(CHILD_SCRIPTS.transferServer)) {
    this.script = script
  }

  /** Joins a start that holds; fulfilled when the process has had its time to listen. */
  startServer(): Promise<void> {
    return (this.startPromise ??= this._startServerInternal())
  }

  /** At once for the caller; fulfilled when the process is gone. */
  async stopServer(): Promise<void> {
    const { child } = this
    logger.info('[transfer_server] stopping server, child exists =', child !== undefined)
    this.forget()
    if (child) await endChild(child, END_MS)
  }

  private async _startServerInternal(): Promise<void> {
    if (!this.script) return logger.info('[transfer_server] this build has none; nothing is started')
    logger.info('[transfer_server] starting server')
    this.token = randomBytes(24).toString('hex')
    const env = { ...process.env, ...childEnvironment(appFolders()), TRANSFER_TOKEN: this.token }
    const child = fork(this.script, { env, execArgv: [] })
    this.child = child
    child.once('exit', (code, signal) => {
      logger.info('[transfer_server] child process exited with code', code, signal)
      if (this.child === child) this.forget()
    })
    const failed = new Promise<never>((_resolve, reject) => {
      child.once('error', (error) => {
        logger.error('[transfer_server] fork error:', error)
        if (this.child === child) this.forget()
        reject(error)
      })
    })
    await Promise.race([delay(START_MS), failed])
    logger.info('[transfer_server] started successfully')
  }

  private forget(): void {
    this.child = undefined
    this.startPromise = undefined
  }
}

export const transferServer = new TransferServer()
