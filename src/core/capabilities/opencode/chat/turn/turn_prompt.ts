/** Gathers everything that the user gave a turn, and makes the prompt of it. */
import type { OrvelWorkspaceInfo } from '../../../../../base/assistant/assistant_turn_routes.ts'
import { errorMessage } from '../../../../../base/error_message.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { getLocalMemorySystemPromptSnapshot } from '../../memory/local_memory_system_prompt.ts'
import { WorkspaceUse } from '../../workspace/completion_hooks.ts'
import { ensureOrvelWorkspaceInfo } from '../../workspace/orvel_workspace.ts'
import type { PromptAttachment } from '../attachments/chat_attachment.ts'
import { resolveCommandPromptForInput, stripCommandRenderMarkers } from '../commands/command_prompt.ts'
import { buildOpencodeSdkPromptParts, buildPrompt } from '../prompt/chat_prompt.ts'
import { resolveMentraPersonalizationContext } from '../prompt/personalization.ts'
import { ATTACHMENT_ONLY_FALLBACK_MESSAGE } from '../prompt/prompt_markers.ts'
import { recentConversation } from '../prompt/recent_conversation.ts'
import { type ForcedScheduleToolRule, resolveForcedScheduleToolRule } from '../prompt/schedule_tool_semantic_rule.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import type { AgentPromptPayload } from './prompt_dispatch.ts'
import { prepareAttachments, stageWholeQuestion } from './turn_attachments.ts'
import type { Turn } from './turn.ts'

export interface PreparedTurn {
  /** Whole and without command markers; a fixed text when only attachments were sent. */
  readonly message: string
  readonly attachments: readonly PromptAttachment[]
  /** Undefined when no folder could be made. */
  readonly workspace?: OrvelWorkspaceInfo
  readonly workspaceUse: WorkspaceUse
  readonly forcedToolRule?: ForcedScheduleToolRule
  readonly prompt: Omit<AgentPromptPayload, 'model'>
}

/** `selectedModel` is the model that will answer. */
export async function prepareTurn(turn: Turn, runtime: RuntimeRef, selectedModel: string): Promise<PreparedTurn> {
  const { payload, userMessage, requestedSkill, taskScope } = turn.context
  const workspaceUse = new WorkspaceUse(turn.signal)
  const opening = ensureOrvelWorkspaceInfo()
  const workspace = await opening.catch((error: unknown) => {
    assistantLogger.warn(`[opencode-chat] no workspace: ${errorMessage(error)}`)
    return undefined
  })
  const given = await prepareAttachments(payload, opening)
  const message = stripCommandRenderMarkers(userMessage) || (given.length ? ATTACHMENT_ONLY_FALLBACK_MESSAGE : '')
  if (!message) throw new Error('Message is empty and cannot be sent.')
  const wholeQuestion = await stageWholeQuestion(message, opening)
  const [commandPrompt, personalizationContext, system] = await Promise.all([
    payload.isolatedSession ? undefined : resolveCommandPromptForInput(message),
    resolveMentraPersonalizationContext(),
    getLocalMemorySystemPromptSnapshot(),
    workspace && workspaceUse.runOpencodeCompletionHooksBefore(workspace.dailyPath),
  ])
  const forcedToolRule = resolveForcedScheduleToolRule(message)
  const attachments = wholeQuestion ? [...given, wholeQuestion] : given
  const input = {
    ...payload,
    userMessage: message,
    selectedModel,
    requestedSkill,
    forcedToolRule,
    commandPrompt,
    personalizationContext,
    conversation: recentConversation(payload.conversationContext),
    attachments: given,
    wholeQuestion,
    orvelWorkspace: workspace,
  }
  const text = buildPrompt(input, taskScope)
  // Sizes only: the prompt holds the user's words, memory and commands.
  const sizes = { textLength: text.length, memoryLength: system.length, attachments: attachments.length }
  assistantLogger.info('[opencode-chat] prompt built', { ...turn.ids, ...sizes, ruleId: forcedToolRule?.ruleId })
  const prompt = { parts: await buildOpencodeSdkPromptParts(runtime, text, attachments), ...(system && { system }) }
  return { message, attachments, workspace, workspaceUse, forcedToolRule, prompt }
}
