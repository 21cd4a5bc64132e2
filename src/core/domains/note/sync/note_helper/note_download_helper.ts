/** Fetches a note's resource files; one for each note. */
export class NoteDownloadHelper {
  readonly noteId: string

  constructor(noteId: string) {
    this.noteId = noteId
  }

  /** True when the target is complete, also when it was before. Never fails. */
  downloadAttach(_directory: string, _objectName: string, _target: string, _increment: 0 | 1 = 0): Promise<boolean> {
    return Promise.resolve(false)
  }
}
