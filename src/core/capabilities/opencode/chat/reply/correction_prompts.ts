/** What the agent is told when its answer cannot be given to the user. */
import { trimText } from '../../common/text_utils.ts'
import { MAX_USER_MESSAGE_CHARS } from '../prompt/prompt_markers.ts'
import type { FinalReplyFileVerification } from './final_file_link_verification.ts'
import type { StrivoLinkVerification } from './strivo_final_link_verification.ts'
import { type ForcedScheduleToolRule, TARGET_WORDS } from '../prompt/schedule_tool_semantic_rule.ts'

/** The answers of the review. */
export const NEED_FORCED_TOOL = 'NEED_FORCED_TOOL'
export const NO_FORCED_TOOL = 'NO_FORCED_TOOL'

export const FORCED_TOOL_REVIEW = '强制工具规则复核（只允许输出固定值）：'
const OPENINGS = {
  status: '你刚才已经执行过这个请求，但没有向用户返回可用的最终结果。',
  repetition: '上一条候选回复与历史助手回复完全相同，不能直接返回。',
  links: '上一条候选最终回复包含无法通过本地存在性校验的 Strivo 内链，不能直接返回给用户。',
  files: '上一条候选最终回复声称本地文件已生成，或包含本地文件链接，但没有通过只读文件存在性校验，不能直接返回给用户。',
  execution: '强制工具执行：',
}

/** Whether a stored prompt is the program's own, and no question of the user. */
export const isCorrectionPrompt = (prompt: string): boolean =>
  [FORCED_TOOL_REVIEW, ...Object.values(OPENINGS)].some((opening) => prompt.startsWith(opening))

/** The request is quoted to be answered, not to be carried out again. */
const NOT_AGAIN =
  '本轮已经成功的操作（新建、修改、删除、移动、导入、生成文件等）都已生效，不要再次执行；只重新查询需要核实的内容，并改正回复。'

const KIND_WORDS = { note: '笔记', schedule: '日程', thing: '任务' } as const

type Rule = Pick<ForcedScheduleToolRule, 'ruleId' | 'intent' | 'target'>

/** The agent has worked, but has said nothing. */
export const buildExecutionStatusCheckPrompt = (userMessage: string): string =>
  paragraphs(
    OPENINGS.status,
    '现在不要重复寒暄、不要继续只报进度，也不要复述“正在处理”。',
    NOT_AGAIN,
    '请先检查本会话里刚才的实际执行情况，然后立刻给出最终面向用户的答复。',
    '- 如果任务已经完成，明确说明完成了什么，并直接给出最终结果。',
    '- 如果生成了本地文件，先确认该文件在本地存在，再给出它的路径或 file:/// URI。',
    '- 给出的路径必须与已确认存在的路径完全一致，不得把任务标题、用户给的文件名或猜测的文件名当作产物路径。',
    '- 如果回复中提到的文件路径无法确认存在，说明“本地未找到该文件”或“无法确认文件已生成”，不得当作已完成。',
    '- 如果任务没有完成，说明停在哪一步、目前已知的状态和建议的下一步。',
    '- 如果无法确认是否完成，说明“无法确认”，并概括可以确认的部分。',
    labelled('原始用户请求：', trimText(userMessage, MAX_USER_MESSAGE_CHARS)),
  )

export const buildDuplicateReplyCorrectionPrompt = (userMessage: string, duplicatedReply: string): string =>
  paragraphs(
    OPENINGS.repetition,
    '请基于本轮用户新输入继续回答，给出新的、具体的、有推进的信息。',
    NOT_AGAIN,
    '不要重复下面这段历史回复：',
    trimText(duplicatedReply, 1200),
    labelled('本轮用户新输入：', trimText(userMessage, MAX_USER_MESSAGE_CHARS)),
  )

/** Only asks whether the missing tools are needed. */
export const buildForcedToolRuleCorrectionPrompt = (
  userInput: string,
  rule: Rule,
  missingTools: readonly string[],
  previousReply: string,
): string =>
  [
    FORCED_TOOL_REVIEW,
    `上一轮本地语义规则 ${rule.ruleId} 曾把用户输入判断为“${wordsOf(rule)}”请求，但没有检测到必要工具完成：${joinTools(missingTools)}。`,
    '',
    '现在只做复核：不要调用任何工具，不要解释，也不要输出任何自然语言句子。',
    '请只输出以下两个固定值之一：',
    `- ${NEED_FORCED_TOOL}：用户输入已经提供了足够的信息，仍然需要调用缺失的真实日程或待办工具。`,
    `- ${NO_FORCED_TOOL}：用户输入不是明确的真实操作；或者信息不足，上一轮回复已合理追问或澄清；或者上一轮回复没有声称真实操作已完成。`,
    '',
    '判定约束：',
    `- 上一轮回复只是追问缺少的标题、时间、地点、提醒等信息，或说明没有找到要改的事项，且没有声称已经创建或更新时，输出 ${NO_FORCED_TOOL}。`,
    `- 用户只是自我介绍、提供背景、要求分析文本或描述习惯时，输出 ${NO_FORCED_TOOL}。`,
    `- 用户给出了可执行的标题、时间等关键信息，而上一轮回复跳过了必要工具时，输出 ${NEED_FORCED_TOOL}。`,
    `- 不得自行补全默认的标题、时间或提醒，从而把信息不足的请求判为 ${NEED_FORCED_TOOL}。`,
    '',
    `用户原始输入：\n${trimText(userInput, 6000)}`,
    '',
    `上一轮回复：\n${trimText(previousReply, 4000) || '（上一轮没有可展示回复）'}`,
  ].join('\n')

export const buildForcedToolRuleExecutionPrompt = (
  userInput: string,
  rule: Rule,
  missingTools: readonly string[],
): string =>
  [
    OPENINGS.execution,
    '',
    `上一轮复核已经确认当前请求仍需要处理“${wordsOf(rule)}”，但缺少必要工具：${joinTools(missingTools)}。`,
    '',
    '请现在继续处理，并遵守以下要求：',
    `- 如果信息已经足够，必须先调用缺失的原生工具：${joinTools(missingTools)}。`,
    '- 如果用户输入缺少标题、开始时间、目标对象等新增或编辑所需的关键信息，不要编造默认值，直接向用户追问，且不要调用新增或编辑工具。',
    '- 只有工具返回成功之后，才能说明“已创建”“已更新”“已安排”或“已完成”。',
    '- 最终回复只告诉用户结果或追问缺少的信息，不要提及复核、规则、缺失工具等内部过程。',
    '',
    `用户原始输入：\n${trimText(userInput, 6000)}`,
  ].join('\n')

const wordsOf = ({ intent, target }: Rule): string => `${intent === 'create' ? '新增' : '编辑'}${TARGET_WORDS[target]}`

const joinTools = (tools: readonly string[]): string => tools.join(' / ') || '（未知）'

export const buildStrivoFinalLinkCorrectionPrompt = (
  userMessage: string,
  reply: string,
  { failures }: Pick<StrivoLinkVerification, 'failures'>,
): string =>
  paragraphs(
    OPENINGS.links,
    '请基于真实工具结果重新查询、重新判断或改写回答；如果无法确认目标存在，就移除对应 strivo:// 链接并用保守文字说明。',
    '禁止继续猜测、补齐或保留未经本地数据证实的 strivo://note、strivo://schedule 或 strivo://thing 链接。',
    NOT_AGAIN,
    listOfFailures('失效链接：', failures, ({ type, id }) => `${KIND_WORDS[type]}链接 strivo://${type}/${id}`),
    labelled('上一条候选回复：', trimText(reply, 6000)),
    labelled('原始用户请求：', trimText(userMessage, 4000)),
  )

export const buildFinalReplyFileCorrectionPrompt = (
  userMessage: string,
  reply: string,
  { failures }: Pick<FinalReplyFileVerification, 'failures'>,
): string =>
  paragraphs(
    OPENINGS.files,
    '请基于真实工具结果重新生成、重新查询或保守改写回答；如果无法确认文件存在，就不要继续声称文件已生成，也不要保留未经证实的 file:// 或绝对路径。',
    '本轮已经成功的其他操作（新建、修改、删除、移动、导入等）都已生效，不要再次执行；确实没有生成的文件可以重新生成。',
    '如果用户明确要求 Word/PDF/Excel/PPT 等文件类型，最终回复必须只声明已经真实生成且通过校验的对应类型文件。',
    listOfFailures('文件校验失败：', failures, ({ path }) => `路径 ${path}`),
    labelled('上一条候选回复：', trimText(reply, 6000)),
    labelled('原始用户请求：', trimText(userMessage, 4000)),
  )

function listOfFailures<Target>(
  label: string,
  failures: readonly { readonly target?: Target; readonly reason?: string }[],
  describe: (target: Target) => string,
): string {
  const lines = failures.map(({ target, reason = '未知原因' }, place) => {
    const subject = target ? describe(target) : '缺少可校验文件路径'
    return `${place + 1}. ${subject} 校验失败：${reason}`
  })
  return labelled(label, lines.join('\n'))
}

const paragraphs = (...texts: string[]): string => texts.filter(Boolean).join('\n\n')

const labelled = (label: string, text: string): string => text && `${label}\n${text}`
