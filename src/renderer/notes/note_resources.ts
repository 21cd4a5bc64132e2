import { isNoteResource } from '../../base/note_resource.ts'
import { isBareName } from '../../base/outside_names.ts'
import storag from '../../base/utils/storage_utils.ts'

/** Where a note's pictures, recordings and other files lie. */
export const noteResPath = (noteId: string): string =>
  shell.cacheJoin([shell.imagePath, storag.getUserId(), noteId, 'res'])

/** Whether a picture's address or path names a file of one of this user's notes, whichever. */
export const isOwnPicture = (address: string): boolean => isNoteResource(address, noteResPath('any'))

/** The path of one of a note's files; nothing for a name that leaves the folder. */
export function notePicturePath(noteId: string, name: unknown): string {
  return typeof name === 'string' && isBareName(name) ? shell.cacheJoin([noteResPath(noteId), name]) : ''
}
