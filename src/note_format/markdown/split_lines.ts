import type { MarkdownConverterOptions } from './options.ts'
import { FileUriRule } from './rules/file_uri_rule.ts'

const noteItemStartMarker = '@@@{'
const fileUriStartMarker = 'file://'
const maxFileUriDescriptionLength = 40
const BLOCK_MARKER = /^(?:[-*+]|>{1,6}|#{1,6}|\d+[.)]|\[[ xX]\])(?:\s|$)/
/** Around an address, these go with their closing ones. */
const OPENING_MARKS = /[\s(（[【<《「『`'"‘“]+$/
const LINK_TARGET = /\]\($/
const CLOSING_MARKS = new Set('.,;:!?，。；：！？、…\'“”‘’）)]】}>》」』"`')

const fileUri = new FileUriRule()

/** The blocks that a line holds where one begins: models write a note or a file right behind a few words. */
export function splitBlockLine(line: string, options: MarkdownConverterOptions): string[] {
  const marker = options.eableNoteItemBlock ? line.indexOf(noteItemStartMarker) : -1
  if (marker > 0) return [...splitFileUri(line.slice(0, marker), options), line.slice(marker)]
  return splitFileUri(line, options)
}

function splitFileUri(line: string, options: MarkdownConverterOptions): string[] {
  const start = options.eableFileUriLine ? line.indexOf(fileUriStartMarker) : -1
  if (start <= 0) return [line]
  const before = line.slice(0, start)
  const description = before.replace(OPENING_MARKS, '')
  if (LINK_TARGET.test(before) || !isDescription(description)) return [line]
  const blank = line.slice(start).search(/\s/)
  const end = blank < 0 ? line.length : start + blank
  let uriEnd = end
  while (uriEnd - start > fileUriStartMarker.length && CLOSING_MARKS.has(line.charAt(uriEnd - 1))) uriEnd--
  const uri = line.slice(start, uriEnd)
  if (!fileUri.isStandaloneFileUri(uri)) return [line]
  for (const character of line.slice(end)) if (character.trim() && !CLOSING_MARKS.has(character)) return [line]
  return [description, uri]
}

function isDescription(text: string): boolean {
  return (
    text.length > 0 &&
    text.length <= maxFileUriDescriptionLength &&
    text === text.trimStart() &&
    /[A-Za-z0-9\u4E00-\u9FFF]/.test(text) &&
    !BLOCK_MARKER.test(text)
  )
}
