/** What the user thinks of an answer, as the cloud is told. */
import { shallowReactive } from 'vue'
import rendererConfig from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { cloudHttpClient } from '../../shared/clients/cloud_http_client.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { firstText, isLocalChatId } from '../history_store/loose_values.ts'
import { type ChatViewMessage, type Conversation, patchMessage } from './conversation.ts'
import { trackUsage } from './usage.ts'

export const LIKED = 1
export const DISLIKED = 2
export type Praise = typeof LIKED | typeof DISLIKED

export interface DislikeFeedback {
  /** Ids of the reasons, joined by commas. */
  readonly type: string
  readonly typename: string
  readonly description: string
}

const MAX_DESCRIPTION = 500
const OLDEST_VERSION = '3.1.5'

/** The messages whose rating is on its way. */
const praisingMessageIds = shallowReactive(new Set<string>())

/** The cloud can only rate what it has. */
export const isPraiseActionDisabled = ({ chatId }: Conversation, { id }: ChatViewMessage): boolean =>
  !chatId || isLocalChatId(chatId) || praisingMessageIds.has(id)

/** The same rating once more withdraws it. Answers whether the cloud has agreed. */
export async function submitMessagePraise(
  conversation: Conversation,
  message: ChatViewMessage,
  status: Praise,
  feedback?: DislikeFeedback,
): Promise<boolean> {
  if (isPraiseActionDisabled(conversation, message)) return false
  const { id, praiseStatus: previous = 0 } = message
  const next = previous === status ? 0 : status
  const show = (praiseStatus: number) => patchMessage(conversation, id, { praiseStatus })
  if (!feedback) show(next)
  praisingMessageIds.add(id)
  const problem = await postMessagePraise(conversation.chatId, id, next, feedback)
  praisingMessageIds.delete(id)
  show(problem === undefined ? next : previous)
  if (problem !== undefined) DoneMessage.error(problem || '操作失败')
  else if (next) trackUsage('tessary_result_action', { action: next === LIKED ? 'like' : 'dislike' })
  return problem === undefined
}

/** The cloud's words when it refuses; undefined when it has taken the rating. */
async function postMessagePraise(
  chatId: string,
  chatUid: string,
  status: number,
  feedback?: DislikeFeedback,
): Promise<string | undefined> {
  const user = fieldsOf(storag.getUserInfo())
  const { ver, version, packageVersion } = fieldsOf(pageStorage.getJson('version'))
  const description = feedback?.description.trim().slice(0, MAX_DESCRIPTION) ?? ''
  const isTold = feedback && (feedback.type || description)
  const fields = {
    userId: storag.getUserId(),
    chatId,
    chatUid,
    status,
    sn: firstText(fieldsOf(user.detail).sn, user.sn, fieldsOf(user.data).sn),
    appVersion: firstText(ver, version, packageVersion, OLDEST_VERSION),
    ...(isTold && { feedback: JSON.stringify({ ...feedback, description }) }),
  }
  try {
    const { data } = await cloudHttpClient.post(rendererConfig.URL_MENTRA_CHAT.praise, fields)
    const { code, message, msg } = fieldsOf(data)
    return Number(code) === 200 ? undefined : firstText(message, msg)
  } catch (error) {
    return errorMessage(error)
  }
}
