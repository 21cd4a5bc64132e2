/** A request to make or move an event or a to-do must have run a tool before its answer may report success. */
import { trimText } from '../../common/text_utils.ts'
import type { ForcedScheduleToolRule } from '../prompt/schedule_tool_semantic_rule.ts'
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
const DONE = '(?:已|已经|成功|完成|安排好|创建好|新增好|修改好|更新好)'
const THING = '(?:日程|会议|提醒|待办|任务|事项)'
const SCHEDULE_SUCCESS_CLAIM_PATTERN = new RegExp(
  `${DONE}.{0,18}${THING}|${THING}.{0,18}${DONE}|strivo://schedule/`,
  'i',
)
/** It leaves no doubt, also where the review has seen no claim. A text about somebody's tasks does not read so. */
const CLAIM_TO_USER = new RegExp(
  `(?:已|成功)经?(?:[为给帮替][你您].{0,12}ACTION|.{0,12}ACTION.{0,18}${THING})|strivo://schedule/`.replaceAll(
    'ACTION',
    '(?:创建|新增|添加|安排|预约|设置|修改|更新|改到|改为)',
  ),
  'i',
)

const LOOK_UPS = ['strivo_schedule_overview', 'strivo_schedule_task_list']
/** After a look-up, this tells of what was found. */
const FOUND = /strivo:\/\/schedule\/[^\s)]*|(?:已经?|成功)(?:[为给帮替][你您])?(?:找到|查到|查询|查找|获取)/gi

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
  const rule = session.turn.prepared?.forcedToolRule
  const missing = missingToolsOf(session)
  const said = withoutFinds(session, answer.reply)
  const claims = SCHEDULE_SUCCESS_CLAIM_PATTERN.test(trimText(said, 4000))
  const asksBack = !claims && isLikelyComposeFollowupQuestion(said)
  if (!rule || !missing.length || asksBack) return answer
  const question = buildForcedToolRuleCorrectionPrompt(messageOf(session), rule, missing, answer.reply)
  const review = await attemptCorrection(session, 'forced-tool-rule-correction', question)
  const decision = readReview(review?.text ?? '')
  const isNeeded = decision === 'need_tool' || (decision === '' ? claims : CLAIM_TO_USER.test(said))
  if (!isNeeded) return answer
  const order = buildForcedToolRuleExecutionPrompt(messageOf(session), rule, missing)
  const executed = await attemptCorrection(session, 'forced-tool-rule-execution', order)
  return executed?.kind === 'reply' ? corrected(executed.text) : { ...answer, resultStatus: 'indeterminate' }
}

export const claimsUnprovenScheduleChange = (session: CorrectionSession, reply: string): boolean =>
  missingToolsOf(session).length > 0 && CLAIM_TO_USER.test(withoutFinds(session, reply))

const missingToolsOf = ({ turn }: CorrectionSession): readonly string[] =>
  resolveMissingForcedTools(turn.prepared?.forcedToolRule, turn.toolCalls.completedToolNames)

const withoutFinds = ({ turn }: CorrectionSession, reply: string): string =>
  LOOK_UPS.some((name) => turn.toolCalls.completedToolNames.has(name)) ? reply.replace(FOUND, '') : reply
