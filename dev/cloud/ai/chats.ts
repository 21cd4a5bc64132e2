import { randomUUID } from 'node:crypto'
import {
  type Call,
  type Json,
  numberField,
  recordField,
  Refusal,
  type Routes,
  text,
  textField,
} from '../server/call.ts'
import type { Store, Table } from '../server/store.ts'

/** A command in the words of a question: its name, and unseen marks around its title. */
const MARKED_COMMAND = /\/\S+ \u2064\/[^\u2064]*?([^\u2062/\u2064]*)\u2064/g

export interface CloudChat {
  readonly chatId: string
  readonly name: string
  readonly createTime: number
  readonly updateTime: number
  readonly readFlag: number
  readonly syncTime: string
  /** As they were sent, unknown members included. */
  readonly messages: readonly Json[]
}

export interface ChatWrite {
  readonly userId: string
  /** Without one, or with an unknown one, a new chat begins. */
  readonly chatId?: string
  readonly messages: readonly Json[]
  readonly readFlag?: number
  readonly time?: number
}

/** What is not known of the real service; clients must cope with either. */
export interface ChatBehaviour {
  /** A message whose `sid` the chat already has is added once more instead of replacing it. */
  readonly appendsRepeats?: boolean
  /** Lists and details stay as they are now, whatever is saved or deleted. */
  readonly lags?: boolean
  /** A save is answered without the message's `uid`; the detail has it. */
  readonly omitsUid?: boolean
}

/** The assistant's conversations. */
export class Chats {
  private readonly store: Store
  private readonly chats: Table<CloudChat>
  private appendsRepeats = false
  private omitsUid = false
  private frozen: ReadonlyMap<string, CloudChat[]> | undefined

  constructor(store: Store) {
    this.store = store
    this.chats = store.table('chats')
  }

  behave({ appendsRepeats = false, lags = false, omitsUid = false }: ChatBehaviour): void {
    this.appendsRepeats = appendsRepeats
    this.omitsUid = omitsUid
    this.frozen = lags ? new Map(this.chats.users().map((userId) => [userId, this.chats.all(userId)])) : undefined
  }

  write({ userId, chatId = '', messages, readFlag = 0, time = Date.now() }: ChatWrite): CloudChat {
    const chat = this.chats.get(userId, chatId) ?? {
      chatId: randomUUID().replaceAll('-', ''),
      name: text(messages[0] ?? {}, 'content')
        .replace(MARKED_COMMAND, '$1')
        .slice(0, 30),
      createTime: time,
      messages: [],
    }
    const all = [...chat.messages]
    for (const message of messages) {
      const place = this.appendsRepeats || !message.sid ? -1 : all.findIndex(({ sid }) => sid === message.sid)
      all[place < 0 ? all.length : place] = message
    }
    const syncTime = String(this.store.stamp())
    return this.chats.set(userId, chat.chatId, { ...chat, updateTime: time, readFlag, syncTime, messages: all })
  }

  read(userId: string, chatId: string): CloudChat {
    const chat = this.chats.get(userId, chatId)
    if (!chat) throw new Refusal(500, '对话不存在')
    return chat
  }

  routes(): Routes {
    const visible = ({ userId }: Call) => (this.frozen ? (this.frozen.get(userId) ?? []) : this.chats.all(userId))
    const named = (call: Call) =>
      textField(call, 'chatIds')
        .split(',')
        .flatMap((chatId) => this.chats.get(call.userId, chatId) ?? [])
    return {
      '/tavik-api/cl/chat/saveChat': (call) => {
        const message = recordField(call, 'message')
        const { chatId, syncTime, name } = this.write({
          userId: call.userId,
          chatId: textField(call, 'chatId'),
          messages: [message],
          readFlag: numberField(call, 'readFlag', 1),
        })
        return { chatId, syncTime, name, ...(!this.omitsUid && { uid: message.uid }) }
      },
      '/tavik-api/cl/chat/getEffectiveList': (call) => visible(call).map(({ messages: _messages, ...chat }) => chat),
      '/tavik-api/cl/chat/getChatDetail': (call) => {
        const chat = visible(call).find(({ chatId }) => chatId === textField(call, 'chatId'))
        return chat ? { ...chat, messages: chat.messages.map((message) => ({ praiseStatus: 0, ...message })) } : null
      },
      '/tavik-api/cl/chat/praise': (call) => {
        const chat = this.chats.get(call.userId, textField(call, 'chatId'))
        const chatUid = textField(call, 'chatUid')
        const rated = chat?.messages.findLast(({ sid, uid }) => chatUid && (sid === chatUid || uid === chatUid))
        if (!chat || !rated) throw new Refusal(500, '消息不存在')
        const rating = { praiseStatus: numberField(call, 'status', 0), feedback: textField(call, 'feedback') }
        const messages = chat.messages.map((one) => (one === rated ? { ...one, ...rating } : one))
        this.chats.set(call.userId, chat.chatId, { ...chat, messages })
      },
      '/tavik-api/cl/chat/updateReadFlag': (call) => {
        const readFlag = numberField(call, 'readFlag', 1)
        for (const chat of named(call)) this.chats.set(call.userId, chat.chatId, { ...chat, readFlag })
      },
      '/tavik-api/cl/chat/delChat': (call) => {
        for (const { chatId } of named(call)) this.chats.delete(call.userId, chatId)
      },
    }
  }
}
