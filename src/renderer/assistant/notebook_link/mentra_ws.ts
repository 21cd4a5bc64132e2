/** The one socket over which this window and the notebook announce questions, answers and stops to each other. */
import {
  KICKED_CODE,
  MentraWsHeartbeat,
  type MentraWsMessage,
  type ReadWsMessage,
  readWsMessage,
} from '../../../base/assistant/notebook_link.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { parseJsonOrText } from '../../../base/read_values.ts'
import { readOfficeBookConnectionEnabled } from '../../shared/mentra_office_book_connection_setting.ts'
import { buildMentraWsUrl, type MentraWsIdentity } from './mentra_ws_url.ts'

export type MentraWsStatus = 'idle' | 'connecting' | 'open' | 'error' | 'closed' | 'kicked'

/** Why the link is closed, as the gateway is told. */
export const MentraWsCloseCode = {
  disconnect: [1000, 'mentra ws disconnect'],
  networkOffline: [1000, 'network offline'],
  noDevice: [1000, 'no available Quillet device'],
  checkFailed: [1000, 'check Quillet device failed'],
  autostartStop: [1000, 'mentra office book ws autostart stop'],
  logout: [1000, 'mentra logout'],
  featureOff: [4001, 'mentra vidi feature disabled'],
  switchedOff: [4002, 'office book connection disabled'],
  kicked: [4007, 'remote device kicked offline'],
} as const

type MessageListener = (message: ReadWsMessage, event: MessageEvent) => void
type StatusListener = (status: MentraWsStatus) => void
type Close = readonly [code: number, reason: string]

const MAX_PENDING_MESSAGES = 80
const HEARTBEAT_INTERVAL_MS = 30_000
const RECONNECT_INTERVAL_MS = 5000
const CONNECT_TIMEOUT_MS = 5000

interface MentraWsPorts {
  readonly buildUrl: (identity: MentraWsIdentity) => string
  readonly openSocket: (url: string) => WebSocket
  /** Asked before each use: another window may have switched the link off. */
  readonly isSwitchedOn: () => boolean
  readonly log: (level: 'info' | 'warn', event: string, details: object) => void
}

const PAGE: MentraWsPorts = {
  buildUrl: buildMentraWsUrl,
  openSocket: (url) => new WebSocket(url),
  isSwitchedOn: readOfficeBookConnectionEnabled,
  log: (level, event, details) => shell.logger[level](`[mentra][ws] ${event} ${JSON.stringify(details)}`),
}

/** Decides nothing about chats. No operation throws. */
export class MentraWsClient {
  private readonly ports: MentraWsPorts
  private socket: WebSocket | undefined
  private status: MentraWsStatus = 'idle'
  private readonly messageListeners = new Set<MessageListener>()
  private readonly statusListeners = new Set<StatusListener>()
  private lastConnectInput: MentraWsIdentity | undefined
  private pendingMessages: string[] = []
  private heartbeatTimer: ReturnType<typeof setInterval> | undefined
  private reconnectTimer: ReturnType<typeof setTimeout> | undefined
  private connectTimeoutTimer: ReturnType<typeof setTimeout> | undefined
  /** No connection of its own accord until the next accepted `connect`. */
  private manualDisconnect = false
  private remoteKickedOffline = false
  private featureEnabled = true

  constructor(ports: Partial<MentraWsPorts> = {}) {
    this.ports = { ...PAGE, ...ports }
  }

  getStatus(): MentraWsStatus {
    return this.status
  }

  isRemoteKickedOffline(): boolean {
    return this.remoteKickedOffline
  }

  onMessage(listener: MessageListener): () => void {
    this.messageListeners.add(listener)
    return () => this.messageListeners.delete(listener)
  }

  onStatus(listener: StatusListener): () => void {
    this.statusListeners.add(listener)
    return () => this.statusListeners.delete(listener)
  }

  /** True when there is a socket by now. Only `force` brings a link back that the gateway has put offline. */
  connect({ userId, sn }: MentraWsIdentity, { force = false } = {}): boolean {
    const refusal = this.refusal()
    if (refusal) return this.refuse(refusal)
    if ((this.remoteKickedOffline && !force) || !userId.trim()) return false
    this.remoteKickedOffline = false
    this.manualDisconnect = false
    const input = { userId: userId.trim(), sn: sn.trim() }
    this.lastConnectInput = input
    if (this.isConnected()) {
      if (this.socket?.readyState === WebSocket.OPEN) this.startWork()
      return true
    }
    try {
      const url = this.ports.buildUrl(input)
      this.ports.log('info', 'connect-start', { url: withoutQuery(url) })
      this.follow(this.ports.openSocket(url))
      return true
    } catch (error) {
      this.setStatus('error')
      this.ports.log('warn', 'connect-create-failed', { errorMessage: errorMessage(error) })
      this.scheduleReconnect()
      return false
    }
  }

  /** Whether the message went out or will. Without a connection it waits for the next one. */
  send(message: MentraWsMessage): boolean {
    const refusal = this.refusal() ?? (this.remoteKickedOffline && 'remote-kicked-offline')
    if (refusal) return this.refuse(refusal, message)
    const text = JSON.stringify(message)
    const { socket } = this
    if (socket?.readyState === WebSocket.OPEN) return this.transmit(socket, [text]) || !!this.lastConnectInput
    this.enqueueMessage(text)
    this.ports.log('info', 'send-queued', { ...summaryOf(message), pendingCount: this.pendingMessages.length })
    if (socket?.readyState === WebSocket.CONNECTING) return true
    if (!this.lastConnectInput) return false
    if (socket) this.markSocketFailed(socket, 'closed')
    this.connect(this.lastConnectInput)
    return true
  }

  /** Nothing connects by itself afterwards. What waits to be sent is dropped unless `keepsPending` is set. */
  disconnect(
    code: number = MentraWsCloseCode.disconnect[0],
    reason: string = MentraWsCloseCode.disconnect[1],
    { keepsPending = false } = {},
  ): void {
    this.manualDisconnect = true
    if (!keepsPending) this.pendingMessages = []
    this.release([code, reason])
    this.setStatus('closed')
  }

  setFeatureEnabled(enabled: boolean): void {
    this.featureEnabled = enabled
    if (enabled) return
    this.disconnect(...MentraWsCloseCode.featureOff)
    this.lastConnectInput = undefined
  }

  private refusal(): string | undefined {
    if (!this.featureEnabled) return 'feature-disabled'
    return this.ports.isSwitchedOn() ? undefined : 'office-book-connection-disabled'
  }

  private refuse(reason: string, message?: MentraWsMessage): false {
    this.ports.log('warn', 'send-failed', { reason, ...(message && summaryOf(message)) })
    return false
  }

  private isConnected(): boolean {
    const state = this.socket?.readyState
    return state === WebSocket.OPEN || state === WebSocket.CONNECTING
  }

  private follow(socket: WebSocket): void {
    const isCurrent = () => this.socket === socket
    this.socket = socket
    this.setStatus('connecting')
    clearTimeout(this.connectTimeoutTimer)
    this.connectTimeoutTimer = setTimeout(() => {
      if (isCurrent() && socket.readyState === WebSocket.CONNECTING) this.markSocketFailed(socket)
    }, CONNECT_TIMEOUT_MS)
    socket.addEventListener('open', () => {
      if (!isCurrent()) return
      clearTimeout(this.connectTimeoutTimer)
      this.clearReconnectTimer()
      this.setStatus('open')
      this.startWork()
    })
    socket.addEventListener('message', (event: MessageEvent) => this.receive(socket, event))
    socket.addEventListener('error', () => {
      if (!isCurrent()) return
      this.ports.log('warn', 'connect-error', {})
      this.markSocketFailed(socket)
    })
    socket.addEventListener('close', ({ code, reason, wasClean }) => {
      this.ports.log(wasClean ? 'info' : 'warn', 'connect-close', { closeCode: code, closeReason: reason, wasClean })
      // The late end of a socket that was replaced or put offline says nothing about the link.
      if ((this.socket && !isCurrent()) || this.remoteKickedOffline) return
      this.release()
      this.setStatus('closed')
      this.scheduleReconnect()
    })
  }

  private receive(socket: WebSocket, event: MessageEvent): void {
    const text = typeof event.data === 'string' ? event.data.trim() : ''
    const message = readWsMessage(parseJsonOrText(text))
    this.ports.log('info', 'receive', { ...summaryOf(message), rawLength: text.length })
    if (message.code === KICKED_CODE) {
      if (this.socket === socket) this.disconnectByRemoteKick()
      return
    }
    for (const listener of this.messageListeners) guarded(() => listener(message, event))
  }

  private disconnectByRemoteKick(): void {
    this.remoteKickedOffline = true
    this.manualDisconnect = true
    this.pendingMessages = []
    this.release(MentraWsCloseCode.kicked)
    this.setStatus('kicked')
  }

  /** Sends what waits, and keeps the link alive from now on. */
  private startWork(): void {
    this.flushPendingMessages()
    clearInterval(this.heartbeatTimer)
    if (this.socket) this.heartbeatTimer = setInterval(() => this.sendHeartbeat(), HEARTBEAT_INTERVAL_MS)
  }

  private sendHeartbeat(): void {
    if (this.refusal()) return this.disconnect(...MentraWsCloseCode.switchedOff)
    const { socket } = this
    if (socket?.readyState !== WebSocket.OPEN) return
    try {
      socket.send(JSON.stringify(MentraWsHeartbeat))
    } catch {
      this.markSocketFailed(socket)
    }
  }

  private flushPendingMessages(): void {
    if (this.refusal()) return this.disconnect(...MentraWsCloseCode.switchedOff)
    const { socket, pendingMessages } = this
    if (socket?.readyState !== WebSocket.OPEN) return
    this.pendingMessages = []
    this.transmit(socket, pendingMessages)
  }

  /** Sends in order; from the first that fails on, they wait for the next socket. */
  private transmit(socket: WebSocket, texts: readonly string[]): boolean {
    for (const [place, text] of texts.entries()) {
      try {
        socket.send(text)
        this.ports.log('info', 'send', {
          ...summaryOf(readWsMessage(parseJsonOrText(text))),
          messageLength: text.length,
        })
      } catch (error) {
        this.pendingMessages = [...texts.slice(place), ...this.pendingMessages].slice(-MAX_PENDING_MESSAGES)
        this.ports.log('warn', 'send-failed', { errorMessage: errorMessage(error) })
        this.markSocketFailed(socket)
        return false
      }
    }
    return true
  }

  private enqueueMessage(text: string): void {
    this.pendingMessages = [...this.pendingMessages, text].slice(-MAX_PENDING_MESSAGES)
  }

  private markSocketFailed(socket: WebSocket, status: MentraWsStatus = 'error'): void {
    if (this.socket !== socket) return
    this.release(MentraWsCloseCode.disconnect)
    this.setStatus(status)
    this.scheduleReconnect()
  }

  /** Lets go of the current socket with its timers; with a reason, closes it too. */
  private release(close?: Close): void {
    const { socket } = this
    this.socket = undefined
    clearTimeout(this.connectTimeoutTimer)
    clearInterval(this.heartbeatTimer)
    if (this.manualDisconnect) this.clearReconnectTimer()
    if (socket && close) guarded(() => socket.close(...close))
  }

  private scheduleReconnect(): void {
    const mayReconnect = () =>
      !this.refusal() && !this.manualDisconnect && this.lastConnectInput && !this.isConnected()
        ? this.lastConnectInput
        : undefined
    if (!mayReconnect() || this.reconnectTimer !== undefined) return
    this.reconnectTimer = setTimeout(() => {
      this.reconnectTimer = undefined
      const input = mayReconnect()
      if (input) this.connect(input)
    }, RECONNECT_INTERVAL_MS)
  }

  private clearReconnectTimer(): void {
    clearTimeout(this.reconnectTimer)
    this.reconnectTimer = undefined
  }

  private setStatus(status: MentraWsStatus): void {
    this.status = status
    for (const listener of this.statusListeners) guarded(() => listener(status))
  }
}

/** This window's link. */
export const mentraWs = new MentraWsClient()

/** Signature and identity stay out of the log, and so do message texts. */
const withoutQuery = (url: string): string => url.split('?')[0] ?? ''
const summaryOf = ({ type, ...message }: ReadWsMessage | MentraWsMessage) => ({
  type,
  chatId: 'chatId' in message ? message.chatId : 'data' in message ? message.data?.chatId : undefined,
})

/** For what must not end the link's own work: listeners, and sockets that are closed already. */
function guarded(act: () => void): void {
  try {
    act()
  } catch (error) {
    console.error('[mentra][ws] a listener failed', error)
  }
}
