import { EventEmitter } from '../../base/event/event_emitter.ts'
import { movedLine } from '../../base/moved_line.ts'
import { BlockView } from './block_view.ts'
import { getVisibleCopyText } from './copy_text.ts'
import { placeCursor, readCursor } from './cursor.ts'
import { TranscriptHighlighter } from './highlighter.ts'
import { layOutTranscript } from './layout.ts'
import { dedupeTranscriptPunctuation } from './punctuation.ts'
import { readBack } from './read_back.ts'
import { createElementWithClasses, findBlock, findSpanAncestor, readSpanTimes, selectedRange } from './span_helpers.ts'
import { readBlock } from './transcript_dom.ts'
import { bindTranscriptEvents } from './transcript_events.ts'
import { getTranslationLabel, TranscriptI18n } from './transcript_i18n.ts'
import {
  getTranslationLanguages,
  isTranslationType,
  parseTranscript,
  translatedRanges,
  typeOf,
  type DisplayMode,
  type TimeRange,
  type TranscriptItem,
  type TranslationLanguages,
} from './transcript_item.ts'
import { TranscriptSearch } from './transcript_search.ts'
import { TranscriptUndoManager } from './undo_manager.ts'
import './transcript.css'

export interface TranscriptEditorOptions {
  /** "20", a mixture note, names the items' times `bg` and `ed`. */
  readonly noteType: string
  readonly language: string
  readonly directionality: 'ltr' | 'rtl'
  readonly displayMode: DisplayMode
}

export interface TranslationMode extends TranslationLanguages {
  readonly key: string
  readonly label: string
}

interface TranscriptEvents {
  /** The user picked a word: move the audio there. */
  progress: [times: TimeRange]
  /** The text was edited; `revision` has risen. */
  change: []
  load: []
  focus: [event: FocusEvent]
  blur: [event: FocusEvent]
}

const DEFAULTS: TranscriptEditorOptions = {
  noteType: '10',
  language: 'zh_CN',
  directionality: 'ltr',
  displayMode: 'all_original',
}

/** The editable view of one transcript. The host makes the root, or an element around it, scroll. */
export class TranscriptEditor extends EventEmitter<TranscriptEvents> {
  readonly container = createElementWithClasses('div', 'record-editor-container')
  readonly options: TranscriptEditorOptions
  readonly view: BlockView
  readonly undoManager: TranscriptUndoManager
  readonly highlights: TranscriptHighlighter
  readonly search: TranscriptSearch

  autoscroll = true
  focused = false
  manualScrollLocked = false
  editable = true

  private readonly lifetime = new AbortController()
  private display = { indent: true, showSpeaker: true, showTimestamp: true }
  private displayMode: DisplayMode
  private data: readonly TranscriptItem[] = []
  private edits = 0
  private editsAtLoad = 0
  private latestCurrentTime: number | null = null

  constructor(root: string | Element, options: Partial<TranscriptEditorOptions> = {}) {
    super()
    const parent = typeof root === 'string' ? document.querySelector(root) : root
    if (!parent) throw new Error('the transcript editor has no root element')
    this.options = { ...DEFAULTS, ...options }
    this.displayMode = this.options.displayMode
    TranscriptI18n.getInstance().setLanguage(this.options.language)
    this.container.dir = this.options.directionality
    this.container.spellcheck = false
    parent.append(this.container)

    const { signal } = this.lifetime
    this.view = new BlockView(this.container, () => {
      this.edits++
      this.emit('change')
    })
    this.undoManager = new TranscriptUndoManager(this)
    this.highlights = new TranscriptHighlighter(this)
    this.search = new TranscriptSearch(this, signal)
    this.setEditable(true)
    bindTranscriptEvents(this, signal)
    for (const name of ['focus', 'blur'] as const)
      this.container.addEventListener(name, (event) => this.emit(name, event), { signal })
    parent.addEventListener('touchstart', () => (this.manualScrollLocked = true), { signal, passive: true })
  }

  /** Rises with every edit, undo and redo, and with nothing else. */
  get revision(): number {
    this.view.flush()
    return this.edits
  }

  /** Throws, before anything has changed, if the text is not the JSON of a list. */
  setTransData(text: string): void {
    this.load(dedupeTranscriptPunctuation(parseTranscript(text)))
  }

  /** Shows a newer text of the same transcript. Whoever reads or writes in it stays at his place. */
  update(text: string): void {
    const { container, latestCurrentTime: time } = this
    const lines = () => this.view.shown().map(({ element }) => element.textContent)
    const cursor = this.focused ? readCursor(container) : undefined
    const [before, top] = [lines(), container.parentElement?.scrollTop ?? 0]
    this.setTransData(text)
    const after = lines()
    if (time !== null) this.setCurrentTime(time)
    placeCursor(container, cursor, (line) => movedLine(before, after, line))
    container.parentElement?.scrollTo({ top, behavior: 'instant' })
  }

  getTransData(): TranscriptItem[] {
    return this.snapshotTransData()()
  }

  /** The present state, which is read back only if the returned function is called. */
  snapshotTransData(): () => TranscriptItem[] {
    const blocks = this.view.blocks()
    const loaded = { data: this.data, mode: this.displayMode, isFusion: this.isFusionNoteType() }
    return () => readBack(blocks, loaded)
  }

  getDisplayMode(): DisplayMode {
    return this.displayMode
  }

  /** Edits survive a change of mode; the undo history does not. */
  setDisplayMode(mode: DisplayMode): void {
    if (mode === this.displayMode) return
    const items = this.revision === this.editsAtLoad ? this.data : this.getTransData()
    const time = this.latestCurrentTime
    this.displayMode = mode
    this.load(items)
    if (time !== null) this.setCurrentTime(time, true, true)
  }

  setShowTranslation(isShown: boolean): void {
    this.setDisplayMode(isShown ? 'all_translate' : 'all_original')
  }

  getTranslationModes(): TranslationMode[] {
    return translationModesOf(this.data, this.options.language)
  }

  getCurrentTranslationParagraphTimes(): { bg: number; ed: number }[] {
    return translatedRanges(this.getTransData(), this.displayMode, this.isFusionNoteType())
  }

  /** `reveal`: if no word is spoken at that time, the nearest one is scrolled into view instead. */
  setCurrentTime(ms: number, forceScroll = false, reveal = false): void {
    this.latestCurrentTime = ms
    const span = this.highlights.setHighlight(ms, undefined, forceScroll)
    if (!reveal || (span && readSpanTimes(span).begin <= ms && ms < readSpanTimes(span).end)) return
    this.clearHighlights()
    this.highlights.findNearestSpanByTime(ms)?.scrollIntoView({ block: 'center', behavior: 'instant' })
  }

  clearHighlights(): void {
    this.highlights.clearHighlight()
  }

  revealCaret(): void {
    const node = getSelection()?.focusNode
    ;(findSpanAncestor(node) ?? findBlock(node))?.scrollIntoView({ block: 'nearest' })
  }

  getAllCopyTxt(): string {
    return getVisibleCopyText(this.view.blocks(), this.display)
  }

  /** What is visible of the selection. */
  getSelectedText(): string {
    const range = selectedRange(this.container)
    if (!range) return ''
    const selected = range.cloneContents()
    if (range.commonAncestorContainer === this.container)
      return getVisibleCopyText(
        [...selected.children].map((element) => readBlock(element)),
        this.display,
      )
    for (const hidden of selected.querySelectorAll('.hidden')) hidden.remove()
    return selected.textContent
  }

  /** The browser's own command selects nothing that could be edited when the text begins with a speaker row. */
  selectAll(): void {
    this.container.focus({ preventScroll: true })
    getSelection()?.selectAllChildren(this.container)
  }

  setIndent(indent: boolean): void {
    this.setRoleDisplay({ indent })
  }

  setShowSpeaker(showSpeaker: boolean): void {
    this.setRoleDisplay({ showSpeaker })
  }

  setShowTimestamp(showTimestamp: boolean): void {
    this.setRoleDisplay({ showTimestamp })
  }

  /** In pixels. */
  setFontSize(size: number | string): void {
    this.container.style.setProperty('--record-font-size', `${Number(size) || 16}px`)
  }

  /** A read-only transcript needs the focus too, for copying and searching: hence its `tabIndex`. */
  setEditable(editable: boolean): void {
    this.editable = editable
    this.container.contentEditable = editable ? 'plaintext-only' : 'false'
    if (editable) return this.container.removeAttribute('tabindex')
    this.container.tabIndex = 0
    this.search.hideSearchDialog()
  }

  destroy(): void {
    this.lifetime.abort()
    this.clearHighlights()
    this.undoManager.clear()
    this.view.destroy()
    this.container.remove()
    this.data = []
  }

  private isFusionNoteType(): boolean {
    return this.options.noteType === '20'
  }

  private load(items: readonly TranscriptItem[]): void {
    const { displayMode: mode, editable } = this
    this.view.load(layOutTranscript(items, { mode, editable, isFusion: this.isFusionNoteType() }))
    this.data = items
    this.editsAtLoad = this.edits
    this.latestCurrentTime = null
    this.manualScrollLocked = false
    this.clearHighlights()
    this.search.clear()
    this.undoManager.clear()
    this.emit('load')
  }

  private setRoleDisplay(change: Partial<typeof this.display>): void {
    const { indent, showSpeaker, showTimestamp } = (this.display = { ...this.display, ...change })
    const { style } = this.container
    style.setProperty('--role-indent-display', indent ? '2em' : '0')
    style.setProperty('--role-name-display', showSpeaker ? 'block' : 'none')
    style.setProperty('--role-time-display', showTimestamp ? 'block' : 'none')
    style.setProperty('--role-content-display', showSpeaker || showTimestamp ? 'flex' : 'none')
  }
}

/** The pairs of languages in a transcript, in the order in which they first occur. */
export function translationModesOf(items: readonly TranscriptItem[], language = 'zh_CN'): TranslationMode[] {
  const modes = new Map<string, TranslationMode>()
  for (const type of new Set(items.map(typeOf))) {
    const pair = isTranslationType(type) && getTranslationLanguages(type)
    if (!pair) continue
    const key = `${pair.sourceLanguage}_${pair.targetLanguage}`
    modes.set(key, { key, ...pair, label: getTranslationLabel(type, language) })
  }
  return [...modes.values()]
}
