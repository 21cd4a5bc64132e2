/** The WeChat channel as the settings show it: its state, and the way from a QR code to a bound account. */
import { computed, onUnmounted, reactive } from 'vue'
import type { WechatChannel, WechatRuntimeStatus } from '../../../../base/assistant/remote_control.ts'
import { delay } from '../../../../base/async.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import {
  clearRemoteConfig,
  fetchRemoteConfig,
  fetchRemoteStatus,
  fetchWechatRuntimeStatus,
  pollWechatQrcode,
  requestWechatBindingCheck,
  requestWechatQrcode,
  requestWechatRuntimeStart,
} from '../../opencode_bridge/remote_control.ts'

const REFRESH_MS = 30_000
const POLL_MS = 1800
/** A bridge that has just been started needs a moment. */
const SECOND_LOOK_MS = 900

const CONFIRMED = ['confirmed', 'confirm', 'success', 'succeeded', 'ok', 'done', 'bound', 'binded']
const SCANNED = ['scaned', 'scanned', 'scan']
const EXPIRED = ['expired', 'timeout', 'invalid']

const NO_RUNTIME = { available: false, running: false, pid: 0, output: '', error: '' }

export function useWechatPairing() {
  const state = reactive({
    config: undefined as WechatChannel | undefined,
    status: { configured: false, connected: false, enabled: false },
    runtime: NO_RUNTIME as WechatRuntimeStatus,
    isChecking: false,
    isDialogShown: false,
    isLoading: false,
    isScanned: false,
    isLinkedJustNow: false,
    isBusy: false,
    qrcode: '',
    image: '',
  })
  let pollTimer: ReturnType<typeof setInterval> | undefined
  let isPolling = false
  let validation: ReturnType<typeof requestWechatBindingCheck> | undefined

  const isLinked = computed(() => state.isLinkedJustNow || state.status.configured || state.runtime.running)
  const statusText = computed(() => {
    if (state.isChecking && !state.config) return '检测中'
    return state.status.connected ? '已连接' : state.status.configured ? '已配置' : '未配置'
  })
  const placeholder = computed(() => {
    if (state.isScanned) return '扫码成功，等待微信确认...'
    return state.runtime.available ? '二维码待生成' : '当前环境暂不支持微信机器人服务'
  })
  const tip = computed(() => {
    const { runtime, status } = state
    if (state.isScanned) return '已检测到扫码，请在手机微信上确认登录'
    if (state.isLoading) return '正在生成微信登录二维码，请稍候...'
    if (!runtime.available) return runtime.error || '当前环境暂不支持微信机器人服务'
    if (status.configured)
      return runtime.running ? '微信机器人服务运行中，可直接在微信中发消息' : '微信已扫码连接，可直接在微信中发消息对话'
    return state.image ? '请使用微信扫码并在手机上确认登录' : '点击“重新扫码”生成新的二维码'
  })

  /** The core clears a binding that has ended. A failed check says nothing. */
  async function validate() {
    validation ??= requestWechatBindingCheck().finally(() => (validation = undefined))
    const answer = await validation.catch(() => undefined)
    if (answer?.runtime) state.runtime = answer.runtime
    if (answer?.cleared) DoneMessage.error(answer.error || '微信绑定已失效，请重新扫码')
    return answer
  }

  async function load(): Promise<void> {
    const [config, first] = await Promise.all([fetchRemoteConfig('wechat'), fetchRemoteStatus('wechat')])
    let status = first
    if (status.configured && status.enabled && !status.connected) {
      await delay(SECOND_LOOK_MS)
      status = await fetchRemoteStatus('wechat').catch(() => first)
    }
    const { configured, connected, enabled, runtime = NO_RUNTIME } = status
    state.config = config as WechatChannel
    state.status = { configured, connected, enabled }
    state.runtime = runtime.available ? runtime : await readRuntime()
  }

  const readRuntime = () =>
    fetchWechatRuntimeStatus().then(
      ({ runtime }) => runtime,
      (error: unknown) => ({ ...NO_RUNTIME, error: errorMessage(error) }),
    )

  async function refresh(): Promise<void> {
    if (state.isChecking) return
    state.isChecking = true
    try {
      await validate()
      await load()
    } catch (error) {
      DoneMessage.error(errorMessage(error) || '读取远程配置失败')
    }
    state.isChecking = false
  }

  async function open(): Promise<void> {
    Object.assign(state, { isDialogShown: true, isLoading: true, isLinkedJustNow: false, qrcode: '', image: '' })
    try {
      await validate()
      await load()
      if (!state.status.configured) return await createCode()
      if (!state.runtime.running) await startService()
    } catch (error) {
      DoneMessage.error(describeQrError(error, '微信二维码生成失败'))
    }
    state.isLoading = false
  }

  function close(): void {
    stopPoll()
    Object.assign(state, { isDialogShown: false, isScanned: false, isLoading: false, isLinkedJustNow: false })
  }

  async function createCode(): Promise<void> {
    stopPoll()
    Object.assign(state, { isLoading: true, isScanned: false, isLinkedJustNow: false })
    try {
      const answer = await requestWechatQrcode()
      if (!answer.success) throw new Error(answer.error || '微信二维码生成失败')
      Object.assign(state, { qrcode: answer.data.qrcode, image: answer.data.imageUrl })
      // The dialog may have been closed meanwhile.
      if (state.isDialogShown) pollTimer = setInterval(() => void poll(), POLL_MS)
    } catch (error) {
      Object.assign(state, { qrcode: '', image: '' })
      DoneMessage.error(describeQrError(error, '微信二维码生成失败'))
    }
    state.isLoading = false
  }

  function stopPoll(): void {
    clearInterval(pollTimer)
    pollTimer = undefined
  }

  async function poll(): Promise<void> {
    const { qrcode } = state
    if (!qrcode || isPolling) return
    isPolling = true
    try {
      const { success, linked, status = '', error, runtime } = await pollWechatQrcode(qrcode)
      // Another code has taken its place, or the dialog is closed: only a binding still counts.
      if (!linked && (qrcode !== state.qrcode || !pollTimer)) return
      if (!success && !linked) throw new Error(error || '微信扫码状态检查失败')
      const word = status.toLowerCase()
      const isConfirmed = linked || CONFIRMED.includes(word)
      // a confirmed scan stays one on screen until the bridge runs
      if (!isConfirmed) state.isScanned = SCANNED.includes(word)
      if (EXPIRED.includes(word)) {
        stopPoll()
        state.image = ''
        DoneMessage.error('微信二维码已过期，请点击“重新扫码”')
      } else if (isConfirmed) {
        stopPoll()
        await load()
        if (!runtime?.running && !state.runtime.running) await startBridge('微信已绑定，但自动启动微信服务失败')
        await load()
        Object.assign(state, { isLinkedJustNow: true, isScanned: false })
        DoneMessage.success('微信扫码成功，已自动启动微信服务')
      }
    } catch (error) {
      stopPoll()
      state.isScanned = false
      DoneMessage.error(describeQrError(error, '微信扫码状态检查失败'))
    } finally {
      isPolling = false
    }
  }

  async function startBridge(failure: string): Promise<void> {
    const { success, error, status } = await requestWechatRuntimeStart()
    if (!success) throw new Error(error || failure)
    state.runtime = status ?? (await readRuntime())
  }

  async function startService(): Promise<void> {
    await whileBusy('启动微信服务失败', async () => {
      await startBridge('启动微信服务失败')
      await load()
      state.isLinkedJustNow = true
      DoneMessage.success('微信服务已启动，可直接在微信中发消息')
    })
  }

  async function unpair(): Promise<void> {
    if (state.isBusy) return
    stopPoll()
    await whileBusy('解除微信绑定失败', async () => {
      Object.assign(state, { isLinkedJustNow: false, qrcode: '', image: '' })
      await clearRemoteConfig('wechat')
      await load()
      DoneMessage.success('微信机器人绑定已清空')
      if (state.isDialogShown) await createCode()
    })
  }

  async function whileBusy(failure: string, work: () => Promise<void>): Promise<void> {
    state.isBusy = true
    try {
      await work()
    } catch (error) {
      DoneMessage.error(errorMessage(error) || failure)
    }
    state.isBusy = false
  }

  void refresh()
  const refreshTimer = setInterval(() => void refresh(), REFRESH_MS)
  onUnmounted(() => {
    clearInterval(refreshTimer)
    stopPoll()
  })
  return { state, isLinked, statusText, placeholder, tip, open, close, createCode, unpair }
}

function describeQrError(error: unknown, fallback: string): string {
  const text = errorMessage(error).trim()
  if (/fetch failed|failed to fetch|fetch fail|network ?error/i.test(text))
    return '微信二维码生成失败，请检查网络后重试'
  return text || fallback
}
