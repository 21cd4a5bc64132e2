/** One prompt of a turn while it is out: takes the events of its session and leaves out those of earlier prompts. */
import type { Event, Part, SessionStatus } from '@redizozeza-ai/sdk/v2/client'
import { SESSION_FAILED_MESSAGE } from '../../common/chat_session_utils.ts'
import { trimText } from '../../common/text_utils.ts'
import { AskQueue } from '../asks/ask_queue.ts'
import { NO_REPLY_MESSAGE, normalizeErrorMessage } from '../error_messages.ts'
import { CompactionProgress } from '../events/compaction_progress.ts'
import { MessageEvents } from '../events/message_events.ts'
import { ToolEvents } from '../events/tool_events.ts'
import type { Turn } from './turn.ts'

const OPENCODE_IDLE_FETCH_LATEST_TIMEOUT_MS = 1800
const MAX_UNFINISHED_STEPS = 3

export interface PromptOptions {
  /** Streams nothing of the reply: the page gets it with the turn's result. */
  readonly silentDeltas?: boolean
  /** Its first piece replaces what the page has shown so far. */
  readonly replacePendingStreamContent?: boolean
}

export class PendingRequest {
  readonly messages: MessageEvents
  readonly tools: ToolEvents
  /** The asks that were handed on. One may come both as an event and in the list that is read after a gap. */
  readonly seenAskIds = new Set<string>()
  readonly asks = new AskQueue()
  private readonly turn: Turn
  private readonly compaction: CompactionProgress
  private failed = Promise.withResolvers<never>()
  private lastEvent = Promise.withResolvers<void>()
  private isIdle = false
  private unfinishedSteps = 0
  private overflows = 0
  private silence?: NodeJS.Timeout

  constructor(turn: Turn, options: PromptOptions) {
    this.turn = turn
    this.compaction = new CompactionProgress(turn.stream)
    this.tools = new ToolEvents(turn)
    this.messages = new MessageEvents(turn, this.tools, this.compaction, options)
  }

  /** Rejected when the session or one of its model calls has failed. */
  get failure(): Promise<never> {
    return this.failed.promise
  }

  fail(message: string): void {
    this.failed.reject(new Error(message))
  }

  handle({ type, properties }: Event): void {
    this.silence?.refresh()
    if (type === 'message.part.delta') this.messages.onDelta(properties)
    else if (type === 'message.updated') this.messages.onMessage(properties.info)
    else if (type === 'message.part.updated') this.onPart(properties.part)
    // What follows names no message, so it may be the end of the prompt before.
    else if (!this.messages.hasBegun) return
    else if (type === 'session.status') this.onStatus(properties.status)
    else if (type === 'session.idle') this.onStatus({ type: 'idle' })
    else if (type === 'session.compacted') this.compaction.emit('done')
    else if (type === 'session.error') this.onError(properties.error)
  }

  onStatus(status: SessionStatus): void {
    this.isIdle = status.type === 'idle'
    if (status.type === 'busy') this.turn.stream.emit('sessionStatus', { type: 'busy' })
    else if (status.type === 'retry') {
      const { type, attempt, message, next } = status
      this.messages.onRetry()
      this.turn.stream.emit('sessionStatus', { type, attempt, message: trimText(message, 600) || undefined, next })
    } else if (this.silence) this.lastEvent.resolve()
  }

  /** The answer to a prompt overtakes its events. They are over at "idle", or, answering false, when none has come for a while. */
  async waitForLastEvent(): Promise<boolean> {
    if (this.isIdle) return true
    this.silence = setTimeout(this.lastEvent.resolve, OPENCODE_IDLE_FETCH_LATEST_TIMEOUT_MS)
    await this.lastEvent.promise
    return this.isIdle
  }

  /** For another prompt, whose answer goes on with this one's. */
  renew(): void {
    this.dispose()
    this.silence = undefined
    this.lastEvent = Promise.withResolvers<void>()
    this.failed = Promise.withResolvers<never>()
    this.isIdle = false
  }

  dispose(): void {
    clearTimeout(this.silence)
  }

  /** After an answer without a finish reason, such as a web page at a wrong address, the server asks again for ever. */
  private onPart(part: Part): void {
    this.messages.onPart(part)
    if (part.type === 'tool') this.unfinishedSteps = 0
    if (part.type !== 'step-finish' || !this.messages.owns(part.messageID)) return
    this.unfinishedSteps = part.reason === 'unknown' ? this.unfinishedSteps + 1 : 0
    if (this.unfinishedSteps >= MAX_UNFINISHED_STEPS) this.fail(NO_REPLY_MESSAGE)
  }

  private onError(error: { name: string } | undefined): void {
    // An abort is our own, and may be that of the prompt before.
    if (error?.name === 'MessageAbortedError') return
    // The server mends an overflow by compacting. Where that does not help, it would go on trying for ever.
    if (error?.name === 'ContextOverflowError' && ++this.overflows === 1) return
    if (this.compaction.isActive) this.compaction.emit('fail')
    if (this.messages.isAnswered) return
    this.fail(normalizeErrorMessage(error ?? SESSION_FAILED_MESSAGE))
  }
}
