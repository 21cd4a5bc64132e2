/** The notes whose pictures from the web the user has allowed, once for each note. All windows share the answer. */
import { pageStorage } from '../../base/page_storage.ts'

const KEY = 'web_picture_notes'
const KEPT = 2000

export function notesWithWebPictures(): readonly string[] {
  const ids = pageStorage.getJson(KEY)
  return Array.isArray(ids) ? ids.map(String) : []
}

export function allowWebPictures(noteId: string): void {
  pageStorage.setJson(KEY, [...notesWithWebPictures(), noteId].slice(-KEPT))
}
