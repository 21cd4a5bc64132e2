/** The notes whose resources are still to be fetched. */
export class DownloadNoteList {
  /** Fetches what is missing of every live note. */
  downloadAllNote(_force: boolean): Promise<void> {
    return Promise.resolve()
  }

  /** Puts one note first; fulfilled when the whole list is done. `draft`: 0 for all files, 2 for what a page shows. */
  downloadNote(_type: string, _noteId: string, _draft: number): Promise<void> {
    return Promise.resolve()
  }
}

export const downloadNoteList = new DownloadNoteList()
