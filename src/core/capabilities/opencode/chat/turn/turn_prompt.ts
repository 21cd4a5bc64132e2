import type { AgentPrompt } from './prompt_dispatch.ts'
import type { Turn } from './turn.ts'

/** What the agent is told in this turn. The turn has its runtime and its session by now. */
export async function prepareTurnPrompt({ context }: Turn): Promise<Omit<AgentPrompt, 'model'>> {
  if (!context.userMessage) throw new Error('Message is empty and cannot be sent.')
  return { parts: [{ type: 'text', text: context.userMessage }] }
}
