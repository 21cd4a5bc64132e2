/** First messages of chats that were sent without a good answer: the cloud may have made a chat of each. */
import { findSentMessage } from '../../../base/assistant/sent_messages.ts'
import { errorMessage } from '../../../base/error_message.ts'
import type { ChatHistoryPorts } from './chat_ports.ts'

const KEY = 'mentra:chat:unanswered:v1'
const MOST_KEPT = 20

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
    return findSentMessage(this.ports.cloud, sid)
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
