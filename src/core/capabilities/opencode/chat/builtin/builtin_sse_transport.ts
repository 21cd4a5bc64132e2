/** How the cloud's model service is addressed, and how its answers are read. */
import { BASE_API_URL8 } from '../../../../../base/config.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { loadSession } from '../../../../../base/node/session_store.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { extractBuiltinSseBusinessErrorMessage } from '../../common/chat_session_utils.ts'
import { buildSignedFormBody } from '../../common/opencode_signing.ts'
import { trimText } from '../../common/text_utils.ts'

const BUILTIN_SSE_ENDPOINT = `${BASE_API_URL8}/lm/sse/chat/completions`

/** `uid` is the id of the user's message. The address is all the proof that the service asks for: never log it. */
export async function buildBuiltinSseSignedUrl({ chatId = '', uid = '' }): Promise<string> {
  const query = buildSignedFormBody({ userId: await resolveBuiltinSseUserId(), chatId, uid })
  return `${BUILTIN_SSE_ENDPOINT}?${query.toString()}`
}

async function resolveBuiltinSseUserId(): Promise<string> {
  const userId =
    trimText(UserContext.getInstance().userId, 120) ||
    trimText((await loadSession('desktop'))?.userId, 120) ||
    trimText((await loadSession('cli'))?.userId, 120)
  if (!userId) throw new Error('内置模型请求缺少有效登录会话，请重新登录后再试')
  return userId
}

/** The blocks that each piece completes, with LF as line end. A character or a CR LF may be cut between pieces. */
export async function* readSseBlocks(pieces: AsyncIterable<Uint8Array>): AsyncGenerator<string[]> {
  const decoder = new TextDecoder()
  let rest = ''
  for await (const piece of pieces) {
    const blocks = (rest + decoder.decode(piece, { stream: true })).replaceAll('\r\n', '\n').split('\n\n')
    rest = blocks.pop() ?? ''
    yield blocks
  }
  yield [(rest + decoder.decode()).trimEnd()]
}

export const parseSseEventChunks = (block: string): string[] =>
  block.split('\n').flatMap((line) => (line.startsWith('data:') && line.slice('data:'.length).trim()) || [])

export function extractTextFromOpenAiLikePayload(payload: unknown): string {
  for (const { delta, message, text } of choicesOf(payload)) {
    const found =
      contentText(fieldsOf(delta).content) || contentText(fieldsOf(message).content) || trimText(text, 30_000)
    if (found) return found
  }
  const { output_text, reply } = fieldsOf(payload)
  return trimText(output_text ?? reply, 30_000)
}

/** The text of a business failure or of an OpenAI error; empty for an ordinary chunk. */
export function extractErrorMessageFromPayload(payload: unknown): string {
  const { error, message } = fieldsOf(payload)
  return extractBuiltinSseBusinessErrorMessage(payload) || trimText(fieldsOf(error).message ?? message, 1200)
}

export function choicesOf(payload: unknown): Readonly<Record<string, unknown>>[] {
  const { choices } = fieldsOf(payload)
  return Array.isArray(choices) ? choices.map(fieldsOf) : []
}

function contentText(content: unknown): string {
  const parts: unknown[] = Array.isArray(content) ? content : [content]
  return parts.map((part) => [part, fieldsOf(part).text, fieldsOf(part).content].find(isText) ?? '').join('')
}

const isText = (value: unknown): value is string => typeof value === 'string'
