import type { NoteEditor } from '../types.ts'
import { deleteBeforeTyping } from './composition.ts'

/** The core refuses letters while a link is selected. They take its place, as they do with words and pictures. */
export function setupLinkTyping(editor: NoteEditor): void {
  const makeRoom = () => {
    const link = editor.selection.getNode()
    if (link.nodeName === 'A' && link.getAttribute('contenteditable') === 'false') deleteBeforeTyping(editor)
  }
  editor.on('keypress', ({ key, ctrlKey, altKey, metaKey }) => {
    // AltGr, which writes letters too, counts as both on Windows
    if (key !== 'Enter' && ctrlKey === altKey && !metaKey) makeRoom()
  })
  editor.on('compositionstart', makeRoom)
  // The dialog copies the address to the words of the link, where Tab leads: they are there to be written over.
  editor.on('OpenWindow', () => {
    for (const field of document.querySelectorAll<HTMLInputElement>('.tox-dialog input[type=text]'))
      field.addEventListener('focus', () => field.select())
  })
}
