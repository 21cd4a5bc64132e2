/** The daemon of `strivo-cli`: holds the login, runs the core, and answers the clients' commands. */
import type { Server } from 'node:net'
import { text } from 'node:stream/consumers'
import { delay } from '../../base/async.ts'
import { fieldsOf } from '../../base/is_record.ts'
import { type FileLock, takeLock, waitForLock } from '../../base/node/file_lock.ts'
import { isReachable } from '../../base/node/is_reachable.ts'
import { cliLog } from '../interfaces/cli/cli_log.ts'
import { hasFlag } from '../interfaces/cli/command_line.ts'
import {
  replacesDaemon,
  resolveCliDaemonEndpoint,
  startCliDaemonControlServer,
  waitForRestartOwnerExit,
} from '../interfaces/cli/daemon_control.ts'
import { dataLockPath, successorLockPath } from '../interfaces/cli/daemon_lock.ts'
import { CliDaemon } from './cli_daemon.ts'

const LOCK_WAIT_MS = 10_000
const LOCK_LOOK_MS = 50

/** Held until the process ends: two cores on one folder would write over each other. */
let dataLock: FileLock | undefined

/** Finishes with the start; the process lives on, unless another daemon was there first. */
export async function runCliDaemon(args: readonly string[]): Promise<void> {
  const claim = replacesDaemon(args) ? await waitForLock(successorLockPath()) : undefined
  const startArgs = await withPassword(await waitForRestartOwnerExit(args))
  const endpoint = resolveCliDaemonEndpoint()
  const daemon = new CliDaemon(startArgs)
  dataLock = await lockDataFolder(endpoint)
  const server = dataLock && (await openEndpoint(endpoint, daemon))
  claim?.release()
  if (server) await daemon.start(server)
  else cliLog.info('[CLI 启动] 已存在后台实例，当前重复 daemon 退出')
}

/** A client hands the password over on the standard input. */
const withPassword = async (args: string[]): Promise<string[]> =>
  hasFlag(args, '--username') && !hasFlag(args, '--password')
    ? [...args, '--password', await text(process.stdin)]
    : args

/** Undefined when another daemon holds the folder; one that is about to end is waited for. */
async function lockDataFolder(endpoint: string): Promise<FileLock | undefined> {
  for (const end = Date.now() + LOCK_WAIT_MS; Date.now() < end; await delay(LOCK_LOOK_MS)) {
    const lock = takeLock(dataLockPath())
    if (lock || (await isReachable(endpoint))) return lock
  }
  return undefined
}

/** Undefined when a daemon answers there. */
async function openEndpoint(endpoint: string, daemon: CliDaemon): Promise<Server | undefined> {
  try {
    return await startCliDaemonControlServer(daemon.handle, endpoint)
  } catch (error) {
    if (fieldsOf(error)['code'] === 'EADDRINUSE') return undefined
    throw error
  }
}
