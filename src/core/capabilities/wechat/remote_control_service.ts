/** The operations behind the settings' remote control, with the switches that can withdraw WeChat. */
import type {
  RemoteProvider,
  RemoteProviderStatus,
  WechatBindingCheck,
  WechatRuntimeStatus,
} from '../../../base/assistant/remote_control.ts'
import { existsSync } from 'node:fs'
import { errorMessage } from '../../../base/error_message.ts'
import { isRecord } from '../../../base/is_record.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import {
  isMentraVidiDistributionBlockedRuntime,
  isMentraVidiFeatureEnabled,
} from '../opencode/common/assistant_switch.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import {
  DEFAULT_REMOTE_CONFIG,
  readRemoteConfig,
  readWechatRemoteConfig,
  resolveRemoteConfigured,
  resolveWechatConfigured,
  saveSingleRemoteConfig,
  saveWechatRemoteConfig,
} from './remote_control_config.ts'
import { giveSharedBinding, hasSharedBinding } from './shared_binding.ts'
import { resolveWechatAcpPidPath } from './wechat_acp_storage.ts'

type Fields = Readonly<Record<string, unknown>>

const BLOCKED_TEXT = '当前发行渠道暂不支持微信远程指挥'
const BLOCKED_RUNTIME: WechatRuntimeStatus = {
  available: false,
  running: false,
  pid: 0,
  output: '',
  error: BLOCKED_TEXT,
}
const BLOCKED_START = { success: true, skipped: true, disabled: true, reason: 'distribution-blocked' } as const
const BLOCKED_CODE = { success: false, disabled: true, error: BLOCKED_TEXT } as const
const BLOCKED_DIAGNOSTICS = {
  storageRoot: '',
  diagnosticLogPath: '',
  runtimeLogPath: '',
  runtimeConfigPath: '',
  pidPath: '',
  tokenPath: '',
  syncBufferPath: '',
  syncBufferExists: false,
  tokenSavedAt: '',
  botId: '',
  userId: '',
}
const SWITCHED_OFF = { success: true, skipped: true, disabled: true } as const

const isBlocked = isMentraVidiDistributionBlockedRuntime
/** Loaded with the first use: most users have no WeChat bound. */
const loadRuntime = () => import('./wechat_runtime.ts')
/** With what `shutdownWechatRuntimeDaemon` needs: an update may replace the program's files while the bridge runs. */
const loadService = async () => (await Promise.all([import('./wechat_remote_runtime_service.ts'), loadRuntime()]))[0]

export const getRemoteConfig = async (provider: RemoteProvider) =>
  provider === 'wechat' && isBlocked() ? { ...DEFAULT_REMOTE_CONFIG.wechat } : (await readRemoteConfig())[provider]

export async function saveRemoteConfig(provider: RemoteProvider, patch: Fields) {
  if (provider === 'wechat' && isBlocked()) return { success: false, error: BLOCKED_TEXT } as const
  return { success: true, data: await saveSingleRemoteConfig(provider, patch) } as const
}

/** Of WeChat the whole binding. */
export async function clearRemoteConfig(provider: RemoteProvider) {
  if (provider === 'wechat') await (await loadService()).unbindWechat()
  return {
    success: true,
    data: await saveSingleRemoteConfig(provider, { ...DEFAULT_REMOTE_CONFIG[provider] }),
  } as const
}

/** For all but WeChat this only tells whether nothing is missing. */
export async function testRemoteProviderConnection(provider: RemoteProvider, posted: unknown) {
  const section = { ...(await readRemoteConfig())[provider], ...(isRecord(posted) ? posted : {}) }
  if (!resolveRemoteConfigured(provider, section)) return { success: false, error: '请先填写完整配置' } as const
  if (provider !== 'wechat') return { success: true } as const
  const { running, error } = await (await loadRuntime()).getWechatRuntimeStatus()
  return running
    ? ({ success: true } as const)
    : ({ success: false, error: error || 'wechat runtime is not running' } as const)
}

export async function getRemoteStatus(provider: RemoteProvider): Promise<RemoteProviderStatus> {
  const section = (await readRemoteConfig())[provider]
  const configured = resolveRemoteConfigured(provider, section)
  const { enabled } = section
  if (provider !== 'wechat') return { configured, connected: false, enabled }
  const blocked = { configured: false, connected: false, enabled: false, runtime: BLOCKED_RUNTIME }
  const status = isBlocked() ? blocked : await readWechatStatus({ configured, enabled })
  if (!status.connected) {
    const { saveWechatRemoteControlDisabled } = await import('./remote_control_report.ts')
    await saveWechatRemoteControlDisabled()
  }
  return status
}

async function readWechatStatus(section: { configured: boolean; enabled: boolean }) {
  const runtime = await (await loadRuntime()).getWechatRuntimeStatus()
  return { ...section, connected: section.configured && section.enabled && runtime.running, runtime }
}

/**
 * At the core's start: a bound and enabled WeChat gets its bridge anew, since one that has outlived another core posts
 * to an address that is gone. Where there should be none, such a bridge ends.
 */
export async function ensureWechatRuntimeForCurrentClient() {
  // The command-line daemon has no assistant, and must not take the desktop's bridge away.
  if (UserContext.getInstance().sessionScope !== 'desktop') return { success: true, skipped: true } as const
  if (hasSharedBinding()) await (await loadRuntime()).changeWechatRuntime(giveSharedBinding)
  const isOff = isBlocked() || !isMentraVidiFeatureEnabled()
  const remoteConfig = await readWechatRemoteConfig()
  if (isOff || !resolveWechatConfigured(remoteConfig) || !remoteConfig.enabled) {
    if (existsSync(resolveWechatAcpPidPath())) await shutdownWechatRuntimeDaemon()
    if (isBlocked()) return BLOCKED_START
    return isOff ? SWITCHED_OFF : ({ success: true, skipped: true } as const)
  }
  assistantLogger.info('[opencode-config] ensure enabled wechat runtime for current client')
  const { changeWechatRuntime, startRuntime } = await loadRuntime()
  return changeWechatRuntime(async () => {
    const answer = await startRuntime({ forceRestart: true })
    if (answer.success) await saveWechatRemoteConfig({ enabled: true })
    else assistantLogger.warn('[opencode-config] ensure enabled wechat runtime failed', trimText(answer.error, 800))
    return answer
  })
}

export async function getWechatRuntimeStatusView() {
  if (!isBlocked()) return (await loadService()).getRuntimeStatusView()
  const diagnostics = BLOCKED_DIAGNOSTICS
  return { success: true, runtime: BLOCKED_RUNTIME, configured: false, enabled: false, diagnostics }
}

export async function validateWechatBindingOnOpenView(): Promise<WechatBindingCheck> {
  if (!isBlocked()) return (await loadService()).validateBindingOnOpen()
  const reason = 'distribution-blocked'
  return { success: true, configured: false, valid: false, skipped: true, reason, runtime: BLOCKED_RUNTIME }
}

export async function startWechatRuntimeService() {
  if (isBlocked()) return BLOCKED_START
  return isMentraVidiFeatureEnabled() ? (await loadService()).startRuntimeService() : SWITCHED_OFF
}

export const stopWechatRuntimeService = async () => (await loadService()).stopRuntimeService()

/** Leaves the binding as it is, so that the next core starts the bridge again. */
export async function shutdownWechatRuntimeDaemon() {
  // Nobody who has no bridge waits for a program to say so.
  if (!existsSync(resolveWechatAcpPidPath())) return { success: true } as const
  const { changeWechatRuntime, stopRuntime } = await loadRuntime()
  return changeWechatRuntime(() => stopRuntime())
}

export const createWechatLoginQrcodeService = async () =>
  isBlocked() ? BLOCKED_CODE : (await loadService()).createLoginQrcode()

export const checkWechatLoginQrcodeService = async (qrcode: unknown) =>
  isBlocked() ? BLOCKED_CODE : (await loadService()).checkLoginQrcodeService(qrcode)

/** The user has switched the assistant off. */
export async function stopWechatWithAssistant(): Promise<void> {
  if (!existsSync(resolveWechatAcpPidPath())) return
  const { success, error } = await stopWechatRuntimeService()
  if (!success) assistantLogger.warn('[opencode-bridge] the wechat bridge runs on', errorMessage(error))
}
