import { reactive } from 'vue'
import { appEvent } from '../../../base/event/app_event.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { isSameNoteIdentity, resolveNoteIdAlias, whenNoteIdChanges } from '../state/note_ids.ts'
import type { Draft, DraftKind } from './draft_kinds.ts'

/**
 * Another device has replaced or deleted a note while it was being edited here. Until the note is read again, its
 * drafts are queued under the conflict's key and stored in a conflict copy, so that neither version is lost. Which copy
 * that is, the core says: it has one for each content that was replaced.
 */
interface Conflict {
  readonly key: string
  /** Of the drafts that go into its copy; those of an earlier run have none. */
  readonly revision?: string
  noteId: string
  /** The note was read again; only drafts that were queued before still go to the copy. */
  isEnded?: true
  copyId?: string | undefined
  /** A copy that takes no more: another device has written in it, or it was deleted. Its own copy comes next. */
  formerCopyId?: string | undefined
  /** When the copy has last taken what was written in the note. */
  savedTime?: number
}

const PREFIX = 'conflict:'

/** Reactive, since the header says where the words of the open note go. */
const conflicts: Conflict[] = reactive([])

whenNoteIdChanges((oldId, newId) => {
  for (const conflict of conflicts) {
    if (conflict.noteId === oldId) conflict.noteId = newId
    if (conflict.copyId === oldId) conflict.copyId = newId
    if (conflict.formerCopyId === oldId) conflict.formerCopyId = newId
  }
})

/** The key of the note's drafts in the save queue: its id, or the conflict's key during a conflict. */
export function queueKeyOf(noteId: string): string {
  const id = resolveNoteIdAlias(noteId)
  return conflicts.findLast((conflict) => conflict.noteId === id && !conflict.isEnded)?.key ?? id
}

const conflictOf = (noteId: string) => conflicts.find(({ key }) => key === queueKeyOf(noteId))

/** The copy that has taken what was written in the note since another device has replaced it. */
export const copyIdOf = (noteId: string): string | undefined => conflictOf(noteId)?.copyId

/** The note that has the files of what its page shows. */
export const filesOf = (noteId: string): string => resolveNoteIdAlias(copyIdOf(noteId) ?? noteId)

/** When that copy has last taken something; undefined while it does. */
export const savedInCopyAt = (noteId: string): number | undefined => conflictOf(noteId)?.savedTime

export function savedInCopy(key: string): void {
  const conflict = conflicts.find((one) => one.key === key)
  if (conflict) conflict.savedTime = Date.now()
}

export const isConflictKey = (key: string): boolean => key.startsWith(PREFIX)

/** Another device has replaced or deleted the note since its content was shown. */
export const isReplaced = (noteId: string): boolean => isConflictKey(queueKeyOf(noteId))

/** Gives the conflict's key. `revision` is that of the drafts which go into its copy. */
export function beginConflict(noteId: string, revision: string): string {
  const key = `${PREFIX}${conflicts.length + 1}`
  conflicts.push({ key, revision, noteId })
  return key
}

/** The key for a draft of a content that is no longer shown: it must replace neither the newer one nor its drafts. */
export function beginFormerConflict(noteId: string, revision: string): string {
  const known = conflicts.findLast((one) => one.noteId === noteId && one.revision === revision)
  const key = known?.key ?? beginConflict(noteId, revision)
  endConflicts(noteId)
  return key
}

/**
 * The key for a draft of an earlier run. It goes into the note itself, unless that has changed meanwhile. Further edits
 * of the note belong to the note.
 */
export function beginEndedConflict(noteId: string, hasChanged: boolean): string {
  const key = `${PREFIX}${conflicts.length + 1}`
  conflicts.push({ key, noteId, isEnded: true, copyId: hasChanged ? undefined : noteId })
  return key
}

/** Whether the key's drafts went into a note of their own. */
export function isInCopy(key: string): boolean {
  const conflict = conflicts.find((one) => one.key === key)
  return !!conflict?.copyId && conflict.copyId !== conflict.noteId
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
 * The sync has made a copy. The old note may be a copy itself, which another device has written in: the words from here
 * go on in the new one.
 */
export function adoptConflictCopy({ noteId, oldNoteId }: { noteId: string; oldNoteId: string }): void {
  const conflict = conflictOf(oldNoteId)
  if (conflict) conflict.copyId ??= noteId
  for (const one of conflicts) if (one.copyId === oldNoteId) one.copyId = noteId
}

/** The copy takes no more; the next save goes into a copy of it. */
export function forgetConflictCopy(key: string): void {
  const conflict = conflicts.find((one) => one.key === key)
  if (!conflict) return
  conflict.formerCopyId = conflict.copyId
  conflict.copyId = undefined
}

/** The id of the conflict's copy. `copyOf` gives that of a note, and makes it when there is none yet. */
export async function conflictCopyId(key: string, copyOf: (noteId: string) => Promise<StoredNote>): Promise<string> {
  const conflict = conflicts.find((one) => one.key === key)
  if (!conflict) throw new Error(`unknown conflict ${key}`)
  if (conflict.copyId) return conflict.copyId
  const oldNoteId = conflict.formerCopyId ?? conflict.noteId
  const copy = await copyOf(oldNoteId)
  conflict.copyId = copy.noteId
  shell.logger.info('[note_save] conflict copy', oldNoteId, copy.noteId)
  appEvent.emit('conflict-copy-created', { ...copy, oldNoteId })
  return copy.noteId
}

/** Makes the copy into which the draft is then stored. */
export async function copyForDraft<T extends Draft>(
  noteId: string,
  kind: DraftKind<T>,
  draft: T,
  { folder: dir, time }: { readonly folder: string | undefined; readonly time?: number },
): Promise<StoredNote> {
  const { noteName, isEncrypt, summary, content, revision } = draft
  const known = {
    revision,
    ...(time !== undefined && { time }),
    ...(dir !== undefined && { dir }),
    noteName,
    isEncrypt: Number(isEncrypt),
    ...(summary && { summary }),
    ...(content !== undefined && { content: JSON.stringify(content) }),
  }
  const { code, msg, data } = await coreApi.copyForDraft({ noteId, type: kind.type, ...known })
  if (code !== 200 || !data) throw new Error(msg)
  await kind.completeCopy?.(data.noteId, noteId, draft)
  return data
}
