/** Has a request for an event or a to-do carried out when nothing was done and the model itself sees that. */
import {
  TOOL_EFFECTS,
  resolveToolActivityKindFromToolName,
} from '../../../../../base/assistant/opencode_chat_step_copy.ts'
import { trimText } from '../../common/text_utils.ts'
import type { ForcedScheduleToolRule } from '../prompt/schedule_tool_semantic_rule.ts'
import {
  NEED_FORCED_TOOL,
  NO_FORCED_TOOL,
  buildForcedToolRuleCorrectionPrompt,
  buildForcedToolRuleExecutionPrompt,
} from '../reply/correction_prompts.ts'
import { type Answer, type CorrectionSession, attemptCorrection, corrected, messageOf } from './corrections.ts'

/** None as soon as anything was changed: that may be what the user meant. Commands mostly look something up. */
export function resolveMissingForcedTools(
  rule: Pick<ForcedScheduleToolRule, 'requiredTools'> | undefined,
  completedToolNames: ReadonlySet<string>,
): readonly string[] {
  const isDone = [...completedToolNames].some(
    (name) => TOOL_EFFECTS.get(name) !== 'reads' && resolveToolActivityKindFromToolName(name) !== 'command',
  )
  return isDone ? [] : (rule?.requiredTools ?? []).filter((name) => !completedToolNames.has(name))
}

export function resolveForcedToolReviewDecision(answer: string): 'need_tool' | 'no_tool' | '' {
  const text = trimText(answer, 1000).toUpperCase()
  const beginsWith = (word: string) => new RegExp(`^${word}\\b`).test(text)
  if (beginsWith(NEED_FORCED_TOOL)) return 'need_tool'
  return beginsWith(NO_FORCED_TOOL) ? 'no_tool' : ''
}

/** Models dress the name up, or explain themselves first. */
function readReview(answer: string): ReturnType<typeof resolveForcedToolReviewDecision> {
  const [named = '', other] = [NEED_FORCED_TOOL, NO_FORCED_TOOL].filter((name) => answer.toUpperCase().includes(name))
  return resolveForcedToolReviewDecision(answer) || resolveForcedToolReviewDecision(other ? '' : named)
}

export async function correctForcedTools(session: CorrectionSession, answer: Answer): Promise<Answer> {
  const { prepared, toolCalls } = session.turn
  const rule = prepared?.forcedToolRule
  const missing = resolveMissingForcedTools(rule, toolCalls.completedToolNames)
  const asksBack = /[?？]/.test(answer.reply)
  if (!rule || !missing.length || asksBack) return answer
  const question = buildForcedToolRuleCorrectionPrompt(messageOf(session), rule, missing, answer.reply)
  const review = await attemptCorrection(session, 'forced-tool-rule-correction', question)
  if (readReview(review?.text ?? '') !== 'need_tool') return answer
  const order = buildForcedToolRuleExecutionPrompt(messageOf(session), rule, missing)
  const executed = await attemptCorrection(session, 'forced-tool-rule-execution', order)
  return executed?.kind === 'reply' ? corrected(executed.text) : { ...answer, resultStatus: 'indeterminate' }
}
