import { STORED_CLASS } from '../../../base/stored_html.ts'
import { contentList, listStartNumber } from '../model/lists.ts'
import { previousOrderedBlock } from '../model/numbering.ts'
import type { NoteEditor } from '../types.ts'
import type { MenuEntry } from './floating_menu.ts'
import { onPage } from './places.ts'

const CUSTOM = 'data-custom-start'

/** The number of an ordered line: following the one before, beginning anew, or any that is typed. */
export function startNumberEntries(editor: NoteEditor, block: HTMLElement): MenuEntry[] {
  const isOff = editor.disableModule.numberListNumnerEvent || editor.options.get('enable_orderlist_edit') === false
  const content = contentList(block)
  if (isOff || content.tagName !== 'OL') return []
  const set = (number: number, isManual: boolean) => {
    editor.undoManager.transact(() => {
      content.classList.toggle(STORED_CLASS.MANUAL_START, isManual)
      content.setAttribute(CUSTOM, String(number))
      editor.execCommand('UpdateListStore')
    })
    editor.dispatch('input', new InputEvent('input', { inputType: 'formatSetNumber' }))
  }
  const previous = previousOrderedBlock(block)
  const next = previous ? listStartNumber(previous) + 1 : 0
  return [
    ...(previous
      ? [{ text: 'Continue number', icon: 'numbers', onAction: () => set(next, false) } satisfies MenuEntry]
      : []),
    { text: 'Start new list', icon: 'numbers', onAction: () => set(1, true) },
    { text: 'Set number', icon: 'numbers', onAction: () => askNumber(editor, block, (number) => set(number, true)) },
  ]
}

function askNumber(editor: NoteEditor, block: HTMLElement, done: (number: number) => void) {
  const form = document.createElement('form')
  form.className = 'note-menu note-number'
  const label = document.createElement('label')
  const field = document.createElement('input')
  field.inputMode = 'numeric'
  field.value = String(listStartNumber(block))
  label.append(editor.translate('New number is'), field)
  const hint = document.createElement('p')
  hint.hidden = true
  hint.textContent = editor.translate('Only positive integers can be entered')
  form.append(label, hint)
  const close = () => {
    // taking the form away takes the focus from it too
    form.removeEventListener('focusout', close)
    form.remove()
  }
  form.addEventListener('submit', (event) => {
    event.preventDefault()
    const isNumber = /^[1-9]\d{0,8}$/.test(field.value.trim())
    hint.hidden = isNumber
    if (!isNumber) return
    close()
    done(Number(field.value))
    editor.focus()
  })
  form.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape') return
    close()
    editor.focus()
  })
  form.addEventListener('focusout', close)
  const box = onPage(editor, block.getBoundingClientRect())
  form.style.left = `${box.x}px`
  form.style.top = `${box.bottom + 4}px`
  document.body.append(form)
  field.select()
}
