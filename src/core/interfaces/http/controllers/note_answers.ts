import type { CreatedNote } from '../../../../base/core_routes.ts'
import { NoteListService } from '../../../domains/note/service/note_list_service.ts'
import { ResponseUtils } from '../common/response_utils.ts'

/** What the routes that make a note take in common. */
export const NEW_NOTE = [
  { key: 'dirName', default: '默认' },
  { key: 'dirId', default: '0' },
  { key: 'isTop', default: '0' },
] as const

/** A new note always has its name. */
export const created = (note: object) => ResponseUtils.success(note as CreatedNote)

export const refuse = (msg?: string) => ResponseUtils.error(ResponseUtils.CODE_ERROR, msg)

export const updateTimeOf = (noteId: string): number =>
  NoteListService.getInstance().getNoteByNoteId(noteId)?.updateTime ?? 0

export const topFlag = (isTop: unknown): number => (String(isTop) === '1' ? 1 : 0)
