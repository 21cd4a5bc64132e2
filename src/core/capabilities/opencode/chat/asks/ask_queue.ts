import type { AgentQuestion } from '../../../../../base/assistant/chat_stream.ts'

export interface OpenAsk {
  readonly id: string
  /** The session that waits: the turn's own, or a sub-agent's. */
  readonly sessionId: string
  /** Of a permission: the tool call that waits, and what is to be done. */
  readonly callId?: string | undefined
  readonly permission?: string
  /** Whether something else would happen by now than the user was shown. */
  readonly hasChanged?: () => Promise<boolean>
  /** Undefined for a permission. */
  readonly questions?: readonly AgentQuestion[]
}

/** The asks of one prompt that are put to the user, one at a time. */
export class AskQueue {
  private open: { readonly ask: OpenAsk; readonly begin: () => void }[] = []

  get current(): OpenAsk | undefined {
    return this.open[0]?.ask
  }

  /** Fulfilled when the ask is the current one. */
  enter(ask: OpenAsk): Promise<void> {
    return new Promise((begin) => {
      this.open.push({ ask, begin })
      if (this.open.length === 1) begin()
    })
  }

  /** The ask is settled. */
  leave({ id }: OpenAsk): void {
    if (this.current?.id !== id) return
    this.open.shift()
    this.open[0]?.begin()
  }
}
