import { isThisComputer } from '../../../../base/loopback_host.ts'

const MAX_REDIRECTS = 10
const SECRET_HEADERS = ['authorization', 'cookie', 'proxy-authorization']

/**
 * Follows redirects like `send`, but for one to another server of this computer: local APIs, ours among them, change
 * things at a mere GET, and the user has named only the page that sends the agent there.
 */
export function refuseLocalRedirects(send: typeof fetch): typeof fetch {
  const follow = async (input: string | URL, init: RequestInit): Promise<Response> => {
    const headers = new Headers(init.headers)
    let url = new URL(input)
    for (let count = 0; ; count++) {
      const response = await send(url, { ...init, headers, redirect: 'manual' })
      const location = response.headers.get('location')
      if (response.status < 300 || response.status > 399 || !location) return response
      await response.body?.cancel()
      const next = new URL(location, url)
      if (next.origin !== url.origin) {
        if (isThisComputer(next)) throw new Error('这个网页转到了本机上的另一个服务，没有打开')
        for (const name of SECRET_HEADERS) headers.delete(name)
      }
      if (count === MAX_REDIRECTS) throw new Error('这个网页转来转去，没有打开')
      url = next
    }
  }
  const guarded = (input: string | URL | Request, init: RequestInit = {}) => {
    const isPlainGet =
      !(input instanceof Request) && (init.method ?? 'GET') === 'GET' && (init.redirect ?? 'follow') === 'follow'
    return isPlainGet ? follow(input, init) : send(input, init)
  }
  return Object.assign(guarded, send)
}
