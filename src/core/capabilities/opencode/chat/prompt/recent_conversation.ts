/** The conversation as the pages send it: each message behind its label, the oldest first. */
import { trimText } from '../../common/text_utils.ts'

export interface RoleBlock {
  readonly role: '用户' | '助手'
  readonly content: string
}

const MAX_CONVERSATION_CONTEXT_CHARS = 2200
/** The lines that frame a note in an answer. The program writes them, and a model would copy what it reads. */
const NOTE_FRAME = /^@@@(?:\{.*\})?[ \t]*(?:\n|$)/gm
const OMITTED = '\n…（中间省略）…\n'

function splitIntoRoleBlocks(context: unknown): RoleBlock[] {
  const text = trimText(context, Infinity)
  const starts = [...text.matchAll(/^(用户|助手)[:：]\s*/gm)]
  return starts.map(({ 0: label, 1: role, index }, place) => ({
    role: role === '助手' ? role : '用户',
    content: text.slice(index + label.length, starts[place + 1]?.index).trim(),
  }))
}

export function recentConversation(context: unknown): string {
  const lines = recentMessages(context).map(({ line }) => line)
  return lines.length ? lines.join('\n') : trimText(context, MAX_CONVERSATION_CONTEXT_CHARS)
}

/**
 * The newest messages whose lines fit into the prompt. Most of the room is the last answer's, which the next question is
 * often about.
 */
export function recentMessages(context: unknown): (RoleBlock & { readonly line: string })[] {
  const blocks = splitIntoRoleBlocks(context)
  const answer = blocks.findLast(({ role }) => role === '助手')
  const messages = []
  let room = MAX_CONVERSATION_CONTEXT_CHARS
  for (const block of blocks.toReversed()) {
    const share = Math.floor(MAX_CONVERSATION_CONTEXT_CHARS * (block === answer ? 2 / 3 : 1 / 6))
    const line = `${block.role}: ${shortened(block.content.replace(NOTE_FRAME, '').trim(), share)}`
    if (line.length > room) break
    room -= line.length + 1
    messages.unshift({ ...block, line })
  }
  return messages
}

/** Its beginning says what a text is about; from its end it can be gone on with. */
function shortened(text: string, limit: number): string {
  if (text.length <= limit) return text
  const rest = limit - OMITTED.length
  const head = Math.floor(rest / 3)
  return (text.slice(0, head) + OMITTED + text.slice(head - rest)).toWellFormed()
}
