/** Runs one command of the WeChat bridge, a program that comes with this one. */
import { type SpawnOptionsWithStdioTuple, type StdioNull, type StdioPipe, spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { errorMessage } from '../../../base/error_message.ts'
import { ProxyContext } from '../../platform/runtime/proxy_context.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { BUILTIN_RUNTIME_PROXY_SECRET } from '../opencode/common/builtin_provider.ts'
import { writeJsonFile } from '../opencode/common/json_file.ts'
import { collectRuntimeRootCandidates, toUnpackedTwin } from '../opencode/common/path/runtime_path_resolver.ts'
import { resolveOpencodeRuntimeRoot } from '../opencode/common/path/strivo_paths.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import {
  ensureWechatAcpStorageRoot,
  resolveWechatAcpPidPath,
  resolveWechatAcpRuntimeConfigPath,
  resolveWechatBindingRoot,
  resolveWechatRuntimeLogPath,
  writeWechatDiagnosticLog,
} from './wechat_acp_storage.ts'

export const WECHAT_AGENT_NAME = 'strivo-http-executor'
const CLI_SCRIPT = join('node_modules', 'wechat-acp-strivo', 'dist', 'bin', 'wechat-acp.js')
const REMOTE_RUN_PATH = '/remote-control/wechat/run'

export interface WechatAcpCommandResult {
  /** Null when a signal has ended the process. */
  readonly code: number | null
  readonly stdout: string
  readonly stderr: string
}

type FailureType = 'storage-or-config' | 'daemon-lifecycle' | 'command-execution'

/** Where the bridge hands over its turns. It holds the secret that opens this door, so it is never logged. */
export async function resolveWechatRemoteRunUrl(): Promise<string> {
  try {
    const { resolveBuiltinRuntimeBaseURL } = await import('../opencode/chat/opencode_chat_service.ts')
    const base = await resolveBuiltinRuntimeBaseURL({ wechatRemote: true })
    return `${base}${REMOTE_RUN_PATH}?key=${BUILTIN_RUNTIME_PROXY_SECRET}`
  } catch (error) {
    const reason = trimText(errorMessage(error), 800)
    assistantLogger.warn('[opencode-bridge] resolve wechat remote-control run url failed', { error: reason })
    return ''
  }
}

/** A command that fails gives its exit code; one that cannot start or takes too long throws. */
export async function runWechatAcpCommand(
  args: readonly string[],
  timeoutMs: number,
  envPatch: Readonly<Record<string, string>> = {},
): Promise<WechatAcpCommandResult> {
  await ensureWechatAcpStorageRoot()
  const runUrl = await resolveWechatRemoteRunUrl()
  await ensureWechatAcpRuntimeConfig(runUrl)
  const command = args[0] ?? ''
  const hasEnvPatch = Object.keys(envPatch).length > 0
  const script = resolveWechatAcpBundledCliScript()
  await writeWechatDiagnosticLog('wechat-acp command requested', { command, script, hasRunUrl: !!runUrl, hasEnvPatch })
  if (!script) throw new Error('failed to execute wechat-acp command')
  const root = resolveOpencodeRuntimeRoot()
  const env = {
    ...process.env,
    ...envPatch,
    XDG_DATA_HOME: join(root, 'data'),
    XDG_CONFIG_HOME: join(root, 'config'),
    XDG_STATE_HOME: join(root, 'state'),
  }
  const result = await runScript([script, ...buildWechatAcpArgsWithConfig(args)], timeoutMs, env)
  const { code, stdout, stderr } = result
  const failureType = code === 0 ? '' : classifyWechatAcpCommandFailure(`${stdout}\n${stderr}`)
  const output = { stdout: trimText(stdout, 800), stderr: trimText(stderr, 800) }
  await writeWechatDiagnosticLog('wechat-acp command finished', { command, code, ...output, failureType })
  return result
}

export function buildWechatAcpArgsWithConfig(given: readonly string[]): string[] {
  const args = given.map((arg) => arg.trim()).filter(Boolean)
  const config = ['--config', resolveWechatAcpRuntimeConfigPath()]
  const isCommand = /^(?:status|stop)$/i.test(args[0] ?? '')
  return isCommand ? [...args.slice(0, 1), ...config, ...args.slice(1)] : [...config, ...args]
}

export function classifyWechatAcpCommandFailure(value: string): FailureType {
  const failure = trimText(value)
  if (/storage root|runtime-config|configPath|ENOENT|EACCES|EPERM/i.test(failure)) return 'storage-or-config'
  return /daemon|pid|running|stopped/i.test(failure) ? 'daemon-lifecycle' : 'command-execution'
}

export function buildWechatAcpDiagnosticError(value: string): string {
  const failure = trimText(value, 1200)
  const type = classifyWechatAcpCommandFailure(failure)
  if (!failure || type === 'command-execution') return failure
  return `wechat-acp ${type === 'storage-or-config' ? 'storage/config' : 'daemon lifecycle'} failed: ${failure}`
}

const resolveWechatAcpBundledCliScript = (): string | undefined =>
  collectRuntimeRootCandidates()
    .map((root) => toUnpackedTwin(join(root, CLI_SCRIPT)))
    .find((path) => existsSync(path))

/** The bridge's configuration, written anew before each command: the port of the run address is that of this core. */
function ensureWechatAcpRuntimeConfig(runUrl: string): Promise<void> {
  return writeJsonFile(resolveWechatAcpRuntimeConfigPath(), {
    agents: {
      [WECHAT_AGENT_NAME]: {
        label: 'Strivo HTTP Executor',
        description: 'Route WeChat turns to Strivo local remote-control HTTP runtime',
        command: WECHAT_AGENT_NAME,
        args: [],
      },
    },
    storage: { dir: resolveWechatBindingRoot(), injectDir: null },
    daemon: { logFile: resolveWechatRuntimeLogPath(), pidFile: resolveWechatAcpPidPath() },
    remoteControl: { runUrl },
    network: { proxyUrl: resolveWechatAcpNetworkProxyUrl() },
  })
}

export function resolveWechatAcpNetworkProxyUrl(proxy = ProxyContext.getInstance()): string {
  const { type, host, port, username, password } = proxy
  if (type.toLowerCase() !== 'http' || !host || !port) return ''
  const login = username || password ? `${encodeURIComponent(username)}:${encodeURIComponent(password)}@` : ''
  return `http://${login}${host}:${port}`
}

async function runScript(args: readonly string[], timeoutMs: number, env: NodeJS.ProcessEnv) {
  const options: SpawnOptionsWithStdioTuple<StdioNull, StdioPipe, StdioPipe> = {
    env,
    timeout: timeoutMs,
    windowsHide: true,
    stdio: ['ignore', 'pipe', 'pipe'],
  }
  const child = spawn(process.execPath, args, options)
  const { promise, resolve, reject } = Promise.withResolvers<number | null>()
  child.once('error', reject).once('close', resolve)
  const start = Date.now()
  const [code, stdout, stderr] = await Promise.all([promise, text(child.stdout), text(child.stderr)])
  if (code === null && Date.now() - start >= timeoutMs) throw new Error(`command timeout after ${timeoutMs}ms`)
  return { code, stdout, stderr }
}
