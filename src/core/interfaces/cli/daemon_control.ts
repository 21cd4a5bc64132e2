/**
 * How `strivo-cli` and the user's daemon talk: one command and one answer per connection, through a named pipe on
 * Windows and a socket file elsewhere.
 */
import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { lstatSync } from 'node:fs'
import { lstat, rm } from 'node:fs/promises'
import { type Server, type Socket, connect, createServer } from 'node:net'
import { homedir, tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { delay } from '../../../base/async.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { SOCKET_PATH_BYTES } from '../../../base/node/app_folders.ts'
import { CORE_MEMORY, CORE_NODE_OPTIONS } from '../../../base/node/core_node_options.ts'
import { isReachable } from '../../../base/node/is_reachable.ts'
import { getSessionFilePath } from '../../../base/node/session_store.ts'
import { parseJson, textOf } from '../../../base/read_values.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'

/** What a command comes to; the client prints the message. */
export interface CliDaemonControlMessage {
  readonly ok: boolean
  readonly message: string
}

/** `client` aborts when the terminal of the command has gone. */
type CliCommandHandler = (args: string[], client: AbortSignal) => Promise<CliDaemonControlMessage>

export const CLI_DAEMON_FLAG = '--strivo-cli-daemon'
/** Is the daemon's login page up? */
export const CLI_LOGIN_BROWSER_READY_FLAG = '--strivo-cli-login-browser-ready'
const RESTART_OWNER_FLAG = '--strivo-cli-restart-owner'

const MAX_CONTROL_MESSAGE_BYTES = 65_536
const CONNECT_MS = 3000
const OWNER_WAIT_MS = 10_000
const OWNER_LOOK_MS = 100

/** All processes of one user meet here: in the tool's own folder, where nobody else can take the place. */
export function resolveCliDaemonEndpoint(): string {
  const given = process.env.STRIVO_CLI_CONTROL_ENDPOINT
  if (given) return given
  const path = join(dirname(getSessionFilePath('cli')), 'daemon.sock')
  if (process.platform !== 'win32' && Buffer.byteLength(path) <= SOCKET_PATH_BYTES) return path
  const name = `strivo-cli-${createHash('sha256').update(homedir()).digest('hex').slice(0, 16)}`
  return process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`)
}

/** Fulfilled when the server listens. Whoever calls keeps other daemons from doing the same at this moment. */
export async function startCliDaemonControlServer(
  handler: CliCommandHandler,
  endpoint = resolveCliDaemonEndpoint(),
): Promise<Server> {
  try {
    return await listen(handler, endpoint)
  } catch (error) {
    if (codeOf(error) !== 'EADDRINUSE' || !(await removeStaleUnixSocket(endpoint))) throw error
    return listen(handler, endpoint)
  }
}

/** Fails with the system's code when nobody is there; once connected, it waits for the answer as long as it takes. */
export function sendCliDaemonCommand(
  args: readonly string[],
  endpoint = resolveCliDaemonEndpoint(),
  timeoutMs = CONNECT_MS,
): Promise<CliDaemonControlMessage> {
  return new Promise((resolve, reject) => {
    needOwnSocket(endpoint)
    const socket = connect(endpoint)
    const settle = (act: () => void) => {
      clearTimeout(timer)
      socket.destroy()
      act()
    }
    const timer = setTimeout(
      () => settle(() => reject(Object.assign(new Error('连接 CLI 后台服务超时'), { code: 'ETIMEDOUT' }))),
      timeoutMs,
    )
    let text = ''
    socket.setEncoding('utf8')
    socket.on('connect', () => {
      clearTimeout(timer)
      socket.write(`${JSON.stringify({ args })}\n`)
    })
    socket.on('data', (part: string) => {
      text += part
      const end = text.indexOf('\n')
      if (end < 0) return
      const answer = parseJson(text.slice(0, end))
      settle(() => (answer === undefined ? reject(new Error('CLI 后台服务返回了无效结果')) : resolve(asAnswer(answer))))
    })
    socket.on('error', (error) => settle(() => reject(error)))
    socket.on('end', () => settle(() => reject(new Error('CLI 后台服务提前断开连接'))))
  })
}

/** Nobody is there to answer; any other failure is one of the command. */
export const isCliDaemonUnavailableError = (error: unknown): boolean =>
  ['ENOENT', 'ECONNREFUSED', 'ETIMEDOUT'].includes(codeOf(error))

/**
 * Starts this program again as the daemon, which outlives the caller and its terminal. `owner` is the process that it
 * replaces. Other programs can read a command line, so the password goes through the standard input.
 */
export function spawnCliDaemon(args: readonly string[], owner?: number): void {
  const password = args.includes('--password') ? args[args.indexOf('--password') + 1] : undefined
  const open = args.filter((one, place) => one !== '--password' && args[place - 1] !== '--password')
  const replaced = owner === undefined ? [] : [RESTART_OWNER_FLAG, String(owner)]
  const script = process.argv[1] ?? ''
  const child = spawn(process.execPath, [...CORE_NODE_OPTIONS, script, CLI_DAEMON_FLAG, ...replaced, ...open], {
    // the folder of the terminal may be gone when the daemon starts its successor
    cwd: dirname(getSessionFilePath('cli')),
    env: { ...process.env, ...CORE_MEMORY },
    detached: true,
    windowsHide: true,
    stdio: [password === undefined ? 'ignore' : 'pipe', 'ignore', 'ignore'],
  })
  child.on('error', (error) => LOG_ERR('[CLI 启动] 后台服务无法启动：', error))
  // a daemon that has ended at once has logged why
  child.stdin?.on('error', () => undefined).end(password)
  child.unref()
}

export const replacesDaemon = (args: readonly string[]): boolean => args.includes(RESTART_OWNER_FLAG)

/** The start arguments, once the daemon that this one replaces has ended. */
export async function waitForRestartOwnerExit(args: readonly string[]): Promise<string[]> {
  const place = args.indexOf(RESTART_OWNER_FLAG)
  if (place < 0) return args.filter((one) => one !== CLI_DAEMON_FLAG)
  const owner = Number.parseInt(args[place + 1] ?? '', 10)
  const rest = args.toSpliced(place, 2)
  const flag = rest.indexOf(CLI_DAEMON_FLAG)
  const startArgs = flag < 0 ? rest : rest.toSpliced(flag, 1)
  if (!owner) return startArgs
  for (const end = Date.now() + OWNER_WAIT_MS; Date.now() < end; await delay(OWNER_LOOK_MS))
    if (!isAlive(owner)) return startArgs
  throw new Error('等待旧 CLI 后台实例退出超时')
}

function listen(handler: CliCommandHandler, endpoint: string): Promise<Server> {
  const server = createServer((socket) => serve(socket, handler))
  return new Promise((resolve, reject) => {
    server.once('error', reject)
    // The socket file appears within the call. Passwords pass through it, so it is the owner's alone from the start.
    const mask = process.umask(0o177)
    try {
      server.listen(endpoint, () => resolve(server))
    } finally {
      process.umask(mask)
    }
  })
}

function serve(socket: Socket, handler: CliCommandHandler): void {
  let text = ''
  let isTaken = false
  const client = new AbortController()
  const answer = (message: CliDaemonControlMessage) => {
    if (socket.writable) socket.end(`${JSON.stringify(message)}\n`)
  }
  socket.setEncoding('utf8')
  socket.on('error', () => socket.destroy())
  socket.on('close', () => client.abort())
  socket.on('data', (part: string) => {
    if (isTaken) return
    text += part
    const isTooLong = Buffer.byteLength(text) > MAX_CONTROL_MESSAGE_BYTES
    const end = text.indexOf('\n')
    if (!isTooLong && end < 0) return
    isTaken = true
    const command = isTooLong ? 'CLI 命令数据过大。' : readCommand(text.slice(0, end))
    text = ''
    if (typeof command === 'string') return answer({ ok: false, message: command })
    handler(command, client.signal).then(answer, (error: unknown) =>
      answer({ ok: false, message: errorMessage(error) }),
    )
  })
}

/** The arguments, or why there are none. */
function readCommand(line: string): string[] | string {
  const request = parseJson(line)
  if (request === undefined || request === null) return 'CLI 命令无法解析。'
  const { args } = fieldsOf(request)
  return Array.isArray(args) && args.every((one) => typeof one === 'string') ? args : 'CLI 命令格式不正确。'
}

const asAnswer = (value: unknown): CliDaemonControlMessage =>
  isRecord(value)
    ? { ok: value['ok'] === true, message: textOf(value['message']) }
    : { ok: false, message: 'CLI 后台服务没有返回结果。' }

/** Any user of this computer could have put a socket there, and would be sent the password. */
function needOwnSocket(endpoint: string): void {
  if (process.platform === 'win32' || !process.getuid) return
  if (lstatSync(endpoint).uid !== process.getuid()) throw new Error(`${endpoint} belongs to another user`)
}

/** Clears away what a killed daemon has left. True when it was removed; never for what is not our own socket. */
async function removeStaleUnixSocket(endpoint: string): Promise<boolean> {
  if (process.platform === 'win32' || (await isReachable(endpoint))) return false
  try {
    const status = await lstat(endpoint)
    if (!status.isSocket() || (process.getuid && status.uid !== process.getuid())) return false
    await rm(endpoint)
    return true
  } catch (error) {
    return codeOf(error) === 'ENOENT'
  }
}

/** False too for a process that this one may not signal. */
function isAlive(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}

const codeOf = (error: unknown): string => textOf(fieldsOf(error)['code'])
