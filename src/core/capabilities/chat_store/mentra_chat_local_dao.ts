import { homedir } from 'node:os'
import { join } from 'node:path'
import {
  type ChatPage,
  localActionOf,
  type MentraChatLocalDetail,
  type MentraChatLocalMessage,
  type MentraChatLocalSummary,
  readChatBoolean,
} from '../../../base/assistant/chat_store.ts'
import { KeyedQueue } from '../../../base/async.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { listOf } from '../../../base/read_values.ts'
import { cutText } from '../../../base/utils/string_utils.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { ChatFiles } from './chat_files.ts'
import {
  cutChatId,
  cutChatIds,
  cutUserId,
  isPendingDelete,
  normalizeMessage,
  normalizeMessages,
  normalizeSummary,
  optionalAction,
  optionalStatus,
  optionalText,
  optionalTime,
} from './chat_records.ts'

/** Every member is cleaned here, so callers may pass on what they received. */
type Request<Member extends string> = { readonly [M in Member | 'userId']?: unknown }
type MetaRequest = Request<keyof MentraChatLocalSummary>

interface OpenChat {
  readonly chatId: string
  readonly detail: MentraChatLocalDetail | undefined
  /** The index's entry, which follows the cloud's list and may have no file; else what the file says. */
  readonly known: MentraChatLocalSummary | undefined
  /** Lays the changes over what is known. With messages, or when the chat has a file, that is written too. */
  readonly save: (changes: MetaRequest, messages?: readonly MentraChatLocalMessage[]) => Promise<void>
}

const DEFAULT_PAGE_SIZE = 30
const MAX_PAGE_SIZE = 100

/** The assistant's chats on this computer. There is one queue for each user. */
export class MentraChatLocalDao {
  private static instance?: MentraChatLocalDao

  static getInstance(): MentraChatLocalDao {
    return (this.instance ??= new MentraChatLocalDao())
  }

  private readonly locks = new KeyedQueue()
  private readonly cacheBase: () => string

  constructor(cacheBase = currentCacheBase) {
    this.cacheBase = cacheBase
  }

  async listChatSummaries(userId: unknown): Promise<MentraChatLocalSummary[]> {
    return (await this.listAll(userId)).filter((chat) => !isPendingDelete(chat))
  }

  async listPendingDeleteChatSummaries(userId: unknown): Promise<MentraChatLocalSummary[]> {
    return (await this.listAll(userId)).filter(isPendingDelete)
  }

  async listChatSummariesPage(request: Request<'page' | 'pageSize'>): Promise<ChatPage<MentraChatLocalSummary>> {
    const page = Math.max(1, Math.floor(Number(request.page)) || 1)
    const pageSize = Math.min(MAX_PAGE_SIZE, Math.max(1, Math.floor(Number(request.pageSize)) || DEFAULT_PAGE_SIZE))
    const chats = await this.listChatSummaries(request.userId)
    const end = page * pageSize
    return { list: chats.slice(end - pageSize, end), page, pageSize, total: chats.length, hasMore: end < chats.length }
  }

  async getChatDetail(userId: unknown, chatId: unknown): Promise<MentraChatLocalDetail | undefined> {
    const id = cutChatId(chatId)
    const detail = id ? await this.withLock(userId, (files) => files.readSession(id)) : undefined
    return detail && { ...detail, messages: detail.messages.map(({ messageKey: _key, ...message }) => message) }
  }

  /** The cloud's list becomes the index. Read marks stay, and so do all files, and chats to be deleted as they were then. */
  async replaceChatSummaries({ userId, sessions }: Request<'sessions'>): Promise<void> {
    await this.withLock(userId, async (files) => {
      const known = new Map((await files.readUserIndex()).map((chat) => [chat.chatId, chat]))
      const incoming = listOf(sessions).flatMap((entry) => {
        const chat = normalizeSummary({ ...fieldsOf(entry), userId: files.userId })
        const old = known.get(chat.chatId) ?? chat
        return chat.chatId && !isPendingDelete(old) ? [{ ...chat, readFlag: old.readFlag }] : []
      })
      await files.writeUserIndex([...incoming, ...[...known.values()].filter(isPendingDelete)])
    })
  }

  /** Adds a message, or replaces its earlier form. */
  async saveChatMessage(
    request: Request<'chatId' | 'chatName' | 'syncTime' | 'localAction' | 'message'>,
  ): Promise<void> {
    const message = normalizeMessage(cutChatId(request.chatId), request.message)
    if (!message) return
    await this.withChat(request, ({ chatId, detail, known, save }) => {
      const messages = normalizeMessages(chatId, [...(detail?.messages ?? []), message])
      const firstWords = message.role === 'user' ? cutText(message.content, 60) : undefined
      const changes = {
        name: known?.name ?? optionalText(request.chatName, 120) ?? firstWords,
        createTime: known?.createTime ?? message.createTime,
        updateTime: Math.max(known?.updateTime ?? 0, message.createTime, Date.now()),
        syncTime: optionalText(request.syncTime, 120),
        lastMessagePreview: message.content,
        localAction: optionalAction(request.localAction) ?? localActionOf(messages),
      }
      return save(changes, messages)
    })
  }

  /** Whether the chat has a message with this `sid`. */
  async updateMessageAttachments(
    request: Request<'chatId' | 'sid' | 'attachments' | 'messageLocalAction'>,
  ): Promise<boolean> {
    const sid = optionalText(request.sid, 180)
    const change = {
      attachments: structuredClone(listOf(request.attachments)),
      localAction: optionalAction(request.messageLocalAction) ?? 0,
    }
    const isFound = await this.withChat(request, async ({ detail, save }) => {
      const target = sid ? detail?.messages.find((message) => message.sid === sid) : undefined
      if (!detail || !target) return false
      const changed = { ...target, ...change }
      if (JSON.stringify(changed) === JSON.stringify(target)) return true
      const messages = detail.messages.map((message) => (message === target ? changed : message))
      await save(
        { updateTime: Math.max(detail.updateTime, Date.now()), localAction: localActionOf(messages) },
        messages,
      )
      return true
    })
    return isFound ?? false
  }

  /** Only a pending deletion outlives this. */
  async replaceChatDetail(request: MetaRequest & Request<'messages'>): Promise<void> {
    await this.withChat(request, ({ chatId, known, save }) => {
      const messages = normalizeMessages(chatId, request.messages)
      const summary = normalizeSummary({
        ...request,
        deleteStatus: optionalStatus(request.deleteStatus) ?? known?.deleteStatus,
        localAction: optionalAction(request.localAction) ?? localActionOf(messages),
      })
      const lastMessagePreview = messages.at(-1)?.content ?? ''
      return save({ ...summary, syncTime: summary.syncTime ?? '', lastMessagePreview }, messages)
    })
  }

  /** Changes only the members given. No file is made for a chat that has none. */
  async upsertChatMeta(request: MetaRequest): Promise<void> {
    await this.withChat(request, ({ known, save }) => {
      const createTime = known?.createTime ?? optionalTime(request.createTime) ?? Date.now()
      return save({
        name: optionalText(request.name, 120),
        createTime,
        updateTime: Math.max(known?.updateTime ?? 0, optionalTime(request.updateTime) ?? 0) || createTime,
        syncTime: optionalText(request.syncTime, 120),
        readFlag: readChatBoolean(request.readFlag),
        deleteStatus: optionalStatus(request.deleteStatus),
        lastMessagePreview: optionalText(request.lastMessagePreview, 200),
        localAction: optionalAction(request.localAction),
      })
    })
  }

  setChatReadFlag({ userId, chatId, readFlag }: Request<'chatId' | 'readFlag'>): Promise<void> {
    return this.upsertChatMeta({ userId, chatId, readFlag: readChatBoolean(readFlag) ?? true })
  }

  /** Also notes the deletion of chats that were never stored here. */
  async markChatsDeleteStatus({ userId, chatIds, deleteStatus }: Request<'chatIds' | 'deleteStatus'>): Promise<void> {
    const status = optionalStatus(deleteStatus) ?? 'exist'
    await Promise.all(
      cutChatIds(chatIds).map((chatId) => this.upsertChatMeta({ userId, chatId, deleteStatus: status })),
    )
  }

  async removeChats({ userId, chatIds }: Request<'chatIds'>): Promise<void> {
    const ids = cutChatIds(chatIds)
    if (!ids.length) return
    await this.withLock(userId, async (files) => {
      const chats = await files.readUserIndex()
      // The files go first: one that outlived its entry would come back with the next rebuild.
      for (const chatId of ids) await files.removeSession(chatId)
      await files.writeUserIndex(chats.filter(({ chatId }) => !ids.includes(chatId)))
    })
  }

  private async listAll(userId: unknown): Promise<readonly MentraChatLocalSummary[]> {
    return (await this.withLock(userId, (files) => files.readUserIndex())) ?? []
  }

  private async withChat<T>(request: Request<'chatId'>, task: (chat: OpenChat) => Promise<T>): Promise<T | undefined> {
    const chatId = cutChatId(request.chatId)
    if (!chatId) return undefined
    return this.withLock(request.userId, async (files) => {
      const chats = await files.readUserIndex()
      const detail = await files.readSession(chatId)
      const listed = chats.find((chat) => chat.chatId === chatId)
      const save: OpenChat['save'] = async (changes, messages = detail?.messages) => {
        const given = Object.fromEntries(Object.entries(changes).filter(([, value]) => value !== undefined))
        const summary = normalizeSummary({ ...(listed ?? detail), ...given, chatId, userId: files.userId })
        // The index goes first: a file that it does not list would not be found after a crash.
        await files.writeUserIndex(listed ? chats.with(chats.indexOf(listed), summary) : [...chats, summary])
        if (!messages) return
        // The file's `syncTime` tells how new its messages are; the list's may be ahead of them.
        const syncTime = optionalText(changes.syncTime ?? detail?.syncTime, 120)
        await files.writeSession({ ...summary, syncTime, messages })
      }
      return task({ chatId, detail, known: listed ?? detail, save })
    })
  }

  /** Reading takes the lock too: it may rebuild the index or set a damaged file aside. */
  private async withLock<T>(user: unknown, task: (files: ChatFiles) => Promise<T>): Promise<T | undefined> {
    const userId = cutUserId(user)
    if (!userId) return undefined
    const files = new ChatFiles(join(this.cacheBase(), 'mentra_chat_local'), userId)
    return this.locks.run(`user:${userId}`, async () => {
      await files.ensureBaseDirs()
      return task(files)
    })
  }
}

function currentCacheBase(): string {
  const { cachePath, appdata } = UserContext.getInstance()
  return cachePath || join(appdata || process.env.APPDATA || process.env.HOME || homedir(), 'strivo', 'data')
}
