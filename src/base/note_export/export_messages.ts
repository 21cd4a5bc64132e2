/** What a page asks of an export, and what it hears of it. */

export interface ExportRequest {
  readonly noteId?: string
  /** The file to write; the user has chosen it. */
  readonly filepath: string
  /** The note's AI summary in place of the note. */
  readonly isAigc?: boolean
  /** What of a recording, a page note or a summary is wanted: JSON text, or names joined by commas. */
  readonly modules?: string
  /** The report of this day or week in place of a note. */
  readonly reportDate?: string
  readonly params?: ExportParams
}

/** Unless a switch is false, it is on. */
export interface ExportParams {
  /** The speakers' names in transcripts. */
  readonly showRole?: boolean
  /** When each speaker begins. */
  readonly showTime?: boolean
  readonly textIndent?: boolean
  /** The reader lets the note's pictures from the web load; off unless it is true. */
  readonly loadsWebPictures?: boolean
  /** Pages of a recording by their place, counted from 0; of the four names the first that is set counts. */
  readonly pages?: unknown
  readonly pageIndexes?: unknown
  readonly pageIndexs?: unknown
  readonly pagesNumbers?: unknown
  readonly [more: string]: unknown
}

/** How many pictures and texts of the note could not be had, so that the file is without them. */
export interface MissingParts {
  readonly missingPictures?: number
  readonly missingTexts?: number
}

/** The note's id is the one that the page asked with. */
export type ExportProgress =
  | { readonly what: 'success'; readonly data: { readonly filename: string; readonly noteId?: string } & MissingParts }
  | { readonly what: 'cancel'; readonly data: { readonly noteId: string } }
  | {
      readonly what: 'error'
      readonly data: { readonly msg?: string; readonly noteId?: string; readonly filename?: string }
    }
  | { readonly what: 'progress'; readonly data: ExportedPart }

/** How far a file of sound is; `dur` and `time` count in the converter's own unit. */
export interface ExportedPart {
  readonly filepath: string
  readonly noteId: string
  readonly dur: number
  readonly time: number
  /** The file that is being written, from 1. */
  readonly current: number
  readonly total: number
}
