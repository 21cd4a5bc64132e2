/** A session's stored messages as a conversation: the user's questions and the answers to them. */
import type { Part } from '@redizozeza-ai/sdk/v2/client'
import type { OpencodeSessionMessage } from '../../../../base/assistant/chat_stream.ts'
import { isOpencodeProgressText } from '../../../../base/assistant/opencode_chat_step_activity.ts'
import { parseJson } from '../../../../base/read_values.ts'
import { trimText } from '../common/text_utils.ts'
import { questionOfPrompt, requestedSkillsOfPrompt } from './prompt/prompt_markers.ts'
import { FORCED_TOOL_REVIEW, isCorrectionPrompt } from './reply/correction_prompts.ts'
import { GO_ON_PROMPT } from './reply/cut_off.ts'
import { sanitizeSkillFacingReply } from './reply/reply_cleaning.ts'
import { extractUserFacingResultFromToolOutputs, isReadContent } from './reply/tool_results.ts'
import { MAX_REPLY_CHARS, type StoredMessage, textOfParts } from './session_views.ts'

const TECHNICAL_TRACE =
  /\/open-model|<skill_content|capabilityDetails|open_model_.*\.py|references\/open-model|tool part completed|session\.error|^\s*\{\s*"enabled"\s*:/im
const TRACE_LINE =
  /^(?:$|```|<\/?(?:path|skill_content|content)\b|capabilityDetails\s*:\s*\[)|正在读取技能|"path"\s*:\s*"[^"]*\/open-model/i

/** The oldest first; messages without text are left out. */
export function toSessionMessages(stored: readonly StoredMessage[]): OpencodeSessionMessage[] {
  const rounds: { readonly opening: string; messages: OpencodeSessionMessage[] }[] = []
  for (const message of stored.toSorted((a, b) => a.info.time.created - b.info.time.created)) {
    if (isHousekeeping(message)) continue
    const isPrompt = message.info.role === 'user'
    const opening = isPrompt ? textOfParts(message.parts) : ''
    if (isPrompt || !rounds.length) rounds.push({ opening, messages: [] })
    const view = toSessionMessage(message)
    if (view.content && !isCorrectionPrompt(opening)) rounds.at(-1)?.messages.push(view)
  }
  return rounds.reduce<OpencodeSessionMessage[]>((shown, { opening, messages }) => {
    if (opening.startsWith(FORCED_TOOL_REVIEW)) return shown
    // A corrected answer stands in place of the first one.
    const isReplaced = isCorrectionPrompt(opening) && messages.length > 0
    const kept = isReplaced ? shown.slice(0, shown.findLastIndex(({ role }) => role === 'user') + 1) : shown
    return [...kept, ...messages]
  }, [])
}

/** A compaction, or the program's word that the agent shall go on. What follows belongs to the question before. */
const isHousekeeping = ({ info, parts }: StoredMessage): boolean =>
  info.role === 'assistant'
    ? info.summary === true
    : textOfParts(parts) === GO_ON_PROMPT || !parts.some((part) => part.type === 'text' && !part.synthetic)

function toSessionMessage({ info, parts }: StoredMessage): OpencodeSessionMessage {
  const text = textOfParts(parts)
  const isUser = info.role === 'user'
  return {
    id: info.id,
    role: info.role,
    content: trimText(isUser ? questionOfPrompt(text) : answerOf(text, parts), MAX_REPLY_CHARS),
    createdAt: info.time.created,
    contentType: 'text',
    tools: isUser ? requestedSkillsOfPrompt(text) : [],
    tool_calls: [...new Set(parts.flatMap((part) => (part.type === 'tool' ? part.tool : [])))],
    sid: info.id,
    model: info.role === 'assistant' ? `${info.providerID}/${info.modelID}` : '',
  }
}

/** What the tools of a message answered counts for more than what the agent said while it called them. */
function answerOf(text: string, parts: readonly Part[]): string {
  const outputs = parts.flatMap((part) =>
    part.type === 'tool' && part.state.status === 'completed' ? part.state.output : [],
  )
  const result = extractUserFacingResultFromToolOutputs(outputs)
  const data = typeof parseJson(text) === 'object' ? extractUserFacingResultFromToolOutputs([text]) : ''
  const answer = isReadContent(result) ? text : result || data || text
  const cleaned = sanitizeSkillFacingReply(answer, outputs.length > 0 || answer !== text)
  return TECHNICAL_TRACE.test(cleaned) ? stripTechnicalAndProgressLines(cleaned) : cleaned
}

function stripTechnicalAndProgressLines(text: string): string {
  const lines = text.split('\n').map((line) => line.trimEnd())
  return lines.filter((line) => !TRACE_LINE.test(line.trim()) && !isOpencodeProgressText(line)).join('\n')
}
