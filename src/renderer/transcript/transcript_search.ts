import { cutText } from '../../base/utils/string_utils.ts'
import { MAX_KEYWORD_LENGTH, SearchDialog } from './search_dialog.ts'
import { findMatches, rangeOf, rewriteMatch, type Match } from './search_matches.ts'
import { findRoleBlock, selectedRange } from './span_helpers.ts'
import type { TranscriptEditor } from './transcript_editor.ts'

const SEARCH_DEBOUNCE_MS = 100

/** Find and replace. Matches are painted through the page's highlight registry, so the text carries no marks. */
export class TranscriptSearch {
  private readonly editor: TranscriptEditor
  private readonly dialog: SearchDialog
  private readonly highlight = new Highlight()
  private readonly highlightCur = new Highlight()
  private matches: readonly Match[] = []
  private index = 0
  private keyword = ''
  /** The editor's revision that the matches were found in; null while nothing is searched. */
  private searchedRevision: number | null = null
  private timer: ReturnType<typeof setTimeout> | undefined
  /** Where the user was writing, or behind the match that he has gone to. */
  private place: readonly [Node, number] | undefined

  constructor(editor: TranscriptEditor, signal: AbortSignal) {
    this.editor = editor
    this.highlightCur.priority = 1
    this.dialog = new SearchDialog(editor.options.directionality, signal, {
      type: () => this.later(() => this.search(this.dialog.keyword)),
      changeOptions: () => this.searchAnew(),
      close: () => this.closeAndWrite(),
      prev: () => this.prev(this.dialog.keyword),
      next: () => this.next(this.dialog.keyword),
      replace: () => this.replace(this.dialog.keyword, this.dialog.replacement),
      replaceAll: () => this.replaceAll(this.dialog.keyword, this.dialog.replacement),
    })
    editor.on('change', () => this.searchedRevision !== null && this.later(() => this.followEdits()))
    signal.addEventListener('abort', () => this.clear())
  }

  get isShow(): boolean {
    return this.dialog.isShown
  }

  showSearchDialog(text?: string, inContent = true, inSpeaker = false): void {
    const range = selectedRange(this.editor.container)
    if (range) this.keepPlace(range)
    const keyword = text ? cutText(text, MAX_KEYWORD_LENGTH) : undefined
    this.dialog.show({ keyword, inSpeaker: inSpeaker || !inContent, isEditable: this.editor.editable })
    this.searchAnew()
  }

  /** Matches stay marked. */
  hideSearchDialog(): void {
    this.dialog.hide()
  }

  /** The user is done with it. */
  close(): void {
    this.hideSearchDialog()
    this.clear()
  }

  private closeAndWrite(): void {
    this.close()
    const { container, editable } = this.editor
    const [node, offset = 0] = this.place ?? []
    this.place = undefined
    if (!editable) return
    // who has clicked into the text meanwhile stays there
    if (!selectedRange(container)) {
      if (!node || !container.contains(node)) return
      getSelection()?.collapse(node, Math.min(offset, node instanceof Text ? node.length : node.childNodes.length))
    }
    container.focus({ preventScroll: true })
  }

  private keepPlace({ endContainer, endOffset }: AbstractRange): void {
    if (!findRoleBlock(endContainer)) this.place = [endContainer, endOffset]
  }

  clear(): void {
    clearTimeout(this.timer)
    this.searchedRevision = null
    this.setMatches([], 0)
  }

  search(keyword: string): void {
    if (!keyword) return this.clear()
    if (this.isSearched(keyword)) return this.followEdits()
    this.keyword = keyword
    this.find(0)
  }

  next(keyword: string): void {
    this.search(keyword)
    this.goTo(this.index + 1, 'center')
  }

  prev(keyword: string): void {
    this.search(keyword)
    this.goTo(this.index - 1, 'center')
  }

  /** Goes to the match in this text node, if there is one. */
  gotoNode(node: Node): void {
    const found = this.matches.findIndex(
      (match) => match.element.contains(node) && rangeOf(match).startContainer === node,
    )
    this.goTo(found < 0 ? this.index : found, 'nearest')
  }

  replace(keyword: string, replacement: string): void {
    const match = this.beginReplacing(keyword) && this.matches[this.index]
    if (!match) return
    rewriteMatch(match, replacement)

    const shift = replacement.length - (match.end - match.start)
    const rest = (others: readonly Match[]) =>
      others.flatMap((other) => {
        if (other.element !== match.element || other.end <= match.start) return other
        return other.start < match.end ? [] : { ...other, start: other.start + shift, end: other.end + shift }
      })
    const before = rest(this.matches.slice(0, this.index))
    const remaining = [...before, ...rest(this.matches.slice(this.index + 1))]
    if (remaining.length === 0) return this.find(0)
    this.searchedRevision = this.editor.revision
    this.setMatches(remaining, 0)
    this.goTo(before.length, 'center')
  }

  replaceAll(keyword: string, replacement: string): void {
    if (!this.beginReplacing(keyword)) return
    const apart: Match[] = []
    for (const match of this.matches) {
      const last = apart.at(-1)
      if (last?.element !== match.element || last.end <= match.start) apart.push(match)
    }
    // From the end, so that the offsets of the others hold.
    for (const match of apart.toReversed()) rewriteMatch(match, replacement)
    this.find(0)
  }

  /** Only matches that the user has been shown are replaced: a new keyword is merely searched. */
  private beginReplacing(keyword: string): boolean {
    const wasSearched = this.isSearched(keyword)
    this.search(keyword)
    if (!wasSearched || !this.editor.editable || this.matches.length === 0) return false
    this.editor.undoManager.saveState()
    return true
  }

  private isSearched(keyword: string): boolean {
    return this.searchedRevision !== null && keyword === this.keyword
  }

  private searchAnew(): void {
    this.clear()
    this.search(this.dialog.keyword)
  }

  private followEdits(): void {
    if (this.searchedRevision !== null && this.searchedRevision !== this.editor.revision) this.find(this.index)
  }

  private later(task: () => void): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(task, SEARCH_DEBOUNCE_MS)
  }

  private find(index: number): void {
    const matches = findMatches(this.editor.view.shown(), { keyword: this.keyword, ...this.dialog.options })
    this.searchedRevision = this.editor.revision
    this.setMatches(matches, index < matches.length ? index : 0)
  }

  private setMatches(matches: readonly Match[], index: number): void {
    this.matches = matches
    this.index = index
    this.highlight.clear()
    for (const match of matches) this.highlight.add(rangeOf(match))
    // The names are the page's; they belong to the editor that found something last.
    if (matches.length > 0) CSS.highlights.set('search-a', this.highlight).set('search-b', this.highlightCur)
    this.markCurrent()
  }

  private goTo(index: number, block: ScrollLogicalPosition): void {
    if (this.matches.length === 0) return
    this.index = (index + this.matches.length) % this.matches.length
    const range = this.markCurrent()
    if (!range) return
    this.keepPlace(range)
    range.startContainer.parentElement?.scrollIntoView({ block })
  }

  private markCurrent(): StaticRange | undefined {
    const match = this.matches[this.index]
    const range = match && rangeOf(match)
    this.highlightCur.clear()
    if (range) this.highlightCur.add(range)
    this.dialog.showCount(match ? this.index + 1 : 0, this.matches.length)
    return range
  }
}
