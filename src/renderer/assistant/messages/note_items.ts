/** Finds the notes that an answer has written: blocks between a line "@@@{…}" and a line "@@@". */
import { parseIfJson } from '../../../base/assistant/chat_store.ts'
import { isRecord } from '../../../base/is_record.ts'
import type { ChatAttachment } from '../history_store/chat_attachments.ts'
import { firstText } from '../history_store/loose_values.ts'
import { spellFormulas } from './formulas.ts'
import { plainTextToParagraphHtml, renderReplyHtmlForExport } from './reply_html.ts'

export interface NoteItemRecord {
  readonly id: string
  readonly name: string
  /** Markdown. */
  readonly body: string
  /** Among the blocks of its answer. */
  readonly index: number
}

interface Options {
  /** Counts a block that the answer has not closed. */
  readonly allowDangling?: boolean
}

const CLOSING = '@@@'
const DEFAULT_NAME = 'Mentra 笔记'
const TYPED_OBJECT = String.raw`\{\s*"noteName"\s*:.*"createTime"\s*:.*"type"\s*:\s*"(?:writer|daily-report|meeting-minutes)"\s*\}`
const TYPED_HEADER = new RegExp(String.raw`^@@@\s*${TYPED_OBJECT}\s*$`, 'i')
const SPLIT_HEADER = new RegExp(String.raw`@@@[ \t]*\n[ \t]*(?=${TYPED_OBJECT})`, 'gi')

/** Headers on lines of their own. */
export const normalizeNoteItemHeaderBreaks = (text: string): string =>
  text
    .replaceAll('\r\n', '\n')
    .replace(/([^\n])(?=@@@\{"noteName"\s*:)/g, '$1\n')
    .replace(SPLIT_HEADER, '@@@')

export function normalizeNoteItemText(text: string, { allowDangling }: Options = {}): string {
  const normalized = normalizeNoteItemHeaderBreaks(text.trim())
  let open = 0
  for (const line of normalized.split('\n').map((one) => one.trim())) {
    if (TYPED_HEADER.test(line)) open++
    else if (line === CLOSING) open = Math.max(0, open - 1)
  }
  const isDangling = allowDangling === true && open > 0 && !normalized.trimEnd().endsWith(CLOSING)
  return isDangling ? `${normalized.trimEnd()}\n${CLOSING}` : normalized
}

export function extractNoteItemBlocks(text: string, options: Options = {}): NoteItemRecord[] {
  if (!text.includes(CLOSING)) return []
  const lines = normalizeNoteItemText(text, options).split('\n')
  const found: NoteItemRecord[] = []
  for (let at = 0; at < lines.length; at++) {
    const opening = lines[at]?.trim() ?? ''
    if (!opening.startsWith(CLOSING)) continue
    const end = lines.findIndex((line, place) => place > at && line.trim() === CLOSING)
    if (end < 0) break
    const header = opening.startsWith('@@@{') ? parseIfJson(opening.slice(3)) : undefined
    const inner = lines.slice(at + 1, end).join('\n')
    const block = isRecord(header)
      ? { name: readNoteItemName(header), createTime: readNoteItemCreateTime(header), body: inner }
      : parseNoteItemFieldBody(inner)
    const time = Math.floor(Number(block.createTime))
    const record = buildNoteItemRecord(
      { ...block, id: time > 0 && Number.isFinite(time) ? String(time) : '' },
      found.length,
    )
    if (record) found.push(record)
    at = end
  }
  return found
}

/** What the user has made of a note of the answer. */
export const findEditedNote = (
  { attachments }: { readonly attachments?: readonly ChatAttachment[] | undefined },
  note: NoteItemRecord,
): ChatAttachment | undefined => attachments?.find(({ id, type }) => type === 'note-item' && id === note.id)

/** The answer's text with `write` in place of each note that the user has changed. */
export function replaceEditedNotes(
  answer: Parameters<typeof findEditedNote>[0],
  text: string,
  write: (html: string) => string,
): string {
  let done = ''
  let rest = normalizeNoteItemText(text, { allowDangling: true })
  for (const note of extractNoteItemBlocks(rest)) {
    // what is said before the block, and its own first line, may hold the same words
    const start = rest.indexOf(note.body, rest.indexOf('\n', rest.indexOf(CLOSING)))
    if (start < 0) continue
    const end = start + note.body.length
    const next = rest.indexOf(CLOSING, end) + CLOSING.length
    const { html } = findEditedNote(answer, note) ?? {}
    done += rest.slice(0, start) + (html ? write(html) : note.body) + rest.slice(end, next)
    rest = rest.slice(next)
  }
  return done + rest
}

export const toNoteAttachment = ({ id, name }: NoteItemRecord, html: string): ChatAttachment => ({
  id,
  type: 'note-item',
  name,
  sourceType: 'note-item',
  mimeType: 'text/html',
  noteName: name,
  html,
})

export const noteItemBlocksToAttachments = (text: string, options: Options = {}): Promise<ChatAttachment[]> =>
  Promise.all(
    extractNoteItemBlocks(text, options).map(async (note) => toNoteAttachment(note, await noteItemHtml(note))),
  )

/** What the assistant has written, as the note's first content. */
export async function noteItemHtml({ body }: Pick<NoteItemRecord, 'body'>): Promise<string> {
  const text = await spellFormulas(body)
  return (renderReplyHtmlForExport(text) || plainTextToParagraphHtml(text)).trim()
}

/** A block without a header may be written as fields, its text below "content: |". */
export function parseNoteItemFieldBody(text: string): { name: string; body: string; createTime: string } {
  const lines = text.replaceAll('\r\n', '\n').split('\n')
  const valueOf = (key: RegExp) => {
    const line = lines.map((one) => one.trim()).find((one) => key.test(one)) ?? ''
    return line
      .replace(key, '')
      .trim()
      .replace(/^(["'])(.*)\1$/, '$2')
      .trim()
  }
  const [title, createTime] = [valueOf(/^title:/i), valueOf(/^createtime:/i)]
  const start = lines.findIndex((line) => /^\s*content\s*:\s*\|\s*$/i.test(line))
  if (start >= 0) {
    const rest = lines.slice(start + 1)
    const end = rest.findIndex((line) => /^[a-z][\w-]*\s*:/i.test(line))
    const kept = end < 0 ? rest : rest.slice(0, end)
    const indent = Math.min(...kept.filter((line) => line.trim()).map((line) => line.length - line.trimStart().length))
    const body = kept
      .map((line) => line.slice(Number.isFinite(indent) ? indent : 0))
      .join('\n')
      .trim()
    return { name: title || deriveNoteItemTitle(body), body, createTime }
  }
  if (lines.some((line) => /^\s*type\s*:\s*note-item\s*$/i.test(line))) {
    const body = lines
      .filter((line) => !/^(?:type|title|metadata|wordCount|tags):/i.test(line))
      .join('\n')
      .trim()
    return { name: title || deriveNoteItemTitle(body), body, createTime }
  }
  const body = lines.join('\n').trim()
  return { name: deriveNoteItemTitle(body, title), body, createTime }
}

export function deriveNoteItemTitle(markdown: string, fallback = ''): string {
  const plain = (text: string) => text.replaceAll('**', '').trim()
  const lines = markdown.split('\n')
  const heading = lines.map((line) => /^#{1,6}\s+(.+)/.exec(line)?.[1]).find(Boolean)
  const first = lines.map((line) => plain(line.trim().replace(/^[-*] /, ''))).find(Boolean)
  return plain(heading ?? '') || fallback || first || DEFAULT_NAME
}

export function buildNoteItemRecord(
  block: { readonly id: string; readonly name: string; readonly body: string },
  index: number,
): NoteItemRecord | undefined {
  const body = block.body.trim()
  if (!body) return undefined
  const name = (block.name || deriveNoteItemTitle(body)).trim() || DEFAULT_NAME
  return { id: block.id.trim() || hashNoteItemId(`${index}\n${name}\n${body}`), name, body, index }
}

/** Stable, so that a card keeps its id when the answer is read again. */
export function hashNoteItemId(text: string): string {
  let hash = 5381
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash, 33) ^ text.charCodeAt(at)
  return `mentra-note-item-${(hash >>> 0).toString(16)}`
}

export const readNoteItemCreateTime = (header: Readonly<Record<string, unknown>>): string =>
  firstText(header.createtime, header.createTime)

export const readNoteItemName = (header: Readonly<Record<string, unknown>>): string =>
  firstText(header.noteName, header.name, header.title)
