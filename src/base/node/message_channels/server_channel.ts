import { type Server, type Socket, createServer } from 'node:net'
import { v1 as timeBasedId } from 'uuid'
import { EventEmitter } from '../../event/event_emitter.ts'
import { FrameSplitter, msgAddHeader } from './message_frame.ts'

interface ServerEvents {
  connection: [id: string]
  data: [id: string, text: string]
  end: [id: string]
  [event: string]: unknown[]
}

/** Exchanges texts with any number of local processes. */
export abstract class ServerChannel extends EventEmitter<ServerEvents> {
  server: Server | undefined
  readonly sockets = new Map<string, Socket>()

  protected abstract listen(server: Server): void

  start(): void {
    const server = createServer((socket) => this.accept(socket))
    server.on('close', () => console.log('Server: on close'))
    server.on('error', (error) => console.error('Server: on error', error))
    this.server = server
    this.listen(server)
  }

  /** Refuses new connections and leaves the open ones to their peers. */
  stop(): void {
    this.server?.close()
    this.server = undefined
  }

  /** A text for a connection that has gone is dropped. */
  send(id: string, text: string): void {
    const socket = this.sockets.get(id)
    if (socket?.writable) socket.write(msgAddHeader(text))
  }

  private accept(socket: Socket): void {
    const id = timeBasedId()
    const splitter = new FrameSplitter((text) => this.emit('data', id, text))
    this.sockets.set(id, socket)
    console.log('Server: on connection', id)
    socket.on('data', (bytes) => splitter.push(bytes))
    socket.on('error', (error) => console.error('Server: connection failed', id, error))
    const forget = () => {
      if (this.sockets.delete(id)) this.emit('end', id)
    }
    socket.on('end', forget)
    socket.on('close', forget)
    this.emit('connection', id)
  }
}

export class NamedPipeServerChannel extends ServerChannel {
  private readonly path: string

  constructor(path: string) {
    super()
    this.path = path
  }

  protected override listen(server: Server): void {
    server.listen(this.path, () => console.log('Server is listening on path', this.path))
  }
}

export class TCPServerChannel extends ServerChannel {
  private readonly port: number

  constructor(port: number) {
    super()
    this.port = port
  }

  protected override listen(server: Server): void {
    server.listen(this.port, '127.0.0.1', () => console.log('Server is listening on port', this.port))
  }
}
