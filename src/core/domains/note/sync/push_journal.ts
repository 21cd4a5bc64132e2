import { existsSync } from 'node:fs'
import { appendFile } from 'node:fs/promises'
import { join } from 'node:path'
import { readWholeFile, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'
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

/** An upload that went out and was never answered. */
interface OpenUpload {
  readonly digest: string
  /** The `syntime` of the content that it was written on. */
  readonly base?: number | undefined
}

/** One line of the file. A line with neither a digest nor a new id says that the cloud refused the upload. */
type Line = { readonly noteId: string; readonly isDeleted?: boolean } & Partial<OpenUpload & AnsweredUpload>

const FILE = 'note_push_journal.jsonl'
/** A line that a full disk has torn has no end, and the next one is appended to it. */
const LINE_START = /\n|(?=\{"noteId":)/
/** Pages may keep the first id of a note for weeks. */
const KEPT_IDS = 5000

/**
 * A write-ahead log of uploads and their answers: a crash or a lost answer must neither double a note nor
 * turn the user's own text into a conflict. A file that only grows, one short line at a time, until the next start.
 */
class PushJournal {
  private readonly folder: string
  private readonly unanswered = new Map<string, OpenUpload>()
  private readonly lastAnswers = new Map<string, AnsweredUpload>()
  /** Notes that the user has deleted before they had a cloud id. */
  private readonly deleted = new Set<string>()
  private ids: (readonly [string, string])[] = []
  private lastWrite: Promise<unknown> = Promise.resolve()
  private next: { text: string; flush: boolean; readonly written: Promise<void> } | undefined

  constructor(folder = UserContext.getInstance().cachePath) {
    this.folder = folder
  }

  /** Gives the answered uploads since the last start, oldest first; the stores may have missed the last of them. */
  async open(): Promise<AnsweredUpload[]> {
    const text = (await readWholeFile(this.path))?.toString('utf8') ?? ''
    const lines = text.split(LINE_START).flatMap((line) => parseLine(line) ?? [])
    for (const { noteId, digest, base, newId, isDeleted } of lines) {
      if (isDeleted) this.deleted.add(noteId)
      if (digest) this.unanswered.set(noteId, { digest, base })
      else this.unanswered.delete(noteId)
      if (newId && newId !== noteId) this.ids.push([noteId, newId])
    }
    for (const [noteId, newId] of this.ids) noteIdMap.set(noteId, newId)
    return lines.filter((line): line is AnsweredUpload => line.newId !== undefined && line.syntime !== undefined)
  }

  /** The stores have caught up with everything in the file: only the ids and what is still open are kept. */
  async compact(): Promise<void> {
    const ids = this.ids.slice(-KEPT_IDS).map(([noteId, newId]) => ({ noteId, newId }))
    const open = this.unansweredIds().map((noteId) => this.openLine(noteId))
    const text = [...ids, ...open].map((line) => `${JSON.stringify(line)}\n`).join('')
    if (text || existsSync(this.path)) await writeWholeFile(this.path, text)
    this.ids = []
  }

  /** By the id under which it went out. */
  openUploadOf(noteId: string): OpenUpload | undefined {
    return this.unanswered.get(noteId)
  }

  /** Since this start, by the id under which the upload went out. */
  lastAnswerOf(noteId: string): AnsweredUpload | undefined {
    return this.lastAnswers.get(noteId)
  }

  /** The stores cannot take the answer in yet; the next push tries it again. */
  postpone(upload: AnsweredUpload): void {
    this.lastAnswers.set(upload.noteId, upload)
  }

  /** The only evidence of a deletion: a missing record is none. */
  wasDeleted(noteId: string): boolean {
    return this.deleted.has(noteId)
  }

  /** The user deletes a note that has no cloud id; the cloud may have it all the same. Settles as `removal` does. */
  async deleting(noteId: string, removal: Promise<void>): Promise<void> {
    this.deleted.add(noteId)
    try {
      await removal
    } catch (error) {
      this.deleted.delete(noteId)
      throw error
    }
    if (!this.unanswered.has(noteId)) return
    // Without the line a restart brings the note back, which loses nothing.
    await this.write(this.openLine(noteId)).catch((error: unknown) =>
      LOG_WRN('[note_sync] deletion not journaled', noteId, error),
    )
  }

  unansweredIds(): string[] {
    return [...this.unanswered.keys()]
  }

  sending(noteId: string, upload: OpenUpload): Promise<void> {
    this.unanswered.set(noteId, upload)
    return this.write(this.openLine(noteId))
  }

  async answered(upload: AnsweredUpload): Promise<void> {
    await this.write(upload)
    this.unanswered.delete(upload.noteId)
    this.lastAnswers.set(upload.noteId, upload)
  }

  /** The cloud has not taken the upload, or the stores know already what became of it. */
  async settled(noteId: string): Promise<void> {
    if (this.unanswered.delete(noteId)) await this.write({ noteId })
  }

  private get path(): string {
    return join(this.folder, FILE)
  }

  private openLine(noteId: string): Line {
    return { noteId, ...this.unanswered.get(noteId), ...(this.wasDeleted(noteId) && { isDeleted: true }) }
  }

  /** Lines that wait for their turn go into the file together, with one flush. */
  private write({ noteId, ...line }: Line): Promise<void> {
    const next = (this.next ??= { text: '', flush: false, written: this.lastWrite.then(() => this.writeNext()) })
    next.text += `${JSON.stringify({ noteId, ...line })}\n`
    next.flush ||= line.newId !== undefined
    this.lastWrite = next.written.catch(() => undefined) // its callers hear of the failure
    return next.written
  }

  private async writeNext(): Promise<void> {
    const { next } = this
    this.next = undefined
    if (next) await appendFile(this.path, next.text, { flush: next.flush })
  }
}

export const pushJournal = new PushJournal()

/** A crash or a full disk can cut a line off; the upload that it tells of then counts as unanswered. */
function parseLine(line: string): Line | undefined {
  if (!line) return undefined
  try {
    const value = JSON.parse(line) as Line | null
    return typeof value?.noteId === 'string' ? value : undefined
  } catch {
    return undefined
  }
}
