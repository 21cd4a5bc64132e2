/** The proxy of all cloud calls. Replaced while the core runs; a call under way keeps the one it began with. */
export class ProxyContext {
  private static instance?: ProxyContext

  static getInstance(): ProxyContext {
    return (this.instance ??= new ProxyContext())
  }

  /** A `ProxyType`, in any letter case. */
  type = 'none'
  host = ''
  port = ''
  username = ''
  password = ''
}

export interface ProxySetting {
  type?: string
  host?: string
  port?: string | number
  username?: string
  password?: string
}

/** Takes the five values; what is missing becomes empty, and an empty type means a direct connection. */
export function initProxyInfo(proxy: ProxySetting = {}, context = ProxyContext.getInstance()): void {
  context.type = proxy.type || ''
  context.host = proxy.host || ''
  context.port = String(proxy.port || '')
  context.username = proxy.username || ''
  context.password = proxy.password || ''
}
