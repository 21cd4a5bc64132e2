import { parseJsonOrText } from '../../../base/read_values.ts'
/** What the clients of outside services share: one call over HTTP, and the texts for its failures. */

export interface HttpReply<Body = unknown> {
  status: number
  headers: Headers
  data: Body
}

interface HttpCall {
  method: 'GET' | 'POST'
  url: string
  headers: Record<string, string>
  body?: string | FormData
  timeoutMs: number
  signal?: AbortSignal | undefined
}

export const FORM_HEADERS = { 'Content-Type': 'application/x-www-form-urlencoded' }

const cloudHttpErrorTexts: Readonly<Record<number, string>> = {
  400: '错误请求',
  403: '拒绝访问',
  404: '请求错误,未找到该资源',
  405: '请求方法未允许',
  408: '接口未授权',
  500: '服务器端出错',
  501: '网络未实现',
  502: '网络错误',
  503: '服务不可用',
  504: '网络超时',
  505: 'http版本不支持该请求',
}

/** The server answered with an HTTP error status. */
class HttpStatusError extends Error {
  readonly status: number

  constructor(status: number) {
    super(cloudHttpErrorTexts[status] ?? `连接错误${status}`, { cause: status })
    this.status = status
  }
}

/** There was no answer: no network, a broken connection, or none in time. */
export class NoAnswerError extends Error {
  readonly isTimeout: boolean

  constructor(cause: unknown) {
    super('网络连接超时，请稍后重试', { cause })
    this.isTimeout = cause instanceof DOMException && cause.name === 'TimeoutError'
  }
}

/** What the log needs beside the text for people: the status, or what broke the connection. */
export const causeOf = (error: unknown): unknown => (error instanceof Error ? error.cause : undefined)

/** Gives the parsed answer of a good status; a body that is not JSON stays text. */
export async function callHttp<Body>(call: HttpCall): Promise<HttpReply<Body>> {
  const timeout = AbortSignal.timeout(call.timeoutMs)
  const signal = call.signal ? AbortSignal.any([call.signal, timeout]) : timeout
  try {
    const { method, headers, body } = call
    const response = await fetch(call.url, { method, headers, signal, ...(body !== undefined && { body }) })
    if (!response.ok) throw new HttpStatusError(response.status)
    return { status: response.status, headers: response.headers, data: parseJsonOrText(await response.text()) as Body }
  } catch (error) {
    if (error instanceof HttpStatusError || call.signal?.aborted) throw error
    throw new NoAnswerError(error)
  }
}
