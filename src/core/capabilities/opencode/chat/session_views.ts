/** The agent server's sessions and their messages. */
import type { Message, Part } from '@redizozeza-ai/sdk/v2/client'
import type { OpencodeSessionSummary } from '../../../../base/assistant/chat_stream.ts'
import { trimText } from '../common/text_utils.ts'
import type { RuntimeRef } from './runtime/runtime_bootstrap.ts'
import { answerOf } from './server_calls.ts'

export const MAX_REPLY_CHARS = 60_000
/** The server answers any other id with status 500 instead of 404. */
export const SESSION_ID = /^ses/
const MAX_LISTED_MESSAGES = 200

export interface StoredMessage {
  readonly info: Message
  readonly parts: readonly Part[]
}

export async function createSession({ client, cwd }: RuntimeRef, title: unknown): Promise<string> {
  const { id } = await answerOf(client.session.create({ title: trimText(title, 120) || 'Mentra 对话', directory: cwd }))
  if (!id) throw new Error('溪溪创建会话失败')
  return id
}

/** The latest first. */
export async function listSessionSummaries(
  { client, cwd }: RuntimeRef,
  options: { limit?: number; search?: string },
): Promise<OpencodeSessionSummary[]> {
  const search = trimText(options.search, 120) || undefined
  const sessions = await answerOf(client.session.list({ directory: cwd, limit: options.limit, search }))
  return sessions
    .map(({ id, title, parentID, time }) => ({
      id,
      title: title.trim() || '新对话',
      parentId: parentID,
      createdAt: time.created,
      updatedAt: time.updated,
    }))
    .toSorted((a, b) => b.updatedAt - a.updatedAt)
}

export const readStoredMessages = ({ client, cwd }: RuntimeRef, sessionID: string): Promise<StoredMessage[]> =>
  answerOf(client.session.messages({ sessionID, directory: cwd, limit: MAX_LISTED_MESSAGES }))

export const textOfParts = (parts: readonly Part[]): string =>
  parts.flatMap((part) => (part.type === 'text' ? part.text : [])).join('\n')
