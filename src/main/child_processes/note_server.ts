import { type ChildProcess, fork } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'
import { dirname } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import type { CoreEvents } from '../../base/core_events.ts'
import { isOpenModelOff } from '../../base/env.ts'
import { appEvent } from '../../base/event/app_event.ts'
import { ipcCentre } from '../../base/ipc/ipc_centre.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { type AppFolders, appFolders, childEnvironment } from '../../base/node/app_folders.ts'
import { CORE_MEMORY, CORE_NODE_OPTIONS, DATA_IN_USE_EXIT } from '../../base/node/core_node_options.ts'
import { logger } from '../../base/node/logger.ts'
import { saveOpenModelPort } from '../../base/node/open_model_config.ts'
import type { LoginSession } from '../../base/node/session_store.ts'
import { coreCommandLine } from './core_command_line.ts'
import { clearCoreSessionSecurity, refreshCoreSessionSecurity } from './core_security.ts'
import { endChild } from './end_child.ts'
import { freePort } from '../../base/node/free_port.ts'
import { CHILD_SCRIPTS, compileCacheFolder, distributionFolder, scriptPath } from '../program_files.ts'
import { loadProxy } from '../network/proxy.ts'

const RETRY_MS = 80
/** A core writes its last changes and ends within 2 s; one that hangs must not keep the user's data from the next. */
const CORE_END_MS = 10_000
/** A large store and a slow disk may need minutes; a core that has said nothing by then hangs. */
const CORE_START_MS = 180_000

/**
 * What the main process itself hears of the core. Each is announced again under the same name on `appEvent`, whose
 * listeners outlive a core; those of `ipcClient` do not.
 */
const ANNOUNCED = [
  'server_ready',
  'server_port_error',
  'token-outdate',
  'print_to_pdf',
  'print_to_image',
  'image_canvas',
  'draw_pages',
  'quit-app',
] as const satisfies readonly (keyof CoreEvents)[]

type StartChild = (script: string, args: readonly string[], env: NodeJS.ProcessEnv) => ChildProcess

const startChild: StartChild = (script, args, env) =>
  fork(script, args, { env: { ...env, ...CORE_MEMORY }, execArgv: [...CORE_NODE_OPTIONS] })

/** Starts, wires and stops the core, the process that holds the user's data. */
export class NoteServer {
  private static instance?: NoteServer

  static getInstance(): NoteServer {
    return (this.instance ??= new NoteServer())
  }

  private port: number
  private running = false
  private isReady = false
  /** Pages are drawn while a core starts, and call it before it can answer. */
  private answering = Promise.withResolvers<void>()
  /** What it was sent before it could take anything. */
  private early: string[] = []
  /** How many cores there have been. Pages subscribe to the one that runs. */
  starts = 0
  private startPromise: Promise<void> | undefined
  private currentUserId = ''
  private currentCacheRoot = ''
  private child: ChildProcess | undefined
  /** How often the core was stopped: a start that is still under way then ends without a core. */
  private stops = 0
  /** Stopped cores that still write their last changes, by user. */
  private readonly leaving = new Map<string, Promise<void>>()
  private readonly folders: AppFolders
  private readonly startChild: StartChild

  constructor(folders = appFolders(), start = startChild) {
    this.folders = folders
    this.startChild = start
    this.port = folders.corePorts.first
  }

  getPort(): number {
    return this.port
  }

  /** Does it once the core answers; at once while none is about to. */
  whenReady<T>(work: () => T): T | Promise<Awaited<T>> {
    return this.running && !this.isReady ? (this.answering.promise.then(work) as Promise<Awaited<T>>) : work()
  }

  /** Whose notes the running core holds, and where; undefined while none runs. */
  getHistoryStorageContext(): { userId: string; cacheRoot: string } | undefined {
    const { currentUserId: userId, currentCacheRoot: cacheRoot } = this
    return userId && cacheRoot ? { userId, cacheRoot } : undefined
  }

  /** Fulfilled when the core process runs; "server_ready" tells when it answers. */
  startServer(session: LoginSession): Promise<void> {
    if (this.startPromise) return this.startPromise
    if (this.running) {
      this.persistOpenModelPort()
      // a core that is still starting will say so itself
      if (this.isReady) appEvent.emit('server_ready')
      return Promise.resolve()
    }
    const start = this._startServerInternal(session).finally(() => {
      if (this.startPromise === start) this.startPromise = undefined
    })
    return (this.startPromise = start)
  }

  /** At once for the caller; the core itself takes a moment to write what it holds. `stopped` waits for that. */
  stopServer(): void {
    const { child, currentUserId } = this
    this.stops++
    this.startPromise = undefined
    this.forget()
    this.currentUserId = ''
    this.currentCacheRoot = ''
    this.unwire()
    ipcCentre.clear()
    logger.info('退出服务 stopServer child exists =', child !== undefined)
    if (!child) return
    child.removeAllListeners('message')
    const end = endChild(child, CORE_END_MS).finally(() => {
      if (this.leaving.get(currentUserId) === end) this.leaving.delete(currentUserId)
    })
    this.leaving.set(currentUserId, end)
  }

  /** Fulfilled when no core of this program runs any more. */
  async stopped(): Promise<void> {
    await Promise.all(this.leaving.values())
  }

  private async _startServerInternal(session: LoginSession): Promise<void> {
    this.running = true
    this.answering = Promise.withResolvers()
    const { stops } = this
    const isStopped = () => this.stops !== stops
    try {
      logger.info('[core_server] startServer invoked')
      const { cacheRoot } = this.folders
      this.currentUserId = session.userId
      this.currentCacheRoot = cacheRoot
      // two cores on one data folder would write over each other
      await this.leaving.get(session.userId)
      const [port, proxy] = await Promise.all([freePort(this.port), loadProxy()])
      if (isStopped()) return
      if (port !== this.port) logger.info('[core_server] port changed', this.port, port)
      this.port = port
      this.persistOpenModelPort()
      const { args, secrets } = coreCommandLine({
        session,
        port,
        cacheRoot,
        distributionFolder,
        security: refreshCoreSessionSecurity(),
        appPath: dirname(distributionFolder),
        isOpenModelBlocked: isOpenModelOff,
        proxy,
      })
      const script = scriptPath(CHILD_SCRIPTS.core)
      if (existsSync(script)) logger.info('[core_server] target script', script, statSync(script).size)
      else logger.error('[core_server] target script not found', script)
      const env = {
        ...process.env,
        ...childEnvironment(this.folders),
        ...secrets,
        NODE_COMPILE_CACHE: compileCacheFolder(),
      }
      const child = await this.forkWithRetry(script, args, env)
      if (isStopped()) return void child.kill()
      this.wire(child)
    } catch (error) {
      if (!isStopped()) this.forget()
      logger.error('[core_server] start error', error)
      throw error
    }
  }

  private async forkWithRetry(
    script: string,
    args: readonly string[],
    env: NodeJS.ProcessEnv,
    maxRetry = 3,
  ): Promise<ChildProcess> {
    for (let retry = 0; ; retry++) {
      try {
        logger.info('[core_server] fork attempt', retry + 1, script)
        return this.startChild(script, args, env)
      } catch (error) {
        const { message, code } = error as NodeJS.ErrnoException
        if (code !== 'EBUSY' || retry >= maxRetry) {
          logger.error('[core_server] fork failed after retries', message, code)
          throw error
        }
        const wait = RETRY_MS * 2 ** retry
        logger.warn('[core_server] fork EBUSY retry in', wait, retry + 1)
        await delay(wait)
      }
    }
  }

  private wire(child: ChildProcess): void {
    this.child = child
    this.starts++
    let hangs = false
    const late = setTimeout(() => {
      if (this.isReady || !this.isCurrentChild(child)) return
      logger.error('[core_server] the core does not start')
      hangs = true
      child.kill('SIGKILL') // heard of below
    }, CORE_START_MS).unref()
    child.on('close', (code) => {
      clearTimeout(late)
      if (!this.isCurrentChild(child)) return logger.info('[core_server] ignore stale child close code=', code)
      logger.info('[core_server] child close code=', code)
      const { isReady } = this
      this.forget()
      if (isReady) appEvent.emit('core-ended')
      else if (code === DATA_IN_USE_EXIT) appEvent.emit('core-failed', 'data-in-use')
      else appEvent.emit('core-failed', hangs ? 'start' : undefined)
    })
    child.on('error', (error: NodeJS.ErrnoException) => {
      if (!this.isCurrentChild(child)) return logger.info('[core_server] ignore stale child error')
      logger.error('[core_server] child error', error.code, error.errno, error.message)
      // one that runs is heard of when it ends
      if (child.pid !== undefined) return
      this.forget()
      appEvent.emit('core-failed')
    })
    child.on('message', (message) => {
      if (this.isCurrentChild(child)) appEvent.emit('CENTRE_MSG_DISTRIBUTE', message)
    })
    ipcCentre.start()
    this.unwire()
    appEvent.on('CENTRE_MSG_REQUEST', this.writeToCore)
    for (const event of ANNOUNCED) ipcClient.on(event, (data) => this.announce(event, data))
  }

  private announce(event: (typeof ANNOUNCED)[number], data: unknown): void {
    if (event === 'server_port_error') {
      logger.error('[core_server] port conflict detected', data)
      this.stopServer()
    }
    if (event === 'server_ready') {
      this.isReady = true
      for (const text of this.early.splice(0)) this.writeToCore(text)
      this.answering.resolve()
      this.persistOpenModelPort()
    }
    appEvent.emit(event, data)
  }

  /** Outside tools find the core by this entry, which the command-line daemon may have taken over meanwhile. */
  private persistOpenModelPort(): void {
    if (isOpenModelOff)
      return logger.info('[core_server] skip save open model port because distribution blocks open-model service')
    saveOpenModelPort(this.port, { ...process.env, ...childEnvironment(this.folders) }).catch((error: unknown) =>
      logger.error('[core_server] save open model port failed', error),
    )
  }

  private readonly writeToCore = (text: string): void => {
    if (!this.isReady) return void this.early.push(text)
    this.child?.send(text, (error) => {
      if (error) logger.error('[core_server] send error', error)
    })
  }

  private unwire(): void {
    appEvent.off('CENTRE_MSG_REQUEST', this.writeToCore)
    ipcClient.clear()
  }

  private isCurrentChild(child: ChildProcess): boolean {
    return this.child === child
  }

  private forget(): void {
    this.running = false
    this.isReady = false
    this.early = []
    this.answering.resolve()
    this.child = undefined
    clearCoreSessionSecurity()
  }
}
