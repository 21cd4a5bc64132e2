/** The proxy of all cloud calls. It may change while the core runs, and counts for the calls that begin after that. */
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
