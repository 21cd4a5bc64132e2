import { isWithCtrl } from '../../shared/use_page_key.ts'
import { iconButton } from '../menus/icons.ts'
import { sidePlace } from '../menus/outside_places.ts'
import { mayEdit } from '../menus/places.ts'
import { padEmptyBlock } from '../behaviour/selection.ts'
import type { NoteEditor } from '../types.ts'
import { findWords, markPlaces } from './found_words.ts'

const TYPE_MS = 150

/** The bar for searching and replacing in the note. */
export function searchPlugin(editor: NoteEditor): void {
  let bar: SearchBar | undefined
  editor.addCommand('ShowSearchReplace', () => {
    if (!editor.disableModule.searchReplace) (bar ??= new SearchBar(editor)).open()
  })
  editor.addCommand('SearchReplace', () => void editor.execCommand('ShowSearchReplace'))
  editor.addCommand('hideSearchReplace', () => bar?.close())
  editor.addCommand('ReSearchReplace', () => bar?.search())
  // the core's shortcuts do not reach the title
  const findByKey = (event: KeyboardEvent) => {
    if (!isWithCtrl(event, 'f')) return
    event.preventDefault()
    editor.execCommand('ShowSearchReplace')
  }
  editor.on('init', () => editor.getDoc().addEventListener('keydown', findByKey))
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
  private hits: readonly Range[] = []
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
    const hit = this.hits[this.current]
    this.hits = []
    markPlaces(this.editor, [])
    if (!hit || hit.collapsed || this.isInText) return
    // behind the hit, and the link that it stands in: the next letter must not replace it
    const link = hit.endContainer.parentElement?.closest('a')
    if (link) hit.setEndAfter(link)
    hit.collapse(false)
    this.editor.selection.setRng(hit)
  }

  search(): void {
    clearTimeout(this.timer)
    this.timer = undefined
    if (this.element.hidden) return
    this.isInText = false
    this.hits = findWords(this.editor, this.words.value)
    this.current = 0
    this.show()
  }

  /** The words or the text have changed: what is marked are the hits of the former ones. */
  private get isOutdated(): boolean {
    return this.timer !== undefined || !this.hits.length || this.hits.some(({ collapsed }) => collapsed)
  }

  private step(by: 1 | -1): void {
    if (this.isOutdated) return this.search()
    this.isInText = false
    this.current = (this.current + by + this.hits.length) % this.hits.length
    this.show()
  }

  /** Links stay as they are. */
  private replace(all: boolean): void {
    // the note may have changed since, without a trace in what is marked
    if (all || this.isOutdated) this.search()
    if (!this.hits.length || !mayEdit(this.editor)) return
    const wanted = new Set(this.hits.filter((hit, place) => (all || place === this.current) && !isLinked(hit)))
    if (!wanted.size) return this.step(1)
    this.editor.undoManager.transact(() => {
      for (const hit of wanted) rewrite(this.editor, hit, this.other.value)
    })
    this.editor.dispatch('input', new InputEvent('input', { inputType: 'insertReplacementText' }))
    this.hits = this.hits.filter((hit) => !wanted.has(hit))
    this.current %= Math.max(1, this.hits.length)
    this.show(all || !this.hits.length ? wanted.size : 0)
  }

  /** Once the last hit is replaced, "0/0" in red would read as if nothing had been. */
  private show(replaced = 0): void {
    const { hits, current } = this
    markPlaces(this.editor, hits, hits[current])
    const isEmpty = this.words.value !== '' && !hits.length && !replaced
    const count = hits.length ? `${current + 1}/${hits.length}` : isEmpty ? '0/0' : ''
    this.count.textContent = [replaced && `✓ ${replaced}`, count].filter(Boolean).join(' · ')
    this.element.classList.toggle('is-empty', isEmpty)
  }
}

const isLinked = (hit: Range): boolean =>
  !!(hit.startContainer.parentElement?.closest('a') ?? hit.cloneContents().querySelector('a'))

/** The new words look like the first of the old ones. */
function rewrite({ dom }: NoteEditor, hit: Range, words: string): void {
  const { startContainer, startOffset } = hit
  // before the old ones go, else a hit right behind them would take the new ones in
  ;(startContainer as Text).insertData(startOffset, words)
  hit.setStart(startContainer, startOffset + words.length)
  hit.deleteContents()
  const block = dom.getParent(startContainer, dom.isBlock as (node: Node) => boolean)
  if (block) padEmptyBlock(block as Element)
}

function textButton(text: string, act: () => void): HTMLButtonElement {
  const button = document.createElement('button')
  button.type = 'button'
  button.textContent = text
  button.addEventListener('click', act)
  return button
}
