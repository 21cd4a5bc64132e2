import type { CoreEvents, CoreRequests } from '../core_events.ts'
import { type AppEvents, appEvent } from '../event/app_event.ts'
import type { EventEmitter } from '../event/event_emitter.ts'
import { type CentreSubscription, type IpcEnvelope, type Payload, RELAY_CHANNEL, readEnvelope } from './envelope.ts'

type Handler<K extends keyof CoreEvents> = (data: CoreEvents[K]) => void

/** The window channels as a page or its bridge reaches them. */
export interface WindowPort {
  send(channel: string, payload: unknown): void
  on(channel: string, handler: (payload: unknown) => void): void
}

/** Where the client runs: it decides how it reaches the centre. */
type ClientPlace =
  | { readonly kind: 'main'; readonly bus: EventEmitter<AppEvents> }
  | { readonly kind: 'renderer' | 'preload'; readonly port: WindowPort }

const CONSOLE_NAME = { main: 'Main', renderer: 'Renderer', preload: 'Preload' } as const

/** Subscribes to the core's events and sends it requests, from the main process, a page or a page bridge. */
export class IPCClient {
  isMain = false
  isPreload = false
  isRenderer = false
  private readonly listeners = new Map<string, Handler<never>[]>()
  private readonly place: ClientPlace

  constructor(place = findPlace()) {
    this.place = place
  }

  send<K extends keyof CoreRequests>(event: K, ...[data]: Payload<CoreRequests[K]>): void {
    const { place } = this
    console.log(`${CONSOLE_NAME[place.kind]} ipc client send`, event)
    if (place.kind === 'main') place.bus.emit('CENTRE_MSG_REQUEST_CLIENT', { event, data })
    else place.port.send(RELAY_CHANNEL.REQUEST, { event, data })
  }

  on<K extends keyof CoreEvents>(event: K, handler: Handler<K>): this {
    this.listeners.set(event, [...(this.listeners.get(event) ?? []), handler])
    return this.subscribe({ event, on: true })
  }

  /** Hears the event until the returned function is called; whoever else listens stays. */
  listen<K extends keyof CoreEvents>(event: K, handler: Handler<K>): () => void {
    const own: Handler<K> = (data) => handler(data)
    this.on(event, own)
    return () => {
      const listeners = this.listeners.get(event) ?? []
      const others = listeners.filter((one) => one !== own)
      if (others.length === listeners.length) return
      if (others.length) this.listeners.set(event, others)
      else this.off(event)
    }
  }

  /** Subscribes anew to everything that is listened to here: the centre forgets its subscribers with each core. */
  renew(): void {
    for (const [event, handlers] of this.listeners) if (handlers.length) this.subscribe({ event, on: true })
  }

  /** In a page: no other window's page hears the event any more, and no other handler of this one. */
  only<K extends keyof CoreEvents>(event: K, handler: Handler<K>): this {
    if (this.place.kind !== 'renderer') return this
    this.listeners.set(event, [handler])
    return this.subscribe({ event, on: true, only: true })
  }

  /** Outside pages the handlers stay, and are called again once the event is subscribed anew. */
  off(event: keyof CoreEvents): this {
    if (this.place.kind === 'renderer') this.listeners.delete(event)
    return this.subscribe({ event, on: false })
  }

  /** Takes the event from every window's page, or from every bridge; the handlers here stay. */
  offAll(event: keyof CoreEvents): this {
    return this.subscribe(this.place.kind === 'main' ? { event, on: false } : { event, offAll: true, on: false })
  }

  clear(): this {
    this.listeners.clear()
    return this
  }

  start(): void {
    const { place } = this
    this.isMain = place.kind === 'main'
    this.isPreload = place.kind === 'preload'
    this.isRenderer = place.kind === 'renderer'
    if (place.kind === 'main') place.bus.only('CENTRE_MSG_DISTRIBUTE_M', (envelope) => this.receive(envelope))
    else {
      const channel = this.isRenderer ? RELAY_CHANNEL.DISTRIBUTE_PAGE : RELAY_CHANNEL.DISTRIBUTE_BRIDGE
      place.port.on(channel, (payload) => this.receive(payload))
    }
  }

  private subscribe(subscription: CentreSubscription): this {
    const { place } = this
    if (place.kind === 'main') place.bus.emit('CENTRE_MSG_SUBSCRIBE', { ...subscription, id: 0 })
    else {
      const isPage = place.kind === 'renderer'
      place.port.send(isPage ? RELAY_CHANNEL.SUBSCRIBE_PAGE : RELAY_CHANNEL.SUBSCRIBE_BRIDGE, subscription)
    }
    return this
  }

  private receive(message: unknown): void {
    try {
      const { event, data }: IpcEnvelope = readEnvelope(message)
      for (const handler of this.listeners.get(event) ?? []) handler(data as never)
    } catch (error) {
      console.error(error)
    }
  }
}

/** What a page bridge script gets from the shell; pages and Node processes have no such name. */
declare const host: WindowPort | undefined

function findPlace(): ClientPlace {
  const { shell } = globalThis as {
    shell?: {
      send(channel: string, payload: unknown): void
      on(channel: string, handler: (event: unknown, payload: unknown) => void): void
    }
  }
  if (shell?.send)
    return {
      kind: 'renderer',
      port: {
        send: (channel, payload) => shell.send(channel, payload),
        on: (channel, handler) => shell.on(channel, (_event, payload) => handler(payload)),
      },
    }
  if (typeof host !== 'undefined') return { kind: 'preload', port: host }
  return { kind: 'main', bus: appEvent }
}

export const ipcClient = new IPCClient()
ipcClient.start()
