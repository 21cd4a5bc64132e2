import { platform, release } from 'node:os'
import config from '../../base/config.ts'
import { errorMessage } from '../../base/error_message.ts'
import { isRecord } from '../../base/is_record.ts'
import { logger } from '../../base/node/logger.ts'
import type { DAdozStatusRecord } from '../../base/page_records.ts'
import { machineId } from '../account/machine_id.ts'
import { clientVersion } from '../program_files.ts'
import {
  ACK_REQUIRED_FLAG,
  type DAdozPacket,
  PUSH_CMD,
  createDAdozPacket,
  normalizeDAdozPushContent,
  normalizeDAdozWebSocketUrl,
  parseDAdozPacket,
  summarizePacketForLog,
} from './push_packets.ts'

const DEFAULT_RECONNECT_DELAY_MS = 5000
const CLOSE_NORMAL = 1000
const CLOSE_KICKED = 4007

export interface PushMessage {
  readonly messageId: number
  readonly content: unknown
  readonly rawPacket: DAdozPacket
  readonly receivedAt: number
}

interface PushOptions {
  readonly dispatchMessage: (message: PushMessage) => void
  readonly receiveBaseUrl?: string
  readonly reconnectDelayMs?: number
  readonly deviceId?: string
}

/** Hears from the cloud what happens on the user's other devices, for as long as somebody is signed in. */
export class DAdozClientManager {
  private socket: WebSocket | undefined
  private status: DAdozStatusRecord['status'] = 'idle'
  private userId = ''
  private bound = false
  private seq = 1
  private lastError = ''
  /** Stopped or kicked: nothing connects again by itself. */
  private manualStop = false
  private reconnectTimer: NodeJS.Timeout | undefined
  private readonly deviceId: string
  private readonly options: PushOptions

  constructor(options: PushOptions) {
    this.options = options
    this.deviceId = options.deviceId ?? resolveDeviceId()
  }

  getStatus(): DAdozStatusRecord {
    const { status, userId, deviceId, bound, lastError } = this
    return { status, userId, deviceId, bound, ...(lastError && { lastError }) }
  }

  /** Nothing changes while the same user is connected, or about to be. */
  start(user: string): DAdozStatusRecord {
    const userId = user.trim()
    if (!userId) return this.fail('missing userId')
    if (userId === this.userId && this.socket && this.socket.readyState <= WebSocket.OPEN) return this.getStatus()
    if (this.userId && userId !== this.userId) this.stop('switch user')
    this.userId = userId
    return this.begin()
  }

  reconnect(): DAdozStatusRecord {
    if (!this.userId) return this.fail('missing login user')
    this.stop('manual reconnect', false)
    return this.begin()
  }

  stop(reason = 'manual stop', clearUser = true): void {
    this.goOffline(CLOSE_NORMAL, reason)
    if (clearUser) this.userId = ''
    this.status = 'closed'
  }

  private begin(): DAdozStatusRecord {
    this.manualStop = false
    this.bound = false
    this.lastError = ''
    this.connect()
    return this.getStatus()
  }

  private connect(): void {
    clearTimeout(this.reconnectTimer)
    this.reconnectTimer = undefined
    let url: string
    try {
      url = normalizeDAdozWebSocketUrl(this.options.receiveBaseUrl ?? config.URL_DADOZ.receiveBaseUrl)
    } catch (error) {
      logger.warn('[dadoz] DAdoz 地址解析失败', error)
      this.fail(errorMessage(error))
      return
    }
    if (!url) return void this.fail('missing dadoz receive url')
    try {
      this.socket = new WebSocket(url)
    } catch (error) {
      logger.warn('[dadoz] connect failed', error)
      this.fail(errorMessage(error))
      return this.scheduleReconnect()
    }
    this.status = 'connecting'
    this.attachSocketEvents(this.socket)
    logger.info('[dadoz] connect-start', url, this.userId, this.deviceId)
  }

  private attachSocketEvents(socket: WebSocket): void {
    const isCurrent = () => this.socket === socket
    socket.binaryType = 'arraybuffer'
    socket.addEventListener('open', () => {
      if (!isCurrent()) return
      this.status = 'open'
      const body = {
        deviceId: this.deviceId,
        osName: platform(),
        osVersion: release(),
        clientVersion: clientVersion(),
      }
      this.sendPacket(createDAdozPacket(PUSH_CMD.HANDSHAKE, body, this.seq++))
    })
    socket.addEventListener('message', ({ data }) => {
      if (isCurrent()) this.handleRawMessage(data)
    })
    socket.addEventListener('error', (event) => {
      if (!isCurrent()) return
      this.fail(('message' in event && String(event.message)) || 'dadoz websocket error')
      logger.warn('[dadoz] error', this.lastError)
    })
    socket.addEventListener('close', ({ code, reason }) => {
      if (isCurrent()) {
        this.socket = undefined
        this.bound = false
        this.status = 'closed'
        this.scheduleReconnect()
      }
      logger.info('[dadoz] close', { code, reason, status: this.status })
    })
  }

  private handleRawMessage(data: unknown): void {
    const packet = parseDAdozPacket(data)
    if (!packet) return logger.warn('[dadoz] receive invalid packet')
    const { cmd, body, sessionId } = packet
    logger.info('[dadoz] receive', { ...summarizePacketForLog(packet), status: this.status })
    switch (cmd) {
      case PUSH_CMD.HANDSHAKE:
        return this.sendPacket(createDAdozPacket(PUSH_CMD.BIND, { userId: this.userId }, this.seq++))
      case PUSH_CMD.OK:
        if (!isRecord(body) || Number(body.cmd) !== PUSH_CMD.BIND) return
        this.bound = true
        this.status = 'bound'
        return
      case PUSH_CMD.ERROR:
        this.fail('dadoz error packet')
        return logger.warn('[dadoz] error-packet', sessionId, body)
      case PUSH_CMD.KICK:
        return this.handleKick(body)
      case PUSH_CMD.PUSH:
        return this.handlePush(packet)
    }
  }

  /** Only this user on this device is meant; then it stays offline until the next login. */
  private handleKick(body: unknown): void {
    const { userId, deviceId } = isRecord(body) ? body : {}
    if (trimmedId(userId) !== this.userId || trimmedId(deviceId) !== this.deviceId) return
    this.goOffline(CLOSE_KICKED, 'dadoz kicked')
    this.status = 'kicked'
  }

  private handlePush(packet: DAdozPacket): void {
    const { flags, sessionId } = packet
    if (flags & ACK_REQUIRED_FLAG) this.sendPacket(createDAdozPacket(PUSH_CMD.ACK, null, sessionId))
    const content = normalizeDAdozPushContent(packet)
    // without its content, which may name the user's files
    logger.info('[dadoz] push-message', sessionId)
    this.options.dispatchMessage({ messageId: sessionId, content, rawPacket: packet, receivedAt: Date.now() })
  }

  private sendPacket(packet: DAdozPacket): void {
    if (this.socket?.readyState !== WebSocket.OPEN) return
    this.socket.send(JSON.stringify(packet))
    logger.info('[dadoz] send', summarizePacketForLog(packet))
  }

  private scheduleReconnect(): void {
    if (this.manualStop || !this.userId) return
    this.reconnectTimer ??= setTimeout(
      () => this.connect(),
      this.options.reconnectDelayMs ?? DEFAULT_RECONNECT_DELAY_MS,
    )
  }

  private goOffline(code: number, reason: string): void {
    const { socket } = this
    this.manualStop = true
    this.bound = false
    clearTimeout(this.reconnectTimer)
    this.reconnectTimer = undefined
    this.socket = undefined
    socket?.close(code, reason)
  }

  private fail(error: string): DAdozStatusRecord {
    this.lastError = error
    this.status = 'error'
    return this.getStatus()
  }
}

const trimmedId = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''
function resolveDeviceId(): string {
  const prefix = `gad-tn-${platform()}-`
  try {
    return prefix + machineId().slice(0, 32)
  } catch (error) {
    logger.warn('[dadoz] 获取机器标识失败，使用临时进程标识兜底', error)
    return prefix + process.pid
  }
}
