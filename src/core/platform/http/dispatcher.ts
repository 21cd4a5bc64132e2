import { Agent, type Dispatcher, ProxyAgent, Socks5ProxyAgent } from 'undici'
import type { ProxySetting } from '../runtime/proxy_context.ts'

/** The proxy in force, or undefined for a direct connection. */
export function proxyInForce(proxy: ProxySetting): { type: 'http' | 'socks'; address: string } | undefined {
  const type = proxy.type?.toLowerCase()
  if ((type !== 'http' && type !== 'socks') || !proxy.host || !proxy.port) return undefined
  return { type, address: `${proxy.host}:${proxy.port}` }
}

/** A way out through one proxy, or directly. Proxies named by the environment never count. */
export function makeDispatcher(proxy: ProxySetting, options: Agent.Options = {}): Dispatcher {
  const inForce = proxyInForce(proxy)
  if (!inForce) return new Agent(options)
  if (inForce.type === 'socks') return new Socks5ProxyAgent(`socks://${inForce.address}`)
  const { username, password } = proxy
  const token = username || password ? basicCredentials(username, password) : undefined
  return new ProxyAgent({ ...options, uri: `http://${inForce.address}`, ...(token ? { token } : {}) })
}

const basicCredentials = (username = '', password = ''): string =>
  `Basic ${Buffer.from(`${username}:${password}`, 'utf8').toString('base64')}`

/** Keeps its connections while the setting stays the same; a change counts from the next call. */
export class DispatcherCache {
  private key = ''
  private current: Dispatcher | undefined
  private readonly options: Agent.Options

  constructor(options: Agent.Options = {}) {
    this.options = options
  }

  get(proxy: ProxySetting): Dispatcher {
    const key = JSON.stringify([proxyInForce(proxy), proxy.username, proxy.password])
    if (this.current && key === this.key) return this.current
    // The former way stays open for calls under way, which may still be redirected; its idle connections end themselves.
    // The key changes last, or calls would pass by a proxy whose address is unusable.
    this.current = makeDispatcher(proxy, this.options)
    this.key = key
    return this.current
  }
}
