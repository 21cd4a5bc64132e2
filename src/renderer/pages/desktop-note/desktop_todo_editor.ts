import { v1 as timeUuid } from 'uuid'
import { copiedLines } from '../../editor/model/copied_lines.ts'
import type { TodoLine } from '../../schedule/things/todo_lines.ts'
import { type TodoState, TodoUndoManager } from './todo_undo_manager.ts'

/** The tick box at the start of a line. */
const BOX_PX = 22
const COMPOSING_KEY = 229

interface Point {
  readonly line: HTMLElement
  readonly offset: number
}

/**
 * An editable list of plain lines, each a to-do. Whatever the browser makes of a key, a line holds text alone: lines are
 * split, joined and emptied here.
 */
export class DesktopTodoEditor {
  /** The user has changed the list since this was last cleared. */
  isChange = false
  isComposing = false
  private linesBeforeWord: readonly TodoLine[] = []
  private readonly container = document.createElement('div')
  private readonly list = document.createElement('ul')
  private readonly steps = new TodoUndoManager()

  constructor(mount: HTMLElement) {
    this.container.className = 'todo-editor-container'
    this.container.contentEditable = 'true'
    this.container.spellcheck = false
    this.list.className = 'todo-editor-list'
    this.container.append(this.list)
    mount.append(this.container)
    this.render([])
    this.listen()
  }

  /** Shows lines of the core. Where they equal the present ones, caret and undo steps stay. */
  show(lines: readonly TodoLine[]): void {
    const present = this.getData()
    const isEmpty = !lines.length && present.length === 1 && !present[0]?.content
    if (isEmpty || JSON.stringify(lines) === JSON.stringify(present)) return
    const caret = this.container.contains(document.activeElement) ? this.caret() : undefined
    const place = this.topOf(caret)
    this.steps.reset()
    this.restore({ lines, caret })
    // what another device has added above would push the line out of sight in which somebody writes
    this.container.parentElement?.scrollBy(0, this.topOf(caret) - place)
  }

  private topOf(caret: TodoState['caret']): number {
    return (
      this.lines()
        .find(({ id }) => id === caret?.id)
        ?.getBoundingClientRect().top ?? 0
    )
  }

  /** The line in which somebody writes just now. */
  get writtenId(): string | undefined {
    return document.hasFocus() && this.container.contains(document.activeElement) ? this.caret()?.id : undefined
  }

  getData(): TodoLine[] {
    return this.lines().map((line) => ({
      id: line.id,
      content: line.textContent,
      done: line.classList.contains('active') ? 1 : 0,
    }))
  }

  /** Without a word that is still being composed: other devices would show its first letters. */
  finishedLines(): readonly TodoLine[] {
    return this.isComposing ? this.linesBeforeWord : this.getData()
  }

  /** A word that is still being composed stays as it is shown, and the keyboard with it. */
  endWord(): void {
    if (!this.isComposing) return
    this.container.blur()
    this.container.focus()
  }

  private listen(): void {
    const { container } = this
    container.addEventListener('keydown', (event) => this.onKey(event))
    container.addEventListener('beforeinput', (event) => this.onBeforeInput(event))
    container.addEventListener('input', () => !this.isComposing && this.normalise())
    container.addEventListener('compositionstart', () => {
      this.step()
      this.replaceSelection([''])
      this.linesBeforeWord = this.getData()
      this.isComposing = true
    })
    container.addEventListener('compositionend', () => {
      this.isComposing = false
      this.isChange = true
      this.normalise()
    })
    container.addEventListener('paste', (event) => {
      event.preventDefault()
      this.paste(copiedLines(event.clipboardData)?.join('\n') ?? event.clipboardData?.getData('text/plain') ?? '')
    })
    document.addEventListener('selectionchange', () => {
      const id = this.caret()?.id
      for (const line of this.lines()) line.classList.toggle('has-caret', line.id === id)
    })
    container.addEventListener('drop', (event) => event.preventDefault())
    container.addEventListener('mousedown', (event) => boxOf(event) && event.preventDefault())
    container.addEventListener('click', (event) => {
      const line = boxOf(event)
      if (!line) return
      this.step()
      line.classList.toggle('active')
    })
  }

  private onKey(event: KeyboardEvent): void {
    if (event.isComposing || event.keyCode === COMPOSING_KEY) return
    const key = event.key.toLowerCase()
    if ((event.ctrlKey || event.metaKey) && (key === 'z' || key === 'y')) {
      event.preventDefault()
      const isUndo = key === 'z' && !event.shiftKey
      const state = isUndo ? this.steps.undo(this.state()) : this.steps.redo(this.state())
      if (!state) return
      this.restore(state)
      this.isChange = true
    } else if (key === 'enter') {
      event.preventDefault()
      this.step()
      this.breakLine()
    } else if (key === 'backspace' || key === 'delete') this.joinAtCaret(event, key === 'delete')
  }

  private breakLine(): void {
    const { start, end } = this.range() ?? {}
    // the words stay with their to-do
    const isBefore = start && start.line === end?.line && !start.offset && !end.offset && start.line.textContent
    if (isBefore) start.line.before(lineElement({ id: timeUuid(), content: '', done: 0 }))
    else this.replaceSelection(['', ''])
    this.showCaret()
  }

  private showCaret(): void {
    const id = this.caret()?.id
    this.lines()
      .find((line) => line.id === id)
      ?.scrollIntoView({ block: 'nearest' })
  }

  /** At the edge of a line the browser would take the list apart. */
  private joinAtCaret(event: KeyboardEvent, isForward: boolean): void {
    const range = this.range()
    if (!range) return
    const { line, offset } = range.start
    if (line !== range.end.line || offset !== range.end.offset) return
    if (offset !== (isForward ? line.textContent.length : 0)) return
    event.preventDefault()
    const other = isForward ? line.nextElementSibling : line.previousElementSibling
    if (!(other instanceof HTMLElement)) {
      const next = line.nextElementSibling
      if (isForward || line.textContent.trim() || !(next instanceof HTMLElement)) return
      this.step()
      line.remove()
      setCaret({ line: next, offset: 0 })
      return
    }
    this.step()
    const [first, second] = isForward ? [line, other] : [other, line]
    const place = first.textContent.length
    // an empty line gives way to its neighbour, whose to-do it is
    if (!first.textContent) first.replaceWith(second)
    else {
      setText(first, first.textContent + second.textContent)
      second.remove()
    }
    setCaret({ line: first.isConnected ? first : second, offset: place })
  }

  private onBeforeInput(event: InputEvent): void {
    if (this.isComposing || event.isComposing) return
    if (event.inputType.startsWith('history') || event.inputType.startsWith('format')) return event.preventDefault()
    this.step()
    const range = this.range()
    if (!range || range.start.line === range.end.line) return
    this.replaceSelection([''])
    if (event.inputType.startsWith('delete')) event.preventDefault()
  }

  private paste(text: string): void {
    if (!text) return
    this.step()
    this.replaceSelection(text.replaceAll('\r\n', '\n').split('\n'))
  }

  /** Puts the pieces where the selection is, each but the first as a new line. Lines that it covers go. */
  private replaceSelection(pieces: readonly string[]): void {
    const range = this.range()
    if (!range) return
    const { start, end } = range
    const after = end.line.textContent.slice(end.offset)
    const before = start.line.textContent.slice(0, start.offset)
    const lines = this.lines()
    for (const line of lines.slice(lines.indexOf(start.line) + 1, lines.indexOf(end.line) + 1)) line.remove()
    const [first = '', ...others] = pieces
    const last = pieces.at(-1) ?? ''
    setText(start.line, before + first + (others.length ? '' : after))
    let line = start.line
    for (const [place, piece] of others.entries()) {
      const next = lineElement({ id: timeUuid(), content: piece + (place === others.length - 1 ? after : ''), done: 0 })
      line.after(next)
      line = next
    }
    setCaret({ line, offset: (others.length ? 0 : before.length) + last.length })
  }

  private step(): void {
    this.steps.save(this.state())
    this.isChange = true
  }

  private state = (): TodoState => ({ lines: this.getData(), caret: this.caret() })

  private restore({ lines, caret }: TodoState): void {
    this.render(lines)
    const line = caret && this.lines().find(({ id }) => id === caret.id)
    if (line) setCaret({ line, offset: Math.min(caret.offset, line.textContent.length) })
  }

  private render(lines: readonly TodoLine[]): void {
    const shown = lines.length ? lines : [{ id: timeUuid(), content: '', done: 0 } as const]
    this.list.replaceChildren(...shown.map(lineElement))
  }

  private lines = (): HTMLElement[] => [...this.list.children].filter((one) => one instanceof HTMLElement)

  /** The browser may have put markup into a line, or taken the last one away. */
  private normalise(): void {
    const caret = this.caret()
    const lines = this.lines()
    if (!lines.length || this.container.firstElementChild !== this.list) {
      const text = this.container.textContent
      this.container.replaceChildren(this.list)
      this.render(lines.length ? this.getData() : [{ id: timeUuid(), content: text, done: 0 }])
      const [line] = this.lines()
      if (line) setCaret({ line, offset: line.textContent.length })
      return
    }
    const isPlain = (line: HTMLElement) =>
      line.textContent ? line.childNodes.length === 1 && line.firstChild instanceof Text : line.childNodes.length === 1
    const marked = lines.filter((line) => !isPlain(line))
    if (!marked.length) return
    for (const line of marked) setText(line, line.textContent)
    const line = caret && lines.find(({ id }) => id === caret.id)
    if (line) setCaret({ line, offset: caret.offset })
  }

  private caret(): TodoState['caret'] {
    const start = this.range()?.start
    return start && { id: start.line.id, offset: start.offset }
  }

  /** The selection by lines; nothing when it is elsewhere. */
  private range(): { start: Point; end: Point } | undefined {
    const selection = document.getSelection()
    if (!selection?.rangeCount) return undefined
    const { startContainer, startOffset, endContainer, endOffset } = selection.getRangeAt(0)
    const [start, end] = [this.pointAt(startContainer, startOffset), this.pointAt(endContainer, endOffset)]
    return start && end && { start, end }
  }

  private pointAt(node: Node, offset: number): Point | undefined {
    if (!this.container.contains(node)) return undefined
    const lines = this.lines()
    const line = lines.find((one) => one.contains(node))
    if (line) {
      const range = document.createRange()
      range.setStart(line, 0)
      range.setEnd(node, offset)
      return { line, offset: range.toString().length }
    }
    // between two lines, or around all of them
    const next = node === this.list ? lines[offset] : offset ? undefined : lines[0]
    const last = lines.at(-1)
    return next ? { line: next, offset: 0 } : last && { line: last, offset: last.textContent.length }
  }
}

/** The line whose tick box is under the pointer. */
function boxOf({ target, offsetX }: MouseEvent): HTMLElement | undefined {
  const isLine = target instanceof HTMLElement && target.classList.contains('todo-editor-list-item')
  return isLine && offsetX < BOX_PX ? target : undefined
}

function lineElement({ id, content, done }: TodoLine): HTMLElement {
  const line = document.createElement('li')
  line.className = 'todo-editor-list-item'
  line.id = id
  line.classList.toggle('active', done === 1)
  setText(line, content)
  return line
}

/** An empty line needs its break, or the caret has no place in it. */
function setText(line: HTMLElement, text: string): void {
  line.replaceChildren(text.trim() ? text : document.createElement('br'))
}

function setCaret({ line, offset }: Point): void {
  const text = line.firstChild
  document.getSelection()?.collapse(text instanceof Text ? text : line, text instanceof Text ? offset : 0)
}
