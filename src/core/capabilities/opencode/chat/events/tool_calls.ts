/** What has become of a turn's tool calls, in all its prompts and sub-agents. */
import type { ToolPart } from '@redizozeza-ai/sdk/v2/client'
import {
  CHANGING_TOOL_LABELS,
  OPENCODE_CHAT_STEP_COPY as COPY,
} from '../../../../../base/assistant/opencode_chat_step_copy.ts'
import { quoteWords } from '../../../../../base/assistant/quote_words.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { trimText } from '../../common/text_utils.ts'
import { extractUserFacingResultFromToolOutputs } from '../reply/tool_results.ts'

interface EndedCall {
  readonly tool: string
  readonly messageId: string
  /** The id of what it changes; empty for what it creates. */
  readonly target: string
  /** Of what it creates or renames, without links, which are refused. */
  readonly title: string
  readonly failure: ReturnType<typeof failureOf>
  /** What the memory tool has stored. */
  readonly remembered: string
}

export class ToolCalls {
  /** In the order in which they ended. */
  private readonly calls = new Map<string, EndedCall>()

  take({ id, messageID: messageId, tool: called, state }: ToolPart): void {
    if (state.status !== 'completed' && state.status !== 'error') return
    // The server's stand-in for a call that it could not parse.
    const isInvalid = called === 'invalid'
    const tool = isInvalid ? String(state.input.tool) : called
    const failure = isInvalid ? '未成功' : failureOf(state, fieldsOf(state.metadata))
    const isStored = tool === 'memory' && !failure && state.status === 'completed'
    const remembered = isStored ? extractUserFacingResultFromToolOutputs([state.output]) : ''
    const target = trimText(state.input.id)
    const title = trimText(state.input.title ?? state.input.name, 200).replace(/\[([^\]]*)\]\(strivo:[^)]*\)/g, '$1')
    this.calls.set(id, { tool, messageId, target, title, failure, remembered })
  }

  /** Of those that have done their work or were refused by the user. */
  get completedToolNames(): ReadonlySet<string> {
    return new Set(this.settled.map(({ tool }) => tool))
  }

  /** For the small line under the answer: which changes were not made, whatever it says, and what is remembered now. */
  get summary(): string {
    const undone = [...this.calls.values()].flatMap((call, place, calls) => {
      const label = call.failure === '未成功' && CHANGING_TOOL_LABELS.get(call.tool)?.label
      if (!label || calls.slice(place).some((later) => isRetry(later, call))) return []
      return label + (call.title && quoteWords(call.title, '「」'))
    })
    const steps = [...new Set(undone)].join('、')
    const remembered = this.settled.map((call) => call.remembered)
    return [steps && COPY.undoneChangesPrefix + steps, ...remembered].filter(Boolean).join('\n')
  }

  private get settled(): EndedCall[] {
    return [...this.calls.values()].filter(({ failure }) => failure !== '未成功')
  }
}

/** Whether `later` has done what had failed. The model knows of a failure only after the message with that call. */
function isRetry(later: EndedCall, { tool, messageId, target, title }: EndedCall): boolean {
  if (later.failure || later.tool !== tool || later.messageId === messageId) return false
  return !title || later.title === title || (!!later.title && !!target && later.target === target)
}

/** Our own tools and commands end in good order also when they have not done their work. */
export function failureOf(
  state: ToolPart['state'],
  { ok, exit, isRefused }: Record<string, unknown>,
): '已拒绝' | '未成功' | undefined {
  if (isRefused === true) return '已拒绝'
  if (state.status === 'error') return /rejected|dismissed/.test(state.error) ? '已拒绝' : '未成功'
  return state.status === 'completed' && (ok === false || Number(exit) > 0) ? '未成功' : undefined
}
