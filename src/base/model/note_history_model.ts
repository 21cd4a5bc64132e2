/** Earlier states of a note: what is stored of them and what the pages see. Times are milliseconds since 1970. */

export const NOTE_HISTORY_SCHEMA_VERSION = 1
export const RICH_NOTE_HISTORY_ADAPTER_ID = 'rich-note'
export const RICH_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION = 1
export const RICH_NOTE_HISTORY_STORAGE_CODEC = 'rich-note-text-v1'
export const MIND_NOTE_HISTORY_ADAPTER_ID = 'mind-note'
export const MIND_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION = 1
export const RECORD_TRANSCRIPT_HISTORY_ADAPTER_ID = 'record-transcript'
export const RECORD_TRANSCRIPT_HISTORY_PAYLOAD_SCHEMA_VERSION = 1

export const NOTE_HISTORY_REASONS = ['timer', 'manual', 'switch', 'pre-sync', 'exit', 'pre-restore', 'restore'] as const
/** Why a version was kept. */
export type NoteHistoryReason = (typeof NOTE_HISTORY_REASONS)[number]

export type NoteHistoryErrorCode =
  | 'INVALID_REQUEST'
  | 'UNSUPPORTED_HISTORY_FORMAT'
  | 'HISTORY_CORRUPTED'
  | 'HISTORY_NOT_FOUND'
  | 'WRITE_FAILED'
  | 'RESOURCE_MISSING'
  | 'RESTORE_FAILED'
  | 'STALE_SESSION'
  | 'UNSUPPORTED_NOTE_TYPE'

/** One picture of a version. */
export interface NoteHistoryResourceRef {
  /** The bytes of a local picture lie in a blob; of a remote one only the address is kept. */
  readonly kind: 'local-image' | 'remote-image'
  /** The picture's `src` in the HTML. */
  readonly source: string
  /** Its file among the note's resources. */
  readonly objectName?: string | undefined
  /** With its unit, if it has one: "320", "50%". */
  readonly width?: string | undefined
  readonly height?: string | undefined
  readonly contentHash?: string | undefined
  readonly byteSize?: number | undefined
  readonly blobName?: string | undefined
  readonly mimeType?: string | undefined
}

export interface NoteHistoryVersion {
  readonly schemaVersion: number
  readonly versionId: string
  /** Counts up within the note; never given twice. */
  readonly versionNumber: number
  readonly accountId: string
  readonly noteId: string
  readonly noteType: string
  readonly adapterId: string
  readonly payloadSchemaVersion: number
  readonly createdAt: number
  readonly reason: NoteHistoryReason
  /** Of the whole text, also when the blob is a delta. */
  readonly contentHash: string
  /** Ignores changes that are not worth a version. */
  readonly semanticHash?: string | undefined
  readonly payloadBlob: string
  readonly storageCodec: string
  readonly storageCodecVersion: number
  readonly storageType: 'full' | 'delta'
  /** The version before this one, for a delta. */
  readonly baseVersionId?: string | undefined
  /** How many deltas lie between this version and a full one. */
  readonly chainDepth: number
  /** Of the stored blob. */
  readonly byteSize: number
  readonly resourceRefs: readonly NoteHistoryResourceRef[]
}

/** A note's history; its newest version is last. */
export interface NoteHistoryManifest {
  readonly schemaVersion: number
  readonly accountId: string
  readonly noteId: string
  readonly noteType: string
  readonly adapterId: string
  readonly payloadSchemaVersion: number
  readonly nextVersionNumber: number
  readonly versions: readonly NoteHistoryVersion[]
}

export interface NoteHistoryVersionSummary {
  readonly versionId: string
  readonly versionNumber: number
  readonly createdAt: number
  readonly reason: NoteHistoryReason
  readonly contentHash: string
  readonly readable: boolean
  /** What is wrong with a version that is not readable. */
  readonly errorCode?: NoteHistoryErrorCode
}

export interface RichNoteHistoryPayload {
  readonly title: string
  readonly html: string
  /** The editor's settings, as JSON text. */
  readonly extContent: string
}

export interface MindNoteHistoryPayload {
  readonly title: string
  /** The map's root. */
  readonly mindData: Readonly<Record<string, unknown>>
}

export interface RecordTranscriptHistoryPayload {
  readonly transcript: readonly unknown[]
}

export type NoteHistoryPayload = RichNoteHistoryPayload | MindNoteHistoryPayload | RecordTranscriptHistoryPayload

export type NoteHistoryCaptureResult =
  | { readonly created: false; readonly reusedVersionId: string }
  | { readonly created: true; readonly version: NoteHistoryVersionSummary }

export interface NoteHistoryPreview {
  readonly payload: NoteHistoryPayload
  /** The version before, for comparing. */
  readonly baseline?: NoteHistoryPayload | undefined
  readonly extContentChanged: boolean
  readonly comparisonStatus: 'initial' | 'compared' | 'baseline-corrupted'
}

export interface NoteHistoryRestoreAnswer {
  /** False when the note already shows the version's state. */
  readonly changed: boolean
  readonly payload: NoteHistoryPayload
}
