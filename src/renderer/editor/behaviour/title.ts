import type { NoteEditor } from '../types.ts'

export const TITLE_ID = 'vizevid-title'
const HINT = '无标题'

/** The note's title: a field above the text that scrolls with it and is no part of it. */
export interface TitleField {
  get(): string
  set(title: string): void
}

export function createTitleField(editor: NoteEditor): TitleField {
  const document = editor.getDoc()
  const field = document.createElement('textarea')
  field.id = TITLE_ID
  field.rows = 1
  field.placeholder = HINT
  field.setAttribute('aria-label', '标题')
  field.spellcheck = false
  document.documentElement.insertBefore(field, document.body)

  field.addEventListener('input', (event) => {
    field.value = field.value.replace(/[\r\n]+/g, ' ')
    editor.dispatch('input', event as InputEvent)
  })
  field.addEventListener('keydown', (event) => {
    const isDown = event.key === 'Enter' || (event.key === 'ArrowDown' && field.selectionEnd === field.value.length)
    if (!isDown || event.isComposing) return
    event.preventDefault()
    editor.focus()
    editor.selection.setCursorLocation(editor.getBody(), 0)
    editor.nodeChanged()
  })
  field.addEventListener('blur', () => {
    // Into the text it is the same editor; anywhere else the host hears that the editor was left.
    setTimeout(() => {
      if (!editor.removed && !document.hasFocus()) editor.dispatch('blur', { focusedEditor: null })
    })
  })
  // a click outside its text leads the editor back into it
  editor.on('click', (event) => event.target === field && field.focus())
  const readOnly = () => (field.readOnly = editor.mode.isReadOnly())
  editor.on('SwitchMode', readOnly)
  return {
    get: () => field.value.trim(),
    set: (title) => void (field.value = title),
  }
}
