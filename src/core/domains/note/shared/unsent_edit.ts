import type { NoteJson } from '../../../../base/model/note_model.ts'
import type { NoteFields } from '../repo/note_list_dao.ts'
import { uniqueTimestamp } from './unique_timestamp.ts'
import { digestOfWritten } from './written_on.ts'

/** The list fields that cannot be recovered from the note's content or from the cloud. */
const COPIED_FIELDS = [
  'noteId',
  'noteName',
  'summary',
  'createTime',
  'syntime',
  'tagIds',
  'dir',
  'dirName',
  'isTop',
  'topTime',
  'isEncrypt',
  'wavTime',
] as const

/** A content that the user has changed, with what is needed to list and send it even when the list is lost. */
export function asUnsent(note: NoteJson, record: NoteFields, before?: NoteJson | null): NoteJson {
  const recordCopy = Object.fromEntries(COPIED_FIELDS.map((field) => [field, record[field]]))
  const editedOn = before?.unsentEdit ? before.editedOn : editBase(record.syntime, before?.content)
  return { ...note, unsentEdit: uniqueTimestamp(), editedOn, recordCopy }
}

/** The last content that is known of the cloud: its `syntime`, and what is written in it. */
export const editBase = (syntime = 0, content: unknown): string => `${syntime}-${digestOfWritten(content)}`
