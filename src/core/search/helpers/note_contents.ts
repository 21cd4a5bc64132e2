import { readFile } from 'node:fs/promises'
import { limitConcurrency } from '../../../base/async.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { getNoteService } from '../../domains/note/service/note_kinds.ts'
import { getRealId } from '../../domains/note/shared/note_id_map.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import type { KeywordPattern } from '../keyword_pattern.ts'
import { findInNote, resourceReader } from './find_in_note.ts'
import { SearchThreads, THREADS } from './search_threads.ts'

const BATCH = 64
const BATCHES_AHEAD = 2 * THREADS
const READ_AT_ONCE = 16

/** What is shown under the hits of a batch, by their place in it. */
type Summaries = ReadonlyMap<number, string>

/** Searches the contents of notes in other threads, which run a little ahead of who asks for one note after the other. */
export class NoteContents {
  private readonly notes: readonly StoredNote[]
  private readonly keyword: KeywordPattern
  private readonly batches: Promise<Summaries>[] = []

  constructor(notes: readonly StoredNote[], keyword: KeywordPattern) {
    this.notes = notes
    this.keyword = keyword
  }

  /** Gives the text to show under the hit, or undefined when the note at that place does not hold the keyword. */
  async find(place: number): Promise<string | undefined> {
    const batch = Math.floor(place / BATCH)
    const last = Math.min(batch + BATCHES_AHEAD, Math.ceil(this.notes.length / BATCH) - 1)
    while (this.batches.length <= last) this.batches.push(this.searchBatch(this.batches.length))
    return (await this.batches[batch])?.get(place % BATCH)
  }

  private async searchBatch(batch: number): Promise<Summaries> {
    const notes = this.notes.slice(batch * BATCH, (batch + 1) * BATCH)
    const { hits, unread } = await SearchThreads.getInstance().find(notes, this.keyword.words)
    const summaries = new Map(hits)
    // a note may be on its way to another folder, or its file held by another program
    await limitConcurrency(unread, READ_AT_ONCE, async (place) => {
      const note = notes[place]
      const summary = note && (await findInContent(note, this.keyword))
      if (summary !== undefined) summaries.set(place, summary)
    })
    return summaries
  }
}

/** Searches a note's content in this thread. A note that cannot be read is logged and holds nothing. */
async function findInContent(note: StoredNote, keyword: KeywordPattern): Promise<string | undefined> {
  const { noteId, type = '' } = note
  try {
    const stored = await getNoteService(type)?.getNoteDetailById(noteId)
    if (!stored) return undefined
    const { cachePath } = UserContext.getInstance()
    const read = resourceReader(cachePath, getRealId(noteId), (path) => readFile(path, 'utf8'))
    // a file that cannot be read hides no other one
    const readOrSkip = (name: unknown) =>
      read(name).catch((error: unknown) => {
        LOG_ERR(`[search] a file of a note cannot be read noteId=${noteId}`, error)
        return ''
      })
    return await findInNote(note, stored, keyword, readOrSkip)
  } catch (error) {
    LOG_ERR(`[search] a note cannot be searched noteId=${noteId}`, error)
    return undefined
  }
}
