import { type OpencodeClient, createOpencodeClient } from '@redizozeza-ai/sdk/v2/client'
import { Agent, Dispatcher1Wrapper } from 'undici'
import type { AssistantLogger } from '../../common/assistant_logger.ts'
import { serializeErrorForLog } from '../../common/text_utils.ts'

interface ServerConnection {
  readonly client: OpencodeClient
  /** Ends the open requests. Never fails. */
  readonly close: () => Promise<void>
}

/** Without time limits, since a turn may take long and be silent meanwhile. */
export function connectToServer(
  { url, authorization }: { url: string; authorization: string },
  logger: AssistantLogger,
): ServerConnection {
  const agent = new Agent({ headersTimeout: 0, bodyTimeout: 0 })
  // Node's own fetch, since that of undici refuses the client's requests; it speaks an older dispatcher protocol.
  const transport: object = { dispatcher: new Dispatcher1Wrapper(agent) }
  let closing: Promise<void> | undefined
  const longRunningFetch: typeof fetch = async (input, init) => {
    const startedAt = Date.now()
    try {
      return await fetch(input, { ...init, ...transport })
    } catch (error) {
      const isAborted = closing !== undefined || (input instanceof Request && input.signal.aborted)
      const details = { durationMs: Date.now() - startedAt, error: serializeErrorForLog(error) }
      if (!isAborted) logger.warn('[opencode-chat] request to the agent server failed', details)
      throw error
    }
  }
  return {
    client: createOpencodeClient({ baseUrl: url, fetch: longRunningFetch, headers: { authorization } }),
    close: () =>
      (closing ??= agent.destroy().catch((error) => logger.warn('[opencode-chat] transport not closed', error))),
  }
}
