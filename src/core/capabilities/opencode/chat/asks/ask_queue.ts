import type { AgentQuestion } from '../../../../../base/assistant/chat_stream.ts'

export interface OpenAsk {
  readonly id: string
  /** The session that waits: the turn's own, or a sub-agent's. */
  readonly sessionId: string
  /** Undefined for a permission. */
  readonly questions?: readonly AgentQuestion[]
}

/**
 * The asks of one prompt that are refused or put to the user, one at a time: with a refusal the agent server also
 * refuses the other open asks of its session, and a dialog for one of those would have nothing left to decide.
 */
export class AskQueue {
  /** The user has refused something. Without a word to go on with, the agent then ends its work. */
  isRefusedByUser = false
  private open: { readonly ask: OpenAsk; readonly begin: () => void }[] = []

  get current(): OpenAsk | undefined {
    return this.open[0]?.ask
  }

  /** Fulfilled when the ask is the current one; never when it is refused along with another. */
  enter(ask: OpenAsk): Promise<void> {
    return new Promise((begin) => {
      this.open.push({ ask, begin })
      if (this.open.length === 1) begin()
    })
  }

  /** The server has the answer. */
  leave({ id, sessionId }: OpenAsk, isRefused: boolean): void {
    if (this.current?.id !== id) return
    this.open = this.open.slice(1).filter(({ ask }) => !isRefused || ask.sessionId !== sessionId)
    this.open[0]?.begin()
  }
}
