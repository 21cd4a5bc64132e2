/** Picks the text of a prompt that is over: the agent's own words, else what its tools answered. */
import { assistantLogger } from '../../common/assistant_logger.ts'
import { serializeErrorForLog, trimText } from '../../common/text_utils.ts'
import { resolvePossibleContextLimitMessageForGenericReply } from '../context/generic_error_reply.ts'
import { NO_REPLY_MESSAGE } from '../error_messages.ts'
import { canonicalizeComposeNoteItemFinal } from '../reply/compose_note_canonicalizer.ts'
import {
  MAX_COMPOSE_CHARS,
  NOTE_ITEM_MARKER,
  isValidComposeNoteItem,
  normalizeComposeNoteItemBoundarySpacing,
} from '../reply/compose_note_item.ts'
import { resolveComposeNoteType } from '../reply/compose_note_title.ts'
import { isSkillProgressOnlyText } from '../reply/progress_only.ts'
import { mergeUserFacingToolResultIntoReply, sanitizeSkillFacingReply } from '../reply/reply_cleaning.ts'
import { extractUserFacingResultFromToolOutputs, isReadContent } from '../reply/tool_results.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import type { PendingRequest } from './pending_request.ts'
import type { Turn } from './turn.ts'

const NOTE_START = '@@@{"noteName":'

export interface PendingResult {
  readonly text: string
  /** "empty_user_facing_result": something was done, but there is no answer; `text` tells the user. */
  readonly kind: 'reply' | 'empty_user_facing_result'
}

export async function choosePendingResult(
  turn: Turn,
  runtime: RuntimeRef,
  pending: PendingRequest,
  model?: string,
): Promise<PendingResult> {
  const toolOutputs = await pending.tools.collectOutputs(turn.prepared?.workspace?.dailyPath)
  const hasUsedSkill = turn.skillsUsed.size > 0
  const written = finishNote(turn, pending, trimText(pending.messages.replyText, MAX_COMPOSE_CHARS))
  const isNote = isValidComposeNoteItem(written)
  const { toolActivities } = turn.stream
  const hasAttachments = !!turn.prepared?.attachments.length
  const isProgress = !isNote && isSkillProgressOnlyText(written, { hasAttachments, hasUsedSkill, toolActivities })
  if (written && !isProgress) {
    await assertNoContextLimit(turn, runtime, written, model)
    const reply = isNote ? written : sanitizeSkillFacingReply(written, hasUsedSkill)
    const merge = { reply, toolOutputs, hasSkillRequirement: hasUsedSkill, preserveStructuredReply: isNote }
    return { text: mergeUserFacingToolResultIntoReply(merge) || reply, kind: 'reply' }
  }
  const result = extractUserFacingResultFromToolOutputs(toolOutputs)
  // A note that was read is what the answer should have been made of.
  if (result && !isReadContent(result)) return { text: sanitizeSkillFacingReply(result, hasUsedSkill), kind: 'reply' }
  if (!written && !pending.tools.hasWorked) throw new Error(NO_REPLY_MESSAGE)
  const skills = [...turn.skillsUsed].join('、')
  const work = skills ? `已调用【${skills}】处理` : '任务已执行'
  const message = `${work}，但未返回可展示的最终结果。请重试并明确你的目标操作。`
  return { text: message, kind: 'empty_user_facing_result' }
}

/** A written text becomes one note block. What stands beside a note otherwise, and further notes, stay in the answer. */
export function finishNote(turn: Turn, { messages }: PendingRequest, text: string): string {
  const isOneNote = turn.isNoteExpected && text.split(NOTE_START).length <= 2
  if (!isOneNote && isValidComposeNoteItem(text)) return closeLastNote(normalizeComposeNoteItemBoundarySpacing(text))
  const request = turn.prepared?.message ?? ''
  const { content } = canonicalizeComposeNoteItemFinal({
    text,
    composeExpected: turn.isNoteExpected,
    composeUsed: turn.isNoteSkillUsed,
    fallbackTitle: request,
    fallbackType: resolveComposeNoteType(request),
    fallbackCreateTime: messages.noteCreateTime,
  })
  return content
}

function closeLastNote(text: string): string {
  const last = text.split(NOTE_START).at(-1) ?? ''
  return last.split('\n').includes(NOTE_ITEM_MARKER) ? text : `${text}\n${NOTE_ITEM_MARKER}`
}

async function assertNoContextLimit(turn: Turn, runtime: RuntimeRef, reply: string, model?: string): Promise<void> {
  const message = await resolvePossibleContextLimitMessageForGenericReply(runtime, {
    sessionId: turn.sessionId,
    reply,
    model,
  }).catch((error: unknown) => {
    assistantLogger.warn('[opencode-chat] context risk not assessed', serializeErrorForLog(error))
    return ''
  })
  if (message) throw new Error(message)
}
