/** Finds in a chat what the notebook has asked last. */
import type { ChatDetail } from '../history_store/chat_store.ts'
import type { ChatMessageRecord } from '../history_store/chat_messages.ts'
import { timeOfPageId } from '../history_store/loose_values.ts'

export type LatestQuestion =
  | { readonly state: 'open' | 'answered'; readonly user: ChatMessageRecord }
  /** What was asked last, a computer asked, and that computer answers it. */
  | { readonly state: 'of-a-computer'; readonly user: ChatMessageRecord | undefined }

/** What was asked on a computer, in WeChat through it, or by its timetable. */
const isOfComputer = ({ sid }: ChatMessageRecord): boolean => timeOfPageId(sid) > 0 || /^(wechat|automation-)/.test(sid)

/**
 * The gateway announces the questions of the computers in the same words, so only a message's id tells whose it is. Clocks
 * differ: what was not there at the last look (`known` is what was) is news even if a computer's question looks newer.
 */
export function findLatestQuestion({ messages }: Pick<ChatDetail, 'messages'>, known?: string): LatestQuestion {
  const users = messages.filter(({ role }) => role === 'user')
  const user = latestOf(users.filter((one) => !isOfComputer(one)))
  const isNews = user === latestOf(users) || (known !== undefined && known !== user?.sid)
  if (!user || !isNews) return { user, state: 'of-a-computer' }
  return { user, state: isAnswered(user, messages) ? 'answered' : 'open' }
}

const latestOf = (users: readonly ChatMessageRecord[]): ChatMessageRecord | undefined =>
  users.reduce<ChatMessageRecord | undefined>(
    (latest, one) => (latest && latest.createTime > one.createTime ? latest : one),
    undefined,
  )

/**
 * An answer that was stopped for this question is saved after it, so time alone does not tell: what belongs to another
 * question of the chat is no answer to this one.
 */
function isAnswered(user: ChatMessageRecord, messages: readonly ChatMessageRecord[]): boolean {
  const otherTurns = new Set(
    messages.flatMap(({ role, uid }) => (role === 'user' && uid && uid !== user.uid ? uid : [])),
  )
  return messages.some(
    ({ role, uid = '', createTime }, place) =>
      role === 'assistant' &&
      ((uid && uid === user.uid) ||
        (!otherTurns.has(uid) &&
          (createTime > user.createTime || (createTime === user.createTime && place > messages.indexOf(user))))),
  )
}
