import type { BridgeConstants, DeferredBridgeCalls, DeferredMembers, DirectBridgeCalls } from '../base/bridge_calls.ts'
import type { MainMessages, PageMessages, PageRequests, PageSyncRequests } from '../base/page_channels.ts'
import type { PageHost } from '../base/page_host.ts'

/** The main process as a bridge sees it: typed channels, and the values that were fetched when the bridge started. */
export class MainProcess {
  readonly host: PageHost
  readonly constants: Readonly<BridgeConstants>

  constructor(host: PageHost) {
    this.host = host
    // comes first: without an answer page storage may be empty
    const constants = this.askNow('bridge:start')
    this.constants = constants
    this.on('bridge:changed', (changed) => Object.assign(constants, changed))
  }

  send<K extends keyof PageMessages>(channel: K, ...args: PageMessages[K]): void {
    this.host.send(channel, ...args)
  }

  ask<K extends keyof PageRequests>(
    channel: K,
    ...args: Parameters<PageRequests[K]>
  ): Promise<Awaited<ReturnType<PageRequests[K]>>> {
    return this.host.invoke(channel, ...args)
  }

  /** The page stands still meanwhile, some 3 ms. */
  askNow<K extends keyof PageSyncRequests>(
    channel: K,
    ...args: Parameters<PageSyncRequests[K]>
  ): ReturnType<PageSyncRequests[K]> {
    return this.host.sendSync(channel, ...args)
  }

  on<K extends keyof MainMessages>(channel: K, listener: (payload: MainMessages[K]) => void): () => void {
    return this.host.on(channel, (payload) => listener(payload as MainMessages[K]))
  }

  /** Members that only pass their arguments on and answer at once. */
  direct<K extends keyof DirectBridgeCalls>(...names: K[]): Pick<DirectBridgeCalls, K> {
    const call =
      (name: K) =>
      (...args: unknown[]) =>
        this.host.sendSync(`bridge:${name}`, ...args)
    return Object.fromEntries(names.map((name) => [name, call(name)])) as unknown as Pick<DirectBridgeCalls, K>
  }

  deferred<K extends keyof DeferredBridgeCalls>(...names: K[]): DeferredMembers<K> {
    const call =
      (name: K) =>
      (...args: unknown[]) =>
        this.host.invoke(`bridge:${name}`, ...args)
    return Object.fromEntries(names.map((name) => [name, call(name)])) as unknown as DeferredMembers<K>
  }
}
