import { textsIn } from '../../shared/text_ranges.ts'
import { removeNumberMark } from '../model/headings.ts'
import { generateId } from '../model/ids.ts'
import { emptyLike, hasWords, lineOf } from '../model/lines.ts'
import { splitListBlocks } from '../model/list_blocks.ts'
import { normaliseStoredHtml } from '../model/normalise.ts'
import type { NoteEditor } from '../types.ts'
import { blockContainer, padEmptyBlock, selectedBlocks, showCaret, wrapLooseText } from './selection.ts'

const HARD_BLANK = '\u00A0'

/**
 * Puts cleaned HTML at the caret. Its first paragraph goes on with the words before the caret and its last one takes
 * those behind; paragraphs alone become lines of the list or quote that they land in. The core's own insertion knows
 * nothing of lists that are one block for each line, and mixes up their order.
 */
export function insertHtml(editor: NoteEditor, html: string): void {
  const blocks = readBlocks(editor, html)
  if (!blocks.length) return
  if (!editor.selection.isCollapsed()) editor.execCommand('Delete')
  wrapLooseText(editor)
  if (editor.dom.getParent(editor.selection.getStart(), 'li')) editor.execCommand('UpdateListStore')
  const caret = editor.selection.getRng()
  const top = selectedBlocks(editor)[0]
  const line = top && lineOf(top)
  const end = editor.getDoc().createTextNode('')
  if (top && line?.contains(caret.startContainer) && !top.hasAttribute('data-mce-caret')) {
    const behind = top.nextElementSibling
    insertIntoLine({ top, line, caret, end }, blocks)
    // words that have become further lines of a list, as if somebody had written them there
    for (let made = top.nextElementSibling; made && made !== behind; made = made.nextElementSibling)
      if (!blocks.includes(made)) editor.dispatch('NewBlock', { newBlock: lineOf(made) ?? made })
  } else {
    if (top) top.before(...blocks)
    else blockContainer(editor).append(...blocks)
    markEnd(blocks, end)
  }
  editor.addVisual()
  const parent = end.parentElement
  if (!parent) return
  // Inserting at the edge of a text splits an empty one off, beside which an input method loses its word.
  for (const text of textsIn(parent)) if (text !== end && !text.data) text.remove()
  const offset = [...parent.childNodes].indexOf(end)
  end.remove()
  editor.selection.setCursorLocation(parent, offset)
  showCaret(editor)
}

interface Place {
  /** The block that holds the line. */
  readonly top: Element
  readonly line: Element
  readonly caret: Range
  /** To be put where the caret stands afterwards. */
  readonly end: Text
}

function insertIntoLine({ top, line, caret, end }: Place, pasted: Element[]) {
  const isText = (block: Element) =>
    block.matches('p:not([data-mce-type])') && (line.tagName === 'P' || !block.querySelector('img'))
  const [first, ...others] = pasted
  if (!first) return
  const isEmpty = !hasWords(line)
  if (!others.length && (isText(first) || (!isEmpty && first.matches('h1,h2,h3,p:not(:has(img))')))) {
    removeNumberMark(first)
    return insertWords(line, caret, first, end)
  }
  const behind = caret.cloneRange()
  behind.setEnd(line, line.childNodes.length)
  const before = caret.cloneRange()
  before.setStart(line, 0)
  const isPlain = line.matches('p:not([data-mce-type])')
  if ((isEmpty && isPlain) || (!isText(first) && !hasWords(before.cloneContents()))) {
    top.before(...pasted)
    if (isEmpty) top.remove()
    return markEnd(pasted, end)
  }

  const tail = behind.extractContents()
  const isLikeLine = !line.matches('h1,h2,h3') && !isPlain && pasted.every(isText)
  const blocks = (isText(first) ? others : pasted).map((block) => (isLikeLine ? like(top, block.childNodes) : block))
  if (isText(first) && hasWords(first)) {
    dropFillers(line)
    line.append(...first.childNodes)
  }
  padEmptyBlock(line)
  top.after(...blocks)
  const last = blocks.at(-1) ?? top
  if (!hasWords(tail)) return markEnd(blocks, end)
  const joined = isLikeLine || (isText(last) && line.tagName !== 'LI') ? lineOf(last) : undefined
  if (joined) {
    dropFillers(joined)
    joined.append(end, tail)
  } else {
    last.after(like(top, tail.childNodes))
    markEnd(blocks, end)
  }
}

function insertWords(line: Element, caret: Range, words: Element, end: Text) {
  if (!hasWords(words)) return
  const wasEmpty = !hasWords(line)
  const fragment = line.ownerDocument.createDocumentFragment()
  fragment.append(...words.childNodes)
  const beside = (isBefore: boolean) => {
    const range = caret.cloneRange()
    if (isBefore) range.setStart(line, 0)
    else range.setEnd(line, line.childNodes.length)
    return range.toString().replace(/[\u200B\uFEFF]/g, '')
  }
  // Between two words a blank needs no protection, and the line may break there.
  const texts = textsIn(fragment)
  if (/\S$/.test(beside(true)) && texts[0]) texts[0].data = texts[0].data.replace(/^\u00A0(?!\s)/, ' ')
  const last = texts.at(-1)
  if (/^\S/.test(beside(false)) && last) last.data = last.data.replace(/(?<!\s)\u00A0$/, ' ')
  fragment.append(end)
  caret.insertNode(fragment)
  if (wasEmpty) for (const br of line.querySelectorAll('br')) br.remove()
}

/** Behind a rule or a table the caret needs a line. */
function markEnd(blocks: readonly Element[], end: Text) {
  const last = blocks.at(-1)
  if (!last) return
  const line = lineOf(last)
  if (line) return hasWords(line) ? line.append(end) : line.prepend(end)
  let next = last.nextElementSibling && lineOf(last.nextElementSibling)
  if (!next || next.hasAttribute('data-mce-bogus')) {
    next = last.ownerDocument.createElement('p')
    next.setAttribute('data-id', generateId())
    padEmptyBlock(next)
    last.after(next)
  }
  next.prepend(end)
}

function like(block: Element, content: Iterable<Node>): Element {
  const copy = emptyLike(block)
  lineOf(copy)?.append(...content)
  padEmptyBlock(copy)
  return copy
}

function dropFillers(line: Element) {
  if (!hasWords(line)) for (const br of line.querySelectorAll('br')) br.remove()
}

/** The HTML as blocks of the stored form, each with an id of its own. */
function readBlocks(editor: NoteEditor, html: string): Element[] {
  const { body } = new DOMParser().parseFromString(`<!DOCTYPE html><body>${html}`, 'text/html')
  // Blanks around loose words would go as those at the edge of a line do.
  const texts = body.querySelector('p,div,li,td,h1,h2,h3') ? [] : textsIn(body)
  if (texts[0]) texts[0].data = texts[0].data.replace(/^ (?!\s)/, HARD_BLANK)
  const last = texts.at(-1)
  if (last) last.data = last.data.replace(/(?<!\s) $/, HARD_BLANK)
  // The core would cut a heading in pieces around its link.
  for (const link of body.querySelectorAll(':is(h1,h2,h3,h4,h5,h6) a')) link.replaceWith(...link.childNodes)
  // Some word processors put all that is copied into a bold tag that is said not to be bold.
  for (const mark of body.querySelectorAll('b'))
    if (mark.style.fontWeight === 'normal') mark.replaceWith(...mark.childNodes)
  normaliseStoredHtml(body)
  const holder = editor.dom.create('div')
  holder.innerHTML = editor.editorManager.html
    .Serializer({ validate: false }, editor.schema)
    .serialize(editor.parser.parse(body.innerHTML))
  for (const span of holder.querySelectorAll('span')) if (!span.attributes.length) span.replaceWith(...span.childNodes)
  splitListBlocks(holder)
  for (const element of holder.querySelectorAll('[data-id]')) element.setAttribute('data-id', generateId())
  for (const block of holder.children) (lineOf(block) ?? block).setAttribute('data-id', generateId())
  return [...holder.children]
}
