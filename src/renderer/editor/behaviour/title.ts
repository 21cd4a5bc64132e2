import { hasWords } from '../model/lines.ts'
import { filler } from '../model/list_blocks.ts'
import { TITLE_ID, isForText } from '../model/note_title.ts'
import { moveFocusAfterWord, ownValue } from '../../shared/focus_after_word.ts'
import type { NoteEditor } from '../types.ts'
import { applyRootAttributes, rootBlockName } from './new_block.ts'
import { insertTypedLines } from './patterns.ts'

const HINT = '无标题'

/** The note's title: a field above the text that scrolls with it and is no part of it. */
interface TitleField {
  get(): string
  /** Without the word that is being composed. */
  finished(): string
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

  let beforeWord: string | undefined
  field.addEventListener('compositionstart', () => (beforeWord = field.value))
  field.addEventListener('compositionend', () => {
    beforeWord = undefined
    editor.dispatch('input', new InputEvent('input'))
  })
  field.addEventListener('input', (event) => {
    field.value = field.value.replace(/[\r\n]+/g, ' ')
    editor.dispatch('input', event as InputEvent)
  })
  const history = keepHistory(field)
  const goToText = () => {
    editor.focus()
    editor.selection.setCursorLocation()
    editor.nodeChanged()
  }
  field.addEventListener('keydown', (event) => {
    const isDown = event.key === 'Enter' || (event.key === 'ArrowDown' && field.selectionEnd === field.value.length)
    if (!isDown || event.isComposing) return
    event.preventDefault()
    if (editor.disableModule.enterNextLineEvent) return
    moveFocusAfterWord(event, (word) => {
      goToText()
      if (word) insertTypedLines(editor, word)
    })
  })
  field.addEventListener('paste', (event) => {
    if (field.readOnly) return
    if (!isForText(event.clipboardData)) {
      if (beforeWord !== undefined) pasteAfterWord(field, event)
      return
    }
    beginWithEmptyLine(editor)
    goToText()
    editor.dispatch('paste', event)
  })
  // the browser shows no more than the caret's line, which would leave the title cut in half
  editor.on('keyup', ({ key }) => {
    const { scrollY } = editor.getWin()
    const isCut = scrollY > 0 && scrollY < field.offsetTop + field.offsetHeight
    if (isCut && (key === 'Home' || key === 'ArrowUp') && isAtStart(editor)) editor.getWin().scrollTo(0, 0)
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
    get: () => ownValue(field).trim(),
    finished: () => (beforeWord ?? ownValue(field)).trim(),
    set(title) {
      if (title === field.value) return
      history.restart(title)
      // the browser drops a word that is being composed without telling of its end
      beforeWord = undefined
      field.value = title
    },
  }
}

/** The browser would leave the letters of the word behind what is pasted. */
function pasteAfterWord(field: HTMLTextAreaElement, event: ClipboardEvent) {
  event.preventDefault()
  const text = event.clipboardData?.getData('text/plain').replace(/[\r\n]+/g, ' ') ?? ''
  const insert = () => {
    field.setRangeText(text, field.selectionStart, field.selectionEnd, 'end')
    field.dispatchEvent(new InputEvent('input'))
  }
  field.addEventListener('compositionend', () => queueMicrotask(insert), { once: true })
}

/** What is pasted there must not run on into the words that follow. */
function beginWithEmptyLine(editor: NoteEditor) {
  const body = editor.getBody()
  if (!body.firstElementChild || !hasWords(body.firstElementChild)) return
  const line = editor.dom.create(rootBlockName(editor))
  line.append(filler(editor.getDoc()))
  applyRootAttributes(editor, line)
  body.prepend(line)
}

function isAtStart(editor: NoteEditor): boolean {
  const first = editor.getBody().firstElementChild
  return first?.contains(editor.selection.getStart()) ?? false
}

/** The browser's own history outlives a note, and would bring letters of one title into the next. */
function keepHistory(field: HTMLTextAreaElement): { restart(title: string): void } {
  let titles = ['']
  let index = 0
  const step = (event: Event, by: 1 | -1) => {
    event.preventDefault()
    const title = titles[index + by]
    if (title === undefined || field.readOnly || field.ownerDocument.activeElement !== field) return
    index += by
    field.value = title
    field.dispatchEvent(new InputEvent('input'))
  }
  field.addEventListener('keydown', (event) => {
    const key = event.ctrlKey || event.metaKey ? event.key.toLowerCase() : ''
    if (key === 'z' || key === 'y') step(event, key === 'y' || event.shiftKey ? 1 : -1)
  })
  field.addEventListener('beforeinput', (event) => {
    if (event.inputType.startsWith('history')) step(event, event.inputType === 'historyRedo' ? 1 : -1)
  })
  for (const type of ['input', 'compositionend'])
    field.addEventListener(type, (event) => {
      if ((event as InputEvent).isComposing || field.value === titles[index]) return
      titles = [...titles.slice(0, ++index), field.value]
    })
  return {
    restart(title) {
      titles = [title]
      index = 0
    },
  }
}
