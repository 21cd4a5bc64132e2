import { textsIn } from '../../shared/text_ranges.ts'
import { removeNumberMark } from '../model/headings.ts'
import { generateId } from '../model/ids.ts'
import { emptyLike, hasWords, lineOf, takeWords } from '../model/lines.ts'
import { splitListBlocks } from '../model/list_blocks.ts'
import { normaliseStoredHtml } from '../model/normalise.ts'
import { blockOfKind, kindOf, takePartialMark } from '../model/partial_lines.ts'
import { joinMarks, leaveMarks } from '../model/word_marks.ts'
import type { NoteEditor } from '../types.ts'
import { deleteMarked } from './delete_marked.ts'
import { blockContainer, padEmptyBlock, selectedBlocks, showCaret, wrapLooseText } from './selection.ts'

const HARD_BLANK = '\u00A0'

/**
 * Puts cleaned HTML at the caret. Its first paragraph goes on with the words before the caret and its last one takes
 * those behind; paragraphs alone become lines of the list or quote that they land in. The core's own insertion knows
 * nothing of lists that are one block for each line, and mixes up their order. What was copied out of a note brings the
 * marks of its words; other words are as bold as those around them.
 */
export function insertHtml(editor: NoteEditor, html: string, isOwn = false): void {
  const blocks = readBlocks(editor, html)
  if (!blocks.length) return
  if (!editor.selection.isCollapsed()) deleteMarked(editor)
  wrapLooseText(editor)
  if (editor.dom.getParent(editor.selection.getStart(), 'li')) editor.execCommand('UpdateListStore')
  const caret = editor.selection.getRng()
  const top = selectedBlocks(editor)[0]
  const line = top && lineOf(top)
  const end = editor.getDoc().createTextNode('')
  const [first, last] = [blocks[0], blocks.at(-1)]
  const firstKind = takePartialMark(first)
  const goesOn = firstKind !== undefined
  const lastKind = takePartialMark(last)
  const isGoneOnWith = lastKind !== undefined
  if (top && line?.contains(caret.startContainer) && !top.hasAttribute('data-mce-caret')) {
    if (isOwn) leaveMarks(caret, line)
    const present = new Set([...blocks, ...(top.parentElement?.children ?? [])])
    const isPutBack = firstKind === kindOf(line)
    const restLike = isPutBack && lastKind ? blockOfKind(editor.getDoc(), lastKind) : top
    insertIntoLine({ top, line, caret, end, goesOn, isGoneOnWith, isPutBack, restLike }, blocks)
    // words that have become further lines of a list, as if somebody had written them there
    for (const made of end.parentElement?.closest('td,th,body')?.children ?? [])
      if (!present.has(made)) editor.dispatch('NewBlock', { newBlock: lineOf(made) ?? made })
    if (isOwn)
      for (const one of new Set([line, end.parentElement?.closest('p,h1,h2,h3,li')])) if (one) joinMarks(one, end)
  } else {
    if (top && last && isGoneOnWith && !hasWords(last)) blocks.pop()
    if (top) top.before(...blocks)
    else blockContainer(editor).append(...blocks)
    markEnd(blocks, end, isGoneOnWith)
  }
  if (first && goesOn) joinTables(first, first.previousElementSibling)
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
  /** The first of the pasted lines is the rest of one, the last the beginning of one. */
  readonly goesOn: boolean
  readonly isGoneOnWith: boolean
  /** They may come from here: the line is of the kind of which the first one is the rest. */
  readonly isPutBack: boolean
  /** A block of the kind that the words behind the caret have as a line of their own. */
  readonly restLike: Element
}

function insertIntoLine(
  { top, line, caret, end, goesOn, isGoneOnWith, isPutBack, restLike }: Place,
  blocks: Element[],
) {
  const fits = (block: Element) => line.tagName === 'P' || !block.querySelector('img')
  const isText = (block: Element) => block.matches('p:not([data-mce-type])') && fits(block)
  const isPartOfLine = (block: Element) => lineOf(block) !== undefined && fits(block)
  const [first, last] = [blocks[0], blocks.at(-1)]
  if (!first || !last) return
  const isEmpty = !hasWords(line)
  if (first === last && (isText(first) || (!isEmpty && first.matches('h1,h2,h3,p:not(:has(img))')))) {
    removeNumberMark(first)
    return insertWords(line, caret, first, end)
  }
  const joinsBefore = isText(first) || (goesOn && isPartOfLine(first))
  const joinsBehind = isGoneOnWith && isPartOfLine(last)
  const isLineEnd = joinsBehind && !hasWords(last)
  const behind = caret.cloneRange()
  behind.setEnd(line, line.childNodes.length)
  const before = caret.cloneRange()
  before.setStart(line, 0)
  const isAtStart = !hasWords(before.cloneContents())
  const isPlain = line.matches('p:not([data-mce-type])')
  const isLikeLine =
    !line.matches('h1,h2,h3') && !isPlain && blocks.every(isText) && !(isAtStart && isLineEnd) && !isPutBack
  const asPasted = (block: Element) => (isLikeLine ? like(top, block.childNodes) : block)

  // What is put before a line leaves it as it is.
  if (isAtStart && (isEmpty ? isLineEnd || isPlain || !isText(first) : true)) {
    const words = (isEmpty ? isLineEnd : joinsBehind || (isText(first) && isText(last))) ? blocks.pop() : undefined
    const added = blocks.map(asPasted)
    top.before(...added)
    // an emptied line that only held the caret's place before a table
    const isSpare = isEmpty && top.nextElementSibling !== null && !lineOf(top.nextElementSibling)
    if (words && !isSpare) {
      removeNumberMark(words)
      const fragment = line.ownerDocument.createDocumentFragment()
      fragment.append(...takeWords(lineOf(words) ?? words).filter(({ nodeName }) => nodeName !== 'BR'), end)
      return caret.insertNode(fragment)
    }
    if (isEmpty) top.remove()
    return markEnd(added, end, isGoneOnWith)
  }

  const tail = behind.extractContents()
  if (joinsBefore) {
    blocks.shift()
    if (hasWords(first)) {
      removeNumberMark(first)
      dropFillers(line)
      line.append(...takeWords(lineOf(first) ?? first))
    }
  }
  padEmptyBlock(line)
  if (isLineEnd && hasWords(tail)) blocks.pop()
  const isJoined = isLikeLine || joinsBehind || (isText(last) && line.tagName !== 'LI')
  const takesTail = isJoined && !isLineEnd && hasWords(tail)
  // the words behind the caret stay what they are, unless they are the rest of the last line
  const isRest = isPutBack && joinsBehind
  const added = blocks.map((block) => {
    if (block !== last || !takesTail || isRest) return asPasted(block)
    removeNumberMark(block)
    return like(top, takeWords(lineOf(block) ?? block))
  })
  top.after(...added)
  const rest = added.at(-1) ?? top
  if (!hasWords(tail)) return markEnd(added, end, isGoneOnWith)
  const joined = takesTail ? lineOf(rest) : undefined
  if (joined) {
    dropFillers(joined)
    joined.append(end, tail)
  } else {
    const made = like(isLineEnd ? restLike : top, tail.childNodes)
    rest.after(made)
    if (isLineEnd) lineOf(made)?.prepend(end)
    else markEnd(added, end, isGoneOnWith)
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

/** Behind a rule or a table the caret needs a line, but two tables stay beside each other. */
function markEnd(blocks: readonly Element[], end: Text, isGoneOnWith: boolean) {
  const last = blocks.at(-1)
  if (!last) return
  if (isTable(last) && isTable(last.nextElementSibling)) {
    const cell = last.rows[last.rows.length - 1]?.cells
    if (isGoneOnWith) joinTables(last, last.nextElementSibling)
    const lastCell = cell?.[cell.length - 1]
    if (lastCell) return hasWords(lastCell) ? lastCell.append(end) : lastCell.prepend(end)
  }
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

/** Puts the rows of a part of a table back into the rest of it. */
function joinTables(part: Element, beside: Element | null) {
  if (!(isTable(part) && isTable(beside)) || part.rows[0]?.cells.length !== beside.rows[0]?.cells.length) return
  const rows = [...part.rows]
  if (part.nextElementSibling === beside) beside.rows[0]?.before(...rows)
  else beside.rows[beside.rows.length - 1]?.after(...rows)
  part.remove()
}

const isTable = (element: Element | null): element is HTMLTableElement => element?.tagName === 'TABLE'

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
