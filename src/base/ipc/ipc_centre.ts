import { type AppEvents, appEvent } from '../event/app_event.ts'
import type { EventEmitter } from '../event/event_emitter.ts'
import { type CentreSubscription, type IpcEnvelope, RELAY_CHANNEL, readEnvelope, readSubscription } from './envelope.ts'
import { parentPipe, sendToParent } from './parent_pipe.ts'

type SubscriberKind = 'main' | 'renderer' | 'preload'

/** What the relay needs of the desktop shell. */
interface RelayWindows {
  /** `windowId` is the sender's, be it a page or its bridge. */
  on(channel: string, handler: (windowId: number, payload: unknown) => void): void
  /** Does nothing when the window has gone. */
  send(windowId: number, channel: string, payload: IpcEnvelope): void
}

/** Hands the core's events to those who subscribed to them, and everybody's requests to the core. */
export class IPCCentre {
  isStart = false
  private readonly listenersMain = new Map<string, number>()
  private readonly listenersRenderer = new Map<string, number[]>()
  private readonly listenersPreload = new Map<string, number[]>()
  private readonly bus: EventEmitter<AppEvents>
  private windows: RelayWindows | undefined

  constructor(bus = appEvent) {
    this.bus = bus
  }

  /** The main process, and nobody else, gives the relay its windows; before the first `start`. */
  useWindows(windows: RelayWindows): this {
    this.windows = windows
    return this
  }

  send(event: string, data?: unknown): void {
    sendToParent(parentPipe(), { event, data })
  }

  on(event: string, kind: SubscriberKind, id: number): this {
    if (kind === 'main') this.listenersMain.set(event, id)
    else {
      const table = this.table(kind)
      const ids = table.get(event) ?? []
      if (!ids.includes(id)) table.set(event, [...ids, id])
    }
    return this
  }

  only(event: string, kind: SubscriberKind, id: number): this {
    if (kind === 'renderer') this.listenersRenderer.set(event, [id])
    return this
  }

  off(event: string, kind: SubscriberKind, id = 0): this {
    if (kind === 'main') this.listenersMain.delete(event)
    else {
      const ids = this.table(kind).get(event)
      if (ids)
        this.table(kind).set(
          event,
          ids.filter((one) => one !== id),
        )
    }
    return this
  }

  offAll(event: string, kind: SubscriberKind): this {
    if (kind === 'main') this.listenersMain.delete(event)
    else this.table(kind).delete(event)
    return this
  }

  /** Every start of the core begins without subscribers; they subscribe again. */
  start(): void {
    this.clear()
    if (this.isStart) return
    const { windows } = this
    if (!windows) throw new Error('the message centre must run in the main process')
    this.isStart = true
    console.log('isMain')
    console.log('init ipc centre')
    windows.on(RELAY_CHANNEL.SUBSCRIBE_PAGE, (id, payload) => this.subscribe('renderer', id, payload))
    windows.on(RELAY_CHANNEL.SUBSCRIBE_BRIDGE, (id, payload) => {
      console.log('CENTRE_MSG_SUBSCRIBE_P from preload', payload)
      this.subscribe('preload', id, payload)
    })
    windows.on(RELAY_CHANNEL.REQUEST, (_id, payload) => this.request(payload))
    this.bus.only('CENTRE_MSG_SUBSCRIBE', (subscription) => this.subscribeMain(subscription))
    this.bus.only('CENTRE_MSG_REQUEST_CLIENT', (envelope) => this.request(envelope))
    this.bus.only('CENTRE_MSG_DISTRIBUTE', (message) => this.distribute(windows, message))
  }

  clear(): void {
    console.log('clear ipc centre')
    this.listenersMain.clear()
    this.listenersRenderer.clear()
    this.listenersPreload.clear()
  }

  private subscribe(kind: 'renderer' | 'preload', id: number, payload: unknown): void {
    guarded(() => {
      const { event, on, only, offAll } = readSubscription(payload)
      if (on && only && kind === 'renderer') this.only(event, kind, id)
      else if (on) this.on(event, kind, id)
      else if (offAll) this.offAll(event, kind)
      else this.off(event, kind, id)
    })
  }

  private subscribeMain({ event, on, id = 0 }: CentreSubscription): void {
    if (on) this.on(event, 'main', id)
    else this.off(event, 'main')
  }

  private request(payload: unknown): void {
    guarded(() => this.bus.emit('CENTRE_MSG_REQUEST', JSON.stringify(readEnvelope(payload))))
  }

  /** The main process before the pages, and bridges only while no page listens. */
  private distribute(windows: RelayWindows, message: unknown): void {
    guarded(() => {
      const envelope = readEnvelope(message)
      if (this.listenersMain.has(envelope.event)) this.bus.emit('CENTRE_MSG_DISTRIBUTE_M', envelope)
      const pages = this.listenersRenderer.get(envelope.event) ?? []
      const bridges = pages.length ? [] : (this.listenersPreload.get(envelope.event) ?? [])
      for (const id of pages) windows.send(id, RELAY_CHANNEL.DISTRIBUTE_PAGE, envelope)
      for (const id of bridges) windows.send(id, RELAY_CHANNEL.DISTRIBUTE_BRIDGE, envelope)
    })
  }

  private table(kind: 'renderer' | 'preload'): Map<string, number[]> {
    return kind === 'renderer' ? this.listenersRenderer : this.listenersPreload
  }
}

export const ipcCentre = new IPCCentre()

/** One bad message or window ends the handling of that message only. */
function guarded(action: () => void): void {
  try {
    action()
  } catch (error) {
    console.error(error)
  }
}
