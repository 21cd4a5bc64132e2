/** What has become of a turn's tool calls, in all its prompts and sub-agents. */
import { basename } from 'node:path'
import type { ToolPart } from '@redizozeza-ai/sdk/v2/client'
import {
  CHANGING_TOOL_LABELS,
  OPENCODE_CHAT_STEP_COPY as COPY,
  DETAIL_TOOL_ACTIVITY_RULES,
  TOOL_EFFECTS,
} from '../../../../../base/assistant/opencode_chat_step_copy.ts'
import { quoteWords } from '../../../../../base/assistant/quote_words.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { trimText } from '../../common/text_utils.ts'
import { isImageGenerationToolOutputPart } from '../reply/generated_images.ts'
import { extractUserFacingResultFromToolOutputs } from '../reply/tool_results.ts'

type Failure = '已拒绝' | '未成功' | '无法确认'

interface Call {
  readonly tool: string
  readonly callId: string
  readonly messageId: string
  /** The ids of what it changes, or its file's name; none for what it creates. */
  readonly targets: readonly string[]
  /** "ran": a command, of which nobody knows whether it has changed anything. */
  readonly outcome: 'begun' | 'running' | 'done' | 'ran' | Failure
  /** What it has done, in the words of our own tools, or what it was to do. */
  readonly text: string
}

export class ToolCalls {
  /** In the order in which they began. */
  private readonly calls = new Map<string, Call>()
  /** Those without the user's consent, as the server names them, with what he was asked. */
  private readonly held = new Map<string | undefined, string>()

  hold(callId?: string, question?: unknown): void {
    this.held.set(callId, trimText(question, Infinity))
  }

  release(callId?: string): void {
    this.held.delete(callId)
  }

  take(part: ToolPart): void {
    const { id, callID: callId, messageID: messageId, tool: called, state } = part
    const isPicture = isImageGenerationToolOutputPart(part)
    // The server's stand-in for a call that it could not parse.
    const isInvalid = called === 'invalid' && !isPicture
    const tool = isInvalid ? String(state.input.tool) : called
    const outcome = isInvalid ? '未成功' : outcomeOf(tool, state, isPicture)
    // It asks before it does anything, but may have to wait until it can ask.
    if (outcome === 'begun' && /^strivo_\w+_delete/.test(tool)) this.hold(callId)
    const isTold = outcome === 'done' && state.status === 'completed' && CHANGING_TOOL_LABELS.has(tool)
    const result = isTold ? extractUserFacingResultFromToolOutputs([state.output]) : ''
    const refused = outcome === '已拒绝' ? /^(.*)？$/m.exec(this.held.get(callId) ?? '')?.[1] : ''
    const text = isPicture ? COPY.pictureStep : result || refused || describe(tool, state.input)
    const target = trimText(state.input[tool.startsWith('strivo_office_') ? 'localId' : 'id'] ?? fileOf(state.input))
    this.calls.set(id, { tool, callId, messageId, targets: target.split(',').filter(Boolean), outcome, text })
  }

  /** Of those that have done their work, or may have, and of those that the user has refused. */
  get completedToolNames(): ReadonlySet<string> {
    const settled = [...this.calls.values()].filter(({ outcome }) => !['begun', 'running', '未成功'].includes(outcome))
    return new Set(settled.map(({ tool }) => tool))
  }

  /**
   * The small lines below an answer, once its turn is over. That nothing was changed is told only where somebody may
   * believe otherwise.
   */
  summarize(isChangeExpected: boolean): string {
    const calls = [...this.calls.values()].flatMap((call): Call | [] => {
      const { tool, callId, outcome } = call
      if (TOOL_EFFECTS.get(tool) === 'reads' || outcome === 'begun') return []
      if (outcome !== 'running') return call
      // A stop may have come too late for it, but not while it waited for consent.
      return this.held.has(callId) ? [] : { ...call, outcome: isOpen(tool) ? 'ran' : '无法确认' }
    })
    const textsOf = (outcome: Call['outcome']) => {
      const listed = calls.filter((call, place) => call.outcome === outcome && !isDoneLater(call, calls.slice(place)))
      // Each change counts, also of two things with one name; a file may be written several times.
      const keyOf = ({ text, targets }: Call) => (outcome === 'done' ? `${text} ${targets.join()}` : text)
      return [...new Map(listed.map((call) => [keyOf(call), call.text])).values()]
    }
    const isUnchanged = calls.every(({ outcome }) => outcome === '未成功' || outcome === '已拒绝')
    const lines = {
      [COPY.changesPrefix]: isUnchanged && (isChangeExpected || calls.length) ? [COPY.noChanges] : textsOf('done'),
      // Where nothing was changed, the line above says enough.
      [COPY.undoneChangesPrefix]: [...textsOf('未成功'), ...(isUnchanged ? [] : textsOf('已拒绝'))],
      [COPY.unknownChangesPrefix]: textsOf('无法确认'),
      '': textsOf('ran'),
    }
    return Object.entries(lines)
      .flatMap(([prefix, texts]) =>
        texts.length ? prefix + asLine(texts, prefix === COPY.changesPrefix ? '；' : '、') : [],
      )
      .join('\n')
  }
}

/** Whether a failed or refused call was made up for. The model knows of that only after the message with that call. */
function isDoneLater({ outcome, tool, messageId, targets }: Call, later: readonly Call[]): boolean {
  if (outcome !== '未成功' && outcome !== '已拒绝') return false
  const isDone = (call: Call) => call.outcome === 'done' || call.outcome === 'ran'
  const done = later.filter((call) => isDone(call) && call.tool === tool && call.messageId !== messageId)
  return done.length > 0 && targets.every((target) => done.some((call) => call.targets.includes(target)))
}

function outcomeOf(tool: string, state: ToolPart['state'], isPicture: boolean): Call['outcome'] {
  if (state.status === 'pending') return 'begun'
  if (state.status === 'running') return 'running'
  const failure = failureOf(state, fieldsOf(state.metadata))
  return isPicture || !isOpen(tool) || failure === '已拒绝' ? (failure ?? 'done') : 'ran'
}

/** Whether nobody can tell what it does, as with a command. */
const isOpen = (tool: string): boolean => !TOOL_EFFECTS.has(tool)

const stepOf = (tool: string) => CHANGING_TOOL_LABELS.get(tool) ?? DETAIL_TOOL_ACTIVITY_RULES.get(tool)

const fileOf = ({ filePath }: Record<string, unknown>): string => basename(trimText(filePath, Infinity))

function describe(tool: string, input: Record<string, unknown>): string {
  const subject = trimText(input.title ?? input.name ?? fileOf(input), 200)
  return (stepOf(tool)?.label ?? COPY.otherStep) + (subject && quoteWords(subject, '「」'))
}

/** Links are left out, since nothing opens them there. */
const asLine = (texts: readonly string[], mark: string): string =>
  texts
    .map((text) =>
      text
        .replace(/\[([^\]]*)\]\(strivo:[^)]*\)/g, '$1')
        .replace(/\s+/g, ' ')
        .replace(/。$/, ''),
    )
    .join(mark)

/** Our own tools and commands end in good order also when they have not done their work. */
export function failureOf(
  state: ToolPart['state'],
  { ok, exit, isRefused, isUnknown }: Record<string, unknown>,
): Failure | undefined {
  if (isRefused === true) return '已拒绝'
  if (isUnknown === true) return '无法确认'
  if (state.status === 'error') return /rejected|dismissed/.test(state.error) ? '已拒绝' : '未成功'
  return state.status === 'completed' && (ok === false || Number(exit) > 0) ? '未成功' : undefined
}
