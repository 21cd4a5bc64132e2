import { nextTick } from 'vue'
import type { CoreEvents } from '../../../base/core_events.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { openNoteValue, updateOpenNote } from '../open/open_note_value.ts'
import { noteListState } from './list_values.ts'
import { findNote, isSameNoteIdentity, rememberNoteId, resolveNoteIdAlias } from './note_ids.ts'

/** Records by note id; without a record the note has left the list. */
type Changes = Map<string, StoredNote | undefined>

/** A sync reports its notes one by one; the list is drawn once for those that come within this time. */
const GATHER_MS = 50
/** A first sync brings thousands: drawing a long list again and again leaves the page this many times as long for its user. */
const REST_FACTOR = 10
const LONGEST_REST_MS = 2000

let gathered: Changes = new Map()
let timer: number | undefined
let restMs = GATHER_MS
/** What has happened since the list was asked for: the answer may be older than that. */
let newerThanAnswer: Changes | undefined
let stopFollowing: (() => void) | undefined

/** From now on the list hears of every note that changes. */
export function followNoteChanges(): void {
  stopFollowing ??= ipcClient.listen('note-changed', gather)
}

/** The whole list is about to be asked for. What changes until its answer comes holds over that answer. */
export function beginList(): void {
  flushNoteChanges()
  newerThanAnswer = new Map()
}

/** Takes the asked for list over. Notes that are as they were keep their record, and so their row. */
export function takeList(answer: readonly StoredNote[]): void {
  flushNoteChanges()
  const before = new Map(noteListState.noteList.map((note) => [note.noteId, note]))
  const list = withChanges(answer, newerThanAnswer ?? new Map()).map((note) => sameOr(before.get(note.noteId), note))
  newerThanAnswer = undefined
  const { noteList } = noteListState
  if (list.length !== noteList.length || list.some((note, place) => note !== noteList[place]))
    noteListState.noteList = list
}

/** Shows the note as it is now, whether or not it was in the list. */
export function putNote(record: StoredNote): void {
  apply(new Map([[record.noteId, record]]))
}

/** Lists a new note together with the others that come now, unless it is listed or about to be. */
export function announceNote(record: StoredNote): void {
  const { noteId } = record
  if (gathered.has(noteId) || noteListState.noteList.some((note) => note.noteId === noteId)) return
  gather({ noteId, record })
}

export function dropNotes(noteIds: readonly string[]): void {
  apply(new Map(noteIds.map((noteId) => [noteId, undefined])))
}

/** Changes fields of a note, in the list and where it is open. One that has left the list stays away. */
export function patchNote(noteId: string, change: (note: StoredNote) => Partial<StoredNote>): void {
  const changed = (note: StoredNote) => ({ ...note, ...change(note), noteId: note.noteId })
  const listed = findNote(noteListState.noteList, noteId)
  if (listed) putNote(changed(listed))
  const { record } = openNoteValue
  if (record && record.noteId !== listed?.noteId && isSameNoteIdentity(record.noteId, noteId))
    updateOpenNote({ record: changed(record) })
}

/** The note as the core has last reported it, although the list may show that only a moment later. */
export function latestRecord(noteId: string): StoredNote | undefined {
  const id = resolveNoteIdAlias(noteId)
  return gathered.has(id) ? gathered.get(id) : findNote(noteListState.noteList, id)
}

export function touchNoteUpdateTime(noteId: string, time: number): void {
  patchNote(noteId, () => ({ updateTime: time }))
}

/** The picture takes the place of everything that the list showed of the note. */
export function updateNoteThumbInfo(noteId: string, thumbnail: string): void {
  patchNote(noteId, () => ({ thumbInfo: { thumbnail } }))
}

export function updateMindThumbnail(noteId: string, mindThumbnail?: string): void {
  if (mindThumbnail) patchNote(noteId, ({ thumbInfo }) => ({ thumbInfo: { ...thumbInfo, mindThumbnail } }))
}

/** What the core has reported so far is in the list now, not a moment later. */
export function flushNoteChanges(): void {
  window.clearTimeout(timer)
  timer = undefined
  const changes = gathered
  gathered = new Map()
  apply(changes)
}

type Change = Pick<CoreEvents['note-changed'], 'noteId' | 'previousNoteId' | 'record'>

function gather({ noteId, previousNoteId, record }: Change): void {
  if (previousNoteId) rename(previousNoteId, noteId)
  gathered.set(noteId, record && !record.isDel && !record.appDel ? record : undefined)
  timer ??= window.setTimeout(drawGathered, restMs)
}

async function drawGathered(): Promise<void> {
  // The browser reports no click on a row that moves before the button is released. After a drag no click comes, but a row
  // that was dropped outside the window stays active until the mouse is back.
  const isPressed = !noteListState.dragItem.disabledOrder && document.querySelector('[data-note-id]:active')
  if (isPressed) return void (timer = window.setTimeout(drawGathered, GATHER_MS))
  const start = performance.now()
  flushNoteChanges()
  await nextTick()
  restMs = Math.min(Math.max(GATHER_MS, (performance.now() - start) * REST_FACTOR), LONGEST_REST_MS)
}

function rename(oldId: string, newId: string): void {
  rememberNoteId(oldId, newId)
  gathered.set(oldId, undefined)
  const { checkedNoteIds, selectedNoteId } = noteListState
  if (selectedNoteId === oldId) noteListState.selectedNoteId = newId
  if (checkedNoteIds.includes(oldId))
    noteListState.checkedNoteIds = checkedNoteIds.map((id) => (id === oldId ? newId : id))
}

function apply(changes: Changes): void {
  for (const [noteId, record] of changes) newerThanAnswer?.set(noteId, record)
  const { noteList, noteListLoading } = noteListState
  // before the first answer, the few notes that have changed would look like all there are
  if (noteListLoading && !noteList.length) return
  noteListState.noteList = withChanges(noteList, changes)
}

/** The same list when nothing in it is different. */
function withChanges(notes: readonly StoredNote[], changes: Changes): readonly StoredNote[] {
  const added = new Map(changes)
  const list = notes.flatMap((note) => {
    if (!added.size || !changes.has(note.noteId)) return note
    const record = added.get(note.noteId)
    added.delete(note.noteId)
    return record ? sameOr(note, record) : []
  })
  for (const record of added.values()) if (record) list.push(record)
  return list.length === notes.length && list.every((note, place) => note === notes[place]) ? notes : list
}

const sameOr = (known: StoredNote | undefined, record: StoredNote): StoredNote =>
  known && isEqual(known, record) ? known : record

/** For records as they come from the core. */
export function isEqual(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false
  const names = Object.keys(one)
  return (
    names.length === Object.keys(other).length &&
    names.every((name) => isEqual(Reflect.get(one, name), Reflect.get(other, name)))
  )
}
