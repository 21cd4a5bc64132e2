import type { Chapter, ReaderNote } from '../types.ts'

/** Puts a mark around each noted passage of the chapter. A passage that is not found changes nothing. */
export function markNotes(chapter: Chapter, notes: readonly ReaderNote[]): Chapter {
  let { content } = chapter
  for (const note of notes) {
    if (note.index !== chapter.index || !note.content) continue
    const place = placeIn(content, note.content, occurrence(plainText(content), note))
    if (place < 0) continue
    const mark = `<span id="${escaped(note.id)}">${escaped(note.content)}</span>`
    content = content.slice(0, place) + mark + content.slice(place + note.content.length)
  }
  return { ...chapter, content }
}

const plainText = (markup: string): string =>
  markup.replaceAll(/<style[^>]*>.*?<\/style>/gis, '').replaceAll(/<[^>]*>|&nbsp;|\s/gi, '')

/** Which of the passage's occurrences is meant: the first at or behind the note's offset, else the last. */
function occurrence(text: string, { content, offset }: ReaderNote): number {
  let count = -1
  for (let at = text.indexOf(content); at >= 0; at = text.indexOf(content, at + content.length)) {
    count += 1
    if (at >= offset) break
  }
  return count
}

function placeIn(markup: string, passage: string, nth: number): number {
  let at = markup.indexOf(passage)
  for (let i = 0; i < nth && at >= 0; i++) at = markup.indexOf(passage, at + passage.length)
  return at
}

const escaped = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;')
