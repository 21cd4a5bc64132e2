import type { CoreAnswer } from '../../../base/core_routes.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import type { SyncPart } from '../../shared/sync/first_sync.ts'
import type { NameAndLock } from './name_and_lock.ts'

/**
 * A draft is an edit that the core has not stored yet. It is retried until it is stored, also after its note was left,
 * and goes into a conflict copy when another device has replaced or deleted the note. One that is refused, or not stored
 * within a second, is backed up as JSON, for the next start.
 */
export interface Draft extends NameAndLock {
  /** `openNote.revision` at the time when the edited content was shown. */
  readonly revision: string
  /** The content in which the edits were made. A conflict copy gets it: the newer one may have lost their place. */
  readonly content?: unknown
  /** Only a name was given or a to-do ticked: nothing of that needs a conflict copy. */
  readonly isWordless?: boolean
}

/** A note as its page gets it. */
export interface ShownNote {
  readonly prop: StoredNote
  readonly note: NoteJson
}

/** What a kind of note contributes to the saving of its drafts. */
export interface DraftKind<T extends Draft> {
  /** Its `NOTE_TYPE`. */
  readonly type: string
  /**
   * Sends the draft to the core, with its revision. Anything but code 200 is retried, so storing the same draft twice
   * must be harmless. A conflict copy goes on saying in its name that it is one.
   */
  store(noteId: string, draft: T, isConflictCopy: boolean): Promise<CoreAnswer<unknown>>
  /** Completes the conflict copy, into which `store` then writes. The original may be deleted. Throws on failure. */
  completeCopy?(copyId: string, noteId: string, draft: T): Promise<void>
  /** The note with the draft applied, for a note that is opened again before its draft is stored. */
  overlay(stored: ShownNote, draft: T): ShownNote
  /** For drafts that hold only what was changed. Without it the newer draft replaces the waiting one. */
  merge?(waiting: T, newer: T): T
  /** The note holds what the draft does: its save was only slow. Without it a backup always becomes a copy. */
  isStored?(stored: ShownNote, draft: T): boolean | Promise<boolean>
}

export interface Drafts<T extends Draft> {
  /** The answer is that of the first attempt; after a failure the draft stays queued. */
  save(noteId: string, draft: T): Promise<CoreAnswer<unknown>>
  unsaved(noteId: string): T | undefined
  /** Waits until no save is in flight, and tries a refused one again. Code 200 when the core has everything. */
  settle(noteId: string): Promise<CoreAnswer<unknown>>
}

/** Something written that belongs to no note. */
export interface OtherKind<T> {
  /** No `NOTE_TYPE`. */
  readonly type: string
  /**
   * Others may have changed the same since an earlier run has left a draft: it is stored once the core has synced this
   * part, or has failed to, so that `store` sees what they have made of it.
   */
  syncedWith?(draft: T): SyncPart | undefined
  /**
   * Anything but code 200 is retried. It sees to conflicts itself: there may be newer words than those of a draft that an
   * earlier run has left.
   */
  store(key: string, draft: T, isRestored: boolean): Promise<CoreAnswer<unknown>>
  /**
   * For a draft that says what it is based on: `sent` came before it, and the core may have stored that without an answer.
   * If it has, the draft is based on `sent`, not on what others have written. With another code than 200, `store` waits.
   */
  follow?(draft: T, sent: T): Promise<CoreAnswer<unknown>>
}
