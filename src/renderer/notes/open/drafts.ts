import { ref } from 'vue'
import { STALE_REVISION } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import type { LastSave } from '../../../base/last_save.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { untilAnswered } from '../../shared/clients/core_client.ts'
import { firstSyncEnded, hasSynced, type SyncPart } from '../../shared/sync/first_sync.ts'
import { latestRecord, patchNote } from '../state/note_changes.ts'
import { isSameNoteIdentity, resolveNoteIdAlias, whenNoteIdChanges } from '../state/note_ids.ts'
import {
  beginConflict,
  beginEndedConflict,
  beginFormerConflict,
  conflictCopyId,
  copyForDraft,
  copyIdOf,
  forgetConflictCopy,
  isConflictKey,
  isInCopy,
  keysOfCopy,
  noteIdOfKey,
  queueKeyOf,
  savedInCopy,
} from './conflict_copy.ts'
import { claimDraftBackups, type DraftBackup, keepDraftBackups } from './draft_backup.ts'
import type { Draft, DraftKind, Drafts, OtherKind, ShownNote } from './draft_kinds.ts'
import { openNoteValue, updateOpenNote } from './open_note_value.ts'
import { SaveQueue } from './save_queue.ts'

interface QueuedOther extends Omit<DraftBackup, 'noteId'> {
  readonly kind: 'other'
  /** It comes from an earlier run, or was backed up while it was typed: its backup stays until it is stored. */
  readonly isBackedUp: boolean
  readonly syncedWith: SyncPart | undefined
  store(key: string): Promise<CoreAnswer<unknown>>
  follow(sent: unknown): Promise<CoreAnswer<unknown>>
}

interface QueuedDraft extends Pick<Draft, 'revision' | 'isWordless'>, Omit<DraftBackup, 'noteId'> {
  readonly kind: 'note'
  /** It comes from an earlier run. */
  readonly isBackedUp?: true
  store(noteId: string, isConflictCopy: boolean): Promise<CoreAnswer<unknown>>
  copy(noteId: string): Promise<StoredNote>
  overlay(stored: ShownNote): ShownNote
  isStored(stored: ShownNote): boolean | Promise<boolean>
}

/** Between two backups of what is being typed. */
const TYPING_MS = 500

/** Rises whenever `isSaveOverdue` may answer differently. */
export const queueChanges = ref(0)

/** A key is a note's id, or ends in one. */
const currentKey = (key: string): string => key.replace(/[^:]+$/, (id) => resolveNoteIdAlias(id))

const STORED = { code: 200, msg: '' }
const queue = new SaveQueue<QueuedDraft | QueuedOther>(send, follow, currentKey, () => {
  queueChanges.value += 1
  void backUpDrafts()
})
/** By type, for the kinds whose code has been loaded. */
const fromBackup = new Map<string, (backup: DraftBackup) => QueuedDraft | QueuedOther>()
/** Backups of an earlier run that are not in the queue yet. */
let unrestored: readonly DraftBackup[] = []
/** Fulfilled when they are. */
let restored: Promise<unknown> = Promise.resolve()
/** What stands in fields that are not left yet, one of each type. It is only backed up, with what waits under its key. */
const typed = new Map<string, DraftBackup>()
let typingPause: number | undefined

whenNoteIdChanges(() => {
  for (const { noteId: key } of queue.all()) queue.rename(key, currentKey(key))
})

/** Called once by each kind of note that can be edited. */
export function defineDrafts<T extends Draft>(kind: DraftKind<T>): Drafts<T> {
  const ownDrafts = new WeakMap<QueuedDraft, T>()
  const unsaved = (noteId: string) => {
    const queued = unsavedDraft(noteId)
    return queued && ownDrafts.get(queued)
  }
  const toQueued = (draft: T, folder?: string, left?: DraftBackup) => {
    const queued: QueuedDraft = {
      kind: 'note',
      type: kind.type,
      content: draft,
      time: left?.time ?? Date.now(),
      ...(folder !== undefined && { folder }),
      ...(left && { isBackedUp: true }),
      revision: draft.revision,
      ...(draft.isWordless && { isWordless: true }),
      store: (id, isConflictCopy) => kind.store(id, draft, isConflictCopy),
      copy: (id) => copyForDraft(id, kind, draft, { folder, ...(left && { time: left.time ?? 0 }) }),
      overlay: (stored) => kind.overlay(stored, draft),
      isStored: (stored) => kind.isStored?.(stored, draft) ?? false,
    }
    ownDrafts.set(queued, draft)
    return queued
  }
  const save = (noteId: string, newer: T) => {
    const { record } = openNoteValue
    const isOpen = isSameNoteIdentity(noteId, record?.noteId)
    const key = keyFor(noteId, newer, isOpen)
    const queued = queue.unsaved(key)
    const waiting = queued?.kind === 'note' ? ownDrafts.get(queued) : undefined
    // a deletion takes the note off the list, and its writer may leave it before the copy is made
    const folder = isOpen ? record?.dir : queued?.folder
    return queue.put(key, toQueued(waiting && kind.merge ? kind.merge(waiting, newer) : newer, folder))
  }
  const settle = async (noteId: string) => {
    await savesSettled(noteId)
    const waiting = unsaved(noteId)
    return waiting ? save(noteId, waiting) : STORED
  }
  fromBackup.set(kind.type, (backup) => toQueued(backup.content as T, backup.folder, backup))
  return { save, unsaved, settle }
}

/**
 * Words go where the content is in which they were written. A name or ticks alone go to the note, unless that was deleted
 * elsewhere and only its copy is left.
 */
function keyFor(noteId: string, { revision, isWordless }: Draft, isOpen: boolean): string {
  if (isWordless && (latestRecord(noteId) || !copyIdOf(noteId))) return noteId
  const isFormer = isOpen && revision !== openNoteValue.revision
  return isFormer ? beginFormerConflict(resolveNoteIdAlias(noteId), revision) : queueKeyOf(noteId)
}

/** The same care for what is written elsewhere. A key must differ from those of all other kinds. */
export function defineOtherDrafts<T extends object>(kind: OtherKind<T>) {
  const toQueued = (content: T, isRestored: boolean, isBackedUp = isRestored): QueuedOther => ({
    kind: 'other',
    type: kind.type,
    content,
    isBackedUp,
    syncedWith: kind.syncedWith?.(content),
    store: (key) => kind.store(key, content, isRestored),
    follow: async (sent) => kind.follow?.(content, sent as T) ?? STORED,
  })
  fromBackup.set(kind.type, ({ content }) => toQueued(content as T, true))
  const endTyping = (key: string) => {
    const { noteId } = typed.get(kind.type) ?? {}
    return noteId !== undefined && currentKey(noteId) === currentKey(key) && typed.delete(kind.type)
  }
  return {
    /** Takes the place of what was typed under this key. */
    save: (key: string, draft: T): Promise<CoreAnswer<unknown>> =>
      queue.put(key, toQueued(draft, false, endTyping(key))),
    /** The draft as it would be saved now, while somebody types in it; without one there is nothing to save. */
    keepTyped: (key: string, draft: T | undefined): void => {
      if (draft) typed.set(kind.type, { noteId: key, type: kind.type, content: draft })
      else typed.delete(kind.type)
      typingPause ??= window.setTimeout(() => {
        typingPause = undefined
        void backUpDrafts()
      }, TYPING_MS)
    },
    unsaved: (key: string): T | undefined => queue.unsaved(key)?.content as T | undefined,
    /** What an earlier run has left, and waits for the sync. A newer draft may be stored before it, or after. */
    left: (key: string): T | undefined => unrestored.findLast(({ noteId }) => noteId === key)?.content as T | undefined,
    isOverdue: (key: string): boolean => queue.isOverdue(key),
    /** Fulfilled when no save is in flight, whether it succeeded or not. */
    settled: (key: string): Promise<void> => queue.settled(key),
    /** For a draft that was refused, and that its writer has back. */
    drop: (key: string): void => queue.drop(key),
  }
}

/** The note's draft, of whatever kind. */
export function unsavedDraft(noteId: string): QueuedDraft | undefined {
  const draft = queue.unsaved(queueKeyOf(noteId))
  return draft?.kind === 'note' ? draft : undefined
}

/** The core has refused the note's draft, or has not stored it within a second. */
export const isSaveOverdue = (noteId: string): boolean => queue.isOverdue(queueKeyOf(noteId))

/** Fulfilled when no save of the note is in flight, whether it succeeded or not. */
export const savesSettled = (noteId: string): Promise<void> => queue.settled(queueKeyOf(noteId))

/** Fulfilled when the note has the last words of an earlier run, and a conflict copy those from its original. */
export async function copySettled(noteId: string): Promise<void> {
  await restored
  await Promise.all(keysOfCopy(noteId).map((key) => queue.settled(key)))
}

/** Retries the failed drafts of all notes at once; fulfilled when no save is in flight. */
export const flushDrafts = (): Promise<void> => queue.flush()

/** Backs up every draft that is not stored, also one that has only just been sent. False when that failed. */
export const backUpAll = (): Promise<boolean> => backUpDrafts(true)

/** What a last save answers for drafts that the core has not stored. */
export const keepForNextStart = async (): Promise<LastSave> => (await backUpAll()) && 'kept'

export const isAllStored = (): boolean => !queue.all().length

/**
 * Stores the drafts that an earlier run could not. That of a note goes into the note, or into a copy when that has
 * changed meanwhile. `loadKind` loads the code that defines the drafts of a type. Gives the number of copies that were
 * stored at the first try.
 */
export async function restoreDrafts(loadKind: (type: string) => Promise<unknown>, type?: string): Promise<number> {
  const queued = queueBackups(loadKind, type)
  restored = queued.catch(() => undefined) // thrown below
  const inCopies = await Promise.all(await queued)
  return inCopies.filter(Boolean).length
}

/** Gives for each draft, once its first save has ended, whether it went into a copy. */
async function queueBackups(loadKind: (type: string) => Promise<unknown>, type?: string): Promise<Promise<boolean>[]> {
  const left = await claimDraftBackups(type)
  unrestored = [...unrestored, ...left]
  const saves: Promise<boolean>[] = []
  const queueBackup = async (backup: DraftBackup) => {
    await loadKind(backup.type)
    const draft = fromBackup.get(backup.type)?.(backup)
    if (!draft) return
    const state = draft.kind === 'note' ? await stateInNote(backup, draft) : undefined
    const put = () => putBackup(backup, draft, state)
    const part = draft.kind === 'other' ? draft.syncedWith : undefined
    // no note waits for it, and neither does the end of the program
    if (part && !(await hasSynced(part))) void firstSyncEnded(part).then(put)
    else saves.push(put())
  }
  await Promise.all(left.map(queueBackup))
  return saves
}

async function putBackup(
  backup: DraftBackup,
  draft: QueuedDraft | QueuedOther,
  state: 'stored' | 'changed' | undefined,
): Promise<boolean> {
  // both would be compared with what neither of them has changed yet
  if (draft.kind === 'other' && draft.syncedWith && queue.unsaved(backup.noteId)) await queue.settled(backup.noteId)
  unrestored = unrestored.filter((one) => one !== backup)
  if (state === 'stored') {
    void backUpDrafts()
    return false
  }
  // what was written since then keeps its place
  const ownKey = queue.unsaved(backup.noteId) ? `${backup.noteId} ${Date.now()}` : backup.noteId
  const key = draft.kind === 'note' ? beginEndedConflict(backup.noteId, state === 'changed') : ownKey
  const { code } = await queue.put(key, draft, formerOf(backup))
  return code === 200 && isInCopy(key)
}

function formerOf({ former: content, ...backup }: DraftBackup): QueuedDraft | QueuedOther | undefined {
  return content === undefined ? undefined : fromBackup.get(backup.type)?.({ ...backup, content })
}

/** Whether the note has what the draft says, or something that was stored later. */
async function stateInNote(backup: DraftBackup, draft: QueuedDraft): Promise<'stored' | 'changed' | undefined> {
  const answer = await untilAnswered(() => coreApi.getNoteDetail(backup.noteId))
  const { prop, note } = answer.data ?? {}
  if (answer.code !== 200 || !prop || !note) return 'changed'
  if (await draft.isStored({ prop, note })) return 'stored'
  if ((prop.updateTime ?? 0) <= (draft.time ?? 0)) return undefined
  // the core may have been slow with what was typed before
  const former = formerOf(backup)
  return former?.kind === 'note' && (await former.isStored({ prop, note })) ? undefined : 'changed'
}

function backUpDrafts(withInFlight = false): Promise<boolean> {
  const open = [...typed.values()]
  const due = queue
    .all()
    .filter(({ content, isOverdue }) => withInFlight || isOverdue || content.isBackedUp)
    .filter(({ noteId: key }) => !open.some(({ noteId }) => currentKey(noteId) === key))
  const backups = due.map(({ noteId, sent, storedAt, content: { type, content, folder, time } }) => ({
    noteId: noteIdOfKey(noteId),
    type,
    content,
    ...(sent && sent.content !== content && { former: sent.content }),
    ...(folder !== undefined && { folder }),
    // a slow save of what was typed before makes the note newer than this draft
    ...(time !== undefined && { time: Math.max(time, storedAt) }),
  }))
  return keepDraftBackups([...unrestored, ...open, ...backups])
}

/** The note was replaced or deleted elsewhere: its waiting and further drafts go into a conflict copy. */
export function divertToConflictCopy(noteId: string, revision: string): void {
  const id = resolveNoteIdAlias(noteId)
  if (queueKeyOf(id) !== id) return
  const isWordless = unsavedDraft(id)?.isWordless
  const key = beginConflict(id, revision)
  if (!isWordless) queue.rename(id, key)
}

/** For `DraftKind.store`: updates the open note, if it is this one. The list gets the others' changes from the core. */
export function showStored(noteId: string, record: Partial<StoredNote>, detail?: object): void {
  if (!isSameNoteIdentity(noteId, openNoteValue.record?.noteId)) return
  patchNote(noteId, () => record)
  const shown = openNoteValue.detail
  if (detail && shown) updateOpenNote({ detail: { ...shown, ...detail } }, noteId)
}

async function send(key: string, draft: QueuedDraft | QueuedOther): Promise<CoreAnswer<unknown>> {
  if (draft.kind === 'other') return draft.store(key)
  const isCopy = isConflictKey(key)
  const noteId = isCopy ? await conflictCopyId(key, (original) => draft.copy(original)) : key
  const answer = await draft.store(noteId, isInCopy(key))
  if (isCopy && answer.code === 200) savedInCopy(key)
  // somebody may go on in the note, and a second try would replace that
  const isLate = draft.isBackedUp && noteId === noteIdOfKey(key)
  if (answer.code === 200 || (!isLate && answer.code !== STALE_REVISION && !(await isDeleted(noteId)))) return answer
  // the note is gone, and a name or ticks alone are worth no copy
  if (draft.isWordless && !isCopy) return STORED
  // this note will never take the draft, so the retry goes to a new conflict copy
  if (isCopy) forgetConflictCopy(key)
  // unless it was diverted meanwhile, and the key now holds a draft of the new revision
  else if (isWaiting(key, draft.revision)) divertToConflictCopy(key, draft.revision)
  if (isLate) return send(key, draft)
  return { ...answer, msg: '笔记在其他设备上也有改动，这里写的内容会保存到冲突副本中' }
}

/** The content of a note has a revision, which says whether others have written in it. */
async function follow(draft: QueuedDraft | QueuedOther, { content }: { readonly content: unknown }) {
  return draft.kind === 'other' ? draft.follow(content) : STORED
}

function isWaiting(key: string, revision: string): boolean {
  const waiting = queue.unsaved(key)
  return waiting?.kind === 'note' && waiting.revision === revision
}

async function isDeleted(noteId: string): Promise<boolean> {
  const { code, data } = await coreApi.getNoteById(noteId)
  return code === 200 && (!data || data.isDel === 1)
}
