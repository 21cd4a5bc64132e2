import {
  CHAT_DELETE_STATUS_DELETEING,
  CHAT_DELETE_STATUS_EXIST,
  type ChatPage,
  LOCAL_ACTION_UPDATE,
  type MentraChatLocalSummary,
} from '../../../base/assistant/chat_store.ts'
import { KeyedQueue } from '../../../base/async.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { ChatMarks } from './chat_marks.ts'
import { chatIdOf, type ChatSessionSummary, syncTimeOf, toChatSessionSummary } from './chat_messages.ts'
import type { ChatHistoryPorts, CloudChatAnswer } from './chat_ports.ts'
import { isLocalChatId } from './loose_values.ts'

interface SyncedChatList {
  readonly source: 'local' | 'remote'
  readonly sessions: readonly ChatSessionSummary[]
}

const LIST_THROTTLE_MS = 1200
/** How long a chat that was changed here stays listed although the cloud's list lacks it. */
const UNLISTED_GRACE_MS = 300_000

/** The list of chats, with their read marks and deletions, kept in step with the cloud. */
export class ChatList {
  /** Chats with something that the cloud has not taken, as of the last sync; none that it no longer has. */
  unsent: readonly Pick<MentraChatLocalSummary, 'chatId' | 'readFlag'>[] = []
  private readonly ports: ChatHistoryPorts
  private readonly marks: ChatMarks
  private readonly queue = new KeyedQueue()
  /** The cloud's list may lag behind what it has confirmed. */
  private readonly savedAt = new Map<string, number>()
  private readonly deleted = new Set<string>()
  /** What the cloud has listed last. */
  private listed: ReadonlySet<string> | undefined
  private running: Promise<SyncedChatList> | undefined
  private syncedAt = 0

  constructor(ports: ChatHistoryPorts) {
    this.ports = ports
    this.marks = new ChatMarks(ports)
  }

  /** Undefined when the core does not answer: that is not an empty list. */
  async listLocalChatSessions(): Promise<ChatSessionSummary[] | undefined> {
    return (await this.ports.local('/list-summaries', {}))?.map((chat) => toChatSessionSummary(chat))
  }

  /** Undefined when the core does not answer. */
  async listChatSummariesPage({ page = 1, pageSize = 30 }): Promise<ChatPage<ChatSessionSummary> | undefined> {
    const answer = await this.ports.local('/list-summaries-page', { page, pageSize })
    return answer && { ...answer, list: answer.list.map((chat) => toChatSessionSummary(chat)) }
  }

  async syncChatSessionList({ force = false, reason = '' } = {}): Promise<SyncedChatList> {
    if (!this.ports.userId() || !this.ports.isOnline()) return this.localList()
    if (!force && this.running) return this.running
    if (!force && Date.now() - this.syncedAt < LIST_THROTTLE_MS) return this.localList()
    // One after the other, so that an older list is never written over a newer one.
    const sync = this.queue.run('cloud', async (): Promise<SyncedChatList> => {
      const isPulled = await this.pull(reason)
      const sessions = await this.listLocalChatSessions()
      return { source: isPulled && sessions ? 'remote' : 'local', sessions: sessions ?? [] }
    })
    this.running = sync
    return sync.finally(() => {
      if (this.running === sync) this.running = undefined
    })
  }

  /**
   * After a question here or on the notebook, whose answer is about to arrive: to compare, send and write thousands of
   * chats would hold the page, so that is only done when the cloud knows of a change that was not made here.
   */
  async syncNews(reason: string): Promise<void> {
    if (this.ports.userId() && this.ports.isOnline()) await this.queue.run('cloud', () => this.pull(reason, true))
  }

  /** Writes to a chat in the local store; a list sync neither runs in between nor drops the chat soon after. */
  changeChat<T>(chatId: string, write: () => Promise<T>): Promise<T> {
    this.savedAt.set(chatId, Date.now())
    return this.queue.run('index', write)
  }

  isDeleted(chatId: string): boolean {
    return this.deleted.has(chatId)
  }

  /** `listed` is the chat as the caller knows it; without it the whole list is read to find it. */
  async markChatRead(chatId: string, isRead = true, listed?: ChatSessionSummary): Promise<void> {
    await this.queue.run('index', async () => {
      const chat = listed ?? (await this.listLocalChatSessions())?.find(({ id }) => id === chatId)
      this.marks.setReadTime(chatId, isRead ? Math.max(Date.now(), chat?.updatedAt ?? 0) : 0)
      if (chat && chat.readFlag !== isRead) await this.ports.local('/save-meta', { chatId, readFlag: isRead })
    })
    if (isRead) this.reportChatsReadInBackground([chatId], 'select-session-read')
  }

  /** The chats are hidden at once, and stay so until the cloud agrees. */
  async deleteChats(ids: string | readonly string[]): Promise<CloudChatAnswer & { success: boolean }> {
    const chatIds = [...new Set([ids].flat().map((id) => id.trim()))].filter(Boolean)
    if (!this.ports.userId() || !chatIds.length)
      return { success: false, code: 0, message: '缺少 userId 或 chatIds', data: undefined }
    for (const chatId of chatIds) this.deleted.add(chatId)
    await this.ports.local('/mark-delete-status', { chatIds, deleteStatus: CHAT_DELETE_STATUS_DELETEING })
    const answer = await this.requestChatDelete(chatIds)
    if (answer.code === 200) await this.syncChatSessionList({ force: true, reason: 'delete-chat-success' })
    return { ...answer, success: answer.code === 200 }
  }

  private async requestChatDelete(chatIds: readonly string[]): Promise<CloudChatAnswer> {
    const inCloud = chatIds.filter((chatId) => !isLocalChatId(chatId))
    const answer = inCloud.length
      ? await this.ports.cloud('delChat', { chatIds: inCloud.join(',') })
      : { code: 200, message: '', data: undefined }
    if (answer.code !== 200) return answer
    for (const chatId of chatIds) {
      this.deleted.add(chatId)
      this.marks.forget(chatId)
    }
    await this.queue.run('index', () => this.ports.local('/remove-chats', { chatIds }))
    return answer
  }

  /** A chat in which somebody has asked on since comes back: the deletion was of what stood there then. */
  private async retryPendingChatDeletes(entries: readonly unknown[], reason: string): Promise<void> {
    const pending = (await this.ports.local('/list-pending-delete', {})) ?? []
    const syncTimes = new Map(entries.map((entry) => [chatIdOf(entry), Number(syncTimeOf(entry))]))
    const isNewer = ({ chatId, syncTime }: MentraChatLocalSummary) => (syncTimes.get(chatId) ?? 0) > Number(syncTime)
    await this.withdrawDeletion(pending.filter(isNewer))
    const chatIds = pending.filter((chat) => !isNewer(chat)).map(({ chatId }) => chatId)
    if (!chatIds.length) return
    const { code, message } = await this.requestChatDelete(chatIds)
    if (code !== 200) this.ports.warn('retry-pending-delete-failed', { reason, code, message, count: chatIds.length })
  }

  private async withdrawDeletion(chats: readonly MentraChatLocalSummary[]): Promise<void> {
    if (!chats.length) return
    const chatIds = chats.map(({ chatId }) => chatId)
    await this.ports.local('/mark-delete-status', { chatIds, deleteStatus: CHAT_DELETE_STATUS_EXIST })
    for (const chatId of chatIds) this.deleted.delete(chatId)
  }

  /** The cloud's list; undefined when it does not give one. */
  private async fetchEntries(reason: string): Promise<readonly unknown[] | undefined> {
    const { code, message, data } = await this.ports.cloud('getEffectiveList', {})
    const entries = Array.isArray(data) ? data : fieldsOf(data).list
    if (code === 200 && Array.isArray(entries)) return entries
    this.ports.warn('sync-remote-list-failed', { reason, code, message })
    return undefined
  }

  /** Whether the local store has the cloud's list now. */
  private async pull(reason: string, isForNews = false): Promise<boolean> {
    const entries = await this.fetchEntries(reason)
    if (!entries) return false
    if (!isForNews) await this.retryPendingChatDeletes(entries, reason)
    const listed = new Map(entries.map((entry) => [chatIdOf(entry), syncTimeOf(entry)]))
    const isStored =
      (isForNews && !this.hasNews(listed)) || (await this.queue.run('index', () => this.store(entries, reason)))
    if (!isStored) return false
    this.listed = new Set(listed.keys())
    this.syncedAt = Date.now()
    return true
  }

  /** What this page saves itself is none, though the list may know of a save before its answer is here. */
  private hasNews(listed: ReadonlyMap<string, string>): boolean {
    const known = this.marks.syncTimes()
    const isNews = ([chatId, syncTime]: readonly [string, string]) =>
      !this.savedAt.has(chatId) && (!syncTime || known(chatId) !== syncTime)
    return !this.listed || [...this.listed].some((chatId) => !listed.has(chatId)) || [...listed].some(isNews)
  }

  private async store(entries: readonly unknown[], reason: string): Promise<boolean> {
    const stored = await this.ports.local('/list-summaries', {})
    if (!stored) return false // without them, the chats that only this computer has would leave the list
    const local = new Map(stored.map((chat) => [chat.chatId, chat]))
    const readTimeOf = this.marks.readTimes()
    const readHere: string[] = []
    const remote = new Map<string, Omit<MentraChatLocalSummary, 'userId' | 'deleteStatus'>>()
    for (const entry of entries) {
      const { id: chatId, title: name, createdAt, updatedAt, readFlag } = toChatSessionSummary(entry)
      if (!chatId || remote.has(chatId) || this.deleted.has(chatId)) continue
      const known = local.get(chatId)
      const syncTime = syncTimeOf(entry)
      const hasSeenThis = known?.readFlag && Number(syncTime) > 0 && Number(known.syncTime) >= Number(syncTime)
      const isReadHere = !readFlag && (hasSeenThis || readTimeOf(chatId) >= updatedAt)
      if (isReadHere) readHere.push(chatId)
      const times = { createTime: createdAt, updateTime: updatedAt, syncTime }
      const localAction = known?.localAction ?? 0
      // of an answer that only this computer has, the cloud cannot know that it is unread
      const isUnreadHere = localAction === LOCAL_ACTION_UPDATE && known?.readFlag === false
      remote.set(chatId, {
        chatId,
        name,
        ...times,
        readFlag: (readFlag || isReadHere) && !isUnreadHere,
        localAction,
      })
    }
    // The store keeps its own read marks when the list is replaced, so changed ones are written first.
    for (const { chatId, readFlag } of remote.values()) {
      if (local.get(chatId)?.readFlag === !readFlag) await this.ports.local('/save-meta', { chatId, readFlag })
    }
    // the core sends new ones that nobody has read
    const started = stored.filter(({ chatId, readFlag }) => isLocalChatId(chatId) && readFlag)
    this.unsent = [...remote.values(), ...started].filter(({ localAction }) => localAction === LOCAL_ACTION_UPDATE)
    const unlisted = stored.filter((chat) => !remote.has(chat.chatId) && this.staysListed(chat))
    this.marks.setSyncTimes([...remote.values()].map(({ chatId, syncTime = '' }) => [chatId, syncTime]))
    this.reportChatsReadInBackground(readHere, reason || 'list-stale-remote-unread')
    return (await this.ports.local('/replace-summaries', { sessions: [...remote.values(), ...unlisted] })) ?? false
  }

  private staysListed({ chatId, localAction, updateTime }: MentraChatLocalSummary): boolean {
    const changedAt = Math.max(this.savedAt.get(chatId) ?? 0, localAction === LOCAL_ACTION_UPDATE ? updateTime : 0)
    return isLocalChatId(chatId) || Date.now() - changedAt <= UNLISTED_GRACE_MS
  }

  private reportChatsReadInBackground(ids: readonly string[], reason: string): void {
    const chatIds = ids.filter((chatId) => !isLocalChatId(chatId))
    if (!chatIds.length || !this.ports.isOnline()) return
    void this.ports.cloud('updateReadFlag', { chatIds: chatIds.join(','), readFlag: 1 }).then(({ code, message }) => {
      if (code === 200) return
      this.ports.warn('sync-remote-read-flag-non-success', { reason, count: chatIds.length, code, message })
    })
  }

  private async localList(): Promise<SyncedChatList> {
    return { source: 'local', sessions: (await this.listLocalChatSessions()) ?? [] }
  }
}
