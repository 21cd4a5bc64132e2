import type {
  NoteHistoryPayload,
  NoteHistoryPreview,
  NoteHistoryResourceRef,
} from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'

export interface NoteHistorySerializedPayload {
  /** What is stored: JSON in UTF-8. */
  readonly bytes: Buffer
  readonly contentHash: string
  readonly semanticHash: string
}

/** A picture of a version and, where the version holds it, its bytes. */
export interface NoteHistoryRestoreResource {
  readonly reference: NoteHistoryResourceRef
  readonly bytes?: Uint8Array | undefined
}

export interface NoteHistoryRestoreContext {
  readonly accountId: string
  readonly noteId: string
  readonly resources: readonly NoteHistoryRestoreResource[]
}

/** Writes a version into the live note, or fails and leaves the note as it was. */
export type RestoreCommitter<P> = (context: NoteHistoryRestoreContext, payload: P) => Promise<void>

/** What the history needs to know of one kind of notes. */
export interface NoteHistoryAdapter<P extends NoteHistoryPayload = NoteHistoryPayload> {
  readonly adapterId: string
  readonly noteType: string
  readonly payloadSchemaVersion: number
  readonly committer?: RestoreCommitter<P> | undefined
  /** Throws for a payload of another kind. */
  validateCapture(payload: unknown): asserts payload is P
  /** Lets other requests in between: a long note takes a while. */
  serializePayload(payload: unknown): Promise<NoteHistorySerializedPayload>
  deserializePayload(bytes: Uint8Array | string): P
  collectResources(payload: unknown): NoteHistoryResourceRef[]
  buildPreview(payload: P, baseline?: P): NoteHistoryPreview
  prepareRestore(payload: P, resourceRefs: readonly NoteHistoryResourceRef[]): Promise<P>
  commitRestore(context: NoteHistoryRestoreContext, payload: P): Promise<void>
}

export class NoteHistoryAdapterRegistry {
  private readonly adapters = new Map<string, NoteHistoryAdapter>()

  register<P extends NoteHistoryPayload>(adapter: NoteHistoryAdapter<P>): this {
    const key = keyOf(adapter.noteType, adapter.adapterId, adapter.payloadSchemaVersion)
    if (this.adapters.has(key)) throw new NoteHistoryError('INVALID_REQUEST', `历史适配器重复注册: ${key}`)
    // Each adapter checks the payloads it is given.
    this.adapters.set(key, adapter as unknown as NoteHistoryAdapter)
    return this
  }

  resolve(noteType: string, adapterId: string, payloadSchemaVersion: number): NoteHistoryAdapter {
    const adapter = this.adapters.get(keyOf(noteType, adapterId, payloadSchemaVersion))
    if (adapter) return adapter
    const wanted = `${noteType}/${adapterId}/${payloadSchemaVersion}`
    throw new NoteHistoryError('UNSUPPORTED_HISTORY_FORMAT', `不支持的历史格式: ${wanted}`)
  }

  supports(noteType: string, adapterId: string, payloadSchemaVersion: number): boolean {
    return this.adapters.has(keyOf(noteType, adapterId, payloadSchemaVersion))
  }
}

const keyOf = (noteType: string, adapterId: string, payloadSchemaVersion: number): string =>
  `${noteType}:${adapterId}:${payloadSchemaVersion}`
