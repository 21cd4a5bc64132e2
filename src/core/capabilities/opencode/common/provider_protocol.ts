/** A provider's protocol goes by the npm package that speaks it, as in the agent server's configuration. */
import { trimText } from './text_utils.ts'

export const OPENAI_COMPATIBLE_SDK_NPM = '@ai-sdk/openai-compatible'
export const OPENAI_SDK_NPM = '@ai-sdk/openai'
export const GOOGLE_GEMINI_SDK_NPM = '@ai-sdk/google'
export const ANTHROPIC_SDK_NPM = '@ai-sdk/anthropic'
export const SUPPORTED_PROVIDER_SDK_NPMS: readonly string[] = [
  OPENAI_COMPATIBLE_SDK_NPM,
  OPENAI_SDK_NPM,
  GOOGLE_GEMINI_SDK_NPM,
  ANTHROPIC_SDK_NPM,
]
export const OPENAI_RESPONSES_API = 'openai-responses'
export const PROVIDER_PROTOCOL_MISMATCH_TITLE = '模型协议配置可能与当前服务不匹配'

export const isSupportedProviderSdkNpm = (value: unknown): boolean =>
  SUPPORTED_PROVIDER_SDK_NPMS.some((npm) => npm === value)

export function normalizeProviderSdkNpm(value: unknown, limit = 200): string {
  const npm = trimText(value, limit)
  return isSupportedProviderSdkNpm(npm) ? npm : OPENAI_COMPATIBLE_SDK_NPM
}

/** Only the OpenAI protocol has an API mode; the others give the empty text. */
export const resolveProviderRuntimeApi = (npm: unknown, api: unknown): string =>
  normalizeProviderSdkNpm(npm) === OPENAI_SDK_NPM ? trimText(api, 60) || OPENAI_RESPONSES_API : ''

export const resolveProviderStoredApi = (npm: unknown, api: unknown): string | undefined =>
  resolveProviderRuntimeApi(npm, api) || undefined

const MISMATCHES = [
  /Expected ["']id["'] to be a string/i,
  /Invalid value for ["']id["']/i,
  /provider .* protocol/i,
  /protocol .* provider/i,
  /sdk .* (?:mode|protocol|provider)/i,
  /(?:unsupported|invalid|unknown) .*provider/i,
]
const MISSING_PARAMETER =
  /must\s+be\s+provided|missing[\s_-]+required[\s_-]+parameter|required\s+parameter|missing\s.*parameter/i
const RESPONSES_API_PARAMETERS = ['input', 'previous_response_id', 'prompt', 'conversation_id']

export function isLikelyProviderProtocolMismatchError(error: unknown): boolean {
  const text = trimText(error instanceof Error ? error.message : error, 4000).toLowerCase()
  if (MISMATCHES.some((pattern) => pattern.test(text))) return true
  return MISSING_PARAMETER.test(text) && RESPONSES_API_PARAMETERS.filter((name) => text.includes(name)).length >= 3
}

export function buildProviderProtocolMismatchMessage(error: unknown): string {
  const text = trimText(error, 2000)
  if (text.includes(PROVIDER_PROTOCOL_MISMATCH_TITLE) && text.includes('原始错误：')) return text
  return [
    `${PROVIDER_PROTOCOL_MISMATCH_TITLE}，请在「设置-模型」中修改该模型供应商的“npm 包 / SDK 模式”后重试。`,
    '选择建议：OpenAI 兼容接口（含第三方兼容服务）请选择「OpenAI Compatible」；OpenAI 官方接口请选择「OpenAI」；Gemini 官方接口请选择「Google Gemini」；Anthropic 官方接口请选择「Anthropic」。',
    '修改后保存配置，并重新发起本次对话。',
    `原始错误：${text || '未知协议错误'}`,
  ].join('\n')
}
