/** What pages and core say to each other while a note is turned into text. Ids are those that the page used. */

/** In place of a `NOTE_SOURCE`: the pages of a mixture note are arranged as one text. */
export const MIXTURE_ARRANGEMENT = 206

export interface GenRichParams {
  /** A `NOTE_SOURCE` or `MIXTURE_ARRANGEMENT`. */
  readonly textNoteSource?: number
  /** Only what was recognised is wanted, as the material for a page's own generation. */
  readonly isOcrPrompt?: boolean
  /** A text that the page has produced. */
  readonly html?: string
  readonly contentText?: string
  /** The folder of a new note, where it is not that of its source. */
  readonly sourceDirId?: string
  readonly sourceDirName?: string
  /** Pictures among the note's resources that are to be read as well. */
  readonly imgs?: readonly string[]
  readonly cid?: string
  readonly text?: boolean
}

export interface GenRichRequest {
  readonly noteId: string
  /** The kind of the source note, a `NOTE_TYPE`. */
  readonly type: string
  readonly img?: boolean | undefined
  readonly text?: boolean | undefined
  readonly params?: GenRichParams
  readonly mceStyle?: string
}

export interface GenerationRequests {
  gen_rich: GenRichRequest
  /** `module`: only "quickLook" is known. */
  create_aigc_module: { noteId: string; cid: string; noteType: string; module: string }
  /** Also ends the transcription of a handwritten note: its text note stays as it is. */
  cancel_aigc_module: { noteId: string }
  cancel_mixture_ocr: { noteId: string }
  /** The cloud has finished a module of one of its tasks. Without these notices the core finds out by asking. */
  aimodule: { reqId: string; noteId: string; completeModules: string }
  'AIGC-task': { reqId: string; noteId: string; allModules: string; completeModules: string }
}

export interface GenerationEvents {
  gen_progress:
    | { step: 1; msg: string; args: { all: number; cur: number } }
    | { step: 2; msg: string; args?: undefined }
  /** `noteId` is the text note. */
  gen_rich_success: { noteId: string; originalNoteId?: string | undefined; msg: string }
  gen_success: { originalNoteId: string; msg: string }
  /** The cloud works on a summary; its text note follows later. */
  gen_start_task: { reqId: string; originalNoteId: string }
  gen_ocr_success: { originalNoteId: string; msg: string; type: 'complex_ocr'; ocrInfoPath: string }
  gen_mixture_success: { noteId: string; msg: string; data: { updateTime: number } }
  gen_failure: { msg: string; originalNoteId?: string; noteId?: string }
  mixture_ocr_success: { noteId: string; data: { updateTime: number | undefined; filepath?: string } }
  mixture_ocr_failure: { noteId: string; msg: string }
  mixture_ocr_cancel: { noteId: string }
  aimodule_success: { noteId: string; data: unknown; msg: string }
  aimodule_failure: { noteId: string; msg: string }
}
