import type { Paragraph, Word } from './blocks.ts'
import { findParagraph, isEmptySpan, isVisible, readSpanTimes } from './span_helpers.ts'
import { readParagraphKind, readWord } from './transcript_dom.ts'
import type { TranscriptEditor } from './transcript_editor.ts'
import type { TimeRange } from './transcript_item.ts'

/** The mark on the word that is heard; `next` and `prev` move it. */
export class TranscriptHighlighter {
  private readonly editor: TranscriptEditor
  private spans: readonly Element[] = []

  constructor(editor: TranscriptEditor) {
    this.editor = editor
  }

  /** Marks the words that cover the time, and `span` with its translations. In a pause the last mark stays. */
  setHighlight(time: number, span?: Element, forceScroll = false): Element | null {
    const picked = span && readWord(span)
    const isLinked = picked && picked.dataIndex >= 0 && readParagraphKind(findParagraph(span) ?? span).isSeparated
    const found = this.findSpans(time, (word) =>
      isLinked ? word.dataIndex === picked.dataIndex : word.begin <= time && time < word.end,
    )
    const spans = span && !found.includes(span) ? [span] : found
    return spans.length > 0 ? this.applyHighlightSpans(spans, forceScroll) : this.getActiveSpan()
  }

  getActiveSpan(): Element | null {
    return this.spans[0] ?? null
  }

  clearHighlight(): void {
    for (const span of this.spans) span.classList.remove('highlight')
    this.spans = []
  }

  next(): void {
    this.step(1)
  }

  prev(): void {
    this.step(-1)
  }

  findNearestSpanByTime(time: number): Element | null {
    let nearest: Element | undefined
    let least = Infinity
    for (const { element, block } of this.editor.view.shown()) {
      if (block.kind !== 'paragraph' || block.isHidden) continue
      block.words.forEach((word, index) => {
        const distance = Math.max(word.begin - time, time - word.end, 0)
        if (word.isHidden || distance >= least) return
        least = distance
        nearest = element.children[index]
      })
    }
    return nearest ?? null
  }

  private applyHighlightSpans(spans: readonly Element[], forceScroll: boolean): Element | null {
    const hasChanged = spans.length !== this.spans.length || spans.some((span, index) => span !== this.spans[index])
    for (const span of this.spans) if (!spans.includes(span)) span.classList.remove('highlight')
    for (const span of spans) span.classList.toggle('highlight', !isEmptySpan(span))
    this.spans = spans

    const { autoscroll, focused, manualScrollLocked } = this.editor
    if (forceScroll || (hasChanged && autoscroll && !focused && !manualScrollLocked))
      spans.find(isVisible)?.scrollIntoView({ block: 'center', behavior: 'instant' })
    return this.getActiveSpan()
  }

  /** Looks only into the paragraphs that are spoken at that time. */
  private findSpans(time: number, isWanted: (word: Word) => boolean): Element[] {
    const spans: Element[] = []
    for (const { element, block } of this.editor.view.shown()) {
      if (block.kind !== 'paragraph' || block.isHidden) continue
      const { begin, end } = timeRangeOf(block)
      if (time < begin || time > end) continue
      block.words.forEach((word, index) => {
        const span = !word.isHidden && isWanted(word) && element.childNodes[index]
        if (span instanceof Element) spans.push(span)
      })
    }
    return spans
  }

  private step(direction: 1 | -1): void {
    this.editor.manualScrollLocked = false
    this.editor.view.drawRest()
    const marked = this.spans.filter((span) => span.isConnected)
    const sources = marked.filter((span) => !isTranslation(span))
    const from = (sources.length > 0 ? sources : marked).at(direction === 1 ? -1 : 0)

    const walker = document.createTreeWalker(this.editor.container, NodeFilter.SHOW_ELEMENT, (node) =>
      node instanceof Element && isStop(node) ? NodeFilter.FILTER_ACCEPT : NodeFilter.FILTER_SKIP,
    )
    if (from) walker.currentNode = from
    const span = from && direction === -1 ? walker.previousNode() : walker.nextNode()
    if (!(span instanceof Element)) return
    const times = readSpanTimes(span)
    this.setHighlight(times.begin, span, true)
    this.editor.emit('progress', times)
  }
}

const isTranslation = (span: Element): boolean => readParagraphKind(findParagraph(span) ?? span).translationKey !== null

/** A word without length is none: playback could never mark it, and stepping would stick there. */
function isStop(element: Element): boolean {
  if (!element.classList.contains('span-text') || isEmptySpan(element)) return false
  const { begin, end } = readSpanTimes(element)
  return end > begin && isVisible(element) && !isTranslation(element)
}

const timeRanges = new WeakMap<Paragraph, TimeRange>()

function timeRangeOf(paragraph: Paragraph): TimeRange {
  let range = timeRanges.get(paragraph)
  if (!range) {
    range = {
      begin: paragraph.words.reduce((least, word) => Math.min(least, word.begin), Infinity),
      end: paragraph.words.reduce((most, word) => Math.max(most, word.end), -Infinity),
    }
    timeRanges.set(paragraph, range)
  }
  return range
}
