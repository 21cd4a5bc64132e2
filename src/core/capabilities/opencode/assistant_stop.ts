/**
 * How the core stops the assistant without loading it: what has been started registers here.
 */
import { LOG_WRN } from '../../platform/logging/core_log.ts'

interface AssistantStop {
  readonly reason: string
  /** The core is ending. Otherwise the assistant was switched off and may be switched on again. */
  readonly isFinal: boolean
}

type StopListener = (stop: AssistantStop) => Promise<void>

const listeners: StopListener[] = []

/** Listeners run one after the other, the latest first: what is built on the agent server ends before it. */
export function onAssistantStop(listener: StopListener): void {
  listeners.unshift(listener)
}

export const shutdownOpencodeRuntime = (): Promise<void> => stopAssistant({ reason: 'core-shutdown', isFinal: true })

export const shutdownMentraVidiRuntime = (reason: string): Promise<void> => stopAssistant({ reason, isFinal: false })

async function stopAssistant(stop: AssistantStop): Promise<void> {
  for (const listener of listeners)
    await listener(stop).catch((error: unknown) => LOG_WRN('[opencode-chat] stop failed', stop, error))
}
