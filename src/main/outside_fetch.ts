import { ProxyAgent, fetch as send } from 'undici'
import type { Shell } from './shell/shell.ts'

/** The main process's own requests, which take the way out that the user has set for the pages. */
export function outsideFetch({ proxy }: Pick<Shell, 'proxy'>): typeof fetch {
  const dispatcher = new ProxyAgent(`http://127.0.0.1:${proxy.port}`)
  return ((input: string, init?: object) => send(input, { ...init, dispatcher })) as unknown as typeof fetch
}
