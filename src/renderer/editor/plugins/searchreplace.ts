import { iconButton } from '../menus/icons.ts'
import { sidePlace } from '../menus/outside_places.ts'
import { mayEdit } from '../menus/places.ts'
import type { NoteEditor } from '../types.ts'

/** The core's search, which marks the hits. */
interface SearchPlugin {
  find(text: string, matchCase?: boolean, wholeWord?: boolean, inSelection?: boolean): number
  next(): void
  prev(): void
  replace(text: string, forward?: boolean, all?: boolean): boolean
  /** Selects the current hit, if it may, and answers where that is. */
  done(isSelecting: boolean): Range | undefined
}

const TYPE_MS = 150

/** The bar for searching and replacing in the note. */
export function setupSearchBar(editor: NoteEditor): void {
  let bar: SearchBar | undefined
  const open = () => {
    if (editor.disableModule.searchReplace || !editor.plugins['searchreplace']) return
    bar ??= new SearchBar(editor)
    bar.open()
  }
  editor.on('init', () => {
    editor.addCommand('ShowSearchReplace', open)
    editor.addCommand('SearchReplace', () => void editor.execCommand('ShowSearchReplace'))
    editor.addCommand('hideSearchReplace', () => bar?.close())
    editor.shortcuts.add('meta+f', '', 'ShowSearchReplace')
    editor.addCommand('ReSearchReplace', () => bar?.search())
  })
  editor.on('SetContent', (event) => {
    if ((event as { isNoteInit?: boolean }).isNoteInit) bar?.search()
  })
  editor.on('remove', () => bar?.element.remove())
}

class SearchBar {
  readonly element = document.createElement('div')
  private readonly editor: NoteEditor
  private readonly words = document.createElement('input')
  private readonly other = document.createElement('input')
  private readonly count = document.createElement('output')
  private readonly replacing = document.createElement('div')
  private hits = 0
  private current = 0
  private timer: ReturnType<typeof setTimeout> | undefined
  /** The user has gone on in the text since the last step of the search. */
  private isInText = false

  constructor(editor: NoteEditor) {
    this.editor = editor
    const text = (name: string) => editor.translate(name)
    this.element.className = 'note-search'
    this.element.role = 'search'
    this.element.hidden = true
    for (const [field, name] of [
      [this.words, 'Find in note'],
      [this.other, 'Replace with'],
    ] as const) {
      field.placeholder = text(name)
      field.ariaLabel = text(name)
      field.spellcheck = false
    }
    const close = () => {
      editor.execCommand('hideSearchReplace')
      editor.focus()
    }
    const stepping = document.createElement('div')
    stepping.append(
      this.count,
      iconButton('up', text('Previous'), () => this.step(-1)),
      iconButton('down', text('Next'), () => this.step(1)),
      iconButton('close', text('Close'), close),
    )
    this.replacing.append(
      this.other,
      textButton(text('Replace'), () => this.replace(false)),
      textButton(text('Replace all'), () => this.replace(true)),
    )
    // Tab leads from what is searched to what takes its place: words that are typed past that field replace by nothing
    this.element.append(this.words, this.replacing, stepping)
    this.words.addEventListener('input', (event) => {
      if ((event as InputEvent).isComposing) return
      clearTimeout(this.timer)
      this.timer = setTimeout(() => this.search(), TYPE_MS)
    })
    this.words.addEventListener('compositionend', () => this.search())
    this.element.addEventListener('keydown', (event) => {
      event.stopPropagation()
      if (event.isComposing) return
      if (event.key === 'Escape') close()
      else if (event.key === 'Enter' && event.target === this.words) this.step(event.shiftKey ? -1 : 1)
      else if (event.key === 'Enter' && event.target === this.other) this.replace(false)
      else return
      event.preventDefault()
    })
    editor.on('mousedown keydown', () => (this.isInText = true))
    const place = sidePlace(editor) ?? editor.getContainer()
    place.append(this.element)
  }

  open(): void {
    const selected = this.editor.selection.getContent({ format: 'text' }).trim()
    if (selected && !selected.includes('\n')) this.words.value = selected
    this.element.hidden = false
    this.replacing.hidden = !mayEdit(this.editor)
    this.search()
    this.words.focus()
    this.words.select()
  }

  close(): void {
    if (this.element.hidden) return
    clearTimeout(this.timer)
    this.element.hidden = true
    // behind the hit: the next letter must not replace it
    if (this.plugin?.done(!this.isInText) && !this.isInText) this.editor.selection.collapse(false)
  }

  search(): void {
    clearTimeout(this.timer)
    this.timer = undefined
    if (this.element.hidden) return
    this.plugin?.done(false)
    this.isInText = false
    const words = this.words.value
    this.hits = words ? (this.plugin?.find(words) ?? 0) : 0
    this.current = this.hits ? 1 : 0
    this.tell()
  }

  private get plugin(): SearchPlugin | undefined {
    return this.editor.plugins['searchreplace'] as SearchPlugin | undefined
  }

  private step(by: 1 | -1): void {
    if (!this.hits) return this.search()
    this.isInText = false
    if (by > 0) this.plugin?.next()
    else this.plugin?.prev()
    this.current = ((this.current - 1 + by + this.hits) % this.hits) + 1
    this.tell()
  }

  private replace(all: boolean): void {
    // what is marked are hits of a moment ago: words or note may have changed since
    if (all || this.timer !== undefined) this.search()
    if (!this.hits || !mayEdit(this.editor)) return
    this.editor.undoManager.transact(() => {
      this.plugin?.replace(this.other.value, true, all)
    })
    this.editor.dispatch('input', new InputEvent('input', { inputType: 'insertReplacementText' }))
    const replaced = all ? this.hits : 1
    this.hits -= replaced
    this.current = Math.min(this.current, this.hits)
    this.tell(replaced)
  }

  /** Once the last hit is replaced, "0/0" in red would read as if nothing had been. */
  private tell(replaced = 0): void {
    const isDone = replaced > 0 && !this.hits
    const count = this.words.value ? `${this.current}/${this.hits}` : ''
    this.count.textContent = isDone ? `✓ ${replaced}` : count
    this.element.classList.toggle('is-empty', this.words.value !== '' && !this.hits && !isDone)
  }
}

function textButton(text: string, act: () => void): HTMLButtonElement {
  const button = document.createElement('button')
  button.type = 'button'
  button.textContent = text
  button.addEventListener('click', act)
  return button
}
