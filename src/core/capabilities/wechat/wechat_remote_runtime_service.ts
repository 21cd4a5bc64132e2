/** The binding of a WeChat account with this computer, from the QR code to its end. */
import { existsSync } from 'node:fs'
import type {
  WechatBindingCheck,
  WechatLoginQrcode,
  WechatQrcodeCheck,
} from '../../../base/assistant/remote_control.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import { readWechatRemoteConfig, resolveWechatConfigured, saveWechatRemoteConfig } from './remote_control_config.ts'
import { saveWechatRemoteControlDisabled, saveWechatRemoteControlEnabled } from './remote_control_report.ts'
import {
  cleanupWechatRuntimeProfileFile,
  readWechatToken,
  removeWechatToken,
  resolveWechatAcpPidPath,
  resolveWechatAcpRoot,
  resolveWechatAcpRuntimeConfigPath,
  resolveWechatAcpSyncBufferPath,
  resolveWechatAcpTokenPath,
  resolveWechatDiagnosticLogPath,
  resolveWechatRuntimeLogPath,
  saveWechatToken,
  writeWechatDiagnosticLog,
} from './wechat_acp_storage.ts'
import {
  WECHAT_BINDING_GONE,
  isWechatBindingInvalidError,
  normalizeWechatBindingInvalidError,
} from './wechat_api_error.ts'
import { normalizeWechatApiFailureMessage, requestWechatApiGet, requestWechatApiPost } from './wechat_bot_request.ts'
import {
  type WechatRuntimeAnswer,
  changeWechatRuntime,
  getWechatRuntimeStatus,
  startRuntime,
  stopRuntime,
} from './wechat_runtime.ts'

type Failure = { readonly success: false; readonly error: string }

const WECHAT_ACP_BOT_TYPE = '3'
const QRCODE_LIFE_MS = 300_000
const CONFIRMED = ['confirmed', 'confirm', 'success', 'succeeded', 'ok', 'done', 'bound', 'binded']
const NO_BINDING = { enabled: false, pairToken: '', pairUri: '', linkedAt: 0 }

export async function createLoginQrcode(): Promise<Failure | { success: true; data: WechatLoginQrcode }> {
  await writeWechatDiagnosticLog('wechat qrcode create requested', { botType: WECHAT_ACP_BOT_TYPE })
  try {
    const answer = await requestWechatApiGet(`ilink/bot/get_bot_qrcode?bot_type=${WECHAT_ACP_BOT_TYPE}`)
    const [qrcode, imageUrl] = [trimText(answer.qrcode, 1200), trimText(answer.qrcode_img_content, 1200)]
    if (!qrcode || !imageUrl) return refuse('微信二维码生成失败，服务返回数据不完整')
    return { success: true, data: { qrcode, imageUrl, expiresAt: Date.now() + QRCODE_LIFE_MS } }
  } catch (error) {
    await writeWechatDiagnosticLog('wechat qrcode create failed', { error: errorMessage(error) })
    return refuse(normalizeWechatApiFailureMessage(error, '微信二维码生成失败，请稍后重试'))
  }
}

/** Once the user has confirmed, this stores the login and starts the bridge with it. */
export async function checkLoginQrcodeService(given: unknown): Promise<WechatQrcodeCheck> {
  const answer = await checkLoginQrcode(trimText(given, 1200))
  if (!answer.success || !answer.linked) return answer
  const { success, error, status } = await changeWechatRuntime(() => startRuntime({ forceRestart: true }))
  if (success) await saveWechatRemoteControlEnabled()
  return { ...answer, success, ...(error && { error }), ...(status && { runtime: status }) }
}

async function checkLoginQrcode(qrcode: string): Promise<WechatQrcodeCheck> {
  if (!qrcode) return refuse('微信二维码已失效，请点击“重新扫码”')
  try {
    const answer = await requestWechatApiGet(`ilink/bot/get_qrcode_status?qrcode=${encodeURIComponent(qrcode)}`)
    const status = trimText(answer.status, 80).toLowerCase()
    const token = trimText(answer.bot_token, 1200)
    const [accountId, userId] = [trimText(answer.ilink_bot_id, 200), trimText(answer.ilink_user_id, 200)]
    await writeWechatDiagnosticLog('wechat qrcode status check result', {
      status,
      hasBotToken: !!token,
      accountId,
      userId,
    })
    if (!status) return refuse('微信扫码状态异常，请点击“重新扫码”')
    if (!CONFIRMED.includes(status)) return { success: true, status, linked: false }
    if (!token) return refuse('微信登录确认失败，请点击“重新扫码”')
    await changeWechatRuntime(async () => {
      await saveWechatToken({ token, baseUrl: trimText(answer.baseurl, 600), accountId, userId })
      await saveWechatRemoteConfig({ enabled: true, pairToken: accountId || qrcode, pairUri: '', linkedAt: Date.now() })
    })
    return { success: true, status, linked: true }
  } catch (error) {
    await writeWechatDiagnosticLog('wechat qrcode status check failed', { error: errorMessage(error) })
    return refuse(normalizeWechatApiFailureMessage(error, '微信扫码状态检查失败，请稍后重试'))
  }
}

export async function getRuntimeStatusView() {
  const [runtime, section, login] = await Promise.all([
    getWechatRuntimeStatus(),
    readWechatRemoteConfig(),
    readWechatToken().catch(() => null),
  ])
  const diagnostics = {
    storageRoot: resolveWechatAcpRoot(),
    diagnosticLogPath: resolveWechatDiagnosticLogPath(),
    runtimeLogPath: resolveWechatRuntimeLogPath(),
    runtimeConfigPath: resolveWechatAcpRuntimeConfigPath(),
    pidPath: resolveWechatAcpPidPath(),
    tokenPath: resolveWechatAcpTokenPath(),
    syncBufferPath: resolveWechatAcpSyncBufferPath(),
    syncBufferExists: existsSync(resolveWechatAcpSyncBufferPath()),
    tokenSavedAt: login?.savedAt ?? '',
    botId: login?.accountId ?? '',
    userId: login?.userId ?? '',
    runtimeMode: 'http-executor',
  }
  return { success: true, runtime, configured: resolveWechatConfigured(section), enabled: section.enabled, diagnostics }
}

/** A bridge that runs as this core wants it is left alone. */
export const startRuntimeService = (): Promise<WechatRuntimeAnswer> =>
  changeWechatRuntime(async () => {
    if (!resolveWechatConfigured(await readWechatRemoteConfig()))
      return refuse('wechat is not linked yet, please scan QR code first')
    const answer = await startRuntime()
    if (answer.success) await saveWechatRemoteConfig({ enabled: true })
    return answer
  })

export const stopRuntimeService = (): Promise<WechatRuntimeAnswer> =>
  changeWechatRuntime(async () => {
    const answer = await stopRuntime()
    if (!answer.success) return answer
    await saveWechatRemoteConfig({ enabled: false })
    await saveWechatRemoteControlDisabled()
    return answer
  })

/** Ends the binding on this computer, settings included. */
export const unbindWechat = (): Promise<void> => changeWechatRuntime(() => clearBinding('clear-runtime-state'))

/** Clears a binding that has ended, and leaves alone one that cannot be checked. */
export const validateBindingOnOpen = (): Promise<WechatBindingCheck> =>
  changeWechatRuntime(async () => {
    if (!resolveWechatConfigured(await readWechatRemoteConfig()))
      return { success: true, configured: false, valid: false, skipped: true, reason: 'not-configured' }
    const uncertain = (reason: string, error: string): WechatBindingCheck => {
      return { success: false, configured: true, valid: false, uncertain: true, reason, error }
    }
    const cleared = async (reason: string, more: Partial<WechatBindingCheck>): Promise<WechatBindingCheck> => {
      await writeWechatDiagnosticLog(`wechat binding validation cleared ${reason}`, { error: more.error })
      await clearBinding(reason)
      const runtime = await getWechatRuntimeStatus()
      return { success: true, configured: false, valid: false, cleared: true, reason, runtime, ...more }
    }
    try {
      const login = await readWechatToken()
      if (!login) return await cleared('missing-token', { skipped: true })
      if (!login.userId) return uncertain('missing-user-id', '微信绑定信息不完整，暂时无法校验')
      const { error, output } = await getWechatRuntimeStatus()
      const complaint = trimText(`${error}\n${output}`, 2400)
      if (isWechatBindingInvalidError(complaint))
        return await cleared('runtime-invalid', { error: normalizeWechatBindingInvalidError(complaint) })
      const limit = { timeoutMs: 10_000, timeoutText: '微信绑定有效性校验超时', namesStatus: true }
      const fields = { ilink_user_id: login.userId }
      await requestWechatApiPost({ login, path: 'ilink/bot/getconfig', fields, ...limit })
      return { success: true, configured: true, valid: true, reason: 'valid' }
    } catch (failure) {
      const error = trimText(errorMessage(failure), 1200)
      await writeWechatDiagnosticLog('wechat binding validation failed', { error })
      // The service's own words for a login that has ended may already have become ours.
      if (isWechatBindingInvalidError(error) || error.startsWith('微信连接已失效'))
        return cleared('remote-invalid', { error: WECHAT_BINDING_GONE })
      return uncertain('validation-uncertain', error || '微信绑定有效性暂时无法校验')
    }
  })

/** Within `changeWechatRuntime`. Each step is tried, whatever became of the one before. */
async function clearBinding(reason: string): Promise<void> {
  const attempt = (what: string, step: () => Promise<unknown>) =>
    step().catch((error: unknown) => {
      assistantLogger.warn(`[opencode-bridge] ${what}`, { reason, error: errorMessage(error) })
    })
  const { success, error } = await stopRuntime()
  if (!success)
    assistantLogger.warn('[opencode-bridge] stop wechat runtime while clearing state failed', { reason, error })
  await attempt('remove wechat token failed', removeWechatToken)
  await cleanupWechatRuntimeProfileFile()
  await attempt('reset wechat settings failed', () => saveWechatRemoteConfig(NO_BINDING))
  await saveWechatRemoteControlDisabled()
}

const refuse = (error: string): Failure => ({ success: false, error })
