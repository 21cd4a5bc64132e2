import { extractPossibleErrorMessages } from '../common/chat_session_utils.ts'
import { CONNECTION_FAILED_MESSAGE } from './error_messages.ts'

/** The agent server has answered, and said no. */
export class ServerRefusal extends Error {
  readonly status: number

  constructor(status: number, body: unknown) {
    super(extractPossibleErrorMessages(body)[0] ?? `HTTP ${status}`)
    this.status = status
  }
}

/** The `data` of a call of the server's client. Throws a `ServerRefusal`, or the text for a server that is gone. */
export async function answerOf<T>(call: Promise<{ data?: T; error?: unknown; response?: Response }>): Promise<T> {
  const { data, error, response } = await call.catch((cause: unknown) => {
    throw new Error(CONNECTION_FAILED_MESSAGE, { cause })
  })
  if (!response) throw new Error(CONNECTION_FAILED_MESSAGE, { cause: error })
  if (!response.ok || data === undefined) throw new ServerRefusal(response.status, error)
  return data
}
