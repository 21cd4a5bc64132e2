/** A request to make or move an event or a to-do must have run a tool before its answer may report success. */
import { trimText } from '../../common/text_utils.ts'
import { type ForcedScheduleToolRule, resolveReportedScheduleToolRule } from '../prompt/schedule_tool_semantic_rule.ts'
import { isLikelyComposeFollowupQuestion } from '../reply/compose_note_canonicalizer.ts'
import {
  NEED_FORCED_TOOL,
  NO_FORCED_TOOL,
  buildForcedToolRuleCorrectionPrompt,
  buildForcedToolRuleExecutionPrompt,
} from '../reply/correction_prompts.ts'
import { type Answer, type CorrectionSession, attemptCorrection, corrected, messageOf } from './corrections.ts'

const STRIVO_SCHEDULE_TOOL_NAMES = [
  'strivo_schedule_create',
  'strivo_schedule_update',
  'strivo_schedule_delete',
  'strivo_schedule_operate',
]
/** "未能成功修改" claims nothing. */
const NOT_DENIED = '(?<![未没]能?|没有|无法|不能)'
const DONE = `${NOT_DENIED}(?:已|已经|成功|完成|安排好|创建好|新增好|修改好|更新好)`
const THING = '(?:日程|会议|提醒|待办|任务|事项)'
const SCHEDULE_SUCCESS_CLAIM_PATTERN = new RegExp(
  `${DONE}.{0,18}${THING}|${THING}.{0,18}${DONE}|strivo://schedule/`,
  'i',
)
/** It leaves no doubt, also where the review has seen no claim. A mail about a moved meeting does not read so. */
const CLAIM_TO_USER = new RegExp(
  `${NOT_DENIED}(?:已|成功)经?[为给帮替][您你].{0,12}(?:创建|新增|添加|安排|预约|设置|修改|更新|改到|改为)|strivo://schedule/`,
  'i',
)

const LOOK_UPS = ['strivo_schedule_overview', 'strivo_schedule_task_list']
const ASKS_WHICH = /哪[一个场项条次件]|是[^，。\n]*还是[^，。\n]*[?？]|请.{0,4}(?:选择|回复|指定)/
/** Whatever stands behind it: "如有问题请回复我". What a look-up has found may have been 安排 before. */
const CHANGED = new RegExp(
  `${NOT_DENIED}(?<![您你])(?:已|成功)[^，。！？\\n]{0,18}` +
    '(?:创建|新增|添加|设置|预约|修改|更新|改[到为成期]|推迟|(?:安排|约|设)好)(?![过的])',
)
/** In front of a courteous "还需要什么吗？" */
const MAY_CLAIM = /已|成功|完成|好了|改.{0,12}了|strivo:\/\/schedule\//

/** Any of the schedule tools that change something satisfies a rule. */
export function resolveMissingForcedTools(
  rule: Pick<ForcedScheduleToolRule, 'requiredTools'> | undefined,
  completedToolNames: ReadonlySet<string>,
): readonly string[] {
  const isDone = STRIVO_SCHEDULE_TOOL_NAMES.some((name) => completedToolNames.has(name))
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
  const asked = session.turn.prepared?.forcedToolRule
  const rule = asked ?? resolveReportedScheduleToolRule(answer.reply)
  const missing = missingToolsOf(session, rule)
  const said = claimingText(session, answer.reply)
  const asksBack = !said || (!MAY_CLAIM.test(said) && isLikelyComposeFollowupQuestion(said))
  if (!rule || !missing.length || asksBack) return answer
  const question = buildForcedToolRuleCorrectionPrompt(messageOf(session), rule, missing, answer.reply)
  const review = await attemptCorrection(session, 'forced-tool-rule-correction', question)
  const decision = readReview(review?.text ?? '')
  const claim = decision ? CLAIM_TO_USER : SCHEDULE_SUCCESS_CLAIM_PATTERN
  // An earlier change, of which the user has asked, is reported in the same words.
  if (decision !== 'need_tool' && !(asked && claim.test(trimText(said, 4000)))) return answer
  const order = buildForcedToolRuleExecutionPrompt(messageOf(session), rule, missing)
  const executed = await attemptCorrection(session, 'forced-tool-rule-execution', order)
  return executed?.kind === 'reply' ? corrected(executed.text) : { ...answer, resultStatus: 'indeterminate' }
}

export const claimsUnprovenScheduleChange = (session: CorrectionSession, reply: string): boolean =>
  missingToolsOf(session).length > 0 &&
  [CLAIM_TO_USER, CHANGED].some((claim) => claim.test(claimingText(session, reply)))

const missingToolsOf = ({ turn }: CorrectionSession, rule = turn.prepared?.forcedToolRule): readonly string[] =>
  resolveMissingForcedTools(rule, turn.toolCalls.completedToolNames)

/** After a look-up, neither a link to an event claims anything nor does the question which one is meant. */
function claimingText({ turn }: CorrectionSession, reply: string): string {
  if (!LOOK_UPS.some((name) => turn.toolCalls.completedToolNames.has(name))) return reply
  return ASKS_WHICH.test(reply) && !CHANGED.test(reply) ? '' : reply.replaceAll('strivo://schedule/', '')
}
