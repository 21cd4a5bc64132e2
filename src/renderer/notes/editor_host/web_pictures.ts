import { ref } from 'vue'
import { HIDDEN_PICTURE } from '../../editor/behaviour/local_pictures.ts'
import { allowWebPictures, notesWithWebPictures } from '../../shared/web_picture_notes.ts'
import { isSameNoteIdentity, whenNoteIdChanges } from '../state/note_ids.ts'
import { theEditor } from './editor_instance.ts'

/**
 * Loading a picture from the web tells its host that the note was opened, and whoever has sent the note may wait for
 * just that. So the user decides, once for each note.
 */

const WEB_PICTURE = /<img\b[^>]*\ssrc\s*=\s*["']?\s*https?:/i

/** Of the note in the editor: whether it has pictures that are not loaded. */
export const hasHiddenWebPictures = ref(false)
let noteInEditor = ''

/** A note's content with the pictures that may load. The others keep their address, also in what is saved. */
export function hideWebPictures(html: string, noteId = ''): string {
  noteInEditor = noteId
  const isAllowed = () => notesWithWebPictures().some((id) => isSameNoteIdentity(id, noteId))
  hasHiddenWebPictures.value = WEB_PICTURE.test(html) && !isAllowed()
  if (!hasHiddenWebPictures.value) return html
  const { body } = new DOMParser().parseFromString(`<!DOCTYPE html><body>${html}`, 'text/html')
  for (const image of body.querySelectorAll('img')) {
    const source = image.getAttribute('src')?.trim() ?? ''
    if (/^https?:/i.test(source)) image.setAttribute('src', HIDDEN_PICTURE + source)
  }
  return body.innerHTML
}

export function showWebPictures(): void {
  hasHiddenWebPictures.value = false
  if (noteInEditor) allowWebPictures(noteInEditor)
  showAllowedPictures()
}

/** An earlier state of the text, which undo brings back, may have them hidden still. */
export function showAllowedPictures(): void {
  if (hasHiddenWebPictures.value) return
  for (const image of theEditor()?.getBody().querySelectorAll(`img[src^="${HIDDEN_PICTURE}"]`) ?? [])
    image.setAttribute('src', image.getAttribute('src')?.slice(HIDDEN_PICTURE.length) ?? '')
}

whenNoteIdChanges((oldId, newId) => {
  if (noteInEditor === oldId) noteInEditor = newId
  if (notesWithWebPictures().includes(oldId)) allowWebPictures(newId)
})
