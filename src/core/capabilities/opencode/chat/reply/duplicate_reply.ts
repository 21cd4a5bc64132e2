import { trimText } from '../../common/text_utils.ts'
import { MAX_CONVERSATION_CONTEXT_CHARS } from '../prompt/prompt_markers.ts'
import { MAX_REPLY_CHARS } from '../session_views.ts'

interface Block {
  readonly role: string
  readonly content: string
}

/** The earlier answer that a reply repeats word for word. A question that is asked again may get its answer again. */
export function findExactDuplicateAssistantReply(context: unknown, reply: string, question: string): string {
  const wanted = normalize(reply)
  const blocks = splitIntoRoleBlocks(trimText(context, MAX_CONVERSATION_CONTEXT_CHARS))
  const asked = normalize(question)
  const isRepeated = ({ role, content }: Block, place: number) =>
    role === '助手' && normalize(content) === wanted && normalize(blocks[place - 1]?.content ?? '') !== asked
  return (wanted && blocks.find(isRepeated)?.content) || ''
}

function splitIntoRoleBlocks(context: string): Block[] {
  const starts = [...context.matchAll(/^(用户|助手)[:：]\s*/gm)]
  return starts.map(({ 0: label, 1: role = '', index }, place) => ({
    role,
    content: context.slice(index + label.length, starts[place + 1]?.index),
  }))
}

const normalize = (text: string): string => trimText(text, MAX_REPLY_CHARS).replaceAll('\r\n', '\n')
