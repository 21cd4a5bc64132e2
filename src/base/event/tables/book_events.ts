/** A step of a transfer by the transfer server, of the bookshelf or the file station. */
export interface TransferEvent {
  readonly transferSource: 'book' | 'fileport'
  readonly what: 'start' | 'progress' | 'success' | 'error'
  /** The task as JSON text; its `id` is the book's local id. */
  readonly task: string
  readonly progress?: number
  readonly error?: string
  readonly isUpload?: 'true'
  readonly isDownload?: 'true'
  readonly type?: 'file'
}

export interface BookEvents {
  transfer: [event: TransferEvent]
}
