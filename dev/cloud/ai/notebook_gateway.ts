/*
 * Keeps one socket for each linked user and uses it to tell the desktop about chats. Questions
 * come from two sides: a call to ask stores one and announces it, while a Question frame from the
 * desktop is echoed back to it. Frames from the desktop and the closing of its link are noted per
 * user for later reading. Methods called without a user fall back on the linked one and throw a
 * Refusal when nobody is linked.
 */
import { randomUUID } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import type { WebSocket } from 'ws'
import { KICKED_CODE, MentraWsMessageType, readWsMessage } from '../../../src/base/assistant/notebook_link.ts'
import type { Json, Routes } from '../server/call.ts'
import { Refusal } from '../server/call.ts'
import { isSignedWell } from '../server/signature.ts'
import type { Store, Table } from '../server/store.ts'
import type { Chats, CloudChat } from './chats.ts'

export const NOTEBOOK_GATEWAY_PATH = '/vidi-gateway/cl/messages'

type FrameType = keyof typeof MentraWsMessageType

export interface LinkFrame {
  readonly time: number
  /** "Closed" when the desktop has closed the link. */
  readonly type: FrameType | 'Closed'
  readonly chatId: string
  /** Of a closed link. */
  readonly code?: number
  readonly reason?: string
}

export interface NotebookAsk {
  /** Left out, whoever is linked. */
  readonly userId?: string
  readonly text: string
  /** Left out, a new chat. */
  readonly chatId?: string
  readonly model?: string
}

/** The gateway at which the desktop meets the notebook, and a notebook to go with it. */
export class NotebookGateway {
  private readonly chats: Chats
  private readonly notebooks: Table<Json>
  /** One desktop for each user: the next puts it offline. */
  private readonly desktops = new Map<string, WebSocket>()
  /**
   * Kept apart from the sockets, so a user's frames can still be read after the link has closed.
   */
  private readonly frames = new Map<string, LinkFrame[]>()

  constructor(chats: Chats, store: Store) {
    this.chats = chats
    this.notebooks = store.table('notebooks')
  }

  /**
   * An unsigned or nameless connection is closed with 4003 before it can displace an earlier
   * desktop.
   */
  connect(socket: WebSocket, request: IncomingMessage): void {
    const fields = new URL(request.url ?? '/', 'http://gateway').searchParams
    const userId = fields.get('userId') ?? ''
    if (!userId || !isSignedWell(fields, 'post')) return socket.close(4003, 'bad signature')
    const earlier = this.desktops.get(userId)
    this.desktops.set(userId, socket)
    if (earlier) this.send(earlier, { code: String(KICKED_CODE), message: '已在其他电脑连接' })
    socket.on('error', () => socket.terminate())
    socket.on('close', (code, reason) => {
      // A displaced desktop closes after its successor has been registered. Without this
      // comparison its late close event would unlink the new one.
      if (this.desktops.get(userId) === socket) this.desktops.delete(userId)
      this.note(userId, { type: 'Closed', chatId: '', code, reason: String(reason) })
    })
    socket.on('message', (data) => {
      const { type, chatId } = readWsMessage(JSON.parse(String(data as Buffer)))
      // Looks the name up by its value, since the frame carries the code and the log keeps the
      // name.
      const [name] = Object.entries(MentraWsMessageType).find(([, value]) => value === type) ?? []
      this.note(userId, { type: name as FrameType, chatId })
      // The notebook opens the chat, and says so as if it had asked itself.
      if (type === MentraWsMessageType.Question) this.tell(userId, 'Question', chatId)
    })
  }

  /**
   * An arrow property keeps its `this` when it is passed on as a callback.
   */
  isLinked = (userId: string): boolean => this.desktops.has(userId)

  /** Stores the question and announces it. */
  ask({ userId = this.linkedUser(), text, chatId, model }: NotebookAsk): CloudChat {
    const [uid, time] = [randomUUID(), Date.now()]
    const question = { role: 'user', content: text, uid, sid: `notebook-${uid}`, model, createTime: time }
    // Written before it is announced, so the chat is there when the desktop reacts. For a new
    // chat, the id to announce is known only from the result.
    const chat = this.chats.write({ userId, chatId, messages: [question], readFlag: 1 })
    this.tell(userId, 'Question', chat.chatId)
    return chat
  }

  /**
   * Does nothing when the user has no linked desktop.
   */
  tell(userId: string, type: FrameType, chatId: string): void {
    const code = MentraWsMessageType[type]
    const socket = this.desktops.get(userId)
    if (socket) this.send(socket, { code: '0', type: code, data: { chatId }, status: '2', message: '' })
  }

  putOffline(userId = this.linkedUser()): void {
    const socket = this.desktops.get(userId)
    // Unlinked at once, without waiting for the socket to close; tell finds no desktop from here
    // on.
    this.desktops.delete(userId)
    if (socket) this.send(socket, { code: String(KICKED_CODE), message: '已下线' })
  }

  /** As a bad network does. */
  drop(userId = this.linkedUser()): void {
    // The entry goes when the close event arrives, so isLinked can still be true right after this
    // call.
    this.desktops.get(userId)?.terminate()
  }

  /** What came from the desktop, oldest first. */
  received(userId = this.linkedUser()): LinkFrame[] {
    return this.frames.get(userId) ?? []
  }

  linkedUser(): string {
    // A Map keeps insertion order, so with several users linked this is the one who has been in
    // the map longest.
    const [userId] = this.desktops.keys()
    if (!userId) throw new Refusal(500, '没有电脑连接墨屏本')
    return userId
  }

  routes(): Routes {
    return {
      '/tavik-api/cl/chat/checkWsNeedEnable': ({ userId }) => this.notebooks.all(userId).length > 0,
    }
  }

  private send(socket: WebSocket, frame: object): void {
    socket.send(JSON.stringify(frame))
  }

  private note(userId: string, frame: Omit<LinkFrame, 'time'>): void {
    // Keeps the latest 1000 frames. Each note builds a new array, so a list returned by received
    // does not grow afterwards.
    this.frames.set(userId, [...(this.frames.get(userId) ?? []), { time: Date.now(), ...frame }].slice(-1000))
  }
}
