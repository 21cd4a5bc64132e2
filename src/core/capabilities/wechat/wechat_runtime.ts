/**
 * Starts, stops and asks after the WeChat bridge. It runs in the background and may outlive a core, so nothing about it
 * is remembered here: each question goes to the program itself.
 */
import { mkdir } from 'node:fs/promises'
import type { WechatRuntimeStatus } from '../../../base/assistant/remote_control.ts'
import { KeyedQueue } from '../../../base/async.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { readJsonFile, writeJsonFile } from '../opencode/common/json_file.ts'
import { resolveOpencodeRuntimeRoot } from '../opencode/common/path/strivo_paths.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import { remoteContexts } from './remote/remote_runtime_context_store.ts'
import {
  cleanupWechatAcpPidFile,
  readWechatToken,
  resolveWechatRuntimeProfilePath,
  writeWechatDiagnosticLog,
} from './wechat_acp_storage.ts'
import {
  WECHAT_AGENT_NAME,
  buildWechatAcpDiagnosticError,
  classifyWechatAcpCommandFailure,
  resolveWechatRemoteRunUrl,
  runWechatAcpCommand,
} from './wechat_daemon_command.ts'

export interface WechatRuntimeAnswer {
  readonly success: boolean
  readonly status?: WechatRuntimeStatus
  readonly output?: string
  readonly error?: string
}

const WECHAT_RUNTIME_PROFILE_VERSION = 9
/** New in each core: a bridge that another core has started posts to an address that is gone. */
const WECHAT_RUNTIME_CLIENT_INSTANCE_ID = `${process.pid}-${Date.now()}`
const COMMAND_MS = 20_000
const START_MS = 60_000

const changes = new KeyedQueue()
/** What changes the bridge or its files happens one after the other; asking after it may come between. */
export const changeWechatRuntime = <T>(change: () => Promise<T>): Promise<T> => changes.run('wechat', change)

/** Never fails. */
export async function getWechatRuntimeStatus(): Promise<WechatRuntimeStatus> {
  try {
    const { stdout, stderr } = await runWechatAcpCommand(['status'], COMMAND_MS)
    const output = trimText(`${stdout}\n${stderr}`, 2400)
    const status = { available: true, output, error: '', ...parseWechatRuntimeStatusOutput(output) }
    if (status.pid !== process.pid) return status
    await cleanupWechatAcpPidFile()
    const error = 'wechat-acp status uses stale pid, restarted status to not-running'
    return { ...status, running: false, pid: 0, error }
  } catch (failure) {
    const error = buildWechatAcpDiagnosticError(errorMessage(failure)) || 'wechat-acp unavailable'
    await writeWechatDiagnosticLog('wechat runtime status failed', { error })
    return { available: false, running: false, pid: 0, output: '', error }
  }
}

export function parseWechatRuntimeStatusOutput(output: string): { running: boolean; pid: number } {
  const pid = /running\s*\(\s*pid\s*(\d+)\s*\)/i.exec(output)?.[1]
  return { running: pid !== undefined, pid: Number(pid ?? 0) }
}

/** Never fails. Within `changeWechatRuntime`. */
export async function startRuntime({ forceRestart = false } = {}): Promise<WechatRuntimeAnswer> {
  const remoteRunUrl = await resolveWechatRemoteRunUrl()
  if (!remoteRunUrl) return { success: false, error: 'wechat remote-control run url is missing' }
  try {
    await syncWechatRuntimeRemoteContext()
    const root = resolveOpencodeRuntimeRoot()
    const profile = {
      version: WECHAT_RUNTIME_PROFILE_VERSION,
      runtimeRoot: root,
      agentCwd: root,
      remoteRunUrl,
      clientInstanceId: WECHAT_RUNTIME_CLIENT_INSTANCE_ID,
    }
    await writeWechatDiagnosticLog('wechat runtime start requested', { forceRestart })
    const before = await getWechatRuntimeStatus()
    if (before.running) {
      if (!forceRestart && isWechatRuntimeLaunchProfileMatched(profile, await readLaunchProfile())) {
        await writeWechatDiagnosticLog('wechat runtime reused existing daemon', { pid: before.pid })
        return { success: true, status: before, output: before.output }
      }
      await writeWechatDiagnosticLog('wechat runtime restarting existing daemon', { pid: before.pid, forceRestart })
      const stopped = await stopRuntime({ preserveRemoteContext: true })
      if (!stopped.success) return { success: false, error: stopped.error || 'failed to restart wechat-acp' }
    }
    await mkdir(root, { recursive: true })
    const agentConfig = await import('./wechat_runtime_agent_config.ts')
    await agentConfig.ensureWechatRuntimeSkillWorkspace(root)
    const patch = await agentConfig.buildWechatRuntimeEnvPatch(await agentConfig.resolveWechatRuntimeModel())
    const args = ['--agent', WECHAT_AGENT_NAME, '--cwd', root, '--daemon']
    const { code, stdout, stderr } = await runWechatAcpCommand(args, START_MS, patch)
    const output = trimText(`${stdout}\n${stderr}`, 3200)
    if (code !== 0) {
      const error = buildWechatAcpDiagnosticError(output || `wechat-acp start failed: code ${code}`)
      return { success: false, output, error }
    }
    const status = await getWechatRuntimeStatus()
    // A profile that is not written only costs the next start a restart.
    if (status.running)
      await writeJsonFile(resolveWechatRuntimeProfilePath(), { ...profile, updatedAt: Date.now() }).catch(
        () => undefined,
      )
    const error = status.running ? '' : 'wechat-acp started but status is not running'
    await writeWechatDiagnosticLog('wechat runtime start result', { success: status.running, pid: status.pid, error })
    return { success: status.running, status, output, ...(error && { error }) }
  } catch (failure) {
    return { success: false, error: await describeFailure('start', failure) }
  }
}

/** Never fails. Within `changeWechatRuntime`. */
export async function stopRuntime({ preserveRemoteContext = false } = {}): Promise<WechatRuntimeAnswer> {
  if (!preserveRemoteContext) remoteContexts.setBuiltinRuntimeRemoteContext({ enabled: false })
  try {
    const before = await getWechatRuntimeStatus()
    if (!before.running) return { success: true, status: before, output: before.output }
    const { code, stdout, stderr } = await runWechatAcpCommand(['stop'], COMMAND_MS)
    const output = trimText(`${stdout}\n${stderr}`, 3200)
    const status = await getWechatRuntimeStatus()
    const success = code === 0 || !status.running
    await writeWechatDiagnosticLog('wechat runtime stop result', { success, code, pid: status.pid })
    const error = buildWechatAcpDiagnosticError(output || 'failed to stop wechat-acp')
    return { success, status, output, ...(!success && { error }) }
  } catch (failure) {
    return { success: false, error: await describeFailure('stop', failure) }
  }
}

/** A login that cannot be read just now changes nothing. */
async function syncWechatRuntimeRemoteContext(): Promise<void> {
  const login = await readWechatToken()
  remoteContexts.setBuiltinRuntimeRemoteContext(
    login ? { enabled: true, accountId: login.accountId, remoteUserId: login.userId } : { enabled: false },
  )
}

interface LaunchProfile {
  readonly version: number
  readonly runtimeRoot: string
  readonly agentCwd: string
  readonly remoteRunUrl: string
  readonly clientInstanceId: string
}

async function readLaunchProfile(): Promise<LaunchProfile> {
  const stored = fieldsOf(await readJsonFile(resolveWechatRuntimeProfilePath(), {}))
  return {
    version: Number(stored.version) || 0,
    runtimeRoot: trimText(stored.runtimeRoot, 1200),
    agentCwd: trimText(stored.agentCwd, 1200),
    remoteRunUrl: trimText(stored.remoteRunUrl, 600),
    clientInstanceId: trimText(stored.clientInstanceId, 120),
  }
}

function isWechatRuntimeLaunchProfileMatched(wanted: LaunchProfile, stored: LaunchProfile): boolean {
  const isSamePath = (a: string, b: string) => normalizeWechatRuntimePath(a) === normalizeWechatRuntimePath(b)
  return (
    stored.version === wanted.version &&
    isSamePath(stored.runtimeRoot, wanted.runtimeRoot) &&
    isSamePath(stored.agentCwd, wanted.agentCwd) &&
    stored.clientInstanceId === wanted.clientInstanceId &&
    stored.remoteRunUrl === wanted.remoteRunUrl
  )
}

function normalizeWechatRuntimePath(value: string): string {
  const path = value.replace(/[\\/]+/g, '/')
  return process.platform === 'win32' ? path.toLowerCase() : path
}

async function describeFailure(what: 'start' | 'stop', failure: unknown): Promise<string> {
  const message = trimText(errorMessage(failure), 1200)
  const failureType = classifyWechatAcpCommandFailure(message)
  await writeWechatDiagnosticLog(`wechat runtime ${what} threw`, { error: message, failureType })
  return buildWechatAcpDiagnosticError(message) || `failed to ${what} wechat-acp`
}
