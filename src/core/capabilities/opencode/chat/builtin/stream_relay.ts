/** Forwards the cloud's event stream to the agent server, and remembers how far the answer has come. */
import { once } from 'node:events'
import type { ServerResponse } from 'node:http'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { spareMemory } from '../../../../../base/node/spare_memory.ts'
import { parseJson } from '../../../../../base/read_values.ts'
import { trimText } from '../../common/text_utils.ts'
import {
  choicesOf,
  extractErrorMessageFromPayload,
  extractTextFromOpenAiLikePayload,
  parseSseEventChunks,
  readSseBlocks,
} from './builtin_sse_transport.ts'
import { resolveToolActivityText } from './tool_calls_in_stream.ts'

const MAX_PARTIAL_TEXT_CHARS = 60_000
const END_MARKER = 'data: [DONE]\n\n'
const STREAM_HEADERS = {
  'Content-Type': 'text/event-stream; charset=utf-8',
  'Cache-Control': 'no-cache',
  Connection: 'keep-alive',
}

/** "finished": the model has named its finish reason. "closed": the end marker has gone out. */
type Progress = 'empty' | 'text' | 'tool-call' | 'business-error' | 'finished' | 'closed'

export interface StreamFollower {
  readonly onText?: (piece: string) => void
  /** A step line for each tool call. */
  readonly onToolActivity?: (line: string) => void
  /** The service gives a reason in place of an answer, and the agent server takes it for the model's words. */
  readonly onRefusal?: (reason: string) => void
}

/** One answer to the agent server, which a second cloud stream may continue. */
export class StreamRelay {
  private readonly response: ServerResponse
  private progress: Progress = 'empty'
  private text = ''
  private readonly follower: StreamFollower

  constructor(response: ServerResponse, follower: StreamFollower = {}) {
    this.response = response
    this.follower = follower
  }

  /** The end of what has been said, which is what a continuation has to follow. */
  get partialText(): string {
    return this.text.slice(-MAX_PARTIAL_TEXT_CHARS).toWellFormed().trim()
  }

  /** Half a tool call cannot be continued: the agent server would join its arguments with the next call's. */
  get canContinue(): boolean {
    return this.response.headersSent && this.progress !== 'tool-call'
  }

  /** Ends the response. When the stream breaks before the answer is whole, it fails and leaves the response open. */
  async relayUpstreamStream(body: AsyncIterable<Uint8Array>, signal: AbortSignal): Promise<void> {
    this.begin()
    try {
      for await (const blocks of readSseBlocks(spareMemory(body))) {
        // As bytes: after a string with multi-byte characters, Node's response may never emit "drain".
        const passed = Buffer.from(blocks.map((block) => this.translate(block)).join(''))
        if (passed.length && !this.response.write(passed)) await once(this.response, 'drain', { signal })
        if (this.progress === 'closed') break
      }
      // A gateway that loses the model may end its own stream in good order.
      if (this.progress === 'text' || this.progress === 'tool-call') throw new Error('terminated')
    } catch (error) {
      if (this.progress !== 'finished' && this.progress !== 'business-error') throw error
    }
    this.response.end(this.progress === 'empty' || this.progress === 'business-error' ? this.ending() : '')
  }

  /** The whole answer is this text. */
  answerWith(text: string): void {
    this.begin()
    this.follower.onText?.(text)
    this.response.end(chunkOf({ content: text }) + closingChunks())
  }

  private begin(): void {
    if (!this.response.headersSent) this.response.writeHead(200, STREAM_HEADERS).flushHeaders()
  }

  /** Without a finish reason the agent server would ask the model again, without end. */
  private ending(): string {
    if (this.progress === 'finished' || this.progress === 'tool-call') return END_MARKER
    return (this.progress === 'empty' ? chunkOf({ content: '内置模型响应为空，请稍后重试。' }) : '') + closingChunks()
  }

  /** What the agent server gets for a block: the block itself, but a business error as the model's words. */
  private translate(block: string): string {
    if (!block.trim() || this.progress === 'closed') return ''
    let passed = ''
    for (const event of parseSseEventChunks(block)) {
      if (event === '[DONE]') {
        // A block that was passed on whole holds its end marker.
        if (!passed.startsWith(block)) passed += this.ending()
        this.progress = 'closed'
        break
      }
      const payload = parseJson(event)
      const error = trimText(extractErrorMessageFromPayload(payload), 4000)
      if (error) {
        this.progress = 'business-error'
        this.follower.onRefusal?.(error)
        this.follower.onText?.(error)
        passed += chunkOf({ content: error })
      } else {
        this.note(payload)
        passed ||= `${block}\n\n`
      }
    }
    return passed || `${block}\n\n`
  }

  private note(payload: unknown): void {
    const piece = extractTextFromOpenAiLikePayload(payload)
    this.text += piece
    if (piece) this.follower.onText?.(piece)
    const activity = this.follower.onToolActivity && resolveToolActivityText(payload)
    if (activity) this.follower.onToolActivity?.(activity)
    if (this.text.length > 2 * MAX_PARTIAL_TEXT_CHARS) this.text = this.text.slice(-MAX_PARTIAL_TEXT_CHARS)
    if (this.progress === 'empty') this.progress = 'text'
    for (const { delta, finish_reason } of choicesOf(payload)) {
      const { tool_calls } = fieldsOf(delta)
      if (finish_reason) this.progress = 'finished'
      else if (Array.isArray(tool_calls) && tool_calls.length) this.progress = 'tool-call'
    }
  }
}

const closingChunks = (): string => chunkOf({}, 'stop') + END_MARKER

function chunkOf(delta: object, finish_reason: 'stop' | null = null): string {
  const now = Date.now()
  const head = { id: `chatcmpl-${now}`, object: 'chat.completion.chunk', created: Math.floor(now / 1000) }
  return `data: ${JSON.stringify({ ...head, choices: [{ index: 0, delta, finish_reason }] })}\n\n`
}
