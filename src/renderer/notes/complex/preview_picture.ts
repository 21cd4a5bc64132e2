import { watch } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { openNote } from '../open/detail_views.ts'
import { ensureNoteDownloaded } from '../open/open_note.ts'
import type { ComplexSession } from './complex_session.ts'

/** Shows a picture large; with `ink`, merged with the handwriting over it. */
export async function previewPicture(session: ComplexSession, image: string, ink = ''): Promise<void> {
  const name = (ink && (await mergedPicture(session, ink))) || image
  const path = await session.fetchPicture(name)
  if (path && !session.isEnded) main.previewImageComplex(session.noteId, name)
}

/** The core merges the pictures that are here whenever it looks through the note's files. */
async function mergedPicture(session: ComplexSession, ink: string): Promise<string | undefined> {
  const name = `${ink}merge.png`
  const isHere = () => shell.existsSync(session.pathOf(name))
  if (isHere()) return name
  ensureNoteDownloaded(session.noteId, NOTE_TYPE.COMPLEX)
  if (openNote.noteDownloading) await new Promise((done) => watch(() => openNote.noteDownloading, done, { once: true }))
  return isHere() ? name : undefined
}
