/** Blocks as elements, and elements as blocks. */
import { isSameWord, PLACEHOLDER, speakerTime, type Block, type Paragraph, type Speaker, type Word } from './blocks.ts'
import { createElementWithClasses, isParagraph, isRoleBlock, isWordSpan, readSpanTimes } from './span_helpers.ts'
import { TranscriptI18n } from './transcript_i18n.ts'
import { toInteger } from './transcript_item.ts'

const SEPARATED = 'single-column-separated-paragraph'
const GAP = 'single-column-separated-gap'
/** Only for the scroll bar: a paragraph that was never in view is not measured. */
const CHARACTERS_PER_LINE = 38

export function createBlock(block: Block): HTMLElement {
  if (block.kind === 'paragraph') return createTranscriptParagraph(block)
  if (block.kind === 'speaker') return createRoleBlock(block)
  const gap = createElementWithClasses('div', GAP)
  gap.contentEditable = 'false'
  return gap
}

export function createTranscriptParagraph(paragraph: Paragraph): HTMLElement {
  const { words, isSeparated, translationKey, isHidden } = paragraph
  const element = createElementWithClasses('p', 'para-text', isSeparated && SEPARATED, isHidden && 'hidden')
  element.dir = 'auto'
  if (translationKey !== null) {
    element.classList.add('single-column-translation-paragraph')
    element.dataset.inlineSeparatedTranslation = 'true'
    element.dataset.translationKey = translationKey
  }
  const length = words.reduce((sum, word) => sum + word.text.length, 0)
  element.style.containIntrinsicBlockSize = `auto ${Math.ceil((length + 2) / CHARACTERS_PER_LINE) * 1.6}em`
  for (const word of words) element.append(createWordSpan(word))
  return element
}

/** Changes only the words that differ. Answers false when the blocks differ in more than their words. */
export function rewordParagraph(element: Element, before: Block, after: Block): boolean {
  if (before.kind !== 'paragraph' || after.kind !== 'paragraph' || before.isHidden !== after.isHidden) return false
  if (before.isSeparated !== after.isSeparated || before.translationKey !== after.translationKey) return false
  const [old, words] = [before.words, after.words]
  const most = Math.min(old.length, words.length)
  let start = 0
  while (start < most && old[start] === words[start]) start++
  let end = 0
  while (end < most - start && old.at(-1 - end) === words.at(-1 - end)) end++
  for (const node of [...element.childNodes].slice(start, old.length - end)) node.remove()
  const behind = element.childNodes[start] ?? null
  for (const word of words.slice(start, words.length - end)) element.insertBefore(createWordSpan(word), behind)
  return true
}

export function createWordSpan(word: Word): HTMLElement {
  const span = document.createElement('span')
  span.className = word.isHidden ? 'span-text hidden' : 'span-text'
  writeTimed(span, word)
  if (word.counterpart !== null) span.setAttribute('c', word.counterpart)
  span.append(word.text)
  return span
}

function createRoleBlock(speaker: Speaker): HTMLElement {
  const block = createElementWithClasses('div', 'role-base', speaker.isHidden && 'hidden')
  block.contentEditable = 'false'
  block.title = TranscriptI18n.getInstance().text('role_edit_hint')
  writeTimed(block, speaker)
  const time = createElementWithClasses('span', 'role-time')
  time.textContent = speakerTime(speaker)
  const name = createElementWithClasses('div', 'role-name')
  name.append(speaker.text)
  block.appendChild(createElementWithClasses('div', 'role-content')).append(time, name)
  return block
}

function writeTimed(element: Element, { begin, end, type, dataIndex }: Word | Speaker): void {
  element.setAttribute('b', String(begin))
  element.setAttribute('e', String(end))
  element.setAttribute('type', String(type))
  if (dataIndex >= 0) element.setAttribute('data-index', String(dataIndex))
}

/** Whatever equals `before`, the element's last reading, is shared with it. */
export function readBlock(element: Element, before?: Block): Block {
  if (isRoleBlock(element))
    return { kind: 'speaker', ...readTimed(element), text: element.querySelector('.role-name')?.textContent ?? '' }
  if (!isParagraph(element)) return { kind: 'gap' }

  const known = before?.kind === 'paragraph' ? before.words : []
  const words = [...element.childNodes].map((node, index) => {
    const word = isWordSpan(node) ? readWord(node) : { ...PLACEHOLDER, text: node.textContent ?? '' }
    const old = known[index]
    return old && isSameWord(old, word) ? old : word
  })
  if (before && words.length === known.length && words.every((word, index) => word === known[index])) return before
  return { ...readParagraphKind(element), words, isHidden: element.classList.contains('hidden') }
}

export const readParagraphKind = (element: Element): Omit<Paragraph, 'words' | 'isHidden'> => ({
  kind: 'paragraph',
  isSeparated: element.classList.contains(SEPARATED),
  translationKey: element.getAttribute('data-translation-key'),
})

export const readWord = (span: Element): Word => ({
  ...readTimed(span),
  text: span.textContent,
  counterpart: span.getAttribute('c'),
})

const readTimed = (element: Element) => ({
  ...readSpanTimes(element),
  type: toInteger(element.getAttribute('type')),
  dataIndex: toInteger(element.getAttribute('data-index') ?? -1),
  isHidden: element.classList.contains('hidden'),
})
