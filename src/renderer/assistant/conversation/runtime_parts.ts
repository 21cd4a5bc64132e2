/** A running reply, and what each streamed event makes of it. */
import type { ChatStreamEvent, PermissionRequest, QuestionRequest } from '../../../base/assistant/chat_stream.ts'
import {
  isCommandPreparingActivityText,
  isWaitingConfirmationActivity,
  resolveOpencodeRuntimePartType,
  shouldReplaceGenericToolActivityText,
  type ToolActivityDisplay,
} from '../../../base/assistant/opencode_chat_step_activity.ts'
import type { ToolActivityKind } from '../../../base/assistant/opencode_chat_step_copy.ts'

export interface RuntimePart {
  /** Unique among the parts of its reply. */
  readonly key: string
  readonly type: 'text' | 'reasoning' | 'tool' | 'progress' | 'permission' | 'question' | 'todo' | 'compaction'
  readonly text: string
  readonly toolActivityKind?: ToolActivityKind
  readonly activityDisplay?: ToolActivityDisplay
  /** How a step ended that has not done its work. */
  readonly failure?: string
}

export type RuntimeAsk = PermissionRequest | QuestionRequest

export interface ReplyRuntimeState {
  readonly requestId: string
  readonly assistantId: string
  readonly uid: string
  readonly status: 'running' | 'waiting' | 'retry' | 'stopping'
  readonly startedAt: number
  readonly requestedSkill?: string
  /** The notebook asked, and waits for the end. */
  readonly isFromNotebook?: boolean
  /** The core runs it for WeChat by itself, and stores it. */
  readonly isFromWechat?: boolean
  readonly runtimeParts: readonly RuntimePart[]
  /** What the user has to decide before the agent goes on. */
  readonly waitingRequest?: RuntimeAsk
  readonly retryStatus?: { readonly attempt?: number; readonly message?: string; readonly next?: number }
}

type Step = Omit<RuntimePart, 'key'> & { readonly eventKey?: string | undefined }

let partCount = 0

export function updateByEvent(reply: ReplyRuntimeState, { event, data }: ChatStreamEvent): ReplyRuntimeState {
  const withStatus = (status: ReplyRuntimeState['status']) => (reply.status === 'stopping' ? reply.status : status)
  const goOn = (step: Step, parts = reply.runtimeParts): ReplyRuntimeState => ({
    ...reply,
    // Sub-agents work on while one of them waits for the user.
    status: withStatus(reply.waitingRequest ? 'waiting' : 'running'),
    runtimeParts: mergeRuntimePart(parts, step),
  })
  switch (event) {
    case 'delta': {
      const kept = data.replaceContent ? reply.runtimeParts.filter(({ type }) => type !== 'text') : undefined
      return goOn({ type: 'text', text: data.delta }, kept)
    }
    case 'reasoning':
      return goOn({ type: 'reasoning', text: data.text, eventKey: data.eventKey })
    case 'toolActivity': {
      const view = data.toolActivityView
      const kind = data.toolActivityKind ?? view?.kind
      const text = (view?.text || data.toolActivity).trim()
      const type = kind === 'todo' ? kind : 'tool'
      const eventKey = data.toolActivityEventKey
      const { display: activityDisplay, failure } = view ?? {}
      return goOn({ type, text, toolActivityKind: kind, activityDisplay, ...(failure && { failure }), eventKey })
    }
    case 'progress': {
      const { eventKey } = data
      const text = data.message.trim()
      // Each line of a tool comes a second time as a step without a key.
      const isToldByTool = !eventKey && reply.runtimeParts.some((part) => part.text === text)
      if (isToldByTool || data.kind === 'heartbeat') return reply
      const step = { type: resolveOpencodeRuntimePartType('progress', text), text, eventKey } as const
      return { ...reply, runtimeParts: mergeRuntimePart(reply.runtimeParts, step) }
    }
    case 'sessionStatus':
      if (data.type === 'retry') return { ...reply, status: withStatus('retry'), retryStatus: data }
      return reply.status === 'retry' ? { ...reply, status: 'running' } : reply
    case 'permissionRequest':
    case 'questionRequest': {
      const [type, text] =
        event === 'permissionRequest'
          ? (['permission', '等待权限确认'] as const)
          : (['question', '等待问题确认'] as const)
      return waitForAnswer(goOn({ type, text: data.title || text }), data)
    }
    default:
      return reply
  }
}

export const waitForAnswer = (reply: ReplyRuntimeState, waitingRequest: RuntimeAsk): ReplyRuntimeState => ({
  ...reply,
  status: reply.status === 'stopping' ? 'stopping' : 'waiting',
  waitingRequest,
})

/** The user has answered, so nothing says any more that the agent waits for him. */
export const resumeReply = (reply: ReplyRuntimeState): ReplyRuntimeState => ({
  ...reply,
  status: reply.status === 'waiting' ? 'running' : reply.status,
  waitingRequest: undefined,
  runtimeParts: reply.runtimeParts.filter(
    ({ type, text }) => type !== 'permission' && type !== 'question' && !isWaitingConfirmationActivity(text),
  ),
})

export const answerTextOf = (parts: readonly RuntimePart[]): string =>
  parts.flatMap(({ type, text }) => (type === 'text' ? [text] : [])).join('')

/** Text extends the last part; a step replaces its own earlier form, and one that repeats is counted. */
function mergeRuntimePart(parts: readonly RuntimePart[], { eventKey, ...step }: Step): readonly RuntimePart[] {
  const last = parts.at(-1)
  const add = () => [...parts, { ...step, key: eventKey || `${step.type}:${++partCount}` }]
  if (!step.text) return parts
  if (step.type === 'text')
    return last?.type === 'text' ? parts.with(-1, { ...last, text: last.text + step.text }) : add()
  if (isCommandPreparingActivityText(step.text)) return parts

  const own = parts.findIndex(({ key }) => key === eventKey)
  const earlier = parts[own]
  if (earlier) {
    const isNoNews = earlier.text === step.text || shouldReplaceGenericToolActivityText(step.text, earlier.text)
    return isNoNews && earlier.failure === step.failure ? parts : parts.with(own, { ...earlier, ...step })
  }
  if (!last || last.type === 'text') return add()
  const replaceLast = (text: string) => parts.with(-1, { ...step, text, key: eventKey || last.key })
  if (shouldReplaceGenericToolActivityText(last.text, step.text)) return replaceLast(step.text)
  if (shouldReplaceGenericToolActivityText(step.text, last.text)) return parts
  const { base, count } = splitRepeatCount(last.text)
  // of two calls with one name, one may have done what the other could not
  if (base !== step.text || last.failure || step.failure) return add()
  return step.type === 'tool' && last.type === 'tool' ? replaceLast(`${base}（第 ${count + 1} 次）`) : parts
}

export function splitRepeatCount(line: string): { base: string; count: number } {
  const [suffix, count = 1] = /（第\s*(\d+)\s*次）$/.exec(line) ?? ['']
  return { base: line.slice(0, line.length - suffix.length), count: Number(count) }
}
