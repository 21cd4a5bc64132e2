/** The casting half of a notebook, over the same sockets and messages as a real one. */
import { createSocket, type Socket as UdpSocket } from 'node:dgram'
import { once } from 'node:events'
import { connect, type NetConnectOpts, type Socket } from 'node:net'
import { delay } from '../../src/base/async.ts'

const FIND_PORT = 40001
const CMD_PORT = 42001
const FRAME_PORT = 43001
const USB_PORT = 43002
const SOUND_PORT = 43003
const CALL_AGAIN_MS = 1000

export interface Message {
  readonly id?: unknown
  readonly req?: string
  readonly rsp?: string
  readonly data?: Readonly<Record<string, unknown>>
}

/** How the pictures of a cast are wrapped. */
export type FrameFormat = 0 | 1 | 2

export class Notebook {
  /** Everything that has reached its command port, the oldest first. */
  readonly heard: Message[] = []
  /** What came back on the frame connection. */
  answered = ''
  onMessage: ((message: Message) => void) | undefined
  private readonly socket: UdpSocket
  private readonly address: string
  private readonly computer: string
  private readonly connections = new Set<Socket>()
  private lastId = 0

  /** `address` is its own one, `computer` where it looks for computers: one of them or a broadcast address. */
  static async start(address: string, computer: string): Promise<Notebook> {
    const socket = createSocket('udp4')
    // broadcasts reach only a socket on all addresses; on one computer the address tells the machines apart
    socket.bind(CMD_PORT, address.startsWith('127.') ? address : '0.0.0.0')
    await once(socket, 'listening')
    socket.setBroadcast(true)
    return new Notebook(socket, address, computer)
  }

  private constructor(socket: UdpSocket, address: string, computer: string) {
    this.socket = socket
    this.address = address
    this.computer = computer
    socket.on('message', (bytes) => {
      const message = JSON.parse(bytes.toString('utf8')) as Message
      this.heard.push(message)
      this.onMessage?.(message)
    })
  }

  /** Sends a request and waits for its answer; with `port` to the computer's other port. */
  async ask(req: string, data?: object, port = FIND_PORT): Promise<Message> {
    const id = ++this.lastId
    const answer = Promise.withResolvers<Message>()
    const hear = (bytes: Buffer) => {
      const message = JSON.parse(bytes.toString('utf8')) as Message
      if (message.id === id && message.rsp === req) answer.resolve(message)
    }
    this.socket.on('message', hear)
    this.send({ id, req, data }, port)
    return answer.promise.finally(() => this.socket.off('message', hear))
  }

  /** Calls until a computer answers. */
  async find(clientVersion: number): Promise<Message> {
    for (;;) {
      const answer = await Promise.race([this.ask('findsink', { clientVersion }), delay(CALL_AGAIN_MS)])
      if (answer) return answer
    }
  }

  /** A text goes out as it is. */
  send(message: object | string, port = FIND_PORT): void {
    this.socket.send(typeof message === 'string' ? message : JSON.stringify(message), port, this.computer)
  }

  /** The connection for its pictures, over the network or as adb would bring it. */
  async openFrames(computer = this.computer, way: 'network' | 'usb' = 'network'): Promise<Socket> {
    const connection = await this.connect(way === 'usb' ? USB_PORT : FRAME_PORT, computer)
    connection.on('data', (bytes) => (this.answered += bytes.toString('utf8')))
    return connection
  }

  openSound(computer = this.computer): Promise<Socket> {
    return this.connect(SOUND_PORT, computer)
  }

  close(): void {
    this.socket.close()
    for (const connection of this.connections) connection.destroy()
  }

  private async connect(port: number, host: string): Promise<Socket> {
    const connection = await connectTo({ port, host, localAddress: this.address })
    this.connections.add(connection)
    connection.on('close', () => this.connections.delete(connection))
    return connection
  }
}

export async function connectTo(place: NetConnectOpts): Promise<Socket> {
  const connection = connect(place)
  await once(connection, 'connect')
  // a computer that ends the cast may cut the picture that is on its way
  connection.on('error', () => {})
  return connection
}

/** The bytes by which a picture travels. */
export function frame(format: FrameFormat, picture: Buffer): Buffer {
  if (format === 0) return picture
  if (format === 1)
    return Buffer.concat([textHeader({ req: 'datalength', data: { dataLength: picture.length } }), picture])
  const header = Buffer.alloc(4, 0xaa)
  header.writeUIntLE(picture.length, 0, 3)
  return Buffer.concat([header, picture])
}

export const textHeader = (header: object): Buffer => Buffer.from(`===${JSON.stringify(header)}===`)
