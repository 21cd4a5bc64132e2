/** How close a session has come to what its model can take in. */
import { errorMessage } from '../../../../../base/error_message.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { resolveModelMaxInputTokens } from '../../common/model_context_budget.ts'
import { DEFAULT_MODEL_MAX_INPUT_TOKENS } from '../../common/model_limit.ts'
import { trimText } from '../../common/text_utils.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { readStoredMessages } from '../session_views.ts'

/** From here on, a failure without a reason is put down to the length of the conversation. */
export const GENERIC_ERROR_CONTEXT_RISK_RATIO = 0.9
const ESTIMATED_CHARS_PER_TOKEN = 3
/**
 * Applies to a single part, not to the session, so several long outputs still add up.
 */
const MAX_PART_CHARS = 80_000
const MAX_FILE_CHARS = 10_000

/**
 * Two views of the same messages: the estimate comes from the length of their text, the actual
 * counts from the `tokens` fields they carry. A count is 0 when no message reports one.
 */
export interface SessionContextUsage {
  readonly messageCount: number
  readonly textChars: number
  readonly estimatedTokens: number
  /**
   * For information only: the risk is judged by the two maxima and the estimate.
   */
  readonly lastActualInputTokens: number
  readonly maxActualInputTokens: number
  readonly maxActualTotalTokens: number
  readonly compacted: boolean
}

export interface SessionContextRisk {
  readonly highRisk: boolean
  readonly maxInputTokens: number
  readonly riskThresholdTokens: number
  readonly comparableTokens: number
  readonly usage: SessionContextUsage
}

/** Never fails: a session that cannot be read is at no risk. */
export async function assessSessionContextLimitRisk(
  runtime: RuntimeRef,
  sessionId: string,
  model = runtime.defaultModel,
): Promise<SessionContextRisk> {
  // A failed lookup does not end the assessment: the default limit takes its place, and the
  // threshold is derived from that.
  const maxInputTokens = await resolveModelMaxInputTokens(model).catch((error: unknown) => {
    const message = trimText(errorMessage(error), 400)
    assistantLogger.warn(`[opencode-context-risk] resolve-model-budget-failed model=${model} error=${message}`)
    return DEFAULT_MODEL_MAX_INPUT_TOKENS
  })
  const riskThresholdTokens = Math.floor(maxInputTokens * GENERIC_ERROR_CONTEXT_RISK_RATIO)
  const limits = { maxInputTokens, riskThresholdTokens }
  try {
    const usage = summarizeRawSessionContextUsage(await readStoredMessages(runtime, sessionId))
    const { maxActualTotalTokens, maxActualInputTokens, estimatedTokens } = usage
    // The largest figure decides, because messages may carry no token counts. With none reported,
    // 300,000 characters still count as 100,000 tokens; a reported total of 120,000 would outweigh
    // them.
    const comparableTokens = Math.max(maxActualTotalTokens, maxActualInputTokens, estimatedTokens)
    // Reaching the threshold is enough: a limit of 200,000 gives 180,000, and a session at exactly
    // 180,000 is at high risk.
    const highRisk = comparableTokens >= riskThresholdTokens
    const details = { sessionId, model, ...limits, comparableTokens, ...usage }
    if (highRisk) assistantLogger.warn('[opencode-context-risk] generic-error high-risk', details)
    return { highRisk, ...limits, comparableTokens, usage }
  } catch (error) {
    const message = trimText(errorMessage(error), 400)
    const details = { sessionId, model, ...limits, error: message }
    assistantLogger.warn('[opencode-context-risk] generic-error read-session-failed', details)
    return { highRisk: false, ...limits, comparableTokens: 0, usage: summarizeRawSessionContextUsage([]) }
  }
}

/** Anything but a list of messages counts as none. */
export function summarizeRawSessionContextUsage(messages: unknown): SessionContextUsage {
  const list = (Array.isArray(messages) ? messages : []).map(fieldsOf)
  const records = list.map(({ info, message, data, parts }) => ({
    info: fieldsOf(info ?? message ?? data),
    parts: (Array.isArray(parts) ? parts : []).map(fieldsOf),
  }))
  // Yields one number per message, the highest of this kind found in its info, a nested message,
  // its parts or their states. The order of the messages is kept, which `lastActualInputTokens`
  // relies on when it searches from the end.
  const highest = (kind: 'input' | 'total') =>
    records.map(({ info, parts }) => {
      const places = [info, fieldsOf(info.message), ...parts, ...parts.map(({ state }) => fieldsOf(state))]
      return Math.max(...places.map(({ tokens }) => countOf(fieldsOf(tokens)[kind])))
    })
  const parts = records.flatMap((record) => record.parts)
  const textChars = parts.reduce((sum, part) => sum + collectPartText(part).length, 0)
  const inputs = highest('input')
  // The leading 0 in the maxima keeps a session without messages at 0, where `Math.max` would
  // otherwise give -Infinity. The estimate rounds up, so 10 characters make 4 tokens.
  return {
    messageCount: records.length,
    textChars,
    estimatedTokens: Math.ceil(textChars / ESTIMATED_CHARS_PER_TOKEN),
    lastActualInputTokens: inputs.findLast((count) => count > 0) ?? 0,
    maxActualInputTokens: Math.max(0, ...inputs),
    maxActualTotalTokens: Math.max(0, ...highest('total')),
    compacted: parts.some(({ type }) => type === 'compaction'),
  }
}

/**
 * Takes numbers and numeric strings, so "1200" counts as 1200. Missing, negative and infinite
 * values become 0 and cannot distort a maximum.
 */
function countOf(value: unknown): number {
  const count = Number(value)
  return Number.isFinite(count) && count > 0 ? count : 0
}

/**
 * A tool counts by its output, and only once completed. A file counts by the text in its source
 * or, without that, by its name. Part types not named here add nothing.
 */
function collectPartText({ type, text, state, source, filename }: Record<string, unknown>): string {
  if (type === 'text' || type === 'step-text' || type === 'reasoning') return trimText(text, MAX_PART_CHARS)
  const { status, output } = fieldsOf(state)
  if (type === 'tool') return status === 'completed' ? trimText(output, MAX_PART_CHARS) : ''
  return type === 'file' ? trimText(fieldsOf(fieldsOf(source).text).value ?? filename, MAX_FILE_CHARS) : ''
}
