import type { NoteEditor } from '../../editor/types.ts'

/** Somebody may think long about the right character, and what he has finished before must not wait for it. */
const LONGEST_WORD_MS = 1000

/**
 * Saves as soon as no word is being composed. Its first letters would be read on other devices, and stay there when one
 * of them writes in the same note.
 */
export function saveBetweenWords(editor: NoteEditor | undefined, save: () => unknown): void {
  if (!editor?.composing) return void save()
  const end = () => {
    window.clearTimeout(limit)
    editor.off('compositionend', ended)
    save()
  }
  // the word is in its place once all have seen its end
  const ended = () => void window.setTimeout(end)
  const limit = window.setTimeout(end, LONGEST_WORD_MS)
  editor.on('compositionend', ended)
}
