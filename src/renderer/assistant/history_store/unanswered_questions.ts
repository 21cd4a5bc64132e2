/** First messages of chats that were sent without a good answer: the cloud may have made a chat of each. */
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { normalizeChatMessages, shapeChatDetail, toChatSessionSummary } from './chat_messages.ts'
import type { ChatHistoryPorts } from './chat_ports.ts'

const KEY = 'mentra:chat:unanswered:v1'
const MOST_KEPT = 20
/** Of the newest chats: the lost one is among them, unless somebody has started as many elsewhere since. */
const MOST_SEARCHED = 10

export class UnansweredQuestions {
  private readonly ports: ChatHistoryPorts

  constructor(ports: ChatHistoryPorts) {
    this.ports = ports
  }

  sending(sid: string): void {
    this.keep([...this.others(sid), sid].slice(-MOST_KEPT))
  }

  answered(sid: string): void {
    if (this.has(sid)) this.keep(this.others(sid))
  }

  /** The cloud's chat that begins with it, or an empty text for one that has to be sent. Undefined when nobody knows. */
  async findChat(sid: string): Promise<string | undefined> {
    // the core may have sent that of a timed task
    if (!this.has(sid) && !sid.startsWith('automation-')) return ''
    const { code, data } = await this.ports.cloud('getEffectiveList', {})
    const entries = Array.isArray(data) ? data : fieldsOf(data).list
    if (code !== 200 || !Array.isArray(entries)) return undefined
    const newest = entries.map((entry) => toChatSessionSummary(entry)).toSorted((a, b) => b.updatedAt - a.updatedAt)
    for (const { id } of newest.slice(0, MOST_SEARCHED)) {
      const answer = await this.ports.cloud('getChatDetail', { chatId: id })
      const detail = answer.code === 200 ? shapeChatDetail(answer.data) : undefined
      if (!detail) return undefined
      if (normalizeChatMessages(detail.messages ?? detail.message, id).some((one) => one.sid === sid)) return id
    }
    return ''
  }

  private has = (sid: string): boolean => this.stored().includes(sid)
  private others = (sid: string): string[] => this.stored().filter((one) => one !== sid)

  /** Without room for it, the question may be sent twice. */
  private keep(sids: readonly string[]): void {
    try {
      this.ports.storage.setJson(KEY, sids)
    } catch (error) {
      this.ports.warn('store-mark-failed', { key: KEY, message: errorMessage(error) })
    }
  }

  private stored(): string[] {
    const sids = this.ports.storage.getJson(KEY)
    return Array.isArray(sids) ? sids.map(String) : []
  }
}
