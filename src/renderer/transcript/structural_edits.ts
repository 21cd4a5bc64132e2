/** The edits that the editor makes in the browser's place, so that every character stays in a timed word. */
import { PLACEHOLDER } from './blocks.ts'
import {
  endOf,
  findBlock,
  findParagraph,
  findRoleBlock,
  findSpanAncestor,
  hasCounterpart,
  isEmptySpan,
  isParagraph,
  isRoleBlock,
  isVisible,
  readSpanTimes,
  textNodeOf,
  type Caret,
} from './span_helpers.ts'
import { createTranscriptParagraph, createWordSpan, readParagraphKind, readWord } from './transcript_dom.ts'

/** The visible word that a DOM position means. Where there is none, one without times is made. */
export function caretAt(container: Element, node: Node, offset: number): Caret {
  const span = findSpanAncestor(node)
  if (span && isVisible(span)) return node === span && offset > 0 ? endOf(span) : { span, offset }

  const paragraph = findParagraph(node)
  if (paragraph) {
    const before = [...paragraph.childNodes]
    const index = node === paragraph ? offset : before.findIndex((child) => child.contains(node))
    const previous = before.slice(0, index).findLast((child) => child instanceof Element && isVisible(child))
    return previous instanceof Element ? endOf(previous) : { span: firstVisibleWord(paragraph), offset: 0 }
  }

  const blocks = [...container.children]
  const block = findBlock(node)
  const following = blocks.slice(block ? blocks.indexOf(block) : offset).find(isShownParagraph)
  if (following) return { span: firstVisibleWord(following), offset: 0 }
  const last = container.lastElementChild
  if (last && isShownParagraph(last)) return caretAt(container, last, last.childNodes.length)
  const made = container.appendChild(paragraphLike(container))
  return { span: firstVisibleWord(made), offset: 0 }
}

export function insertText({ span, offset }: Caret, text: string): Caret {
  textNodeOf(span).insertData(offset, text)
  return { span, offset: offset + text.length }
}

/** The caret ends in the first deleted word, so that what is typed next takes that word's times. */
export function deleteSelectionRange(container: Element, range: Range): Caret {
  // A speaker row goes whole or not at all.
  const [firstRow, lastRow] = [findRoleBlock(range.startContainer), findRoleBlock(range.endContainer)]
  if (firstRow) range.setStartAfter(firstRow)
  if (lastRow) range.setEndBefore(lastRow)
  if (range.collapsed) return caretAt(container, range.startContainer, range.startOffset)

  const first = findParagraph(range.startContainer)
  const last = findParagraph(range.endContainer)
  const start = first ? firstSelected(container, range) : firstCoveredWord(container, range)
  if (start && !first) {
    const head = range.cloneRange()
    head.setEndBefore(findParagraph(start.span) ?? start.span)
    head.deleteContents()
  }
  if (start) range.setStart(textNodeOf(start.span), start.offset)
  range.deleteContents()

  const paragraph = findParagraph(start?.span)
  if (paragraph && last && paragraph !== last && paragraph.nextElementSibling === last) joinParagraphs(paragraph, last)
  if (last?.isConnected) ensurePlaceholderSpan(last)
  return start ?? caretAt(container, range.startContainer, range.startOffset)
}

function firstSelected(container: Element, range: Range): Caret {
  const caret = caretAt(container, range.startContainer, range.startOffset)
  const next = caret.span.nextElementSibling
  const startsInNext =
    caret.offset >= caret.span.textContent.length &&
    next &&
    isVisible(next) &&
    range.isPointInRange(textNodeOf(next), 0)
  return startsInNext ? { span: next, offset: 0 } : caret
}

function firstCoveredWord(container: Element, range: Range): Caret | null {
  const paragraph = [...container.children].slice(range.startOffset).find(isShownParagraph)
  const span = paragraph?.querySelector('.span-text:not(.hidden)')
  return span && range.isPointInRange(textNodeOf(span), 0) ? { span, offset: 0 } : null
}

export function handleBackspace(caret: Caret): Caret {
  const { span, offset } = caret
  const text = textNodeOf(span)
  if (offset > 0) {
    // a blank alone only gives a new paragraph a place for the caret
    const isPlaceholder = text.data === ' ' && !span.previousElementSibling
    const length = lengthOfSignBefore(text.data, offset)
    text.deleteData(offset - length, length)
    if (!isPlaceholder) return { span, offset: offset - length }
  }
  const previous = seekWordWithText(span, 'previousElementSibling')
  if (!previous) return mergeWithPreviousParagraph({ span, offset: 0 })
  const word = textNodeOf(previous)
  const length = lengthOfSignBefore(word.data, word.length)
  word.deleteData(word.length - length, length)
  return endOf(previous)
}

export function handleDelete(caret: Caret): Caret {
  const isInside = caret.offset < caret.span.textContent.length
  const span = isInside ? caret.span : seekWordWithText(caret.span, 'nextElementSibling')
  if (!span) return mergeWithNextParagraph(caret)
  const text = textNodeOf(span)
  const offset = isInside ? caret.offset : 0
  const { index = 0, segment = '' } = graphemes.segment(text.data).containing(offset) ?? {}
  text.deleteData(offset, index + segment.length - offset)
  return caret
}

const graphemes = new Intl.Segmenter()
const EMOJI = /\p{Extended_Pictographic}|\p{Regional_Indicator}|\u20E3/u

/** A joined emoji goes as a whole; of a letter with accents or vowel signs the last of these, as everywhere. */
function lengthOfSignBefore(text: string, offset: number): number {
  const { index = 0, segment = '' } = graphemes.segment(text).containing(offset - 1) ?? {}
  if (EMOJI.test(segment)) return offset - index
  return (text.codePointAt(offset - 2) ?? 0) > 0xffff ? 2 : 1
}

/** Removes the empty words on its way. Text that this view does not show is passed over and stays. */
function seekWordWithText(from: Element, way: 'previousElementSibling' | 'nextElementSibling'): Element | null {
  let span = from[way]
  while (span && (isEmptySpan(span) || !isVisible(span))) {
    const beyond = span[way]
    if (beyond && isEmptySpan(span) && !hasCounterpart(span)) span.remove()
    span = beyond
  }
  return span
}

function mergeWithPreviousParagraph(caret: Caret): Caret {
  const paragraph = findParagraph(caret.span)
  const previous = paragraph?.previousElementSibling
  if (isRoleBlock(previous)) previous.remove()
  else if (paragraph && isParagraph(previous)) {
    const last = [...previous.children].findLast(isVisible)
    const joint = last ? endOf(last) : caret
    if (joinParagraphs(previous, paragraph)) return normalizeParagraph(previous, joint)
  }
  return caret
}

function mergeWithNextParagraph(caret: Caret): Caret {
  const paragraph = findParagraph(caret.span)
  const next = paragraph?.nextElementSibling
  if (isRoleBlock(next)) next.remove()
  else if (paragraph && isParagraph(next) && joinParagraphs(paragraph, next))
    return normalizeParagraph(paragraph, caret)
  return caret
}

function canMergeParagraphs(earlier: Element, later: Element): boolean {
  const [a, b] = [readParagraphKind(earlier), readParagraphKind(later)]
  return a.isSeparated === b.isSeparated && a.translationKey === b.translationKey && isVisible(earlier)
}

function joinParagraphs(earlier: Element, later: Element): boolean {
  if (!canMergeParagraphs(earlier, later)) return false
  for (const node of Array.from(later.childNodes)) earlier.append(node)
  later.remove()
  return true
}

/** Thins out runs of empty words and rejoins the halves of a split word. Returns where the caret is afterwards. */
function normalizeParagraph(paragraph: Element, caret: Caret): Caret {
  let moved = caret
  let lastWithText: Element | null = null
  let firstEmpty: Element | null = null
  for (const span of Array.from(paragraph.children)) {
    if (isEmptySpan(span)) {
      if (firstEmpty && !hasCounterpart(span) && span !== caret.span) span.remove()
      firstEmpty ??= span
      continue
    }
    firstEmpty = null
    if (lastWithText && areHalves(lastWithText, span)) {
      if (span === moved.span) moved = { span: lastWithText, offset: lastWithText.textContent.length + moved.offset }
      textNodeOf(lastWithText).appendData(span.textContent)
      span.remove()
    } else lastWithText = span
  }
  return moved
}

/** Equal times are not enough: two stored words may share them, and each has fields of its own. */
function areHalves(first: Element, second: Element): boolean {
  const [a, b] = [readSpanTimes(first), readSpanTimes(second)]
  const isSameItem = first.getAttribute('data-index') === second.getAttribute('data-index')
  return a.begin === b.begin && a.end === b.end && isSameItem && !hasCounterpart(second)
}

function ensurePlaceholderSpan(paragraph: Element): void {
  if (!paragraph.firstElementChild) paragraph.append(createWordSpan(PLACEHOLDER))
}

/** Inside a word, makes two of it with the same times and item; hidden text stays with the first. */
export function splitParagraphAtCaret({ span, offset }: Caret): Caret {
  const text = textNodeOf(span)
  const next = span.nextElementSibling
  if (offset === 0 && text.length > 0 && span.previousElementSibling) return moveToNewParagraph(span)
  if (offset >= text.length && next && isVisible(next) && next.textContent) return moveToNewParagraph(next)
  const rest = splitWord({ span, offset }, '', ' ')
  if (text.length === 0 && !span.previousElementSibling) text.data = ' '
  return moveToNewParagraph(rest)
}

/** Pasted lines have no times of their own and get those of the word at the caret. */
export function pastePlainText(caret: Caret, text: string): Caret {
  const [first = '', ...others] = text.split(/\r?\n/).filter((line) => line.trim())
  let end = insertText(caret, first)
  for (const line of others) end = { span: moveToNewParagraph(splitWord(end, line, '')).span, offset: line.length }
  return end
}

/** Moves the text behind the caret into a copy of the word, after `prefix`. */
function splitWord({ span, offset }: Caret, prefix: string, ifEmpty: string): Element {
  const text = textNodeOf(span)
  const rest = createWordSpan({
    ...readWord(span),
    text: prefix + text.data.slice(offset) || ifEmpty,
    counterpart: null,
  })
  text.deleteData(offset, text.length)
  span.after(rest)
  return rest
}

/** Starts a new paragraph with this word and those behind it. */
function moveToNewParagraph(first: Element): Caret {
  const old = findParagraph(first) ?? first
  const paragraph = paragraphLike(old)
  while (first.nextSibling) paragraph.append(first.nextSibling)
  paragraph.prepend(first)
  old.after(paragraph)
  return { span: first, offset: 0 }
}

const paragraphLike = (model: Element): HTMLElement =>
  createTranscriptParagraph({ ...readParagraphKind(model), words: [], isHidden: false })

const isShownParagraph = (element: Element): boolean => isParagraph(element) && isVisible(element)

function firstVisibleWord(paragraph: Element): Element {
  const found = paragraph.querySelector('.span-text:not(.hidden)')
  return found ?? paragraph.insertBefore(createWordSpan({ ...PLACEHOLDER, text: '' }), paragraph.firstChild)
}
