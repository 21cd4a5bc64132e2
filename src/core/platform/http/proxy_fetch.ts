import { type RequestInit, type Response, fetch } from 'undici'
import { ProxyContext } from '../runtime/proxy_context.ts'
import { DispatcherCache, proxyInForce } from './dispatcher.ts'

const dispatchers = new DispatcherCache({ headersTimeout: 0, bodyTimeout: 0 })

/**
 * A fetch for the assistant's calls and long streams, through the user's HTTP proxy when there is one. Any other proxy
 * is passed by.
 */
export function proxyFetch(url: string, options: RequestInit = {}): Promise<Response> {
  const proxy = ProxyContext.getInstance()
  const isHttp = proxyInForce(proxy)?.type === 'http'
  return fetch(url, { ...options, dispatcher: dispatchers.get(isHttp ? proxy : {}) })
}
