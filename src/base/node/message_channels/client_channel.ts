import { type Socket, createConnection } from 'node:net'
import { EventEmitter } from '../../event/event_emitter.ts'
import { FrameSplitter, msgAddHeader } from './message_frame.ts'

interface ClientEvents {
  connect: []
  data: [text: string]
  end: []
  error: [error: Error]
  [event: string]: unknown[]
}

/** Exchanges texts with one local process. After "end" or "error" its owner stops it and may start it again. */
export abstract class ClientChannel extends EventEmitter<ClientEvents> {
  client: Socket | undefined

  protected abstract connectServer(): Socket

  /** Does nothing while the channel holds a connection, be it a dead one. */
  start(): void {
    if (this.client) return
    const socket = this.connectServer()
    this.client = socket
    const splitter = new FrameSplitter((text) => this.emit('data', text))
    // What a connection still says after `stop` must not look like news of the next one.
    const whileHeld = (action: () => void) => {
      if (this.client === socket) action()
    }
    socket.on('connect', () => whileHeld(() => this.emit('connect')))
    socket.on('data', (bytes) => whileHeld(() => splitter.push(bytes)))
    socket.on('end', () => whileHeld(() => this.emit('end')))
    socket.on('error', (error) => whileHeld(() => this.emit('error', error)))
  }

  /** What was sent before still arrives. */
  stop(): void {
    this.client?.end()
    this.client = undefined
  }

  send(text: string): void {
    if (this.client?.writable) this.client.write(msgAddHeader(text))
  }
}

export class NamedPipeClientChannel extends ClientChannel {
  private readonly path: string

  constructor(path: string) {
    super()
    this.path = path
  }

  protected override connectServer(): Socket {
    return createConnection(this.path)
  }
}

export class TCPClientChannel extends ClientChannel {
  private readonly port: number

  constructor(port: number) {
    super()
    this.port = port
  }

  protected override connectServer(): Socket {
    return createConnection(this.port, '127.0.0.1')
  }
}
