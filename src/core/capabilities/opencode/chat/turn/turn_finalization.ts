import type { OpencodeAgentRunResult } from '../../../../../base/assistant/chat_stream.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import type { AgentPrompt, PendingResult } from './prompt_dispatch.ts'
import type { Turn } from './turn.ts'

export interface ConversationFinalizationInput {
  readonly turn: Turn
  readonly runtime: RuntimeRef
  /** A correction is `runPrompt(turn, runtime, { ...prompt, parts })`. */
  readonly prompt: AgentPrompt
  readonly result: PendingResult
}

/** Decides which text the user gets, and how sure it is that the work was done. A failure fails the turn. */
export async function finalizeTurn({
  result,
}: ConversationFinalizationInput): Promise<Pick<OpencodeAgentRunResult, 'reply' | 'resultStatus'>> {
  return { reply: result.text, resultStatus: result.kind === 'reply' ? 'completed' : 'indeterminate' }
}
