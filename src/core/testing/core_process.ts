/** A real core for tests: its own process, data folder and port, with the test in the place of the main process. */
import { type ChildProcess, fork } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import { buildStale } from '../../../scripts/build_stale.ts'
import type { CoreEvents, CoreRequests } from '../../base/core_events.ts'
import type { CoreAnswer, CoreRoute, CoreRoutes } from '../../base/core_routes.ts'
import { readEnvelope } from '../../base/ipc/envelope.ts'
import { CORE_MEMORY, CORE_NODE_OPTIONS } from '../../base/node/core_node_options.ts'
import { makeCoreSessionSecurity, signRequest } from '../../base/node/core_request_signature.ts'
import { DISABLE_OPEN_MODEL_SERVICE_ARG } from '../../base/node/open_model_config.ts'

export interface CoreStart {
  readonly userId?: string
  /** The development cloud's address, such as "http://127.0.0.1:5000". */
  readonly cloud?: string
  readonly session?: { readonly token?: string; readonly userToken?: string; readonly refreshToken?: string }
  readonly proxy?: { type: string; host: string; port: string; username?: string; password?: string }
  /** An application-data folder that outlives this core; by default a temporary one that `stop` removes. */
  readonly appData?: string
  readonly port?: number
  /** Starts the API for outside tools and its index, which are off as on Linux. */
  readonly isOpenModelOn?: boolean
  /** No file can grow until `freeDisk`. */
  readonly isDiskFull?: boolean
  /** Runs in place of the built core. */
  readonly script?: string
  readonly args?: readonly string[]
  readonly env?: Readonly<Record<string, string>>
}

/** From the build a core starts several times sooner than from its sources, and it is what users get. */
export const BUILT = resolve(import.meta.dirname, '../../../dist')
let building: Promise<void> | undefined

/** Lets the core's clock differ by `CLOCK_OFFSET_MS`. */
const WRONG_CLOCK = `data:text/javascript,${encodeURIComponent(`
  const { now } = Date
  Date.now = () => now() + Number(process.env.CLOCK_OFFSET_MS)`)}`

/** Starts a core and waits until it listens. */
export async function startCore(start: CoreStart = {}): Promise<CoreProcess> {
  const core = await CoreProcess.fork(start)
  const first = await Promise.race([core.waitFor('server_ready'), core.waitFor('server_port_error'), core.exited])
  if (first === '') return core
  const output = core.output
  await core.stop()
  // Another program may take a free port before the core does.
  if (typeof first === 'object' && first !== null && 'port' in first && !start.port) return startCore(start)
  throw new Error(`the core did not start:\n${output}`)
}

interface CoreFolders {
  readonly appData: string
  /** Holds data, books, log and settings. */
  readonly cacheRoot: string
  /** The user's stores and notes. */
  readonly data: string
}

export class CoreProcess {
  readonly child: ChildProcess
  readonly port: number
  readonly folders: CoreFolders
  /** Everything that the core has said so far, in order. */
  readonly events: { event: string; data: unknown }[] = []
  readonly exited: Promise<{ code: number | null; signal: string | null }>
  output = ''
  readonly security = makeCoreSessionSecurity()
  private readonly isTemporary: boolean
  private readonly waiting = new Set<() => void>()

  static async fork(start: CoreStart): Promise<CoreProcess> {
    await (building ??= buildStale(['processes']))
    const appData = start.appData ?? (await mkdtemp(join(tmpdir(), 'core-')))
    const cacheRoot = join(appData, 'strivo')
    const data = join(cacheRoot, 'data', start.userId ?? 'u1')
    await mkdir(cacheRoot, { recursive: true })
    if (start.cloud) await writeFile(join(cacheRoot, 'dev.config'), start.cloud)
    return new CoreProcess(start, { appData, cacheRoot, data }, start.port ?? (await freePort()))
  }

  private constructor(start: CoreStart, folders: CoreFolders, port: number) {
    const { userId = 'u1', session = {}, proxy, args = [], env = {} } = start
    this.folders = folders
    this.port = port
    this.isTemporary = !start.appData
    const user = ['--user', userId, folders.cacheRoot, 'sn-1', BUILT, 'jmq-pc_sn-1']
    const proxyArgs = proxy ? ['--proxy', proxy.type, proxy.host, proxy.port, proxy.username ?? ''] : []
    const switches = start.isOpenModelOn ? args : [...args, DISABLE_OPEN_MODEL_SERVICE_ARG]
    const script = start.script ?? join(BUILT, 'core/index.js')
    this.child = fork(script, ['--port', String(port), ...user, ...proxyArgs, ...switches], {
      execPath: start.isDiskFull ? 'prlimit' : process.execPath,
      execArgv: [
        ...(start.isDiskFull ? ['--fsize=0:', process.execPath] : []),
        ...CORE_NODE_OPTIONS,
        ...(env['CLOCK_OFFSET_MS'] ? ['--import', WRONG_CLOCK] : []),
      ],
      silent: true,
      env: {
        ...process.env,
        ...CORE_MEMORY,
        APPDATA: folders.appData,
        CORE_LOGIN_TOKEN: session.token ?? 'access-token-1',
        CORE_LOGIN_SECRET: 'login-secret-1',
        CORE_LOGIN_USER_TOKEN: session.userToken ?? 'user-token-1',
        CORE_LOGIN_REFRESH_TOKEN: session.refreshToken ?? 'refresh-token-1',
        CORE_AUTH_SESSION_TOKEN: this.security.sessionToken,
        CORE_AUTH_SIGN_SECRET: this.security.signSecret,
        ...(proxy?.password ? { CORE_PROXY_PASSWORD: proxy.password } : {}),
        ...env,
      },
    })
    for (const stream of [this.child.stdout, this.child.stderr])
      stream?.on('data', (text: Buffer) => (this.output += text.toString('utf8')))
    this.child.on('message', (message) => {
      const { event, data } = readEnvelope(message)
      this.events.push({ event, data })
      for (const look of this.waiting) look()
    })
    this.exited = once(this.child, 'exit').then(([code, signal]: unknown[]) => ({
      code: typeof code === 'number' ? code : null,
      signal: typeof signal === 'string' ? signal : null,
    }))
  }

  /** Sends a message as the main process does. */
  send<K extends keyof CoreRequests>(event: K, data?: CoreRequests[K]): void {
    this.child.send(JSON.stringify({ event, data }))
  }

  /** The data of the first such message, also one that has already come. */
  waitFor<K extends keyof CoreEvents>(event: K, matches: (data: CoreEvents[K]) => boolean = () => true) {
    return new Promise<CoreEvents[K]>((found) => {
      const look = () => {
        const seen = this.events.find((one) => one.event === event && matches(one.data as CoreEvents[K]))
        if (!seen) return
        this.waiting.delete(look)
        found(seen.data as CoreEvents[K])
      }
      this.waiting.add(look)
      look()
    })
  }

  /** Calls a route as the pages do: a signed form. */
  async call<R extends CoreRoute>(
    route: R,
    params?: CoreRoutes[R]['params'],
  ): Promise<CoreAnswer<CoreRoutes[R]['data']>> {
    const form = new URLSearchParams()
    for (const [name, value] of Object.entries(params ?? {}))
      if (value !== undefined) form.set(name, typeof value === 'string' ? value : JSON.stringify(value))
    const body = form.toString()
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' }
    const response = await this.request(route, { method: 'POST', headers, body })
    return (await response.json()) as CoreAnswer<CoreRoutes[R]['data']>
  }

  /** Any request, signed. */
  request(path: string, init: { method?: string; headers?: Record<string, string>; body?: string } = {}) {
    const signature = signRequest(this.security, { method: init.method, path, body: init.body })
    return this.requestUnsigned(path, { ...init, headers: { ...signature, ...init.headers } })
  }

  requestUnsigned(path: string, init: RequestInit = {}): Promise<Response> {
    return fetch(`http://127.0.0.1:${this.port}${path}`, init)
  }

  readLog(name: 'note' | 'network' | 'trace'): Promise<string> {
    return readFile(join(this.folders.cacheRoot, 'log', `${name}.log`), 'utf8')
  }

  /** Ends the core at once, as a crash would, and removes its temporary folder. */
  async stop(): Promise<void> {
    if (this.child.exitCode === null && this.child.signalCode === null) this.child.kill('SIGKILL')
    await this.exited
    if (this.isTemporary) await removeFolder(this.folders.appData)
  }
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const address = server.address()
  server.close()
  await once(server, 'close')
  if (typeof address !== 'object' || !address) throw new Error('no port')
  return address.port
}
