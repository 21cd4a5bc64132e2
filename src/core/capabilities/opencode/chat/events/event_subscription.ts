/** The one event stream of the agent server, shared by all turns and renewed for as long as that server runs. */
import { setImmediate as nextTick, setTimeout as sleep } from 'node:timers/promises'
import type { Event } from '@redizozeza-ai/sdk/v2/client'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { serializeErrorForLog } from '../../common/text_utils.ts'
import { CONNECTION_FAILED_MESSAGE } from '../error_messages.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'

/** Before a renewal, by the number of streams in a row that have ended at once. */
const RENEWAL_PAUSES_MS = [0, 100, 500, 2000]
const LONGEST_PAUSE_MS = 5000
const SHORT_LIVED_MS = 5000
/** Buffered events come without a turn of the event loop between them; a long answer would block the core. */
const SLICE_MS = 8

export interface EventHandler {
  handle(event: Event, runtime: RuntimeRef): Promise<void> | undefined
  /** The stream was renewed, and what happened meanwhile is not on it. */
  catchUp(runtime: RuntimeRef): Promise<void>
}

export class EventSubscription {
  private readonly handler: EventHandler
  private abort?: AbortController

  constructor(handler: EventHandler) {
    this.handler = handler
  }

  /** Fulfilled when the server sends on the stream: a prompt sent earlier would lose its first events. */
  open(runtime: RuntimeRef): Promise<void> {
    this.close()
    const { signal } = (this.abort = new AbortController())
    return new Promise((resolve, reject) => {
      void this.consume(runtime, signal, async () => resolve()).then(() => {
        reject(new Error(CONNECTION_FAILED_MESSAGE))
        return this.keepRenewing(runtime, signal)
      })
    })
  }

  close(): void {
    this.abort?.abort()
  }

  private async keepRenewing(runtime: RuntimeRef, signal: AbortSignal): Promise<void> {
    for (let shortLived = 0; !signal.aborted;) {
      await sleep(RENEWAL_PAUSES_MS[shortLived] ?? LONGEST_PAUSE_MS, undefined, { ref: false })
      if (signal.aborted) return
      assistantLogger.info('[opencode-chat] renewing the event stream', { shortLived })
      const openedAt = Date.now()
      await this.consume(runtime, signal, () => this.handler.catchUp(runtime))
      shortLived = Date.now() - openedAt < SHORT_LIVED_MS ? shortLived + 1 : 0
    }
  }

  /** Reads one stream to its end. Never fails. */
  private async consume(runtime: RuntimeRef, signal: AbortSignal, onConnected: () => Promise<void>): Promise<void> {
    const onSseError = (error: unknown) => {
      if (!signal.aborted) assistantLogger.warn('[opencode-chat] 事件流异常', serializeErrorForLog(error))
    }
    try {
      // The client's own renewal would hide the gap. It gets no signal, since its abort handler rejects unhandled on a
      // broken stream; the stream ends with the runtime's transport.
      const options = { sseMaxRetryAttempts: 1, onSseError }
      const { stream } = await runtime.client.event.subscribe({ directory: runtime.cwd }, options)
      let isConnected = false
      let sliceEnd = 0
      for await (const event of stream) {
        if (signal.aborted) return
        try {
          if (!isConnected) {
            isConnected = true
            await onConnected()
          }
          await this.handler.handle(event, runtime)
        } catch (error) {
          assistantLogger.error('[opencode-chat] an event was not handled', serializeErrorForLog(error))
        }
        if (performance.now() < sliceEnd) continue
        await nextTick()
        sliceEnd = performance.now() + SLICE_MS
      }
    } catch (error) {
      onSseError(error)
    }
  }
}
