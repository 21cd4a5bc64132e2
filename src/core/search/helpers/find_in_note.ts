import { NOTE_TYPE } from '../../../base/constants.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import { noteResource } from '../../domains/note/shared/note_paths.ts'
import { searchedTexts } from '../../domains/note/text/note_text.ts'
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
    const lines = written.split('\n').map((line) => line.replaceAll(/\s+/g, ' '))
    const text = lines.join(' ')
    const hit = text && keyword.search(head + text)
    if (!hit) continue
    const shown = head ? sentencesAt(lines.join('\n'), hit.last - head.length) : textAt(text, hit.start, type)
    return shown.toWellFormed()
  }
  return undefined
}

/** What was said there, after what was said before it. */
function sentencesAt(text: string, place: number): string {
  const sentences = text.split(/(?<=[。！？!?\n]|\. )/)
  let end = 0
  const said = sentences.findIndex((sentence) => (end += sentence.length) > place)
  const [before, there] = [sentences[said - 1] ?? '', sentences[said] ?? '']
  return `${before}${there}`.replaceAll('\n', ' ').trim()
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
