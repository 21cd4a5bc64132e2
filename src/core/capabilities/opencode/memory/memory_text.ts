/** The memory files are free Markdown: an entry is a paragraph or, in a file of one paragraph, a line. */
import type { LocalMemoryEntry, MemorySource } from '../../../../base/assistant/assistant_settings.ts'
import { trimText } from '../common/text_utils.ts'

/** How much of each file reaches the model. */
export const MAX_PROMPT_MEMORY_CHARS = 6000
const MAX_LOCAL_MEMORY_LIST_ITEM_CHARS = 1000
const MAX_LOCAL_MEMORY_LIST_ITEMS_PER_FILE = 80
const MAX_LISTED_CHARS = MAX_LOCAL_MEMORY_LIST_ITEM_CHARS * MAX_LOCAL_MEMORY_LIST_ITEMS_PER_FILE
const MEANINGFUL_MEMORY_TEXT_PATTERN = /[\p{Script=Han}\p{L}\p{N}]/u
const BLANK_LINE = /\n\s*\n/

/** Without lines of mere punctuation, and cut to the limit. */
export function sanitizeLocalMemoryContent(content: string, limit: number): string {
  const lines = content.split(/\r?\n/).filter((line) => !line.trim() || isMeaningful(line))
  return trimText(lines.join('\n').replace(/\n{3,}/g, '\n\n'), limit)
}

export function splitLocalMemoryEntries(
  source: MemorySource,
  sourceLabel: string,
  content: string,
): LocalMemoryEntry[] {
  const listed = sanitizeLocalMemoryContent(content, MAX_LISTED_CHARS)
  return listed
    .split(separatorOf(listed), MAX_LOCAL_MEMORY_LIST_ITEMS_PER_FILE)
    .filter(isMeaningful)
    .map((piece, place) => ({
      id: `${source}-${place}`,
      source,
      sourceLabel,
      text: trimText(piece, MAX_LOCAL_MEMORY_LIST_ITEM_CHARS),
    }))
}

/** The content without the entry at this position of the list. All that the list does not show stays. */
export function withoutMemoryEntry(content: string, position: number): string {
  const separator = separatorOf(sanitizeLocalMemoryContent(content, MAX_LISTED_CHARS))
  const pieces = content
    .replaceAll('\r\n', '\n')
    .split(separator)
    .filter((piece) => piece.trim())
  let place = 0
  const kept = pieces.filter((piece) => !piece.split('\n').some(isMeaningful) || place++ !== position)
  return kept.length ? `${kept.join('\n\n').trim()}\n` : ''
}

/** The content with one more entry, unless it has that one. Entries that were lines become paragraphs. */
export function withMemoryEntry(content: string, entry: string): string {
  const paragraphs = withoutMemoryEntry(content, -1)
  return paragraphs.split('\n').includes(entry) ? content : `${paragraphs && `${paragraphs}\n`}${entry}\n`
}

const separatorOf = (listed: string): RegExp => (BLANK_LINE.test(listed) ? BLANK_LINE : /\n/)

const isMeaningful = (line: string): boolean =>
  MEANINGFUL_MEMORY_TEXT_PATTERN.test(trimText(line, MAX_LOCAL_MEMORY_LIST_ITEM_CHARS))
