/** The providers that the settings offer: those that everybody knows, and the user's own. */
import type { GlobalConfigView } from '../../../../base/assistant/assistant_settings.ts'
import { MODEL_PROVIDER_URLS } from '../../../../base/settings.ts'
import { type CloudProviderKey, DEFAULT_SDK } from '../../models/provider_keys.ts'

export interface ProviderCard {
  /** The provider, as the core's settings name it. */
  readonly id: string
  readonly name: string
  readonly npm: string
  readonly baseURL: string
  readonly builtIn: boolean
  readonly configured: boolean
  /** Of the account's record, once there is one. */
  readonly recordId: string
}

export const providerSdkOptions = [
  { value: DEFAULT_SDK, label: 'OpenAI Compatible', description: '适用于兼容 OpenAI API 的第三方服务' },
  { value: '@ai-sdk/openai', label: 'OpenAI', description: '适用于 OpenAI 官方接口' },
  { value: '@ai-sdk/google', label: 'Google Gemini', description: '适用于 Gemini 官方接口' },
  { value: '@ai-sdk/anthropic', label: 'Anthropic', description: '适用于 Anthropic 官方接口' },
] as const

const BUILT_IN: Readonly<Record<keyof typeof MODEL_PROVIDER_URLS, { name: string; npm?: string; isHidden?: true }>> = {
  glint: { name: '霁砚晞光' },
  openai: { name: 'OpenAI', npm: '@ai-sdk/openai', isHidden: true },
  gemini: { name: 'Google Gemini', npm: '@ai-sdk/google', isHidden: true },
  deepseek: { name: 'DeepSeek' },
  kimi: { name: 'Kimi (月之暗面)' },
  minimax: { name: 'MiniMax' },
  volcengine: { name: '火山引擎' },
}

const builtInProviderTable = Object.entries(BUILT_IN).map(([id, { name, npm = DEFAULT_SDK, isHidden = false }]) => ({
  id,
  name,
  npm,
  isHidden,
  baseURL: MODEL_PROVIDER_URLS[id as keyof typeof BUILT_IN],
}))

/** The core's own provider of the official models. */
const OFFICIAL_PROVIDER = 'imodel'

/** Undefined for a provider of the user's own. */
export const findBuiltInProvider = (id: string) => builtInProviderTable.find((one) => one.id === id)

export const isOwnProvider = (id: string): boolean => !findBuiltInProvider(id) && id !== OFFICIAL_PROVIDER

/** In the table's order, then the user's own. What the account says holds over the core's settings. */
export function buildProviderCards(
  runtime: GlobalConfigView['provider'],
  keys: readonly CloudProviderKey[],
): ProviderCard[] {
  const shown = builtInProviderTable.filter(({ isHidden }) => !isHidden).map(({ id }) => id)
  const own = [...Object.keys(runtime), ...keys.map(({ supplierId }) => supplierId)].filter(isOwnProvider)
  return [...new Set([...shown, ...own])].map((id) => {
    const known = findBuiltInProvider(id)
    const stored = runtime[id]
    const key = keys.find(({ supplierId }) => supplierId === id)
    return {
      id,
      name: key?.name || known?.name || stored?.name || id,
      npm: (key ?? stored ?? known)?.npm ?? DEFAULT_SDK,
      baseURL: key?.baseURL || stored?.options.baseURL || known?.baseURL || '',
      builtIn: !!known,
      configured: !!stored || !!key?.configured,
      recordId: key?.id ?? '',
    }
  })
}

/** The name by which people know the site of an address; empty when it is none. */
export function deriveProviderNameFromUrl(address: string): string {
  const host = URL.parse(address.includes('://') ? address : `https://${address}`)?.hostname.toLowerCase() ?? ''
  const labels = host.replace(/^www\./, '').split('.')
  if (labels.length < 2 || /^[\d.]+$/.test(host)) return labels.join('.')
  const isCountry = labels.at(-1)?.length === 2 && /^(?:com|net|org|gov|edu|ac|co)$/.test(labels.at(-2) ?? '')
  return labels.at(isCountry && labels.length > 2 ? -3 : -2) ?? ''
}

const PROBE_ERRORS: readonly (readonly [RegExp, string])[] = [
  [/missing (?:base url|api key)/, '请先填写完整的 Base URL 和 API Key。'],
  [
    /invalid url|parse url|malformed|only absolute urls are supported/,
    'Base URL 格式不正确，请检查是否为完整可访问地址（例如包含 http/https）。',
  ],
  [
    /enotfound|econnrefused|eai_again|networkerror|failed to fetch|fetch fail|socket hang up|connect|\(50[234]\)/,
    '无法连接到该 Base URL，请检查地址是否可访问、网络是否可用，或服务是否已启动。',
  ],
  [/timeout|timed out|etimedout/, '连接 Base URL 超时，请检查网络质量或服务响应是否正常。'],
  [
    /\(40[13]\)|unauthorized|forbidden|incorrect api key|authentication|auth failed|api ?key|authorization|invalid (?:access )?token|token invalid|无效的?令牌|令牌无效/,
    'API Key 校验失败，请确认 Key 是否正确、是否有权限访问该模型服务。',
  ],
  [/\(404\)|not found|\/models/, '未找到模型拉取接口，请检查 Base URL 是否正确（部分服务需要带 /v1）。'],
  [/\(429\)|rate limit|too many requests/, '请求过于频繁或额度受限，请稍后重试，或检查服务配额。'],
]

/** Why a provider did not give its models. */
export function describeModelProbeError(message: string): string {
  const text = message.trim()
  const found = PROBE_ERRORS.find(([words]) => words.test(text.toLowerCase()))
  const isReadable = !!text && !/^[<{[]/.test(text) // else a gateway's page or a bare record
  return found?.[1] ?? (isReadable ? text : '拉取模型失败，请检查 Base URL 与 API Key 配置。')
}
