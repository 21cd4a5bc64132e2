import { ref } from 'vue'
import { STALE_REVISION } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias, whenNoteIdChanges } from '../state/note_ids.ts'
import { forgetOwnNote, isApart, keepApart, noteForApart, targetOf } from '../open/conflict_copy.ts'
import { SaveQueue } from '../open/save_queue.ts'

/** A text note as it was written; without a title the stored one stays. */
export interface NoteWords {
  readonly html: string
  readonly text: string
  readonly extContent?: string | undefined
  readonly title?: string | undefined
  /** The name and the lock that the note has with these words; a note of their own takes both. */
  readonly noteName: string
  readonly isEncrypt: boolean
  /** Of the stored text that they were written on. */
  readonly revision: string
}

/** Rises whenever a save has ended; `isNoteWaiting` may answer differently then. */
export const savesEnded = ref(0)

const line = new SaveQueue<NoteWords>(store, resolveNoteIdAlias, () => (savesEnded.value += 1))

whenNoteIdChanges((oldId, newId) => line.rename(oldId, newId))

shell.on('bridge:changed', (_record, { port }) => {
  if (port !== undefined) line.retryNow()
})

/** Stores what was written; a title that still waits to be stored goes along. */
export function saveWords(noteId: string, words: NoteWords): Promise<CoreAnswer<unknown>> {
  const target = targetOf(noteId)
  const title = words.title ?? line.unsaved(target)?.title
  return line.put(target, { ...words, ...(title !== undefined && { title }) })
}

/** What was written in the note and is not stored yet. */
export const unsavedWords = (noteId: string): NoteWords | undefined => line.unsaved(targetOf(noteId))

/** Words of the note were refused, or nobody could be asked to store them; they are sent again. */
export const isNoteWaiting = (noteId: string): boolean => line.isFailing(targetOf(noteId))

/** Ends when nothing of the note is on its way, whether it was stored or not. */
export const savesSettled = (noteId: string): Promise<void> => line.settled(targetOf(noteId))

/** A last try for the words of all notes, also those that were left a moment ago. */
export const flushWords = (): Promise<void> => line.flush()

/** The note's text was replaced or deleted from elsewhere; what is written on from the old one becomes a note of its own. */
export function divertWords(noteId: string): void {
  const id = resolveNoteIdAlias(noteId)
  if (targetOf(id) === id) line.rename(id, keepApart(id))
}

async function store(target: string, words: NoteWords): Promise<CoreAnswer<unknown>> {
  const { text, html, extContent, title } = words
  const noteId = isApart(target) ? await noteForApart(target, words) : target
  const saved = await coreApi.saveRichNote(noteId, text, html, extContent, isApart(target) ? undefined : words.revision)
  if (saved.code !== 200) {
    if (saved.code === STALE_REVISION || (await isGone(noteId))) findOtherNote(target, words)
    return saved
  }
  showStored(noteId, { updateTime: saved.data }, { html, extContent, contentText: text, noteVersion: '2' })
  if (title === undefined) return saved
  const named = await coreApi.saveRichNoteName(noteId, title)
  if (named.code !== 200) shell.logger.error('正文已保存但标题保存失败，保留 changed 以便重试标题', noteId)
  else showStored(noteId, { updateTime: named.data, noteName: encodelg(title) })
  return named
}

/** The note will never take these words, so the next try brings them to a new one. */
function findOtherNote(target: string, { revision }: NoteWords): void {
  if (isApart(target)) forgetOwnNote(target)
  // they may be on their way there already, and the note open again with its new text
  else if (line.unsaved(target)?.revision === revision) divertWords(target)
}

/** A note that was deleted for good takes no words any more. */
async function isGone(noteId: string): Promise<boolean> {
  const { code, data } = await coreApi.getNoteById(noteId)
  return code === 200 && (!data || data.isDel === 1)
}

/** The open note's record follows; the list hears of the change from the core. */
function showStored(noteId: string, record: object, detail?: object): void {
  const { activeNoteItem, currentNoteDetail } = noteListState
  if (!activeNoteItem || !isSameNoteIdentity(noteId, activeNoteItem.noteId)) return
  noteListState.activeNoteItem = { ...activeNoteItem, ...record }
  if (detail && currentNoteDetail) noteListState.currentNoteDetail = { ...currentNoteDetail, ...detail }
}
