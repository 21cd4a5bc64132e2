/** The block in which an answer carries a note: a start line with the note's data, its Markdown and a closing line. */
import { isRecord } from '../../../../../base/is_record.ts'
import { parseJson } from '../../../../../base/read_values.ts'
import { trimText } from '../../common/text_utils.ts'

export const NOTE_ITEM_MARKER = '@@@'
export const NOTE_ITEM_TYPES = ['writer', 'daily-report', 'meeting-minutes'] as const
export type NoteItemType = (typeof NOTE_ITEM_TYPES)[number]
/** Far above what a model writes, so that no text loses its end. */
export const MAX_COMPOSE_CHARS = 1_000_000

/** Behind a backslash it is text of a note. */
const MARKER_WITHIN_LINE = /([^\n\\])(?=@@@\{"noteName":)/g
const START_LINE =
  /^@@@(\{"noteName":"(?:[^"\\]|\\.)*","createTime":\d+,"type":"(?:writer|daily-report|meeting-minutes)"\})$/
const HEADER_ON_NEXT_LINE =
  /^@@@[ \t]*\n[ \t]*(?=\{"noteName":"(?:[^"\\\n]|\\.)*","createTime":\d+,"type":"(?:writer|daily-report|meeting-minutes)"\})/gm

/** Models write start lines into running text, or break them after the marker: mends both. */
export const normalizeComposeNoteItemBoundarySpacing = (text: string): string =>
  text.includes(NOTE_ITEM_MARKER) || text.includes('\r')
    ? text.replaceAll('\r\n', '\n').replace(MARKER_WITHIN_LINE, '$1\n').replace(HEADER_ON_NEXT_LINE, NOTE_ITEM_MARKER)
    : text

/** What a streamed piece must begin with besides itself. Of the text before it, only its last character counts. */
export function normalizeStreamDeltaBoundarySpacing(previousText: string, delta: string): string {
  const text = normalizeComposeNoteItemBoundarySpacing(delta)
  const opensBlock = text.startsWith('\n@@@{"noteName":')
  return opensBlock && previousText && !previousText.endsWith('\n') ? `\n${text}` : text
}

interface ComposeNoteItem {
  /** With its closing line. */
  readonly block: string
  readonly body: string
}

/** The first block of a text. */
export function extractComposeNoteItem(reply: string): ComposeNoteItem | undefined {
  const text = normalizeComposeNoteItemBoundarySpacing(trimText(reply, MAX_COMPOSE_CHARS))
  const opening = text.search(/@@@\s*\{/)
  const lines = opening < 0 ? [] : text.slice(opening).split('\n')
  const start = lines.findIndex((line) => line.startsWith('@@@{'))
  if (start < 0 || !isStartLine(lines[start] ?? '')) return undefined
  const closing = lines.indexOf(NOTE_ITEM_MARKER, start + 1)
  const body = lines.slice(start + 1, closing < 0 ? undefined : closing)
  if (!body.some((line) => line.trim())) return undefined
  return { block: [lines[start], ...body, NOTE_ITEM_MARKER].join('\n'), body: body.join('\n') }
}

export const isValidComposeNoteItem = (text: string): boolean => extractComposeNoteItem(text) !== undefined

/** The block alone, or the whole text when it holds none. */
export const finalizeStrivoComposeReply = (reply: string): string =>
  extractComposeNoteItem(reply)?.block ?? trimText(reply, MAX_COMPOSE_CHARS)

function isStartLine(line: string): boolean {
  const data = parseJson(START_LINE.exec(line)?.[1] ?? '')
  if (!isRecord(data)) return false
  const { noteName, createTime } = data
  return typeof noteName === 'string' && noteName.trim() !== '' && !/[\r\n\t]/.test(noteName) && Number(createTime) > 0
}
