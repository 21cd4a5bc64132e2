import { createServer, type Server, type Socket } from 'node:net'
import { logger } from '../base/node/logger.ts'

interface TcpServerOptions {
  /** All addresses of this computer when absent. */
  readonly host?: string | undefined
  /** Connections from elsewhere are closed at once. */
  readonly accepts?: (connection: Socket) => boolean
}

/** One listening socket and its connections. A port that is taken is logged and not tried again. */
export class TcpServer {
  private readonly port: number
  private readonly messageCb: (bytes: Buffer, connection: Socket) => void
  private readonly options: TcpServerOptions
  private readonly connections = new Set<Socket>()
  private server: Server | undefined
  private onConnection: ((connection: Socket) => void) | undefined
  private onClose: ((connection: Socket) => void) | undefined

  constructor(port: number, messageCb: (bytes: Buffer, connection: Socket) => void, options: TcpServerOptions = {}) {
    this.port = port
    this.messageCb = messageCb
    this.options = options
  }

  onSocketConnectionCb(onConnection: (connection: Socket) => void): void {
    this.onConnection = onConnection
  }

  /** Not called for connections that `disconnect` ends. */
  onSocketCloseCb(onClose: (connection: Socket) => void): void {
    this.onClose = onClose
  }

  /** Fulfilled when it listens, or cannot. */
  start(): Promise<void> {
    if (this.server) return Promise.resolve()
    const server = createServer((connection) => this.receive(connection))
    this.server = server
    return new Promise((resolve) => {
      server.on('error', (error) => {
        logger.error('[mirror] Error occurred:', error.message)
        if (this.server === server) this.server = undefined
        resolve()
      })
      server.listen({ port: this.port, ...(this.options.host && { host: this.options.host }) }, resolve)
    })
  }

  /** Ends the connections, or only those that `isMeant` names. */
  disconnect(isMeant: (connection: Socket) => boolean = () => true): void {
    for (const connection of this.connections) {
      if (!isMeant(connection)) continue
      this.connections.delete(connection)
      connection.destroy()
    }
  }

  stop(): void {
    this.disconnect()
    this.server?.close()
    this.server = undefined
  }

  private receive(connection: Socket): void {
    // a connection that breaks closes; nobody else needs to know why
    connection.on('error', (error) => logger.warn(`[mirror] connection on ${this.port}:`, error.message))
    if (this.options.accepts?.(connection) === false) {
      connection.destroy()
      return
    }
    this.connections.add(connection)
    connection.on('data', (bytes) => this.messageCb(bytes, connection))
    connection.on('close', () => {
      if (this.connections.delete(connection)) this.onClose?.(connection)
    })
    this.onConnection?.(connection)
  }
}
