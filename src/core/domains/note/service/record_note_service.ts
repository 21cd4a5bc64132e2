import { formatRecordNote } from '../../../../base/format-record-note.ts'
import { nimbleRecord2Local } from '../../../../base/model/nimble_model.ts'
import type { NoteJson, ThumbInfo } from '../../../../base/model/note_model.ts'
import { NimbleDao } from '../repo/nimble_dao.ts'
import { type CloudNoteDetail, NoteService, contentOf } from './note_service.ts'

/** Recordings of the notebook, with their transcripts and pages. */
export class RecordNoteService extends NoteService {
  private static instance?: RecordNoteService

  static getInstance(): RecordNoteService {
    return (this.instance ??= new RecordNoteService())
  }

  protected override async beforeDownloadNoteJson(
    detail: CloudNoteDetail,
    noteId: string,
  ): Promise<{ noteJson: NoteJson; thumbInfo: ThumbInfo }> {
    const { audioDuration, nimbles = [] } = formatRecordNote(contentOf(detail), true)
    await NimbleDao.getInstance().replaceInNote(
      noteId,
      nimbles.map((item) => nimbleRecord2Local(item, noteId)),
    )
    return { noteJson: detail as unknown as NoteJson, thumbInfo: { audioDuration } }
  }
}
