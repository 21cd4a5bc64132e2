/** Asks the agent, in the same session, to put right an answer that cannot be given to the user. */
import type { OpencodeAgentRunResult } from '../../../../../base/assistant/chat_stream.ts'
import { errorMessage } from '../../../../../base/error_message.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import type { PromptOptions } from './pending_request.ts'
import { type AgentPromptPayload, runPrompt } from './prompt_dispatch.ts'
import type { PendingResult } from './reply_choice.ts'
import type { Turn } from './turn.ts'

/** How the page learns of the new answer: with the turn's result, or as it is written, in place of the old one. */
const SILENT: PromptOptions = { silentDeltas: true }
const REPLACING: PromptOptions = { replacePendingStreamContent: true }
const CORRECTIONS = {
  'execution-status-check': SILENT,
  'duplicate-reply-correction': SILENT,
  'strivo-final-link-correction': REPLACING,
  'final-file-link-correction': SILENT,
  // It answers with a code word.
  'forced-tool-rule-correction': SILENT,
  'forced-tool-rule-execution': REPLACING,
} as const satisfies Record<string, PromptOptions>

export interface CorrectionSession {
  readonly turn: Turn
  readonly runtime: RuntimeRef
  /** The turn's own prompt; a correction keeps its model and system text. */
  readonly prompt: AgentPromptPayload
}

export type Answer = Pick<OpencodeAgentRunResult, 'resultStatus'> & { readonly reply: string }

export const corrected = (reply: string): Answer => ({ reply, resultStatus: 'completed_after_check' })

/** The user's request, as the corrections quote it. */
export const messageOf = ({ turn }: CorrectionSession): string => turn.prepared?.message ?? turn.context.userMessage

/** Undefined when it fails. A stop ends the turn as ever. */
export async function attemptCorrection(
  { turn, runtime, prompt }: CorrectionSession,
  reason: keyof typeof CORRECTIONS,
  text: string,
): Promise<PendingResult | undefined> {
  assistantLogger.info(`[opencode-chat] ${reason} dispatch`, { ...turn.ids, promptLength: text.length })
  try {
    return await runPrompt(turn, runtime, { ...prompt, parts: [{ type: 'text', text }] }, CORRECTIONS[reason])
  } catch (error) {
    turn.signal.throwIfAborted()
    assistantLogger.warn(`[opencode-chat] ${reason} failed`, { ...turn.ids, error: errorMessage(error) })
    return undefined
  }
}
