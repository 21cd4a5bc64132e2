import { LOCAL_ACTION_DEFAULT, LOCAL_ACTION_UPDATE, localActionOf } from '../../../base/assistant/chat_store.ts'
import { sentMessageIds } from '../../../base/assistant/sent_messages.ts'
import { KeyedQueue } from '../../../base/async.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { normalizeChatAttachments } from './chat_attachments.ts'
import type { ChatList } from './chat_list.ts'
import { ChatMarks } from './chat_marks.ts'
import {
  type ChatMessageRecord,
  asInCloud,
  normalizeChatMessages,
  shapeChatDetail,
  syncTimeOf,
  toChatSessionSummary,
} from './chat_messages.ts'
import type { ChatStorePorts } from './chat_ports.ts'
import { createId, firstText, isLocalChatId } from './loose_values.ts'
import { mergeChatMessages, orderByUid } from './merge_messages.ts'
import { UnansweredQuestions } from './unanswered_questions.ts'

export interface ChatDetail {
  readonly chatId: string
  readonly name: string
  readonly createTime: number
  readonly updateTime: number
  readonly messages: readonly ChatMessageRecord[]
}

interface ChatSave {
  /** Absent for a new chat. */
  readonly chatId?: string
  readonly message: Partial<ChatMessageRecord>
  readonly readFlag?: boolean
  /** The cloud gets it with the next message of its chat, or when it is saved again. */
  readonly onlyHere?: boolean
}

/** A message as it is to be, with its chat. */
export interface MessageChange extends Partial<ChatMessageRecord> {
  readonly chatId: string
  readonly sid: string
}

interface SavedChat {
  /** Whether the cloud has the message. */
  readonly success: boolean
  /** The chat's id from now on: the cloud's as soon as it has given one. */
  readonly chatId: string
  readonly syncTime?: string
  readonly name?: string
}

/** The messages of the chats: in the core's store, and in the cloud whenever that takes them. No operation fails. */
export class ChatStore {
  private readonly ports: ChatStorePorts
  private readonly list: ChatList
  private readonly marks: ChatMarks
  private readonly unanswered: UnansweredQuestions
  /** Changes of one chat here follow each other, and wait for nothing but the core. */
  private readonly changes = new KeyedQueue()
  /** So do its calls to the cloud, each until its answer is stored: no load writes an older copy over a save. */
  private readonly cloudCalls = new KeyedQueue()
  /** Of each message that was changed here: the cloud's answer confirms only what the cloud has got. */
  private readonly versions = new Map<string, number>()
  private readonly replacedIds = new Map<string, string>()
  /** Messages that the cloud is known to have. */
  private readonly inCloud = new Set<string>()

  constructor(ports: ChatStorePorts, list: ChatList) {
    this.ports = ports
    this.list = list
    this.marks = new ChatMarks(ports)
    this.unanswered = new UnansweredQuestions(ports)
  }

  getChatSyncTime(chatId: string): string {
    return this.marks.syncTime(chatId.trim())
  }

  /** The id that a chat has now. */
  currentId(chatId: string): string {
    const next = this.replacedIds.get(chatId)
    return next ? this.currentId(next) : chatId
  }

  /** Stores the message here first, marked as unsent, and takes the mark off when the cloud has it. */
  async saveChatMessage({ chatId: given, message: raw, readFlag = true, onlyHere }: ChatSave): Promise<SavedChat> {
    const [message] = normalizeChatMessages([{ sid: createId(), ...raw, localAction: LOCAL_ACTION_UPDATE }], '')
    if (!message || !this.ports.userId()) return { success: false, chatId: given ?? '' }
    const firstId = given || createId()
    const version = this.countChange(message.sid)
    await this.inTurn(this.changes, firstId, async (chatId) => {
      if (this.list.isDeleted(chatId)) return
      await this.list.changeChat(chatId, () => this.ports.saveMessage({ chatId, message }))
    })
    if (onlyHere) return { success: false, chatId: this.currentId(firstId) }
    return this.inTurn(this.cloudCalls, firstId, (chatId) => this.send(chatId, message, readFlag, version))
  }

  /** Answers that the cloud has not taken, after a sync of the list: no message may follow that takes them along. */
  async sendWaitingAnswers(): Promise<void> {
    for (const { chatId: listed, readFlag } of this.list.unsent) {
      await this.inTurn(this.cloudCalls, listed, async (chatId) => {
        const versions = new Map(this.versions)
        const messages = (await this.loadLocalDetail(chatId))?.messages ?? []
        if (!(await this.knowsUnsent(chatId, messages))) return
        const answer = messages.filter(this.isUnsent).findLast(({ role }) => role === 'assistant')
        if (answer) await this.send(chatId, answer, readFlag, versions.get(answer.sid))
      })
    }
  }

  /** The cloud's copy with what only this computer has; the local copy when the cloud gives none. */
  loadChatDetail(chatId: string): Promise<ChatDetail | undefined> {
    return this.inTurn(this.cloudCalls, chatId.trim(), async (id) => {
      if (!id || this.list.isDeleted(id)) return undefined
      const isInCloud = this.ports.isOnline() && !isLocalChatId(id)
      return (isInCloud ? await this.pullDetail(id) : undefined) ?? this.loadLocalDetail(id)
    })
  }

  async loadLocalDetail(chatId: string): Promise<ChatDetail | undefined> {
    const detail = await this.ports.local('/get-detail', { chatId: this.currentId(chatId) })
    if (!detail) return undefined
    const { name, createTime, updateTime } = detail
    const messages = orderByUid(normalizeChatMessages(detail.messages, chatId))
    return { chatId: detail.chatId, name, createTime, updateTime, messages }
  }

  /** Only on this computer: the cloud has no call for it. False when it has to be tried again. */
  updateMessageAttachments({ chatId, ...message }: MessageChange): Promise<boolean> {
    this.countChange(message.sid)
    return this.inTurn(this.changes, chatId, async (id) => {
      if (this.list.isDeleted(id)) return true
      const { sid, attachments } = message
      const change = { attachments: normalizeChatAttachments(attachments), messageLocalAction: LOCAL_ACTION_UPDATE }
      const isFound = await this.ports.local('/update-message-attachments', { chatId: id, sid, ...change })
      if (isFound !== false) return isFound === true
      // The chat was never stored here, as when the disk was full.
      const [whole] = normalizeChatMessages([{ ...message, localAction: LOCAL_ACTION_UPDATE }], id)
      if (!whole) return true
      const save = () => this.ports.saveMessage({ chatId: id, message: whole })
      return (await this.list.changeChat(id, save)) === true
    })
  }

  private inTurn<T>(queue: KeyedQueue, chatId: string, task: (chatId: string) => Promise<T>): Promise<T> {
    const id = this.currentId(chatId)
    return queue.run(id, () => (this.currentId(id) === id ? task(id) : this.inTurn(queue, id, task)))
  }

  private countChange(sid: string): number {
    const version = (this.versions.get(sid) ?? 0) + 1
    this.versions.set(sid, version)
    return version
  }

  private readonly isUnsent = ({ sid, localAction }: ChatMessageRecord): boolean =>
    localAction === LOCAL_ACTION_UPDATE && !this.inCloud.has(sid)

  /**
   * An answer whose note draft was edited here is marked too. Sent again, it would lose its rating, and its chat become the
   * newest. False when the cloud does not say what it has.
   */
  private async knowsUnsent(chatId: string, messages: readonly ChatMessageRecord[]): Promise<boolean> {
    if (isLocalChatId(chatId) || !messages.some(this.isUnsent)) return true
    const sent = await sentMessageIds(this.ports.cloud, chatId)
    for (const sid of sent ?? []) this.inCloud.add(sid)
    return !!sent
  }

  /** The message, and before it those that the cloud has not taken. */
  private async send(
    chatId: string,
    message: ChatMessageRecord,
    readFlag: boolean,
    version: number | undefined,
  ): Promise<SavedChat> {
    if (this.list.isDeleted(chatId)) return { success: false, chatId }
    const versions = new Map(this.versions)
    const isNew = isLocalChatId(chatId)
    const here = (await this.loadLocalDetail(chatId))?.messages ?? []
    const place = here.findIndex(({ sid }) => sid === message.sid)
    const earlier = place < 0 ? here : here.slice(0, place)
    let result: SavedChat = { success: false, chatId }
    await this.knowsUnsent(chatId, earlier)
    for (const one of isNew ? earlier : earlier.filter(this.isUnsent)) {
      result = await this.upload(result.chatId, one, readFlag, versions.get(one.sid))
      if (result.success) continue
      if (isNew) return result
      break // one that the cloud never takes does not hold up the others
    }
    result = await this.upload(result.chatId, message, readFlag, version)
    // The cloud begins a chat anew that was deleted elsewhere: with this answer, and so with its question.
    if (result.chatId !== chatId && !isLocalChatId(chatId) && message.role === 'assistant') {
      const moved = (await this.loadLocalDetail(result.chatId))?.messages ?? []
      const question = moved.find(({ role, uid }) => role === 'user' && uid === message.uid)
      if (question) {
        const unsent = { ...question, localAction: LOCAL_ACTION_UPDATE }
        const { chatId: newId } = result
        this.inCloud.delete(question.sid) // only the deleted chat had it
        await this.changes.run(newId, () => this.ports.saveMessage({ chatId: newId, message: unsent }))
        await this.upload(newId, unsent, readFlag, this.versions.get(question.sid))
      }
    }
    return result
  }

  private async upload(
    chatId: string,
    message: ChatMessageRecord,
    readFlag: boolean,
    version: number | undefined,
  ): Promise<SavedChat> {
    const { code, role, uid, contentType, reference, attachments, sid, model, createTime } = message
    const sent = { code, role, uid, contentType, reference, attachments, sid, model, createTime, ...asInCloud(message) }
    const isNew = isLocalChatId(chatId)
    const found = isNew ? await this.unanswered.findChat(sid) : ''
    if (found === undefined) return { success: false, chatId }
    if (isNew) this.unanswered.sending(sid)
    const answer = found
      ? { code: 200, message: '', data: { chatId: found } }
      : await this.ports.cloud('saveChat', {
          ...(!isNew && { chatId }),
          message: JSON.stringify(sent),
          syncTime: this.marks.syncTime(chatId),
          readFlag: Number(readFlag),
        })
    const data = fieldsOf(answer.data)
    const chat = fieldsOf(data.chat)
    const ids = [data.chatId, data.chat_id, data.chatid, data.id, chat.chatId, chat.chat_id, chat.id, answer.data]
    const savedId = firstText(...ids, chatId)
    if (answer.code !== 200 || isLocalChatId(savedId)) {
      this.ports.warn('save-chat-failed', { chatId, code: answer.code, message: answer.message })
      return { success: false, chatId }
    }
    this.unanswered.answered(sid)
    this.inCloud.add(sid)
    const syncTime = syncTimeOf(data) || undefined
    const name = firstText(data.name, data.title, chat.name, chat.title) || undefined
    this.marks.setSyncTimes([[savedId, syncTime ?? '']])
    const confirm = async () => {
      if (savedId !== chatId) await this.moveChat(chatId, savedId, message.uid, name)
      const confirmed = { ...message, localAction: LOCAL_ACTION_DEFAULT }
      if (this.versions.get(message.sid) === version)
        await this.ports.saveMessage({ chatId: savedId, chatName: name, syncTime, message: confirmed })
      else await this.ports.local('/save-meta', { chatId: savedId, name, syncTime })
      if (!readFlag) await this.ports.local('/save-meta', { chatId: savedId, readFlag })
    }
    await this.changes.run([chatId, savedId], () => this.list.changeChat(savedId, confirm))
    if (role === 'user') {
      const reason = isNew ? 'create' : savedId === chatId ? 'message' : 'chat-id-replaced'
      void this.list.syncNews(`save-chat-user-${reason}`)
    }
    return { success: true, chatId: savedId, syncTime, name }
  }

  /** The cloud has started a chat in place of this one. What it never had goes along, and the whole turn; the old file goes last. */
  private async moveChat(from: string, to: string, turn: string | undefined, name: string | undefined): Promise<void> {
    const old = await this.ports.local('/get-detail', { chatId: from })
    this.replacedIds.set(from, to)
    this.marks.setReadTime(to, this.marks.readTimes()(from))
    this.marks.forget(from)
    if (!old) return
    const messages = old.messages.filter(({ localAction, uid }) => localAction === LOCAL_ACTION_UPDATE || uid === turn)
    const moved = { ...old, chatId: to, name: name ?? old.name, syncTime: undefined, messages }
    if (await this.ports.local('/replace-detail', moved)) await this.ports.local('/remove-chats', { chatIds: [from] })
  }

  private async pullDetail(chatId: string): Promise<ChatDetail | undefined> {
    const answer = await this.ports.cloud('getChatDetail', { chatId })
    const remote = answer.code === 200 ? shapeChatDetail(answer.data) : undefined
    const cloudMessages = normalizeChatMessages(remote?.messages ?? remote?.message, chatId)
    if (!remote || !cloudMessages.length || this.list.isDeleted(chatId)) {
      this.ports.warn(answer.code === 200 ? 'sync-remote-detail-empty' : 'sync-remote-detail-failed', { chatId })
      return undefined
    }
    return this.changes.run(chatId, () => this.mergeDetail(chatId, remote, cloudMessages))
  }

  private async mergeDetail(
    chatId: string,
    remote: NonNullable<ReturnType<typeof shapeChatDetail>>,
    cloudMessages: readonly ChatMessageRecord[],
  ): Promise<ChatDetail> {
    const local = await this.ports.local('/get-detail', { chatId })
    const {
      id,
      title: name,
      createdAt: createTime,
      updatedAt: updateTime,
      ...summary
    } = toChatSessionSummary(remote, chatId)
    const isBehind = Number(local?.syncTime) > Number(syncTimeOf(remote) || NaN)
    const syncTime = (isBehind ? local?.syncTime : undefined) ?? syncTimeOf(remote)
    const messages = mergeChatMessages(cloudMessages, normalizeChatMessages(local?.messages, chatId), isBehind)
    const detail = { chatId: id, name, createTime, updateTime, messages }
    this.marks.setSyncTimes([[id, syncTime]])
    // A file that could not be read may hold what the cloud lacks.
    if (local === undefined) return detail
    const readFlag = summary.readFlag || this.marks.readTimes()(id) >= updateTime
    await this.ports.local('/replace-detail', { ...detail, syncTime, readFlag, localAction: localActionOf(messages) })
    return detail
  }
}
