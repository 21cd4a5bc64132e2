import { trimText } from '../../common/text_utils.ts'
import { type RoleBlock, recentMessages } from '../prompt/recent_conversation.ts'
import { MAX_REPLY_CHARS } from '../session_views.ts'

/** The earlier answer that a reply repeats word for word. A question that is asked again may get its answer again. */
export function findExactDuplicateAssistantReply(context: unknown, reply: string, question: string): string {
  const wanted = normalize(reply)
  const blocks = recentMessages(context)
  const asked = normalize(question)
  const isRepeated = ({ role, content }: RoleBlock, place: number) =>
    role === '助手' && normalize(content) === wanted && normalize(blocks[place - 1]?.content ?? '') !== asked
  return (wanted && blocks.find(isRepeated)?.content) || ''
}

const normalize = (text: string): string => trimText(text, MAX_REPLY_CHARS).replaceAll('\r\n', '\n')
