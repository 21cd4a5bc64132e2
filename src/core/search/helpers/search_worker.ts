/** A thread that reads and searches note contents, one after the other; waiting for the disk holds up nobody here. */
import { readFileSync } from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'
import { readNoteJsonSync } from '../../domains/note/repo/note_json.ts'
import { ThreadCalls } from '../../platform/threads/thread_calls.ts'
import { KeywordPattern } from '../keyword_pattern.ts'
import { findInNote, resourceReader, type SearchedNote } from './find_in_note.ts'

/** By the place of the notes in their batch. */
export interface Findings {
  /** What is shown under each hit. */
  readonly hits: ReadonlyMap<number, string>
  /** Something of these cannot be read or understood here; the core's own thread tries again and tells what is wrong. */
  readonly unread: readonly number[]
}

export class ContentSearcher {
  private readonly dataFolder: string

  constructor(dataFolder: string) {
    this.dataFolder = dataFolder
  }

  async find(notes: readonly SearchedNote[], words: readonly string[]): Promise<Findings> {
    const keyword = new KeywordPattern(words)
    const hits = new Map<number, string>()
    const unread: number[] = []
    for (const [place, note] of notes.entries()) {
      try {
        const summary = await this.findInContent(note, keyword)
        if (summary !== undefined) hits.set(place, summary)
      } catch {
        unread.push(place)
      }
    }
    return { hits, unread }
  }

  private findInContent(note: SearchedNote, keyword: KeywordPattern): Promise<string | undefined> {
    const stored = readNoteJsonSync(this.dataFolder, note.noteId)
    const read = resourceReader(this.dataFolder, note.noteId, (path) => readFileSync(path, 'utf8'))
    return findInNote(note, stored, keyword, read)
  }
}

if (parentPort) new ThreadCalls(parentPort, new ContentSearcher(String(workerData)))
