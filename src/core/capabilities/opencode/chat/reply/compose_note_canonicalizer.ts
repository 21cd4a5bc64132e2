/** Makes the final answer of a writing turn a single note block, whatever form the model chose. */
import { trimText } from '../../common/text_utils.ts'
import { MAX_COMPOSE_CHARS, type NoteItemType, extractComposeNoteItem } from './compose_note_item.ts'
import { findFirstHeading, resolveComposeNoteType } from './compose_note_title.ts'
import { LooseNoteObject } from './loose_note_object.ts'
import { buildComposeNoteItem } from './note_block_writer.ts'

const UNTITLED = '无标题'
const FENCED = /^```(?:json|md|markdown|text)?[ \t]*\n([^]*?)\n?```$/i

export interface ComposeNoteInput {
  readonly text: string
  /** The user asked for a note, or the model has set out to write one. */
  readonly composeExpected: boolean
  readonly composeUsed: boolean
  readonly fallbackTitle: string
  readonly fallbackType?: NoteItemType
  readonly fallbackCreateTime?: number
}

interface ComposeNoteResult {
  /** "invalid" for an empty text. */
  readonly status: 'canonical' | 'plain' | 'invalid'
  readonly content: string
}

export function canonicalizeComposeNoteItemFinal(input: ComposeNoteInput): ComposeNoteResult {
  const reply = trimText(input.text, MAX_COMPOSE_CHARS).replaceAll('\r\n', '\n')
  if (!reply) return { status: 'invalid', content: '' }
  const type = input.fallbackType ?? resolveComposeNoteType(input.fallbackTitle || reply)
  const build = (body: string) =>
    buildComposeNoteItem(findFirstHeading(body)?.title ?? UNTITLED, body, input.fallbackCreateTime, type)

  const item = extractComposeNoteItem(reply)
  if (item) return { status: 'canonical', content: input.composeExpected ? build(item.body) : item.block }
  const text = FENCED.exec(reply)?.[1]?.trim() ?? reply
  const object = readNoteObject(text)
  if (object?.trim()) return { status: 'canonical', content: build(object) }

  const heading = findFirstHeading(text)
  if (!heading || !input.composeExpected || !input.composeUsed || isLikelyComposeFollowupQuestion(reply))
    return { status: 'plain', content: reply }
  const before = text.slice(0, heading.offset).trim()
  return { status: 'canonical', content: (before && `${before}\n\n`) + build(text.slice(heading.offset)) }
}

/** The model asks for something that it needs before it can write. */
export function isLikelyComposeFollowupQuestion(reply: string): boolean {
  const text = trimText(reply, 600)
  return text.length <= 260 && /[?？]$|(?:请|麻烦).*(?:提供|补充|说明|明确|告诉我)/.test(text)
}

function readNoteObject(text: string): string | undefined {
  const object = text.startsWith('@@@') ? new LooseNoteObject().push(text.slice(text.indexOf('{'))) : undefined
  return object?.isClosed ? object.body : undefined
}
