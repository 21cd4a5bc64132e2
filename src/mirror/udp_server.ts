import { createSocket, type RemoteInfo, type Socket } from 'node:dgram'
import { logger } from '../base/node/logger.ts'

/** One UDP socket. What cannot be bound or sent is logged, and nothing else changes. */
export class Udpserver {
  private readonly port: number
  private readonly messageCb: (bytes: Buffer, sender: RemoteInfo) => void
  private readonly host: string | undefined
  private socket: Socket | undefined

  /** Without a `host` it listens on all addresses of this computer. */
  constructor(port: number, messageCb: (bytes: Buffer, sender: RemoteInfo) => void, host?: string) {
    this.port = port
    this.messageCb = messageCb
    this.host = host
  }

  /** Fulfilled when it listens, or cannot. */
  start(): Promise<void> {
    const socket = createSocket('udp4')
    return new Promise((resolve) => {
      socket.on('error', (error) => {
        logger.error(`[mirror] UDP port ${this.port}:`, error.message)
        if (this.socket === socket) return // a later fault of one datagram
        socket.close()
        resolve()
      })
      socket.on('message', this.messageCb)
      socket.bind({ port: this.port, ...(this.host && { address: this.host }), exclusive: true }, () => {
        socket.setBroadcast(true)
        this.socket = socket
        resolve()
      })
    })
  }

  /** Fulfilled when the datagram has left, or could not. */
  sendMsg(text: string, address: string, port: number): Promise<void> {
    const { socket } = this
    if (!socket) return Promise.resolve()
    return new Promise((resolve) => {
      socket.send(text, port, address, (error) => {
        if (error) logger.warn(`[mirror] nothing can be sent to ${address}:`, error.message)
        resolve()
      })
    })
  }

  stop(): void {
    this.socket?.close()
    this.socket = undefined
  }
}
