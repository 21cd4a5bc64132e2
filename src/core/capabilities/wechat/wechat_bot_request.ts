/** Calls of the WeChat bot service. Each fails with a text that the service, or the network, gives. */
import { randomInt } from 'node:crypto'
import { setTimeout as delay } from 'node:timers/promises'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { parseJson } from '../../../base/read_values.ts'
import { proxyFetch } from '../../platform/http/proxy_fetch.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import { WECHAT_ACP_BASE_URL, WECHAT_ACP_CHANNEL_VERSION, type WechatToken } from './wechat_acp_storage.ts'
import { extractWechatApiError } from './wechat_api_error.ts'

const LARGEST_UIN = 4_294_967_295
const QRCODE_REQUEST_MS = 60_000
const NO_JSON = 'invalid wechat-acp api response'

interface BotPost {
  readonly login: Pick<WechatToken, 'baseUrl' | 'token'>
  readonly path: string
  readonly fields: object
  readonly timeoutMs: number
  /** What a call that took too long fails with. */
  readonly timeoutText: string
  /** Names the HTTP status also when the answer says more. */
  readonly namesStatus?: boolean
}

export async function requestWechatApiPost(call: BotPost): Promise<unknown> {
  const { login, path, fields, timeoutMs, timeoutText, namesStatus = false } = call
  const body = JSON.stringify({ ...fields, base_info: { channel_version: WECHAT_ACP_CHANNEL_VERSION } })
  const headers = { ...botHeaders(), Authorization: `Bearer ${login.token}` }
  const { ok, status, text } = await within(timeoutMs, timeoutText, (signal) =>
    send(buildUrl(login.baseUrl, path), { method: 'POST', headers, body, signal }),
  )
  if (!ok) {
    const code = `HTTP ${status}`
    throw new Error(trimText(namesStatus ? [code, text].filter(Boolean).join(': ') : text || code, 800))
  }
  const answer: unknown = text ? JSON.parse(text) : {}
  const error = extractWechatApiError(answer)
  if (error) throw new Error(error)
  return answer
}

/** Before there is a login. */
export async function requestWechatApiGet(path: string): Promise<Record<string, unknown>> {
  const { ok, status, text } = await within(QRCODE_REQUEST_MS, 'fetch failed', (signal) =>
    send(buildUrl(WECHAT_ACP_BASE_URL, path), { headers: botHeaders(), signal }),
  )
  if (!ok) throw new Error(trimText(text, 800) || `HTTP ${status}`)
  const answer = parseJson(text)
  if (answer === undefined) throw new Error(NO_JSON)
  return fieldsOf(answer)
}

export function normalizeWechatApiFailureMessage(error: unknown, fallback: string): string {
  const message = trimText(errorMessage(error), 800)
  const { code, name, cause } = fieldsOf(error)
  const reason = trimText(code ?? fieldsOf(cause).code, 80).toLowerCase()
  const isNetwork =
    name === 'AbortError' ||
    /fetch failed|failed to fetch|fetch fail/i.test(message) ||
    /^(?:enotfound|econnrefused|eai_again|etimedout|econnreset|ehostunreach)$/.test(reason)
  if (isNetwork) return '微信二维码生成失败，请检查网络后重试'
  if (/^http\s+\d{3}$/i.test(message)) return `微信二维码生成失败，服务返回异常（${message}）`
  return message === NO_JSON ? '微信二维码生成失败，服务返回数据异常' : message || fallback
}

const buildUrl = (baseUrl: string, path: string): string => `${baseUrl.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`

const botHeaders = () => ({
  'Content-Type': 'application/json',
  AuthorizationType: 'ilink_bot_token',
  'X-WECHAT-UIN': Buffer.from(String(randomInt(LARGEST_UIN))).toString('base64'),
})

async function send(url: string, options: Parameters<typeof proxyFetch>[1]) {
  const answer = await proxyFetch(url, options)
  const { ok, status } = answer
  const text = (await answer.text().catch(() => '')).trim()
  // A gateway's error page says nothing to the user.
  return { ok, status, text: ok || !text.startsWith('<') ? text : '' }
}

async function within<T>(ms: number, timeoutText: string, work: (signal: AbortSignal) => Promise<T>): Promise<T> {
  const [limit, done] = [new AbortController(), new AbortController()]
  const isOver = delay(ms, undefined, { signal: done.signal, ref: false }).then(() => {
    limit.abort()
    throw new Error(timeoutText)
  })
  isOver.catch(() => undefined) // the wait also ends so when the call was in time
  try {
    return await Promise.race([work(limit.signal), isOver])
  } finally {
    done.abort()
  }
}
