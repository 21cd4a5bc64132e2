import { type Result, RESULT_CODE, ResultUtils } from '../../../../../base/result.ts'

/** Brings a note's resource files into the cloud's object storage; a new one for each push. */
export class NoteUploadHelper {
  /** Uploads one file of the note's `res` into the cloud folder `dir`. */
  uploadAttach(noteId: string, dir: string, objectName: string, size = 0): Promise<Result> {
    return Promise.resolve(ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId, dir, objectName, size }))
  }

  /** Uploads what the note's change list names, and empties it; gives the names. */
  uploadChanges(noteId: string, kind: string): Promise<Result<string[] | undefined>> {
    return Promise.resolve(ResultUtils.error(RESULT_CODE.ERROR, undefined, `${noteId} ${kind}`))
  }
}
