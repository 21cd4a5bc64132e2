/** What a turn sends to its caller while it runs. */
import type {
  ChatFrames,
  ChatStreamEvent,
  OpencodeAgentStreamSink,
  ProgressPhase,
  TurnEventKind,
  TurnIds,
} from '../../../../../base/assistant/chat_stream.ts'
import type { ToolActivityView } from '../../../../../base/assistant/opencode_chat_step_activity.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { serializeErrorForLog, trimText } from '../../common/text_utils.ts'

const MAX_ACTIVITY_CHARS = 1600

interface StreamOwner {
  readonly ids: TurnIds
  readonly startedAt: number
}

export class TurnStream {
  /** The step lines that were sent, in order. */
  readonly toolActivities: string[] = []
  private readonly failedActivities = new Set<string>()
  private readonly begunParts = new Set<string>()
  /** By line: the calls that were told and have not failed since. */
  private readonly toldParts = new Map<string, Set<string>>()
  private readonly noticeKeys = new Set<string>()
  private readonly turn: StreamOwner
  private sink?: OpencodeAgentStreamSink
  private unsentReasoning?: ChatFrames['reasoning']

  constructor(turn: StreamOwner, sink: OpencodeAgentStreamSink) {
    this.turn = turn
    this.sink = sink
  }

  /** Never fails: a failing sink must not end the turn. */
  emit<K extends TurnEventKind>(event: K, fields: ChatFrames[K]): void {
    this.flushReasoning()
    try {
      // The compiler cannot pair a generic key with its member of the union.
      this.sink?.emit({ event, data: { ...this.turn.ids, ...fields } } as ChatStreamEvent)
    } catch (error) {
      assistantLogger.warn(`[opencode-chat] ${event} not sent`, serializeErrorForLog(error))
    }
  }

  /** Each record repeats the whole text, so of the pieces that arrive in one go only the last is sent. */
  emitReasoning(text: string, partId: string): void {
    const eventKey = `reasoning:${this.turn.ids.requestId}:${partId}`
    if (this.unsentReasoning?.eventKey !== eventKey) {
      this.flushReasoning()
      setImmediate(() => this.flushReasoning())
    }
    this.unsentReasoning = { text, eventKey }
  }

  /**
   * Each line is sent once in a turn, and is followed by a progress step. A failure is told in any case. So is a call that
   * has begun behind it, and one that has begun before where nothing else stands for what has succeeded.
   */
  emitToolActivity(line: string, tool?: { view: ToolActivityView; partId: string }): void {
    const text = trimText(line, MAX_ACTIVITY_CHARS)
    if (!text) return
    const isKnown = this.toolActivities.includes(text)
    const { partId = '', view } = tool ?? {}
    const told = this.toldParts.get(text) ?? new Set()
    this.toldParts.set(text, told)
    const isNewAttempt = this.failedActivities.has(text) && !this.begunParts.has(partId)
    this.begunParts.add(partId)
    if (!view?.failure && told.size && !isNewAttempt) return
    if (view?.failure) {
      this.failedActivities.add(text)
      told.delete(partId)
    } else told.add(partId)
    if (!isKnown) this.toolActivities.push(text)
    const details = tool && {
      toolName: tool.view.toolName,
      toolActivityKind: tool.view.kind,
      toolActivityEventKey: `tool:${this.turn.ids.requestId}:${tool.partId}`,
      toolActivityView: tool.view,
    }
    this.emit('toolActivity', { toolActivity: text, ...details })
    if (!isKnown) this.emitProgress('step', text, resolveStepPhase(text))
  }

  emitProgress(kind: 'step' | 'heartbeat', message: string, phase: ProgressPhase, eventKey?: string): void {
    this.emit('progress', { kind, message, phase, elapsedMs: Date.now() - this.turn.startedAt, eventKey })
  }

  /** Each key is sent once in a turn. */
  emitNotice(notice: ChatFrames['notice']): void {
    if (this.noticeKeys.has(notice.key)) return
    this.noticeKeys.add(notice.key)
    this.emit('notice', notice)
  }

  /** Nothing is sent afterwards. */
  close(): void {
    this.flushReasoning()
    this.sink = undefined
  }

  private flushReasoning(): void {
    const reasoning = this.unsentReasoning
    this.unsentReasoning = undefined
    if (reasoning) this.emit('reasoning', reasoning)
  }
}

export function resolveStepPhase(line: string): ProgressPhase {
  const text = trimText(line, 200)
  if (text.includes('等待')) return 'waiting'
  return /执行|处理|读取|写作|生成|技能|工具/.test(text) ? 'tool' : 'thinking'
}
