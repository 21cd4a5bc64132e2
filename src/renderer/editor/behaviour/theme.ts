import type { NoteEditor } from '../types.ts'

/** Marks of the page's root by which the style sheet tells day from night and large text from small. */
const MARKS = ['data-darkreader-scheme', 'data-font-size']

/** The note's frame follows the page around it. */
export function setupTheme(editor: NoteEditor): void {
  editor.on('init', () => {
    const page = document.documentElement
    const frame = editor.getDoc().documentElement
    const copy = () => {
      for (const name of MARKS) {
        const value = page.getAttribute(name)
        if (value === null) frame.removeAttribute(name)
        else frame.setAttribute(name, value)
      }
    }
    const observer = new MutationObserver(copy)
    observer.observe(page, { attributes: true, attributeFilter: MARKS })
    copy()
    // paper is white
    editor.getWin().addEventListener('beforeprint', () => frame.removeAttribute('data-darkreader-scheme'))
    editor.getWin().addEventListener('afterprint', copy)
    editor.on('remove', () => observer.disconnect())
  })
}
