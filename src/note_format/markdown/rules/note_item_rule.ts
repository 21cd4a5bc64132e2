import { escapeHtmlText } from '../inline/escape_html.ts'
import type { MarkdownConverterOptions } from '../options.ts'
import type { MarkdownBlockRule, NoteItemContent, NoteItemMetadata, NoteItemToken, ParsedBlock } from '../tokens.ts'
import { MarkdownBlockType } from '../tokens.ts'
import { labelsOf } from './note_item_labels.ts'
import { parseMetadata } from './note_item_metadata.ts'

export const NOTE_ITEM_MARKER = '@@@'
/** A greater number counts milliseconds. */
const LAST_SECOND = 9_999_999_999
const DEFAULT_PATTERN = 'YYYY-MM-DD HH:mm:ss'
const TITLE_LENGTH = 50

/** The card of a note that the assistant has written. */
export class NoteItemRule implements MarkdownBlockRule<NoteItemToken> {
  private readonly labels: ReturnType<typeof labelsOf>
  private readonly pattern: string

  constructor(options: MarkdownConverterOptions = {}) {
    this.labels = labelsOf(options.language)
    this.pattern = options.dateFormat?.trim() || DEFAULT_PATTERN
  }

  parse(lines: readonly string[], index: number): ParsedBlock<NoteItemToken> | undefined {
    const metadata = this.parseMetadataFromStartLine(lines[index] ?? '')
    if (!metadata) return undefined
    let end = index + 1
    while (end < lines.length && lines[end]?.trim() !== NOTE_ITEM_MARKER) end++
    const isClosed = end < lines.length
    const rawContent = lines.slice(index + 1, end).join('\n')
    if (!isClosed && lines[index]?.trim() === NOTE_ITEM_MARKER && !rawContent.trim()) return undefined
    const content = this.createContent(metadata, rawContent, isClosed)
    return {
      token: { type: MarkdownBlockType.NoteItem, text: '', content },
      index: isClosed ? end : lines.length,
    }
  }

  render({ content }: NoteItemToken): string {
    if (content.isFullRendered) return content.renderedContentHtml ?? ''
    return (
      `<div class="note-item"><div class="note-item-title">${escapeHtmlText(content.title)}</div>` +
      `<div class="note-item-time">${escapeHtmlText(content.displayTime)}</div></div>`
    )
  }

  private parseMetadataFromStartLine(line: string): NoteItemMetadata | undefined {
    const text = line.trim()
    if (!text.startsWith(NOTE_ITEM_MARKER)) return undefined
    const rest = text.slice(NOTE_ITEM_MARKER.length).trim()
    if (!rest) return {}
    return rest.startsWith('{') && rest.endsWith('}') ? parseMetadata(rest) : undefined
  }

  private createContent(source: NoteItemMetadata, rawContent: string, isClosed: boolean): NoteItemContent {
    const title = this.resolveTitle(source, isClosed ? rawContent : withoutHalfMarker(rawContent))
    const { createTime, ...others } = source
    const metadata: NoteItemMetadata = { ...others, noteName: title }
    const time = isClosed ? this.resolveDisplayTime(createTime) : ''
    if (createTime) metadata['createTime'] = createTime
    else if (isClosed) metadata['createTime'] = time
    return {
      metadata,
      sourceMetadata: { ...source },
      rawContent,
      isClosed,
      title,
      displayTime: isClosed ? this.labels.createdAtPrefix + time : this.labels.generating,
    }
  }

  private resolveTitle(metadata: NoteItemMetadata, rawContent: string): string {
    const name = metadata['noteName'] || metadata['name'] || metadata['title']
    if (typeof name === 'string' && name.trim()) return name.trim()
    const firstParagraph = rawContent.trimStart().split(/\n[^\S\n]*\n/, 1)[0] ?? ''
    const text = firstParagraph.replace(/\s+/g, ' ').replace(/^#{1,6} /, '')
    return takeFirstChars(text.trim(), TITLE_LENGTH) || this.labels.untitled
  }

  private resolveDisplayTime(createTime: unknown): string {
    if (typeof createTime === 'number') return this.formatNumber(createTime)
    const text = typeof createTime === 'string' ? createTime.trim() : ''
    if (/^\d+$/.test(text)) return this.formatNumber(Number(text))
    if (!text) return this.formatDate(new Date())
    // a day without a time is meant in local time
    const date = new Date(/^\d{4}-\d{2}-\d{2}$/.test(text) ? `${text}T00:00` : text)
    return Number.isNaN(date.getTime()) ? text : this.formatDate(date)
  }

  private formatNumber(time: number): string {
    const date = new Date(time > LAST_SECOND ? time : time * 1000)
    return Number.isNaN(date.getTime()) ? String(time) : this.formatDate(date)
  }

  private formatDate(date: Date): string {
    const values: Readonly<Record<string, number>> = {
      YYYY: date.getFullYear(),
      MM: date.getMonth() + 1,
      DD: date.getDate(),
      HH: date.getHours(),
      mm: date.getMinutes(),
      ss: date.getSeconds(),
    }
    return this.pattern.replace(/YYYY|MM|DD|HH|mm|ss/g, (part) => String(values[part]).padStart(2, '0'))
  }
}

function takeFirstChars(text: string, count: number): string {
  // no character takes more than two units
  return Array.from(text.slice(0, count * 2))
    .slice(0, count)
    .join('')
}

/** The body of an open note without the beginning of a closing marker. */
export function withoutHalfMarker(rawContent: string): string {
  const lastLine = rawContent.slice(rawContent.lastIndexOf('\n') + 1)
  return /^\s*@@?$/.test(lastLine) ? rawContent.slice(0, rawContent.length - lastLine.length) : rawContent
}
