import type { NoteJson } from '../../../../base/model/note_model.ts'
import type { NoteFields } from '../repo/note_list_dao.ts'
import { uniqueTimestamp } from './unique_timestamp.ts'
import { digestOfWritten } from './written_words.ts'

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

/**
 * A content that the user has changed, with what is needed to list and send it even when the list is lost. `before` is
 * the one that he has changed, if any.
 */
export function asUnsent(note: NoteJson, record: NoteFields, before?: NoteJson | null): NoteJson {
  const recordCopy = Object.fromEntries(COPIED_FIELDS.map((field) => [field, record[field]]))
  const sentWords = before?.unsentEdit ? before.sentWords : before && digestOfWritten(before)
  return { ...note, unsentEdit: uniqueTimestamp(), recordCopy, ...(sentWords && { sentWords }) }
}
