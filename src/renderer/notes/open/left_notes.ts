import { v1 as uuid } from 'uuid'
import { fieldsOf } from '../../../base/is_record.ts'
import { listOf, parseJson, textOf } from '../../../base/read_values.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { unsentText } from '../../shared/unsent_text.ts'
import { defineOtherDrafts } from './drafts.ts'
import { handOver, wordsOfNote } from './left_words.ts'

/** Where a new note is to stand; without a folder in 默认. */
export interface NotePlace {
  readonly isTop?: 1
  readonly dirId?: string
  readonly dirName?: string
}

/** What was typed for a note that the core has not made. */
export interface LeftNote {
  readonly noteId: string
  readonly place?: NotePlace
  /** The title and what stands below it. */
  readonly lines: readonly string[]
}

const drafts = defineOtherDrafts<LeftNote>({
  type: 'left-note',
  store(_key, { noteId, place, lines: [title = '', ...text] }) {
    return coreApi.createNote({ ...place, noteId, ...wordsOfNote(title, text) })
  },
})

const onDisk = () => unsentText('new_note', 'typed')

/** They lie on the disk until the next start. */
export const keepLeftNotes = (notes: readonly LeftNote[]): void =>
  onDisk().keep(notes.length ? JSON.stringify(notes) : '')

/** What the last run has left becomes a note for each that was asked for. */
export function restoreLeftNotes(): void {
  const notes = readLeftNotes(onDisk().read().trim())
  for (const note of notes) void drafts.save(`left-note:${note.noteId}`, note)
  if (notes.length) handOver(() => keepLeftNotes([]))
}

function readLeftNotes(text: string): readonly LeftNote[] {
  const notes = listOf(parseJson(text)).map(fieldsOf)
  // earlier versions have left the lines of one note as they were typed
  if (text && !notes.some(({ noteId }) => noteId)) return [{ noteId: `local${uuid()}`, lines: text.split('\n') }]
  return notes.map(({ noteId, place, lines }) => {
    const { isTop, dirId, dirName } = fieldsOf(place)
    const folder = dirId ? { dirId: textOf(dirId), dirName: textOf(dirName) } : {}
    return {
      noteId: textOf(noteId),
      place: { ...folder, ...(isTop === 1 && { isTop }) },
      lines: listOf(lines).map(textOf),
    }
  })
}
