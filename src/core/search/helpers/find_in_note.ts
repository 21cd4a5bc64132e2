import { closestWords } from '../../../base/search_keyword.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import { noteResource } from '../../domains/note/shared/note_paths.ts'
import { noteText } from '../../domains/note/text/note_text.ts'
import type { KeywordPattern } from '../keyword_pattern.ts'

export type SearchedNote = Pick<StoredNote, 'noteId' | 'noteName' | 'type'>

/** How much of the text is shown before and behind the place of the hit. */
const SHOWN = { before: 10, behind: 50 }

/**
 * Gives the text to show under the hit, or undefined when the note's content does not hold the keyword. Words may stand
 * far apart: the whole text counts as one line, and the name goes before it.
 */
export async function findInNote(
  { type = '', noteName = '' }: SearchedNote,
  stored: NoteJson,
  keyword: KeywordPattern,
  read: (name: unknown) => Promise<string>,
): Promise<string | undefined> {
  const text = (await noteText(type, stored, read, 'plain')).replaceAll(/\s+/g, ' ')
  const head = `${noteName} `
  const hit = text ? keyword.search(head + text) : -1
  if (hit < 0) return undefined
  // the words may also stand in the name: then the text is shown where most of them are
  const place = closestWords(text, keyword.words)[0]?.index ?? 0
  return text.slice(Math.max(0, place - SHOWN.before), place + SHOWN.behind).toWellFormed()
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
