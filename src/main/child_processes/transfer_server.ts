import { type ChildProcess, fork } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { appFolders, childEnvironment } from '../../base/node/app_folders.ts'
import { logger } from '../../base/node/logger.ts'
import { endChild } from './end_child.ts'
import { CHILD_SCRIPTS, scriptPath } from '../program_files.ts'

const END_MS = 2000

/** Starts and stops the process that moves the files of the shelf and the file station. */
export class TransferServer {
  /** Every command to the running server carries it. */
  token = ''
  private child: ChildProcess | undefined
  private startPromise: Promise<void> | undefined
  private isWanted = false
  private readonly script: string

  constructor(script = scriptPath(CHILD_SCRIPTS.transferServer)) {
    this.script = script
  }

  /** Joins a start that holds; fulfilled when the process listens. */
  startServer(): Promise<void> {
    this.isWanted = true
    return (this.startPromise ??= this._startServerInternal())
  }

  /** The token, once our own process is the one that listens. A server that has died is started again. */
  async readyToken(): Promise<string> {
    if (!this.isWanted) throw new Error('the transfer server is stopped')
    await this.startServer()
    return this.token
  }

  /** At once for the caller; fulfilled when the process is gone. */
  async stopServer(): Promise<void> {
    const { child } = this
    logger.info('[transfer_server] stopping server, child exists =', child !== undefined)
    this.isWanted = false
    this.forget()
    if (child) await endChild(child, END_MS)
  }

  private async _startServerInternal(): Promise<void> {
    logger.info('[transfer_server] starting server')
    this.token = randomBytes(24).toString('hex')
    const env = { ...process.env, ...childEnvironment(appFolders()), TRANSFER_TOKEN: this.token }
    const child = fork(this.script, { env, execArgv: [] })
    this.child = child
    await new Promise((resolve, reject) => {
      const fail = (error: Error) => {
        if (this.child === child) this.forget()
        reject(error)
      }
      child.once('message', resolve)
      child.once('error', fail)
      child.once('exit', (code, signal) => {
        logger.info('[transfer_server] child process exited with code', code, signal)
        fail(new Error('the transfer server ended before it listened'))
      })
    })
    logger.info('[transfer_server] started successfully')
  }

  private forget(): void {
    this.child = undefined
    this.startPromise = undefined
  }
}

export const transferServer = new TransferServer()
