import type { CoreAnswer, CoreRoute, CoreRoutes } from '../../../base/core_routes.ts'
import { stringifyQuery } from '../../../base/utils/query_text.ts'
import { DoneMessage } from '../reset_message.ts'
import { coreAddress } from './core_address.ts'

export interface CoreRequestOptions {
  headers?: Record<string, string>
  signal?: AbortSignal
}

type Params<R extends CoreRoute> = Partial<CoreRoutes[R]['params']>
type Answer<R extends CoreRoute> = Promise<CoreAnswer<CoreRoutes[R]['data']>>

const UNREACHABLE: CoreAnswer<never> = { code: 500, msg: '网络连接超时，请稍后重试' }
const FORM = 'application/x-www-form-urlencoded;charset=utf-8'

/**
 * Calls the core. The main process signs each request, so the secret stays out of the page. What can go wrong on a
 * good day comes back as an envelope; nothing is repeated, and nothing times out: a sync answers when it is done.
 */
export const coreHttpClient = {
  get: <R extends CoreRoute>(path: R, query: Params<R> = {}, options: CoreRequestOptions = {}): Answer<R> =>
    request('GET', `${path}?${stringifyQuery(query)}`, '', options),

  post: <R extends CoreRoute>(path: R, fields: Params<R> = {}, options: CoreRequestOptions = {}): Answer<R> =>
    request('POST', path, stringifyQuery(fields), options),
}

/** Sends a signed request to the core and gives its raw answer; undefined when the core cannot be reached. */
export async function fetchCore(
  method: string,
  path: string,
  body: string,
  { headers, signal }: CoreRequestOptions = {},
): Promise<Response | undefined> {
  try {
    const signature = await shell.signCoreRequest({ method, path, body })
    return await fetch(coreAddress() + path, {
      method,
      // equal requests would wait for each other at the browser's cache
      cache: 'no-store',
      headers: { 'Content-Type': FORM, ...headers, ...signature },
      ...(method !== 'GET' && method !== 'HEAD' && { body }),
      ...(signal && { signal }),
    })
  } catch (error) {
    if (signal?.aborted) throw error
    log('cannot reach the core', method, path, error)
    return undefined
  }
}

async function request<T>(
  method: 'GET' | 'POST',
  path: string,
  body: string,
  options: CoreRequestOptions,
): Promise<CoreAnswer<T>> {
  const response = await fetchCore(method, path, body, options)
  if (!response) return UNREACHABLE
  if (response.status === 502) {
    log('the core failed', method, path, response.status)
    DoneMessage.error('网络连接失败，请稍后重试')
    return { code: 502 } as CoreAnswer<T>
  }
  if (!response.ok) {
    log('refused', method, path, response.status)
    throw new Error(`连接错误${response.status}`)
  }
  const answer = await readAnswer<T>(response)
  if (!answer) {
    log('the connection broke', method, path, response.status)
    return UNREACHABLE
  }
  if (answer.code === 502 || answer.code === 504) log('服务异常', method, path, answer.code)
  return answer
}

async function readAnswer<T>(response: Response): Promise<CoreAnswer<T> | undefined> {
  try {
    return (await response.json()) as CoreAnswer<T>
  } catch {
    return undefined // the core went away in the middle of its answer, which the caller logs
  }
}

/** Without the query: a search or a note's name is nobody's business in a log. */
function log(what: string, method: string, path: string, detail: unknown): void {
  console.error(`[core_client] ${what} ${method} ${path.split('?')[0]}`, detail)
}
