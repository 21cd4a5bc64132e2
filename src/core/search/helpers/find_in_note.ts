import { NOTE_TYPE } from '../../../base/constants.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import { wholeCharacters } from '../../../base/utils/string_utils.ts'
import { noteResource } from '../../domains/note/shared/note_paths.ts'
import { recordingSegments, searchedTexts } from '../../domains/note/text/note_text.ts'
import type { KeywordPattern } from '../keyword_pattern.ts'

export type SearchedNote = Pick<StoredNote, 'noteId' | 'noteName' | 'type'>

/**
 * Gives the text to show under the hit, or undefined when the note's content does not hold the keyword. Each text of the
 * note counts as one line.
 */
export async function findInNote(
  { type = '', noteName = '' }: SearchedNote,
  stored: NoteJson,
  keyword: KeywordPattern,
  read: (name: unknown) => Promise<string>,
): Promise<string | undefined> {
  // the words of a recording may stand partly in its name
  const head = type === NOTE_TYPE.RECORD ? `${noteName} ` : ''
  for (const written of await searchedTexts(type, stored, read)) {
    const text = onOneLine(written)
    const hit = text && keyword.search(head + text)
    if (!hit) continue
    if (!head) return wholeCharacters(textAt(text, hit.start, type))
    const [start, end] = hit.lastWord
    return segmentsAt(text, await recordingSegments(stored, read), start - head.length, end - head.length)
  }
  return undefined
}

const onOneLine = (text: string): string => text.replaceAll(/\s+/g, ' ').trim()

/** The segments that hold the word, after the one before them. The text has all of them in their order. */
function segmentsAt(text: string, segments: readonly string[], start: number, end: number): string {
  let place = 0
  const places = segments.map(onOneLine).flatMap((segment) => {
    const found = segment ? text.indexOf(segment, place) : -1
    if (found < 0) return []
    place = found + segment.length
    return [{ start: found, end: place }]
  })
  const first = places.findIndex((segment) => segment.end > start)
  const last = places.find((segment) => segment.end >= end)
  return text.slice(places[Math.max(0, first - 1)]?.start, last?.end)
}

function textAt(text: string, place: number, type: string): string {
  if (type === NOTE_TYPE.RICH) return text.slice(Math.max(0, place - 10), place + 20)
  if (type !== NOTE_TYPE.MIXTURE) return place > 9 ? `...${text.slice(place - 5)}` : text
  if (place > 20) return `...${text.slice(place - 10, place + 30)}...`
  return text.length > 50 ? `${text.slice(0, 50)}...` : text
}

/** Reads the resources of a note, whether `readText` waits for the disk or not. What is not here is empty. */
export function resourceReader(
  dataFolder: string,
  noteId: string,
  readText: (path: string) => string | Promise<string>,
): (name: unknown) => Promise<string> {
  return async (name) => {
    if (typeof name !== 'string' || !name) return ''
    try {
      return await readText(noteResource(dataFolder, noteId, name))
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return ''
      throw error
    }
  }
}
