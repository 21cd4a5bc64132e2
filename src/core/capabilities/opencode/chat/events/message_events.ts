/** Follows the messages of one prompt and sends their text and reasoning: every character once, and in order. */
import type { Message, Part, ReasoningPart, TextPart } from '@redizozeza-ai/sdk/v2/client'
import { trimText } from '../../common/text_utils.ts'
import { normalizeStreamDeltaBoundarySpacing } from '../reply/compose_note_item.ts'
import {
  type ComposeNoteStreamDelta,
  type ComposeNoteStreamOptions,
  type ComposeNoteStreamState,
  createComposeNoteStreamState,
  transformComposeNoteStreamDelta,
} from '../reply/compose_note_stream.ts'
import { resolveComposeNoteType } from '../reply/compose_note_title.ts'
import type { StoredMessage } from '../session_views.ts'
import type { PromptOptions } from '../turn/pending_request.ts'
import type { Turn } from '../turn/turn.ts'
import type { CompactionProgress } from './compaction_progress.ts'
import type { ToolEvents } from './tool_events.ts'

const MAX_REASONING_CHARS = 30_000

interface StreamedPart {
  readonly type: 'text' | 'reasoning'
  readonly messageId: string
  text: string
  /** False once the part is whole, or when pieces may have been lost: then only its whole text counts. */
  takesPieces: boolean
}

export class MessageEvents {
  /** The latest message of the agent, which carries the reply. */
  assistantMessageId = ''
  private readonly sentAt = Date.now()
  private readonly userMessageIds = new Set<string>()
  /** Without those of a compaction, whose text is no part of the reply. */
  private readonly assistantMessageIds = new Set<string>()
  private readonly parts = new Map<string, StreamedPart>()
  /** Of model calls that broke off and were repeated; the server keeps them in the message. */
  private readonly discardedPartIds = new Set<string>()
  private discardedText = ''
  private readonly turn: Turn
  private readonly tools: ToolEvents
  private readonly compaction: CompactionProgress
  private readonly isSilent: boolean
  private replacesContent: boolean
  /** How each finished message ended. */
  private readonly finishes = new Map<string, string>()
  private readonly callingMessageIds = new Set<string>()
  /** The messages that the current one goes on with, since they ended at the model's limit. */
  private cutMessageIds: readonly string[] = []
  /** What the page was sent of the current answer, of the messages that it goes on with, and of those before it. */
  private shown = ''
  private shownAtStart = ''
  private shownBefore = ''
  private lastCharacter = ''
  /** Of the current message, when it may be a note. */
  private note?: ComposeNoteStreamState
  private readonly request: Pick<ComposeNoteStreamOptions, 'fallbackTitle' | 'fallbackType'>

  constructor(turn: Turn, tools: ToolEvents, compaction: CompactionProgress, options: PromptOptions) {
    this.turn = turn
    const fallbackTitle = trimText(turn.prepared?.message, 240)
    this.request = { fallbackTitle, fallbackType: resolveComposeNoteType(fallbackTitle) }
    this.tools = tools
    this.compaction = compaction
    this.isSilent = options.silentDeltas === true
    this.replacesContent = options.replacePendingStreamContent === true
  }

  /** The server has announced this prompt's own message. */
  get hasBegun(): boolean {
    return this.userMessageIds.size > 0
  }

  get hasText(): boolean {
    return [...this.parts.values()].some(({ type, text }) => type === 'text' && text)
  }

  get replyText(): string {
    const messageIds = [...this.cutMessageIds, this.assistantMessageId]
    return [...this.parts.values()]
      .map(({ type, text, messageId }) => (type === 'text' && messageIds.includes(messageId) ? text : ''))
      .join('')
  }

  /** What an answer that has failed leaves: also what a repeated call has not come to say again. */
  get writtenText(): string {
    return this.replyText || this.discardedText
  }

  /** The agent has said all that it will. What the server does afterwards, such as a compaction, takes nothing back. */
  get isAnswered(): boolean {
    return this.isCutOff || this.finishes.get(this.assistantMessageId) === 'stop'
  }

  /** The answer has reached the model's limit before its end. */
  get isCutOff(): boolean {
    return this.isCut(this.assistantMessageId)
  }

  /** The time in the streamed note, which its final form keeps. */
  get noteCreateTime(): number | undefined {
    return this.note?.createTime
  }

  owns(assistantMessageId: string): boolean {
    return this.assistantMessageIds.has(assistantMessageId)
  }

  onMessage(info: Message): void {
    if (info.role === 'user') {
      // The server goes on updating the user messages of earlier prompts.
      if (info.time.created < this.sentAt || this.userMessageIds.has(info.id)) return
      this.userMessageIds.add(info.id)
      if (this.compaction.isActive) this.compaction.emit('replay', info.id)
      return
    }
    if (info.finish) this.finishes.set(info.id, info.finish)
    if (!this.userMessageIds.has(info.parentID) || this.owns(info.id)) return
    if (info.summary || info.agent === 'compaction' || info.mode === 'compaction')
      this.compaction.emit('process', info.id)
    else {
      this.assistantMessageIds.add(info.id)
      this.cutMessageIds = this.isCutOff ? [...this.cutMessageIds, this.assistantMessageId] : []
      this.assistantMessageId = info.id
      this.shownAtStart = this.shown
      if (!this.cutMessageIds.length) this.beginAnswer()
    }
  }

  onPart(part: Part): void {
    const isPruned = part.type === 'tool' && part.state.status === 'completed' && part.state.time.compacted
    if (isPruned) this.compaction.emit('prune', part.id)
    else if (part.type === 'compaction' && this.userMessageIds.has(part.messageID))
      this.compaction.emit('create', part.id)
    else if (!this.owns(part.messageID)) return
    else if (part.type === 'tool') {
      this.callingMessageIds.add(part.messageID)
      this.tools.onPart(part)
    } else if (part.type === 'reasoning' || (part.type === 'text' && !part.ignored)) this.onSnapshot(part)
  }

  onDelta({ partID, field, delta }: { partID: string; field: string; delta: string }): void {
    const part = this.parts.get(partID)
    if (!part?.takesPieces || field !== 'text' || !delta) return
    if (part.type === 'reasoning') return this.setReasoning(partID, part, part.text + delta.trim())
    part.text += delta
    this.emitDelta(delta)
  }

  /** The model will say the current message again from its beginning. */
  onRetry(): void {
    if (this.isAnswered) return
    this.discardedText = this.writtenText
    this.replacesContent ||= this.shown !== this.shownAtStart
    if (this.shownAtStart) this.shown = this.shownAtStart
    else this.beginText()
    for (const [id, { messageId }] of this.parts) {
      if (messageId !== this.assistantMessageId) continue
      this.parts.delete(id)
      this.discardedPartIds.add(id)
    }
  }

  /** Takes a message as the server has stored it, and sends what its events have not brought. */
  takeStored({ info, parts }: StoredMessage): void {
    this.onMessage(info)
    for (const part of parts) {
      this.onPart(part)
      const streamed = this.parts.get(part.id)
      if (streamed) streamed.takesPieces = false
    }
  }

  /** The prompt's answer is this prompt's message, also when no event has said so. */
  takeAnswer(answer: StoredMessage): void {
    if (answer.info.role === 'assistant') this.userMessageIds.add(answer.info.parentID)
    this.takeStored(answer)
  }

  private onSnapshot({ id, type, messageID, text, time }: TextPart | ReasoningPart): void {
    if (this.discardedPartIds.has(id)) return
    const part = this.parts.get(id) ?? { type, messageId: messageID, text: '', takesPieces: true }
    this.parts.set(id, part)
    if (time?.end) part.takesPieces = false
    if (!text) return
    if (type === 'reasoning') return this.setReasoning(id, part, text)
    const missing = text.startsWith(part.text) ? text.slice(part.text.length) : ''
    part.text = text
    this.emitDelta(missing)
  }

  private setReasoning(id: string, part: StreamedPart, whole: string): void {
    const text = trimText(whole, MAX_REASONING_CHARS)
    if (text === part.text) return
    part.text = text
    if (!this.isSilent) this.turn.stream.emitReasoning(text, id)
  }

  private isCut(messageId: string): boolean {
    return this.finishes.get(messageId) === 'length' && !this.callingMessageIds.has(messageId)
  }

  private beginAnswer(): void {
    this.shownBefore += this.shown
    this.shownAtStart = ''
    this.discardedText = ''
    this.beginText()
  }

  private beginText(): void {
    this.shown = ''
    this.note = this.turn.isNoteExpected ? createComposeNoteStreamState() : undefined
  }

  private emitDelta(piece: string): void {
    if (!piece || this.isSilent) return
    const { content, isNewBlock } = this.toShownText(normalizeStreamDeltaBoundarySpacing(this.lastCharacter, piece))
    if (!content) return
    const earlier = isNewBlock ? '' : this.shown
    this.lastCharacter = content.at(-1) ?? ''
    this.shown = earlier + content
    if (isNewBlock || this.replacesContent)
      this.turn.stream.emit('delta', { delta: this.shownBefore + this.shown, replaceContent: true })
    else this.turn.stream.emit('delta', { delta: content })
    this.replacesContent = false
  }

  private toShownText(delta: string): Pick<ComposeNoteStreamDelta, 'content' | 'isNewBlock'> {
    if (!this.note) return { content: delta }
    const options = { composeUsed: this.turn.isNoteSkillUsed, ...this.request }
    const { content, isNewBlock } = transformComposeNoteStreamDelta(this.note, delta, options)
    const needsLine = content.startsWith('@@@{') && !isNewBlock && !/^\n?$/.test(this.lastCharacter)
    return { content: needsLine ? `\n\n${content}` : content, isNewBlock }
  }
}
