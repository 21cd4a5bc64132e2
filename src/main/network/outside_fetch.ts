import { once } from '../../base/once.ts'
import type { Shell } from '../shell/shell.ts'

/** The main process's own requests, which take the way out that the user has set for the pages. */
export function outsideFetch({ proxy }: Pick<Shell, 'proxy'>): typeof fetch {
  const client = once(async () => {
    // loaded when it is needed: it would hold up every start
    const { ProxyAgent, fetch: send } = await import('undici')
    const dispatcher = new ProxyAgent(`http://127.0.0.1:${proxy.port}`)
    return (input: string, init?: object) => send(input, { ...init, dispatcher })
  })
  return (async (input: string, init?: object) => (await client())(input, init)) as unknown as typeof fetch
}
