import type { ReplacedValues } from './own_changes.ts'

/** One note in the note list, `db.json`. Times are milliseconds since 1970; flags are 0 or 1. */
export interface NoteListRecord {
  /** The cloud id, or "local" and a time-based UUID until the first push. */
  noteId: string
  /** "<" is stored as "&lt;". */
  noteName: string
  summary: string
  createTime: number
  updateTime: number
  /** The last change of the content, by the cloud's clock; 0 before the first sync. */
  syntime: number
  /** Also by the cloud's clock: the last change of a property; 0 for none. */
  protime: number
  userId: string
  /** The client that wrote the note. */
  version: string
  /** Tag ids joined by ",". */
  tagIds: string
  /** The folder's name; in the recycle bin the whole path, as in "/工作/周报". */
  dirName: string
  /** The folder's id; "0" for no folder. */
  dir: string
  isTop: number
  topTime: number
  /** A `NOTE_TYPE` code. */
  type: string
  /** 1 while a deletion for good waits for its push. */
  isDel: number
  /** Beside that: a digest of what was written in the note when both this computer and the cloud had it. */
  sentWords?: string
  /** 1 in the recycle bin. */
  appDel: number
  /** The source of a note that was made from another one. */
  oldNoteId: string
  /** Changes that the cloud does not have yet: `NOTE_ACTION_V2` bits. */
  localActionV2: number
  thumbInfo: ThumbInfo
  /** 1: the note opens only with the reading password. */
  isEncrypt: number
  viewMode: number
  viewType: number
  /** Length of the recording. */
  wavTime: number
  /** The last content of the cloud that was taken in here, by its `syntime`; absent for one that began here. */
  pulledSyntime?: number
  /** The text is in the cloud, and some of its pictures are not. */
  hasUnsentPictures?: boolean
  /** Which `NOTE_PROPERTIES` wait for their push, joined by ","; absent when it may be any of them. */
  changedProps?: string
  replaced?: ReplacedValues | undefined
  /** The note's place in its folder, once somebody has ordered that folder by hand. */
  dragEndIdx?: number
  /** The single pending action of lists of the oldest format. */
  localAction?: number
}

/** What every device may change of a note without its content; a folder's name goes with its id. */
export const NOTE_PROPERTIES = [
  'noteName',
  'tagIds',
  'dir',
  'isTop',
  'topTime',
  'appDel',
  'isEncrypt',
] as const satisfies readonly (keyof NoteListRecord)[]

/** What the list shows of a note beside its summary; which members there are depends on the note's kind. */
export interface ThumbInfo {
  summaryHtml?: string
  mindThumbnail?: string
  thumbnail?: string
  [more: string]: unknown
}

/** A record as the list holds it: fields that its writer never gave are absent. */
export type StoredNote = Readonly<Pick<NoteListRecord, 'noteId'> & Partial<NoteListRecord>>

/** The decrypted content of a note's `note_json`. */
export interface NoteJson {
  /** A `NOTE_TYPE` code; it decides which of the other fields are stored. */
  type: string
  contentText?: string
  html?: unknown
  attachments?: RichAttachment[]
  noteVersion?: string
  pages?: unknown
  extContent?: unknown
  /** The content of every kind but rich notes. */
  content?: unknown
  /** When the content was changed here, until the cloud has that change. */
  unsentEdit?: number | undefined
  /** Beside `unsentEdit`: a digest of what was written in the note when both this computer and the cloud had it. */
  sentWords?: string | undefined
  /** Changes when a content from elsewhere brings other words. An editor saves with the one that it has read. */
  revision?: string | undefined
  /** The note's list record as of the last change made here, for the day when the list is damaged. */
  recordCopy?: Partial<NoteListRecord> | undefined
}

/** A picture that a rich note uses. */
export interface RichAttachment {
  id: string
  type: string
  /** The stored name in the note's `res`. */
  objectName: string
  objectNameThumbnail: string
  fileSize: number
  fileSizeThumbnail: number
  /** Whether the cloud has the picture. */
  uploaded: boolean
  /** An earlier id, on pictures that came from the cloud. */
  oldId?: string
}

/** A file of a note that the next push has to upload; one entry of `change.json`. */
export interface AttachmentChange {
  /** The stored name in the note's `res`. */
  fid: string
  /** The cloud folder it goes into: "attachment" or "image". */
  type: string
}

/** The content of a mind map note. */
export interface MindNoteContent {
  source: string
  version: number
  /** Stored names in `res` by role: "mind_map.json", "thumbnail.jpeg". */
  src: Record<string, string>
}

/** Where the nodes of a mind map stand. With `blockId` it is the map in that block of a handwritten note. */
export interface MindPosition {
  noteId: string
  type: string
  data: unknown
  blockId?: number
}

/** Which summary the assistant made of a mixture note. */
export const MixtureAigcType = { None: 0, Meetingsummary: 1, Regular: 2 } as const
export type MixtureAigcType = (typeof MixtureAigcType)[keyof typeof MixtureAigcType]

/** What happened to a note; "note-changed" carries it. */
export interface NoteChangedEvent {
  noteId: string
  kind: 'created' | 'metadata-updated' | 'id-changed' | 'content-saved' | 'deleted' | 'synced'
  source: 'local-save' | 'sync'
  /** The former id of a note whose id has changed. */
  previousNoteId?: string
  updateTime?: number
  /** Only the note's place or its sync state has changed, neither its name nor its text. */
  isTextUnchanged?: true
}
