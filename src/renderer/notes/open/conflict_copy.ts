import { delay } from '../../../base/async.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { isSameNoteIdentity, resolveNoteIdAlias, whenNoteIdChanges } from '../state/note_ids.ts'
import type { NoteWords } from '../rich/rich_drafts.ts'

/**
 * Another device has replaced or deleted a note's text while the older one was being written on here. From then on the two texts
 * are two notes, so that neither is lost: the editor's words go to a note of their own until the stored text is shown.
 */
interface Apart {
  readonly key: string
  noteId: string
  /** The stored text is shown again; only words that wait still go this way. */
  isOver?: true
  /** The note that holds the words from here, once there is one. */
  own?: string | undefined
}

/** How long the sync may take to say that the cloud has kept both texts already. */
const CLASH_MS = 3000
const PREFIX = 'apart:'

const aparts: Apart[] = []
let count = 0

whenNoteIdChanges((oldId, newId) => {
  for (const apart of aparts) {
    if (apart.noteId === oldId) apart.noteId = newId
    if (apart.own === oldId) apart.own = newId
  }
})

/** Under which name the words of a note are on their way: its id, or another one while they are kept apart. */
export function targetOf(noteId: string): string {
  const id = resolveNoteIdAlias(noteId)
  return aparts.findLast((apart) => apart.noteId === id && !apart.isOver)?.key ?? id
}

export const isApart = (target: string): boolean => target.startsWith(PREFIX)

export function keepApart(noteId: string): string {
  count += 1
  const key = `${PREFIX}${count}`
  aparts.push({ key, noteId })
  return key
}

/** The stored text is shown again: what is written in it belongs to the note. */
export function endApart(noteId: string): void {
  for (const apart of aparts) if (isSameNoteIdentity(apart.noteId, noteId)) apart.isOver = true
}

/** The cloud has made the second note by itself. */
export function tellClash({ noteId, oldNoteId }: { noteId: string; oldNoteId: string }): void {
  const apart = aparts.findLast((one) => isSameNoteIdentity(one.noteId, oldNoteId))
  if (apart) apart.own ??= noteId
}

/** The note that held the words from here is gone. */
export function forgetOwnNote(key: string): void {
  const apart = aparts.find((one) => one.key === key)
  if (apart) apart.own = undefined
}

/** The note that takes these words; it is made when there is none yet. */
export async function noteForApart(key: string, words: NoteWords): Promise<string> {
  const apart = aparts.find((one) => one.key === key)
  if (!apart) throw new Error(`nothing is kept apart as ${key}`)
  const { noteId } = apart
  for (let waited = 0; !apart.own && waited < CLASH_MS; waited += 100) {
    // oxlint-disable-next-line no-await-in-loop -- nothing else tells how the sync ends for this note
    await delay(100)
  }
  return (apart.own ??= await makeNote(noteId, words))
}

async function makeNote(noteId: string, { html, text, noteName, isEncrypt }: NoteWords): Promise<string> {
  const { data: source } = await coreApi.getNoteById(noteId)
  const { dir = '0', dirName = '默认' } = source ?? {}
  const fields = { dirId: dir, dirName, noteName, html, contentText: text }
  const { code, msg, data } = await coreApi.createNote(fields)
  if (code !== 200 || !data) throw new Error(msg)
  if (isEncrypt) await coreApi.setEncrypt(data.noteId)
  const pictures = [...html.matchAll(/\sdata-mce-jmq-id="([^"]+)"/g)].map(([, name = '']) => name)
  if (pictures.length) await coreApi.batchAddImgFileFromWrite(data.noteId, pictures, noteId)
  shell.logger.info('[note_save] two texts, two notes', noteId, data.noteId)
  appEvent.emit('note-kept-apart', { ...(data as StoredNote), oldNoteId: noteId })
  return data.noteId
}
