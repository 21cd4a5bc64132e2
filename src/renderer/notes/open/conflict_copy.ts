import { reactive } from 'vue'
import { delay } from '../../../base/async.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { isSameNoteIdentity, resolveNoteIdAlias, whenNoteIdChanges } from '../state/note_ids.ts'

/**
 * Another device has replaced or deleted a note while it was being edited here. Until the note is read again, its
 * drafts are queued under the conflict's key and stored in a conflict copy, so that neither version is lost.
 */
interface Conflict {
  readonly key: string
  /** Of the drafts that go into its copy; those of an earlier run have none. */
  readonly revision?: string
  noteId: string
  /** The note was read again; only drafts that were queued before still go to the copy. */
  isEnded?: true
  copyId?: string | undefined
  /** A copy that takes no more: another device has written in it, or it was deleted. */
  formerCopyId?: string | undefined
  /** When the copy has last taken what was written in the note. */
  savedTime?: number
}

/** How long to wait for `sync_clash`: the sync may have made the copy already. */
const CLASH_MS = 3000
const CLASH_POLL_MS = 100
const PREFIX = 'conflict:'

/** The revision with which drafts go into a copy: the core refuses it once a pull has replaced the copy's content. */
export const REVISION_OF_COPY = 'copy'

/** Reactive, since the header says where the words of the open note go. */
const conflicts: Conflict[] = reactive([])
/** Each note's last pull: the content that came with it, and the copy that the sync has made of the one before. */
const pulls = new Map<string, { readonly revision: string; copyId?: string }>()

whenNoteIdChanges((oldId, newId) => {
  for (const conflict of conflicts) {
    if (conflict.noteId === oldId) conflict.noteId = newId
    if (conflict.copyId === oldId) conflict.copyId = newId
    if (conflict.formerCopyId === oldId) conflict.formerCopyId = newId
  }
  for (const pull of pulls.values()) if (pull.copyId === oldId) pull.copyId = newId
})

/** The key of the note's drafts in the save queue: its id, or the conflict's key during a conflict. */
export function queueKeyOf(noteId: string): string {
  const id = resolveNoteIdAlias(noteId)
  return conflicts.findLast((conflict) => conflict.noteId === id && !conflict.isEnded)?.key ?? id
}

/** When the words that are written in the note were last stored in its conflict copy; undefined while it takes them. */
export const savedInCopyAt = (noteId: string): number | undefined =>
  conflicts.find(({ key }) => key === queueKeyOf(noteId))?.savedTime

export function savedInCopy(key: string): void {
  const conflict = conflicts.find((one) => one.key === key)
  if (conflict) conflict.savedTime = Date.now()
}

export const isConflictKey = (key: string): boolean => key.startsWith(PREFIX)

/** Another device has replaced or deleted the note since its content was shown. */
export const isReplaced = (noteId: string): boolean => isConflictKey(queueKeyOf(noteId))

/**
 * Gives the conflict's key. `revision` is that of the draft: one that was written before the last pull belongs into the
 * copy that the sync has made then.
 */
export function beginConflict(noteId: string, revision: string): string {
  const key = `${PREFIX}${conflicts.length + 1}`
  const pull = pulls.get(noteId)
  conflicts.push({ key, revision, noteId, copyId: pull?.revision === revision ? undefined : pull?.copyId })
  return key
}

/** The key for a draft of a content that is no longer shown: it must replace neither the newer one nor its drafts. */
export function beginFormerConflict(noteId: string, revision: string): string {
  const known = conflicts.findLast((one) => one.noteId === noteId && one.revision === revision)
  const key = known?.key ?? beginConflict(noteId, revision)
  endConflicts(noteId)
  return key
}

export function noteWasPulled(noteId: string, revision: string): void {
  if (pulls.get(noteId)?.revision !== revision) pulls.set(noteId, { revision })
}

/** The key for a draft of an earlier run. Further edits of the note belong to the note itself. */
export function beginEndedConflict(noteId: string): string {
  const key = `${PREFIX}${conflicts.length + 1}`
  conflicts.push({ key, noteId, isEnded: true })
  return key
}

/** The keys of the save queue whose drafts go into this note. */
export const keysOfCopy = (noteId: string): string[] =>
  conflicts.filter(({ copyId }) => copyId && isSameNoteIdentity(copyId, noteId)).map(({ key }) => key)

/** The note that a key of the save queue stands for. */
export const noteIdOfKey = (key: string): string => conflicts.find((one) => one.key === key)?.noteId ?? key

/** The stored content is shown again, so further edits belong to the note itself. */
export function endConflicts(noteId: string): void {
  for (const conflict of conflicts) if (isSameNoteIdentity(conflict.noteId, noteId)) conflict.isEnded = true
}

/**
 * Takes the copy that the sync has made, instead of making a second one. The old note may be a copy itself, which
 * another device has written in: the words from here go on in the new one.
 */
export function adoptConflictCopy({ noteId, oldNoteId }: { noteId: string; oldNoteId: string }): void {
  for (const conflict of conflicts) {
    const { copyId, formerCopyId } = conflict
    if (copyId === oldNoteId || (!copyId && formerCopyId === oldNoteId)) conflict.copyId = noteId
  }
  const pull = pulls.get(oldNoteId)
  if (pull) pull.copyId = noteId
  const conflict = conflicts.findLast((one) => isSameNoteIdentity(one.noteId, oldNoteId))
  if (conflict) conflict.copyId ??= noteId
}

/** The copy takes no more; the next save finds the sync's copy of it, or makes a new one. */
export function forgetConflictCopy(key: string): void {
  const conflict = conflicts.find((one) => one.key === key)
  if (!conflict) return
  conflict.formerCopyId = conflict.copyId
  conflict.copyId = undefined
}

/** The id of the conflict's copy, which `create` makes when there is none yet. */
export async function conflictCopyId(key: string, create: (noteId: string) => Promise<StoredNote>): Promise<string> {
  const conflict = conflicts.find((one) => one.key === key)
  if (!conflict) throw new Error(`unknown conflict ${key}`)
  const { noteId } = conflict
  for (let waited = 0; !conflict.copyId && waited < CLASH_MS; waited += CLASH_POLL_MS) await delay(CLASH_POLL_MS)
  if (conflict.copyId) return conflict.copyId
  const copy = await create(noteId)
  conflict.copyId = copy.noteId
  shell.logger.info('[note_save] conflict copy created', noteId, copy.noteId)
  appEvent.emit('conflict-copy-created', { ...copy, oldNoteId: noteId })
  return copy.noteId
}
