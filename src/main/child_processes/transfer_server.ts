import { type ChildProcess, fork } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { appFolders, childEnvironment } from '../../base/node/app_folders.ts'
import type { TransferAccess, TransferEndpoint } from '../../base/node/transfer_client.ts'
import { logger } from '../../base/node/logger.ts'
import { endChild } from './end_child.ts'
import { CHILD_SCRIPTS, scriptPath } from '../program_files.ts'

const END_MS = 2000

/** Starts and stops the process that moves the files of the shelf and the file station. */
export class TransferServer {
  private child: ChildProcess | undefined
  private startPromise: Promise<TransferAccess> | undefined
  private isWanted = false
  private readonly script: string

  constructor(script = scriptPath(CHILD_SCRIPTS.transferServer)) {
    this.script = script
  }

  /** From now on the first transfer starts the process: most days have none, and it would take 12 MB all the same. */
  allow(): void {
    this.isWanted = true
  }

  /** Joins a start that holds; fulfilled when the process listens. */
  startServer(): Promise<TransferAccess> {
    this.isWanted = true
    return (this.startPromise ??= this._startServerInternal())
  }

  /** Once our own process is the one that listens. A server that has died is started again. */
  async ready(): Promise<TransferAccess> {
    if (!this.isWanted) throw new Error('the transfer server is stopped')
    return this.startServer()
  }

  /** At once for the caller; fulfilled when the process is gone. */
  async stopServer(): Promise<void> {
    const { child } = this
    logger.info('[transfer_server] stopping server, child exists =', child !== undefined)
    this.isWanted = false
    this.forget()
    if (child) await endChild(child, END_MS)
  }

  private async _startServerInternal(): Promise<TransferAccess> {
    logger.info('[transfer_server] starting server')
    const token = randomBytes(24).toString('hex')
    const env = { ...process.env, ...childEnvironment(appFolders()), TRANSFER_TOKEN: token }
    const child = fork(this.script, { env, execArgv: [] })
    this.child = child
    const endpoint = await new Promise<TransferEndpoint>((resolve, reject) => {
      const fail = (error: Error) => {
        if (this.child === child) this.forget()
        reject(error)
      }
      child.once('message', (place) => resolve(place as TransferEndpoint))
      child.once('error', fail)
      child.once('exit', (code, signal) => {
        logger.info('[transfer_server] child process exited with code', code, signal)
        fail(new Error('the transfer server ended before it listened'))
      })
    })
    logger.info('[transfer_server] started successfully')
    return { endpoint, token }
  }

  private forget(): void {
    this.child = undefined
    this.startPromise = undefined
  }
}

export const transferServer = new TransferServer()
