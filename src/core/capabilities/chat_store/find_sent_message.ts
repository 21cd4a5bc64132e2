import config from '../../../base/config.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { cloudClient } from '../../platform/http/core_http_client.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { extractSavedChatId, hasMessage } from './cloud_chat_answers.ts'

const { URL_MENTRA_CHAT } = config
/** Of the newest chats: the lost one is among them, unless as many have been started since. */
const MOST_SEARCHED = 10

/**
 * The cloud's chat that has the message, for one that was sent without an answer. An empty text when none has it,
 * undefined when the cloud does not say. `chatId` is the only one that can have it.
 */
export async function findSentMessage(sid: string, chatId = ''): Promise<string | undefined> {
  const { userId } = UserContext.getInstance()
  const ids = chatId ? [chatId] : await newestChats(userId)
  if (!ids) return undefined
  for (const id of ids) {
    const { data: reply } = await cloudClient.post(URL_MENTRA_CHAT.getChatDetail, { userId, chatId: id })
    if (Number(reply.code) !== 200 || !reply.data) return undefined
    if (hasMessage(reply.data, sid)) return id
  }
  return ''
}

async function newestChats(userId: string): Promise<string[] | undefined> {
  const { data: reply } = await cloudClient.post(URL_MENTRA_CHAT.getEffectiveList, { userId })
  const entries = Array.isArray(reply.data) ? reply.data : fieldsOf(reply.data)['list']
  if (Number(reply.code) !== 200 || !Array.isArray(entries)) return undefined
  return entries
    .toSorted((a, b) => timeOf(b) - timeOf(a))
    .slice(0, MOST_SEARCHED)
    .map((entry) => extractSavedChatId(entry, ''))
}

const timeOf = (entry: unknown): number => Number(fieldsOf(entry)['updateTime']) || 0
