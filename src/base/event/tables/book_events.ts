/** A step of a transfer by the transfer server, of the bookshelf or the file station. */
export interface TransferEvent {
  readonly transferSource: 'book' | 'fileport'
  readonly what: 'start' | 'progress' | 'success' | 'error'
  /** The task as JSON text; its `id` is the book's local id, or that of the station's item. */
  readonly task: string
  readonly progress?: number
  readonly error?: string
  /** What the cloud has said where it refused the upload. */
  readonly refusal?: string
  readonly isUpload?: 'true'
  readonly isDownload?: 'true'
  readonly type?: 'file' | 'img'
}

export interface BookEvents {
  transfer: [event: TransferEvent]
  /** The book's file was fetched, and can be opened. */
  'book-arrived': [localId: string]
}
