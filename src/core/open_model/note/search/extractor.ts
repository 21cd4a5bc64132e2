import { NOTE_TYPE } from '../../../../base/constants.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { isdownloadMarked } from '../../../domains/note/shared/download_mark.ts'
import { OpenModelNoteContentHelper } from '../helpers/content_helper.ts'
import type { OpenModelNoteIndexJob } from './job_table.ts'

export type Extraction =
  | { readonly status: 'ready'; readonly contentText: string; readonly resourceSignature: string }
  | { readonly status: 'pending-resources' }

/**
 * Gives the text to index, once the files that it stands in are here. A pull brings transcripts and recognised
 * handwriting; sound and pictures come when somebody opens the note, so nothing waits for them.
 */
export class OpenModelNoteIndexExtractor {
  private readonly isResourceReady: (note: StoredNote, job: OpenModelNoteIndexJob) => boolean

  constructor(isResourceReady = hasItsText) {
    this.isResourceReady = isResourceReady
  }

  async extract(note: StoredNote, job: OpenModelNoteIndexJob): Promise<Extraction> {
    const { content } = await OpenModelNoteContentHelper.getFileContent(note, 'plain')
    if (!content && !this.isResourceReady(note, job)) return { status: 'pending-resources' }
    return { status: 'ready', contentText: content, resourceSignature: content }
  }
}

/** A text note's words are all in its content file, which the pull has stored; only its pictures come later. */
function hasItsText(note: StoredNote, job: OpenModelNoteIndexJob): boolean {
  return job.source !== 'sync' || note.type === NOTE_TYPE.RICH || isdownloadMarked(note.noteId)
}
