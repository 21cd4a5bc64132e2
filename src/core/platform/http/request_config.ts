import type { Dispatcher } from 'undici'
import { ProxyContext } from '../runtime/proxy_context.ts'
import { DispatcherCache } from './dispatcher.ts'

/** How long the cloud may be silent within one call. A long answer that keeps arriving is not cut off. */
export const CLOUD_IDLE_TIMEOUT_MS = 30_000

const dispatchers = new DispatcherCache()

/** The user's proxy, for every request of the core to the outside; ask anew for each one. */
export const getRequestOption = (): { dispatcher: Dispatcher } => ({
  dispatcher: dispatchers.get(ProxyContext.getInstance()),
})
