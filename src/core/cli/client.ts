/** The short-lived half of `strivo-cli`: hands its command to the daemon, which it starts when there is none. */
import { resolve } from 'node:path'
import { delay } from '../../base/async.ts'
import { isReachable } from '../../base/node/is_reachable.ts'
import { waitForLock } from '../../base/node/file_lock.ts'
import { loadSession } from '../../base/node/session_store.ts'
import { hasFlag, printCliHelp, validateCliArgs } from '../interfaces/cli/command_line.ts'
import {
  CLI_LOGIN_BROWSER_READY_FLAG,
  type CliDaemonControlMessage,
  isCliDaemonUnavailableError,
  resolveCliDaemonEndpoint,
  sendCliDaemonCommand,
  spawnCliDaemon,
} from '../interfaces/cli/daemon_control.ts'
import { isDaemonAbout, startLockPath } from '../interfaces/cli/daemon_lock.ts'
import { logOut } from '../interfaces/cli/log_out.ts'
import { cliTerminalError, cliTerminalLog } from '../interfaces/cli/terminal.ts'

const CLI_SFX_WAIT_FLAG = '--strivo-cli-wait'

const START_MS = 10_000
const START_TIMEOUT = 'Strivo CLI 后台服务启动超时，请查看日志文件。'
const PROBE_CONNECT_MS = 500
const PROBE_PAUSE_MS = 100
const END_CONNECT_MS = 1000
const END_PAUSE_MS = 1000
/** How long a stopped daemon may write its last changes while its client waits. */
const LAST_MOMENT_MS = 5000
const LAST_LOOK_MS = 30

/** Sets the exit status; the process ends when nothing is pending. */
export async function runCliClient(given: readonly string[]): Promise<void> {
  if (hasFlag(given, CLI_SFX_WAIT_FLAG)) return waitForDaemonStopped()
  if (hasFlag(given, '--help', '-h')) return printCliHelp()
  const complaint = validateCliArgs(given)
  if (complaint) return report({ ok: false, message: complaint })

  const args = withFullPath(given)
  if (await isAnswered(args)) return
  const turn = await waitForLock(startLockPath())
  try {
    // one that another client has just started may wait for a login, and the link is for both
    const command = args.length || (await loadSession('cli')) ? args : ['--login']
    for (const end = Date.now() + START_MS; isDaemonAbout(); await delay(PROBE_PAUSE_MS)) {
      if (await isAnswered(command)) return
      if (Date.now() > end) throw new Error(START_TIMEOUT)
    }
    if (hasFlag(args, '--stop')) cliTerminalLog('Strivo CLI 当前没有运行。')
    else if (hasFlag(args, '--logout')) await logOut()
    else await startDaemon(args)
  } finally {
    turn.release()
  }
}

/** False when there is no daemon. */
async function isAnswered(args: readonly string[]): Promise<boolean> {
  const answer = await askRunningDaemon(args)
  if (!answer) return false
  report(answer)
  if (hasFlag(args, '--stop') && answer.ok) await waitForLastMoment()
  return true
}

/** Prints as the daemon says it. */
function report({ ok, message }: CliDaemonControlMessage): void {
  if (ok) return cliTerminalLog(message)
  cliTerminalError(message)
  process.exitCode = 1
}

async function askRunningDaemon(args: readonly string[]): Promise<CliDaemonControlMessage | undefined> {
  try {
    return await sendCliDaemonCommand(args)
  } catch (error) {
    if (isCliDaemonUnavailableError(error)) return undefined
    throw error
  }
}

async function startDaemon(args: readonly string[]): Promise<void> {
  spawnCliDaemon(args)
  if (hasFlag(args, '--login-browser')) return report(await waitForLocalLoginBrowserReady())
  const isByLink = hasFlag(args, '--login', '--settings')
  if (isByLink || (!hasFlag(args, '--username', '--password') && !(await loadSession('cli'))))
    return report(await waitForRemoteLoginMarkdown(hasFlag(args, '--settings') ? '--settings' : '--login'))
  await waitForDaemonReady()
  if (hasFlag(args, '--upload-logs')) return report(await sendCliDaemonCommand(['--upload-logs']))
  cliTerminalLog('Strivo CLI 后台服务已启动；关闭当前终端不会停止服务。')
  cliTerminalLog('需要停止时请运行：strivo-cli --stop')
}

async function waitForDaemonReady(): Promise<void> {
  const { ok, message } = await firstAnswer([], START_TIMEOUT)
  if (ok) return
  cliTerminalError(message)
  throw new Error(message)
}

const waitForRemoteLoginMarkdown = (command: string): Promise<CliDaemonControlMessage> =>
  firstAnswer([command], 'CLI 远端登录链接启动超时，请查看日志文件。')

const waitForLocalLoginBrowserReady = (): Promise<CliDaemonControlMessage> =>
  firstAnswer([CLI_LOGIN_BROWSER_READY_FLAG], 'CLI 本机登录页面启动超时，请查看日志文件。', ({ ok }) => ok)

/** Asks until a daemon answers; one that is still starting takes its time once it is connected. */
async function firstAnswer(
  command: readonly string[],
  timeout: string,
  counts: (answer: CliDaemonControlMessage) => boolean = () => true,
): Promise<CliDaemonControlMessage> {
  for (const end = Date.now() + START_MS; Date.now() < end; await delay(PROBE_PAUSE_MS)) {
    try {
      const answer = await sendCliDaemonCommand(command, undefined, PROBE_CONNECT_MS)
      if (counts(answer)) return answer
    } catch (error) {
      if (!isCliDaemonUnavailableError(error)) throw error
    }
  }
  throw new Error(timeout)
}

/** Whoever starts the tool next would be answered by the daemon that is about to end. */
async function waitForLastMoment(): Promise<void> {
  const endpoint = resolveCliDaemonEndpoint()
  for (const end = Date.now() + LAST_MOMENT_MS; Date.now() < end && (await isReachable(endpoint));)
    await delay(LAST_LOOK_MS)
}

async function waitForDaemonStopped(): Promise<void> {
  for (;;) {
    try {
      await sendCliDaemonCommand([], undefined, END_CONNECT_MS)
    } catch {
      return // it has gone, or went while it was asked
    }
    await delay(END_PAUSE_MS)
  }
}

/** The daemon works in a folder of its own. */
const withFullPath = (args: readonly string[]): string[] =>
  args.map((one, place) => (args[place - 1] === '--ctx-path' ? resolve(one) : one))
