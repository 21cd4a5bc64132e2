import { isRecord } from '../../../base/is_record.ts'
import type { NoteItemMetadata } from '../tokens.ts'

/** The object on a note's start line: JSON, or the looser form that models write. */
export function parseMetadata(text: string): NoteItemMetadata | undefined {
  return readObject(text) ?? readObject(normalizeLooseObject(text))
}

/** Single quotes become double ones, bare keys get theirs, and commas before a closing bracket go. */
export function normalizeLooseObject(text: string): string {
  let json = ''
  let index = 0
  while (index < text.length) {
    const quote = text[index]
    if (quote !== '"' && quote !== "'") {
      let end = index
      while (end < text.length && text[end] !== '"' && text[end] !== "'") end++
      json += normalizeBetweenStrings(text.slice(index, end))
      index = end
      continue
    }
    let end = index + 1
    while (end < text.length && text[end] !== quote) end += text[end] === '\\' ? 2 : 1
    const inner = text.slice(index + 1, end)
    json += quote === '"' ? `"${inner}"` : `"${inner.replace(/\\[^]|"/g, readEscape)}"`
    index = end + 1
  }
  return json
}

function normalizeBetweenStrings(text: string): string {
  return text.replace(/([{,]\s*)([A-Za-z_$][\w$-]*)(\s*:)/g, '$1"$2"$3').replace(/,(\s*[}\]])/g, '$1')
}

function readEscape(found: string): string {
  if (found === '"') return String.raw`\"`
  return found === String.raw`\'` ? "'" : found
}

function readObject(text: string): NoteItemMetadata | undefined {
  try {
    const value: unknown = JSON.parse(text)
    return isRecord(value) ? value : undefined
  } catch {
    return undefined // no object: the line is a paragraph
  }
}
