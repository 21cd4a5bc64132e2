import type { WebSocket } from 'ws'
import { isRecord } from '../../../src/base/is_record.ts'
import type { Accounts } from '../account/accounts.ts'
import { text } from './call.ts'

/** What changed: notes, or schedules and reports. */
export const PUSH_TYPE = { NOTES: 1, SCHEDULES: 2 } as const

interface Connection {
  readonly socket: WebSocket
  deviceId: string
  userId: string
}

const ACK_WANTED = 8
const JSON_BODY = 16

/** The push service: tells every connected device of a user that something changed. */
export class Push {
  private readonly accounts: Accounts
  private readonly connections = new Set<Connection>()
  private lastId = 0
  /** Message ids that clients have acknowledged. */
  readonly acknowledged = new Set<number>()

  constructor(accounts: Accounts) {
    this.accounts = accounts
  }

  connect(socket: WebSocket): void {
    const connection: Connection = { socket, deviceId: '', userId: '' }
    this.connections.add(connection)
    socket.on('close', () => this.connections.delete(connection))
    socket.on('error', () => socket.terminate())
    socket.on('message', (data) => this.receive(connection, String(data as Buffer)))
  }

  close(): void {
    for (const { socket } of this.connections) socket.terminate()
  }

  /** Announces a write to all devices; the one that wrote knows itself by `sourceSn`. */
  changed(userId: string, type: number, sourceSn: string): void {
    this.send(userId, { content: JSON.stringify({ type, userId, params: { sourceSn } }) })
  }

  /** Sends a push body as it is. */
  send(userId: string, body: unknown, wantsAck = true): void {
    for (const { socket, userId: bound } of this.connections) {
      if (bound !== userId) continue
      this.packet(socket, 15, ++this.lastId, body, wantsAck ? JSON_BODY | ACK_WANTED : JSON_BODY)
    }
  }

  /** Sends the devices of a user offline, or one of them. */
  kick(userId: string, deviceId?: string): void {
    for (const connection of this.connections) {
      if (connection.userId !== userId || (deviceId && connection.deviceId !== deviceId)) continue
      this.packet(connection.socket, 13, ++this.lastId, { userId, deviceId: connection.deviceId })
    }
  }

  /** Sends any packet to the user's devices. */
  packetTo(userId: string, cmd: number, body: unknown): void {
    for (const connection of this.connections) {
      if (connection.userId === userId) this.packet(connection.socket, cmd, ++this.lastId, body)
    }
  }

  /** Breaks the connections of a user, as a bad network does. */
  drop(userId: string): void {
    for (const connection of this.connections) if (connection.userId === userId) connection.socket.terminate()
  }

  devices(userId: string): string[] {
    return [...this.connections].filter((one) => one.userId === userId).map(({ deviceId }) => deviceId)
  }

  private receive(connection: Connection, message: string): void {
    const packet = parse(message)
    if (!packet) return this.packet(connection.socket, 10, 0, { message: 'invalid packet' })
    const { cmd, sessionId } = packet
    const body = isRecord(packet.body) ? packet.body : {}
    if (cmd === 2) {
      connection.deviceId = text(body, 'deviceId')
      this.packet(connection.socket, 2, sessionId, {})
    } else if (cmd === 5) {
      const userId = text(body, 'userId')
      if (!this.accounts.loginsOf(userId).length)
        return this.packet(connection.socket, 10, sessionId, { message: 'unknown user' })
      connection.userId = userId
      this.packet(connection.socket, 11, sessionId, { cmd: 5 })
    } else if (cmd === 23) this.acknowledged.add(sessionId)
  }

  private packet(socket: WebSocket, cmd: number, sessionId: number, body: unknown, flags = JSON_BODY): void {
    socket.send(JSON.stringify({ cmd, flags, sessionId, body }))
  }
}

function parse(message: string): { cmd: number; sessionId: number; body: unknown } | undefined {
  try {
    const packet: unknown = JSON.parse(message)
    if (!isRecord(packet) || typeof packet.cmd !== 'number' || typeof packet.sessionId !== 'number') return undefined
    return { cmd: packet.cmd, sessionId: packet.sessionId, body: packet.body }
  } catch {
    return undefined
  }
}
