/** How a text note was made from its source note. */
export const NOTE_SOURCE = {
  WRITING_OCR: 1,
  DISCOURSE_ORGANIZE: 2,
  MEETING_EXTRACT: 3,
  MEETING_SUMMARY: 4,
  MIND_MAP: 5,
  WRITING_AI_ORGANIZE: 6,
  LOCAL_OFFLINE_MODEL: 7,
} as const
export type NOTE_SOURCE = (typeof NOTE_SOURCE)[keyof typeof NOTE_SOURCE]

/** The link from a handwritten or recorded note to the text note made from it, in `note_relations.json`. */
export interface NoteRelation {
  /** Given by the cloud with the first push, and empty until then. */
  relationId: string
  textNoteId: string
  /** The source note. */
  noteId: string
  /** The kind of the source note. */
  noteType: string
  /** A `NOTE_SOURCE` value; 206 for text made from the pages of a mixture note. */
  textNoteSource: number
  syntime: number
  userId: string
  createTime: number
  updateTime: number
  delFlag: number
  /** The change that waits for its push: a `NOTE_RELA_ACTION` value. */
  localAction: number
}
