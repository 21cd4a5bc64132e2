import { computed, proxyRefs, shallowRef } from 'vue'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import { isSameNoteIdentity, resolveNoteIdAlias, whenNoteIdChanges } from '../state/note_ids.ts'

/** The note that is open in the window. Until another one is read, all but `id` is still that of the one before it. */
export interface OpenNote {
  /** Empty for none. */
  readonly id: string
  /** The list's own, for as long as the list has the note. `patchNote` changes both. */
  readonly record: StoredNote | undefined
  readonly detail: NoteJson | undefined
  /** The `updateTime` of `detail`. A pull changes that of the record before the note is read anew. */
  readonly detailTime: number
  /** Of the content that was read; drafts carry it, so that the core can refuse a stale save. */
  readonly revision: string
  /** It waits for its reading password. */
  readonly isLocked: boolean
  /** It was locked while it was open, here or elsewhere: somebody may be typing. */
  readonly isLockedMeanwhile: boolean
}

const NONE: OpenNote = {
  id: '',
  record: undefined,
  detail: undefined,
  detailTime: 0,
  revision: '',
  isLocked: false,
  isLockedMeanwhile: false,
}

const current = shallowRef(NONE)

const member = <K extends keyof OpenNote>(name: K) => computed(() => current.value[name])

/** Whoever reads one member hears only of changes of that one. */
export const openNoteValue: OpenNote = proxyRefs({
  id: member('id'),
  record: member('record'),
  detail: member('detail'),
  detailTime: member('detailTime'),
  revision: member('revision'),
  isLocked: member('isLocked'),
  isLockedMeanwhile: member('isLockedMeanwhile'),
})

/**
 * The only way to change the open note. An empty `id` closes it. With `noteId`, by whatever id the note goes or went,
 * nothing happens when another note is open by now, or this one is still being read.
 */
export function updateOpenNote(change: Partial<Omit<OpenNote, 'detailTime'>>, noteId?: string): void {
  const before = current.value
  const isOpen = () => [before.id, before.record?.noteId].every((one) => isSameNoteIdentity(noteId, one))
  if (noteId !== undefined && !isOpen()) return
  const next = { ...before, ...('isLocked' in change && { isLockedMeanwhile: false }), ...change }
  current.value = next.id
    ? {
        ...next,
        id: resolveNoteIdAlias(next.id),
        record: withCurrentId(next.record),
        detailTime: change.detail ? Number(next.record?.updateTime ?? 0) : before.detailTime,
      }
    : NONE
}

/** The list has changed. */
export function followNoteList(notes: readonly StoredNote[]): void {
  const shown = current.value.record
  const listed = shown && notes.find((note) => note.noteId === shown.noteId)
  if (listed && listed !== shown) updateOpenNote({ record: listed })
}

function withCurrentId(shown: StoredNote | undefined): StoredNote | undefined {
  const noteId = resolveNoteIdAlias(shown?.noteId)
  return shown && shown.noteId !== noteId ? { ...shown, noteId } : shown
}

// a note made here has its cloud id, and the open one goes on under it
whenNoteIdChanges(() => updateOpenNote({}))
