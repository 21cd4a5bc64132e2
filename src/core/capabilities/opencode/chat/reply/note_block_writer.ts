/** Writes a note's block piece by piece: what was written never changes, so no piece is sent twice. */
import { NOTE_ITEM_MARKER, NOTE_ITEM_TYPES, type NoteItemType } from './compose_note_item.ts'
import { cleanComposeNoteTitle } from './compose_note_title.ts'

/** A line of the body that would end the block or open another. The pages read one that is indented the same way. */
const DELIMITER_LINE = /(^|\n)([^\S\n]*)(?=@@@[^\S\n]*(?:$|\n|\{|note[\s_-]*item\b))/gi

export function buildComposeNoteStartLine(title: string, createTime: number | undefined, type: string): string {
  const time = createTime && createTime > 0 && Number.isFinite(createTime) ? Math.floor(createTime) : Date.now()
  const noteName = cleanComposeNoteTitle(title)
  return NOTE_ITEM_MARKER + JSON.stringify({ noteName, createTime: time, type: normalizeComposeNoteType(type) })
}

const normalizeComposeNoteType = (type: string): NoteItemType =>
  NOTE_ITEM_TYPES.find((one) => one === type.trim()) ?? 'writer'

/** A whole block; the empty text for an empty body. */
export function buildComposeNoteItem(
  title: string,
  body: string,
  createTime: number | undefined,
  type: string,
): string {
  const writer = new NoteBodyWriter()
  const text = writer.push(body) + writer.finish()
  return text && `${buildComposeNoteStartLine(title, createTime, type)}\n${text}\n${NOTE_ITEM_MARKER}`
}

export class NoteBodyWriter {
  /** White space that may end the body, and an unfinished line that may have to be escaped. */
  private held = ''
  hasBegun = false

  push(piece: string): string {
    const text = this.hasBegun ? this.held + piece : (this.held + piece).trimStart()
    const line = text.lastIndexOf('\n') + 1
    const startsLine = line > 0 || !this.hasBegun
    return this.take(text, startsLine && /^\s*@/.test(text.slice(line)) ? line : text.length)
  }

  /** The rest. */
  finish(): string {
    return this.take(this.held, this.held.length)
  }

  private take(text: string, limit: number): string {
    const ready = text.slice(0, limit).trimEnd()
    this.held = text.slice(ready.length)
    // What is held begins behind the last word, so only the first piece begins with a line.
    const startsLine = !this.hasBegun
    this.hasBegun ||= ready !== ''
    return ready.replace(DELIMITER_LINE, (match, lineBreak) => (lineBreak || startsLine ? `${match}\\` : match))
  }
}
