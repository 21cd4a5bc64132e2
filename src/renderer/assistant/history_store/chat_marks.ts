import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import type { ChatHistoryPorts } from './chat_ports.ts'
import { firstText } from './loose_values.ts'

const SYNC_TIMES = 'mentra:chat:sync-time-map:v1'
const READ_ACKS = 'mentra:chat:local-read-ack-map:v1'

/** What page storage knows of each chat: the cloud's last `syncTime`, and when the user read it here. */
export class ChatMarks {
  private readonly ports: ChatHistoryPorts

  constructor(ports: ChatHistoryPorts) {
    this.ports = ports
  }

  syncTime(chatId: string): string {
    return this.syncTimes()(chatId)
  }

  /** Reads the marks once, for asking about many chats. */
  syncTimes(): (chatId: string) => string {
    const times = this.read(SYNC_TIMES)
    return (chatId) => firstText(times[chatId])
  }

  setSyncTimes(times: readonly (readonly [chatId: string, syncTime: string])[]): void {
    this.change(SYNC_TIMES, Object.fromEntries(times.filter(([, time]) => time)))
  }

  /** As `syncTimes` does. */
  readTimes(): (chatId: string) => number {
    const acks = this.read(READ_ACKS)
    const userId = this.ports.userId()
    return (chatId) => Number(acks[`${userId}:${chatId}`]) || 0
  }

  /** 0 removes the mark. */
  setReadTime(chatId: string, time: number): void {
    this.change(READ_ACKS, { [`${this.ports.userId()}:${chatId}`]: time || undefined })
  }

  forget(chatId: string): void {
    this.setReadTime(chatId, 0)
    this.change(SYNC_TIMES, { [chatId]: undefined })
  }

  private read(key: string): Readonly<Record<string, unknown>> {
    return fieldsOf(this.ports.storage.getJson(key))
  }

  private change(key: string, changes: object): void {
    try {
      const marks = this.read(key)
      if (Object.entries(changes).every(([name, value]) => marks[name] === value)) return
      this.ports.storage.setJson(key, { ...marks, ...changes })
    } catch (error) {
      this.ports.warn('store-mark-failed', { key, message: errorMessage(error) })
    }
  }
}
