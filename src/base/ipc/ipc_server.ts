import type { CoreEvents, CoreRequests } from '../core_events.ts'
import { type Payload, readEnvelope } from './envelope.ts'
import { type ParentPipe, parentPipe, sendToParent } from './parent_pipe.ts'

type Handler<K extends keyof CoreRequests> = (data: CoreRequests[K]) => void

/** The core's connection with the main process. */
export class IPCServer {
  private readonly handlers = new Map<string, Handler<never>[]>()
  private readonly pipe: ParentPipe | undefined

  constructor(pipe = parentPipe()) {
    this.pipe = pipe
  }

  send<K extends keyof CoreEvents>(event: K, ...[data]: Payload<CoreEvents[K]>): void {
    sendToParent(this.pipe, { event, data })
  }

  /** For the last word before the process ends: fulfilled when the message has left. */
  sendLast<K extends keyof CoreEvents>(event: K, data: CoreEvents[K]): Promise<void> {
    return new Promise((resolve) => {
      sendToParent(this.pipe, { event, data }, resolve)
    })
  }

  on<K extends keyof CoreRequests>(event: K, handler: Handler<K>): this {
    this.handlers.set(event, [...(this.handlers.get(event) ?? []), handler])
    return this
  }

  /** Without a handler all handlers of the event go. */
  off<K extends keyof CoreRequests>(event: K, handler?: Handler<K>): this {
    const rest = handler ? (this.handlers.get(event) ?? []).filter((one) => one !== handler) : []
    if (rest.length) this.handlers.set(event, rest)
    else this.handlers.delete(event)
    return this
  }

  start(): void {
    this.pipe?.on('message', (message) => this.receive(message))
  }

  clear(): void {
    this.handlers.clear()
  }

  /** A handler that throws ends this message, not the next one. */
  private receive(message: unknown): void {
    try {
      const { event, data } = readEnvelope(message)
      const handlers = this.handlers.get(event)
      if (!handlers) console.log('ipc server no case of :', event)
      for (const handler of handlers ?? []) handler(data as never)
    } catch (error) {
      console.error(error)
    }
  }
}

export const ipcServer = new IPCServer()
ipcServer.start()
