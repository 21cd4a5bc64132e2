/** The conversation as the pages send it: each message behind its label, the oldest first. */
import { trimText } from '../../common/text_utils.ts'

export interface RoleBlock {
  readonly role: '用户' | '助手'
  readonly content: string
}

/** For a session that has the conversation itself, and may lack what was said elsewhere. */
const KNOWN_CHARS = 2200
/** For one that knows nothing of it. */
const NEW_CHARS = 12_000
/** The lines that frame a note in an answer. The program writes them, and a model would copy what it reads. */
const NOTE_FRAME = /^@@@(?:\{.*\})?[ \t]*(?:\n|$)/gm
const OMITTED = '\n…（中间省略）…\n'

export function splitIntoRoleBlocks(context: unknown): RoleBlock[] {
  const text = trimText(context, Infinity)
  const starts = [...text.matchAll(/^(用户|助手)[:：]\s*/gm)]
  return starts.map(({ 0: label, 1: role, index }, place) => ({
    role: role === '助手' ? role : '用户',
    content: text.slice(index + label.length, starts[place + 1]?.index).trim(),
  }))
}

/** The newest messages that fit. Most of the room is the last answer's, which the next question is often about. */
export function recentConversation(context: unknown, isNewSession: boolean): string {
  const limit = isNewSession ? NEW_CHARS : KNOWN_CHARS
  const blocks = splitIntoRoleBlocks(context)
  if (!blocks.length) return trimText(context, KNOWN_CHARS)
  const answer = blocks.findLast(({ role }) => role === '助手')
  const lines: string[] = []
  let room = limit
  for (const block of blocks.toReversed()) {
    const share = Math.floor(block === answer ? (limit * 2) / 3 : limit / 6)
    const line = `${block.role}: ${shortened(block.content.replace(NOTE_FRAME, '').trim(), share)}`
    room -= line.length
    if (room < 0) break
    lines.unshift(line)
  }
  return lines.join('\n')
}

/** Its beginning says what a text is about; from its end it can be gone on with. */
function shortened(text: string, limit: number): string {
  if (text.length <= limit) return text
  const rest = limit - OMITTED.length
  const head = Math.floor(rest / 3)
  return (text.slice(0, head) + OMITTED + text.slice(head - rest)).toWellFormed()
}
