/** Finds in a chat what the notebook has asked last. */
import type { ChatDetail } from '../history_store/chat_store.ts'
import type { ChatMessageRecord } from '../history_store/chat_messages.ts'

export interface LatestQuestion {
  readonly user: ChatMessageRecord
  readonly isAnswered: boolean
}

/**
 * An answer that was stopped for this question is saved after it, so time alone does not tell: what belongs to another
 * question of the chat is no answer to this one.
 */
export function findLatestQuestion({ messages }: Pick<ChatDetail, 'messages'>): LatestQuestion | undefined {
  const users = messages.filter(({ role }) => role === 'user')
  const user = users.reduce<ChatMessageRecord | undefined>(
    (latest, one) => (latest && latest.createTime > one.createTime ? latest : one),
    undefined,
  )
  if (!user) return undefined
  const otherTurns = new Set(users.flatMap(({ uid }) => (uid && uid !== user.uid ? uid : [])))
  const isAnswered = messages.some(
    ({ role, uid = '', createTime }, place) =>
      role === 'assistant' &&
      ((uid && uid === user.uid) ||
        (!otherTurns.has(uid) &&
          (createTime > user.createTime || (createTime === user.createTime && place > messages.indexOf(user))))),
  )
  return { user, isAnswered }
}
