import { createHash } from 'node:crypto'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { decodeName } from '../../../../base/note_name.ts'
import { isLiveNote } from '../items.ts'
import type { OpenModelNoteIndexDatabase } from './database.ts'
import type { Extraction } from './extractor.ts'
import type { OpenModelNoteIndexJob } from './job_table.ts'
import type { JobOutcome } from './queue.ts'
import { OpenModelNoteIndexTokenizer as Tokenizer } from './tokenizer.ts'

interface NoteSource {
  /** Accepts the note's former local id too. */
  getNote(noteId: string): Promise<StoredNote | undefined>
  extract(note: StoredNote, job: OpenModelNoteIndexJob): Promise<Extraction>
}

const NO_TEXT: Extraction = { status: 'ready', contentText: '', resourceSignature: '' }

/** Makes the index say of one note what the store says. */
export class OpenModelNoteIndexReconciler {
  private readonly database: OpenModelNoteIndexDatabase
  private readonly source: NoteSource

  constructor(database: OpenModelNoteIndexDatabase, source: NoteSource) {
    this.database = database
    this.source = source
  }

  async process(job: OpenModelNoteIndexJob): Promise<JobOutcome> {
    const note = job.kind === 'deleted' ? undefined : await this.source.getNote(job.noteId)
    if (!note || !isLiveNote(note)) {
      // Not its job: the note may have come back meanwhile, and the queue ends only the revision that it took.
      this.database.removeText(job.noteId)
      return 'done'
    }
    const encrypted = note.isEncrypt === 1
    const extraction = encrypted ? NO_TEXT : await this.source.extract(note, job)
    if (extraction.status !== 'ready') return 'pending-resources'
    const fields = {
      noteType: note.type ?? '',
      title: decodeName(note.noteName).trim(),
      summary: encrypted ? '' : decodeName(note.summary).trim(),
      contentText: extraction.contentText,
    }
    this.database.upsertDocument({
      ...fields,
      noteId: note.noteId,
      contentHash: sha256(JSON.stringify({ ...fields, encrypted })),
      sourceUpdateTime: job.updateTime || note.updateTime || 0,
      resourceSignature: sha256(extraction.resourceSignature),
      isEncrypted: encrypted,
      titleTokens: Tokenizer.toFtsTokens(fields.title),
      summaryTokens: Tokenizer.toFtsTokens(fields.summary),
      contentTokens: Tokenizer.toFtsTokens(fields.contentText),
    })
    return 'done'
  }
}

const sha256 = (text: string): string => createHash('sha256').update(text).digest('hex')
