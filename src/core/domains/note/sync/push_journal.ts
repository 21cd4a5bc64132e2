import { existsSync } from 'node:fs'
import { appendFile } from 'node:fs/promises'
import { join } from 'node:path'
import { readWholeFile, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { noteIdMap } from '../shared/note_id_map.ts'

/** The cloud has stored an upload: the note's id there, and its times. */
export interface AnsweredUpload {
  /** The id under which the note went up. */
  readonly noteId: string
  readonly newId: string
  readonly syntime: number
  readonly protime: number
}

/** One line of the file. A line with neither a digest nor a new id says that the cloud refused the upload. */
type Line = { readonly noteId: string; readonly digest?: string } & Partial<AnsweredUpload>

const FILE = 'note_push_journal.jsonl'
/** Pages may keep the first id of a note for weeks. */
const KEPT_IDS = 5000

/**
 * What became of uploads, noted down before the stores know: a crash or a lost answer must neither double a note nor
 * turn the user's own text into a conflict. A file that only grows, one short line at a time, until the next start.
 */
export class PushJournal {
  private readonly folder: string
  private readonly unanswered = new Map<string, string>()
  private ids: (readonly [string, string])[] = []
  private lastWrite: Promise<unknown> = Promise.resolve()

  constructor(folder = UserContext.getInstance().cachePath) {
    this.folder = folder
  }

  /** Gives the answered uploads since the last start, oldest first; the stores may have missed the last of them. */
  async open(): Promise<AnsweredUpload[]> {
    const text = (await readWholeFile(this.path))?.toString('utf8') ?? ''
    const lines = text.split('\n').flatMap((line) => parseLine(line) ?? [])
    for (const { noteId, digest, newId } of lines) {
      if (digest) this.unanswered.set(noteId, digest)
      else this.unanswered.delete(noteId)
      if (newId && newId !== noteId) this.ids.push([noteId, newId])
    }
    for (const [noteId, newId] of this.ids) noteIdMap.set(noteId, newId)
    return lines.filter((line): line is AnsweredUpload => line.newId !== undefined && line.syntime !== undefined)
  }

  /** The stores have caught up with everything in the file: only the ids and what is still open are kept. */
  async compact(): Promise<void> {
    const ids = this.ids.slice(-KEPT_IDS).map(([noteId, newId]) => ({ noteId, newId }))
    const open = Array.from(this.unanswered, ([noteId, digest]) => ({ noteId, digest }))
    const text = [...ids, ...open].map((line) => `${JSON.stringify(line)}\n`).join('')
    if (text || existsSync(this.path)) await writeWholeFile(this.path, text)
    this.ids = []
  }

  /** The digest of an upload that went out and was never answered, by the id under which it did. */
  digestOf(noteId: string): string | undefined {
    return this.unanswered.get(noteId)
  }

  unansweredIds(): string[] {
    return [...this.unanswered.keys()]
  }

  sending(noteId: string, digest: string): Promise<void> {
    this.unanswered.set(noteId, digest)
    return this.write({ noteId, digest })
  }

  async answered(upload: AnsweredUpload): Promise<void> {
    await this.write(upload)
    this.unanswered.delete(upload.noteId)
  }

  /** The cloud has not taken the upload, or the stores know already what became of it. */
  async settled(noteId: string): Promise<void> {
    if (this.unanswered.delete(noteId)) await this.write({ noteId })
  }

  private get path(): string {
    return join(this.folder, FILE)
  }

  private write(line: Line): Promise<void> {
    const written = this.lastWrite.then(() =>
      appendFile(this.path, `${JSON.stringify(line)}\n`, { flush: line.newId !== undefined }),
    )
    this.lastWrite = written.catch(() => undefined) // its caller hears of the failure
    return written
  }
}

export const pushJournal = new PushJournal()

/** A crash can cut off the last line; the upload that it tells of then counts as unanswered. */
function parseLine(line: string): Line | undefined {
  if (!line) return undefined
  try {
    const value = JSON.parse(line) as Line | null
    return typeof value?.noteId === 'string' ? value : undefined
  } catch {
    return undefined
  }
}
