/** The messages of the push channel: JSON texts with a command, flags, a number and a body. */
import { isRecord } from '../../base/is_record.ts'
import { parseJsonOrText } from '../../base/read_values.ts'

export const JSON_FLAGS = 16
export const ACK_REQUIRED_FLAG = 8

export const PUSH_CMD = { HANDSHAKE: 2, BIND: 5, ERROR: 10, OK: 11, KICK: 13, PUSH: 15, ACK: 23 } as const

export interface DAdozPacket {
  readonly cmd: number
  readonly flags: number
  /** The sender's own count; an acknowledgement carries that of the push. */
  readonly sessionId: number
  readonly body: unknown
}

export const createDAdozPacket = (cmd: number, body: unknown, sessionId: number): DAdozPacket => ({
  cmd,
  flags: JSON_FLAGS,
  sessionId,
  body,
})

/** Undefined for anything that is no packet. */
export function parseDAdozPacket(data: unknown): DAdozPacket | undefined {
  const value = safeJsonParse(data instanceof ArrayBuffer ? new TextDecoder().decode(data) : String(data))
  if (!isRecord(value)) return undefined
  const [cmd, sessionId] = [value.cmd, value.sessionId].map((field) => (field == null ? Number.NaN : Number(field)))
  if (!Number.isFinite(cmd) || !Number.isFinite(sessionId)) return undefined
  return { ...value, cmd, sessionId, flags: Number(value.flags ?? 0), body: value.body } as DAdozPacket
}

/** What the sender meant to say: senders wrap it in `content` or `hello`, often as JSON text. */
export function normalizeDAdozPushContent({ body }: Pick<DAdozPacket, 'body'>): unknown {
  if (typeof body === 'string') return safeJsonParse(body)
  if (!isRecord(body)) return body
  const value = body.content ?? body.hello ?? body
  if (typeof value === 'string') return safeJsonParse(value)
  if (isRecord(value) && typeof value.content === 'string') return { ...value, content: safeJsonParse(value.content) }
  return value
}

/** The address in its normal form; "" for none. Fails for anything but a WebSocket address. */
export function normalizeDAdozWebSocketUrl(text: string): string {
  if (!text.trim()) return ''
  const url = new URL(text.trim())
  if (!/^wss?:$/.test(url.protocol)) throw new Error(`invalid dadoz websocket protocol: ${url.protocol}`)
  return url.href
}

/** What a log may show of a packet: not its content. */
export function summarizePacketForLog({ cmd, sessionId, flags, body }: DAdozPacket) {
  const bodyKind = body == null ? 'empty' : Array.isArray(body) ? 'array' : typeof body
  const bodyLength =
    typeof body === 'string'
      ? body.length
      : bodyKind === 'object' || bodyKind === 'array'
        ? JSON.stringify(body).length
        : 0
  return { cmd, sessionId, flags, bodyKind, bodyLength }
}

const safeJsonParse = (text: string): unknown => (text.trim() ? parseJsonOrText(text) : '')
