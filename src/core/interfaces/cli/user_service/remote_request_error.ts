/** What a failed call to the user service throws. All that it carries can be logged as it is. */
import { fieldsOf } from '../../../../base/is_record.ts'

interface CliRemoteDiagnostics {
  /** A fixed name of the call, never its full address. */
  readonly endpoint: string
  readonly httpStatus?: number | undefined
  readonly serviceCode?: string | undefined
  readonly serviceMessage?: string | undefined
  readonly traceId?: string | undefined
  readonly networkCode?: string | undefined
}

export class CliRemoteRequestError extends Error {
  override readonly name = 'CliRemoteRequestError'
  readonly diagnostics: CliRemoteDiagnostics

  constructor(diagnostics: CliRemoteDiagnostics) {
    super('CLI 远端接口请求失败')
    this.diagnostics = diagnostics
  }
}

/** What came back of a call. `data` is text where the body is no JSON. */
export interface RemoteAnswer {
  readonly response: { readonly status: number }
  readonly data: unknown
}

export function createCliRemoteResponseError(
  endpoint: string,
  { response, data }: RemoteAnswer,
  fallback: string,
): CliRemoteRequestError {
  const { code, message, traceId } = fieldsOf(data)
  return new CliRemoteRequestError({
    endpoint,
    httpStatus: response.status,
    serviceCode: identifier(code),
    serviceMessage: sanitizeDiagnosticMessage(message) ?? fallback,
    traceId: identifier(traceId),
  })
}

export function createCliRemoteNetworkError(endpoint: string, error: unknown): CliRemoteRequestError {
  const { code, message, cause } = fieldsOf(error)
  // fetch hides the system's code in the cause
  const networkCode = identifier(code) ?? identifier(fieldsOf(cause)['code'])
  return new CliRemoteRequestError({
    endpoint,
    networkCode,
    serviceMessage: sanitizeDiagnosticMessage(message) ?? '网络请求失败',
  })
}

export const isCliRemoteServiceCode = (error: unknown, code: number): boolean =>
  error instanceof CliRemoteRequestError && error.diagnostics.serviceCode === String(code)

/** The failure as a line for the log; null for any other error. */
export function formatCliRemoteRequestError(error: unknown): string | null {
  if (!(error instanceof CliRemoteRequestError)) return null
  const { endpoint, httpStatus, serviceCode, networkCode, serviceMessage: message, traceId } = error.diagnostics
  return Object.entries({ endpoint, httpStatus, serviceCode, networkCode, message, traceId })
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${name}=${value}`)
    .join('，')
}

const MAX_DIAGNOSTIC_MESSAGE_LENGTH = 240

const SECRET_KEYS =
  'authorization|access_token|access-token|accesstoken|user_token|user-token|usertoken|refresh_token|refresh-token|refreshtoken|token|pollKey|sn|rt'
/** A scheme word such as "Bearer" belongs to the value behind it. */
const SECRET_VALUE = String.raw`(?:"[^"]*"|'[^']*'|(?:(?:bearer|basic|digest)\s+)?[^\s,，;；}]+)`
const SECRET_PAIR = new RegExp(
  String.raw`("(?:${SECRET_KEYS})"|'(?:${SECRET_KEYS})'|(?<!\w)(?:${SECRET_KEYS})(?!\w))\s*[:=]\s*${SECRET_VALUE}`,
  'gi',
)

/** Nothing for what is no text, or holds nothing to say. */
export function sanitizeDiagnosticMessage(text: unknown): string | undefined {
  if (typeof text !== 'string') return undefined
  const clean = text
    // oxlint-disable-next-line no-control-regex
    .replace(/[\u0000-\u001F\u007F]+/g, ' ')
    .replace(/https?:\/\/\S+/gi, '[地址已脱敏]')
    .replace(SECRET_PAIR, '$1=[已脱敏]')
    .replace(/(?<!\w)1\d{10}(?!\w)/g, '[手机号已脱敏]')
    .replace(/[\w.%+-]+@[a-z\d.-]+\.[a-z]{2,}/gi, '[邮箱已脱敏]')
    .replace(/\s+/g, ' ')
    .trim()
  return clean ? clean.slice(0, MAX_DIAGNOSTIC_MESSAGE_LENGTH) : undefined
}

/** Codes and ids as the log may show them. */
function identifier(value: unknown): string | undefined {
  const text = typeof value === 'number' || typeof value === 'string' ? String(value).trim() : ''
  return /^[\w.:-]{1,128}$/.test(text) ? text : undefined
}
