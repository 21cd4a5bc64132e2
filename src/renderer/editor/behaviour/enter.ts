import { BLOCK_TYPE, STORED_CLASS } from '../../../base/stored_html.ts'
import { generateId } from '../model/ids.ts'
import { hasWords } from '../model/lines.ts'
import { filler } from '../model/list_blocks.ts'
import { isTaskList } from '../model/list_fragments.ts'
import { isListElement } from '../model/lists.ts'
import { hasContent } from '../model/normalise.ts'
import type { NoteEditor } from '../types.ts'
import { deleteMarked } from './delete_marked.ts'
import type { BreakContext } from './new_block.ts'
import { applyRootAttributes, makeEnterBlock, rootBlockName } from './new_block.ts'
import { caretToStart, wrapLooseText } from './selection.ts'
import { lineBesideTable } from './table_edges.ts'

const ZERO_WIDTH_SPACE = '\u200B'
const FILLED = 'img,hr,table,video,audio,iframe,input,object'

/** The keys held with Enter; the input event that it causes no longer knows them. */
interface BreakKeys {
  readonly shiftKey?: boolean
  readonly ctrlKey?: boolean
}

/** Enter, where it makes a new block. */
export const paragraphBreakAction = { insert, fakeEventName: 'insertParagraph' } as const

export function setupEnter(editor: NoteEditor): void {
  let keys: BreakKeys = {}
  editor.on('keydown', ({ key, shiftKey, ctrlKey }) => {
    if (key !== 'Enter') return
    keys = { shiftKey, ctrlKey }
    // the core deletes what is selected first; a picked picture stays, and the new line comes behind it
    if (editor.selection.getNode().nodeName === 'IMG') editor.selection.collapse(false)
  })
  editor.on('beforeinput', (event) => {
    if (event.inputType !== paragraphBreakAction.fakeEventName || event.isDefaultPrevented()) return
    event.preventDefault()
    breakParagraph(editor, keys)
    keys = {}
  })
  editor.on('input compositionend', (event) => {
    if (!(event as InputEvent).isComposing) dropCaretSpace(editor)
  })
  editor.on('PreInit', () => {
    const run = (_ui: boolean, value?: BreakKeys) => {
      if (value?.shiftKey) editor.execCommand('InsertLineBreak')
      else breakParagraph(editor, value)
    }
    editor.addCommand('mceInsertNewLine', run)
    editor.addCommand('insertParagraph', run)
  })
}

/** Once something is written in a new item, the space that held its place for the caret goes. */
function dropCaretSpace(editor: NoteEditor) {
  const item = editor.selection.getSel()?.anchorNode?.parentElement?.closest('ol li')
  if (!item?.textContent.includes(ZERO_WIDTH_SPACE) || !hasContent(item)) return
  const text = item.ownerDocument.createTreeWalker(item, NodeFilter.SHOW_TEXT)
  while (text.nextNode()) {
    const node = text.currentNode as Text
    const at = node.data.indexOf(ZERO_WIDTH_SPACE)
    if (at >= 0) node.deleteData(at, 1)
  }
}

function breakParagraph(editor: NoteEditor, keys: BreakKeys = {}) {
  editor.undoManager.transact(() => {
    if (!editor.selection.isCollapsed()) deleteMarked(editor)
    paragraphBreakAction.insert(editor, keys)
  })
  editor.dispatch('input', new InputEvent('input', { inputType: paragraphBreakAction.fakeEventName }))
}

function insert(editor: NoteEditor, keys: BreakKeys = {}): void {
  const { dom, selection } = editor
  const beside = lineBesideTable(editor)
  if (beside) return announce(editor, beside)
  if (!keys.shiftKey) wrapLooseText(editor)
  // An item that holds words and a deeper list is two lines.
  const item = dom.getParent(selection.getStart(), 'li')
  if (item?.querySelector('ol,ul') && hasOwnText(item)) editor.execCommand('UpdateListStore')
  // A caret that stands in a list but in none of its items would cut the item out.
  const { startContainer, startOffset } = selection.getRng()
  if (isListElement(startContainer) || startContainer === editor.getBody()) {
    const inner = startContainer.childNodes[startOffset]
    if (inner?.nodeType === Node.ELEMENT_NODE) caretToStart(editor, inner as Element)
    else {
      selection.select(startContainer, true)
      selection.collapse(false)
    }
  }
  selection.normalize()
  const range = selection.getRng()
  let container: Node = range.startContainer
  let offset = range.startOffset
  let isAfterLast = false
  if (container.nodeType === Node.ELEMENT_NODE && container.hasChildNodes()) {
    isAfterLast = offset > container.childNodes.length - 1
    container = container.childNodes[Math.min(offset, container.childNodes.length - 1)] ?? container
    offset = isAfterLast && container.nodeType === Node.TEXT_NODE ? (container.nodeValue ?? '').length : 0
  }
  const root = editableRoot(editor, container)
  if (!root) return

  let block = dom.getParent(container, dom.isBlock as (node: Node) => boolean, root) as HTMLElement | null
  let outer = block?.parentElement?.closest<HTMLElement>('li,td,th,ol,ul,table,blockquote,body') ?? null
  if (!block || block === root) return
  if (leaveEmptyQuoteLine({ editor, container, block, root })) return
  if (outer?.tagName === 'LI' && !keys.ctrlKey) {
    block = outer
    outer = block.parentElement
  }
  const context: BreakContext = { editor, container, block, root }
  if (/^(LI|DT|DD)$/.test(block.tagName) && outer) {
    const ownLists = [...block.children].filter(isListElement)
    if (!ownLists.length && !hasContent(block)) return exitEmptyListItem(context, outer)
    if (ownLists.length && !hasOwnText(block)) {
      editor.execCommand('Outdent')
      return
    }
  }
  if (/^(TD|TH|CAPTION)$/.test(block.tagName) || !dom.isEditable(block.parentElement ?? block)) return

  const caret = { container, offset, isAfterLast }
  const created = block.hasAttribute('data-mce-caret')
    ? settleCaretBlock(editor, block)
    : isAtEdge(block, caret, false)
      ? insertAfter(context)
      : isAtEdge(block, caret, true)
        ? insertBefore(context)
        : split(context, range)
  announce(editor, created)
}

/** A block that Enter made gets its own id; it is an open task without a to-do, whatever it was copied from. */
function announce(editor: NoteEditor, block: HTMLElement) {
  if (block.hasAttribute('data-thing-id')) block.removeAttribute('data-thing-id')
  if (block.tagName === 'LI') block.classList.remove(STORED_CLASS.DONE)
  if (block.id) block.id = ''
  block.setAttribute('data-id', generateId())
  editor.dispatch('NewBlock', { newBlock: block })
  editor.execCommand('UpdateListStore', false, undefined, { skip_focus: true })
}

function insertAfter(context: BreakContext): HTMLElement {
  const { editor, block } = context
  const isPlain = /^(H[1-6]|PRE|FIGURE)$/.test(block.tagName)
  const created = makeEnterBlock(context, isPlain ? rootBlockName(editor) : undefined)
  block.after(created)
  if (window.deviceType === 'electron' && created.closest('ol') && !hasContent(created)) {
    const text = created.ownerDocument.createTextNode(ZERO_WIDTH_SPACE)
    const place = created.querySelector('br')
    if (place) place.replaceWith(text)
    else created.append(text)
  }
  caretToStart(editor, created)
  return created
}

function insertBefore(context: BreakContext): HTMLElement {
  const { editor, block } = context
  const created = makeEnterBlock(context)
  block.before(created)
  // A done item keeps its place and its tick; the new line stands above it.
  caretToStart(editor, block.tagName === 'HR' || created.previousElementSibling?.tagName === 'HR' ? created : block)
  return created
}

function split(context: BreakContext, range: Range): HTMLElement {
  const { editor, block } = context
  const rest = range.cloneRange()
  rest.setEndAfter(block)
  const fragment = rest.extractContents()
  const created = fragment.firstElementChild as HTMLElement
  const text = created.ownerDocument.createTreeWalker(created, NodeFilter.SHOW_TEXT)
  while (text.nextNode()) text.currentNode.nodeValue = (text.currentNode.nodeValue ?? '').replaceAll('\uFEFF', '')
  block.after(created)
  created.normalize()
  block.normalize()
  dropEmptyEdge(created)
  if (!hasContent(block)) block.replaceChildren(filler(block.ownerDocument))
  if (!hasContent(created)) {
    created.remove()
    return insertAfter(context)
  }
  applyRootAttributes(editor, created)
  caretToStart(editor, created)
  return created
}

/** Inline elements that the cut left empty at the start of the new block. */
function dropEmptyEdge(block: Element) {
  for (let node = block.firstElementChild; node && node === block.firstChild; node = block.firstElementChild) {
    if (node.textContent || /^(IMG|BR|HR|PICTURE|UL|OL|TABLE)$/.test(node.tagName) || node.querySelector(FILLED)) return
    node.remove()
  }
}

/** Enter in an empty item leaves its list, or one level of it. */
function exitEmptyListItem(context: BreakContext, list: HTMLElement) {
  const { editor, block: item } = context
  if (list === editor.getBody()) return
  const parent = list.parentElement
  const outerItem = parent?.tagName === 'LI' ? parent : undefined
  const isFirst = list.firstElementChild === item
  const isLast = list.lastElementChild === item
  const next = item.nextElementSibling
  if (!isFirst && next) {
    // the core's own command for it deletes nothing here
    item.remove()
    caretToStart(editor, next)
    return
  }
  const created = makeEnterBlock(context, outerItem ? 'li' : rootBlockName(editor))
  if (isLast && !isFirst && isTaskList(list)) created.classList.add(STORED_CLASS.TASK_ITEM)
  if (outerItem?.parentElement && isTaskList(outerItem.parentElement)) created.classList.add(STORED_CLASS.TASK_ITEM)
  if (isFirst && isLast) {
    if (outerItem) {
      outerItem.after(created)
      if (outerItem.firstElementChild === list && !hasOwnText(outerItem)) outerItem.remove()
      else list.remove()
    } else {
      list.replaceWith(created)
    }
  } else if (isFirst) {
    if (outerItem) {
      outerItem.after(created)
      created.append(' ', list)
    } else {
      list.before(created)
    }
    item.remove()
  } else {
    ;(outerItem ?? list).after(created)
    item.remove()
  }
  created.setAttribute('data-id', generateId())
  caretToStart(editor, created)
  editor.dispatch('NewBlock', { newBlock: created })
  editor.execCommand('UpdateListStore', false, undefined, { skip_focus: true })
}

/** An empty line leaves a quote level by level, and code at once. */
function leaveEmptyQuoteLine(context: BreakContext): boolean {
  const { editor, block } = context
  const type = block.getAttribute('data-mce-type')
  if ((type !== BLOCK_TYPE.QUOTE && type !== BLOCK_TYPE.CODE_LINE) || hasContent(block)) return false
  const level = Number.parseInt(block.getAttribute('data-level') ?? '0', 10) || 0
  if (type === BLOCK_TYPE.QUOTE && level > 0) {
    block.setAttribute('data-level', String(level - 1))
    ;(block as HTMLElement).style.setProperty('--quote-level', String(level - 1))
    block.setAttribute('data-mce-style', `--quote-level: ${level - 1};`)
    return true
  }
  const created = makeEnterBlock(context, rootBlockName(editor))
  block.replaceWith(created)
  created.setAttribute('data-id', generateId())
  caretToStart(editor, created)
  editor.dispatch('NewBlock', { newBlock: created })
  return true
}

/** The core's stand-in beside a block that the caret cannot enter becomes a real block. */
function settleCaretBlock(editor: NoteEditor, block: HTMLElement): HTMLElement {
  for (const name of ['data-mce-caret', 'data-mce-bogus', 'data-mce-style']) block.removeAttribute(name)
  if (!hasContent(block)) block.replaceChildren(filler(block.ownerDocument))
  applyRootAttributes(editor, block)
  caretToStart(editor, block)
  return block
}

function hasOwnText(item: Element): boolean {
  return [...item.childNodes].some((node) => !isListElement(node) && /[^\s\u200B\uFEFF]/.test(node.textContent ?? ''))
}

/** True when nothing but white space lies between the caret and the start or the end of the block. */
function isAtEdge(block: Element, caret: { container: Node; offset: number; isAfterLast: boolean }, start: boolean) {
  const { container, offset, isAfterLast } = caret
  if (container === block || container.parentNode === block) if (isAfterLast && !start) return true
  const range = block.ownerDocument.createRange()
  range.selectNodeContents(block)
  const isText = container.nodeType === Node.TEXT_NODE
  if (isText) {
    const text = container.nodeValue ?? ''
    const beside = start ? text.slice(0, offset) : text.slice(offset)
    if (beside.replace(/[\uFEFF\u200B]/g, '')) return false
    if (start) range.setEnd(container, offset)
    else range.setStart(container, offset)
  } else if (container !== block) {
    if (start) range.setEndBefore(container)
    else range.setStartBefore(container)
  }
  const fragment = range.cloneContents()
  return (
    !(start ? hasWords(fragment) : /[^ \t\r\n\uFEFF\u200B]/.test(fragment.textContent)) &&
    !fragment.querySelector(FILLED)
  )
}

function editableRoot(editor: NoteEditor, node: Node): Element | undefined {
  const body = editor.getBody()
  for (let parent: Node | null = node; parent && parent !== body; parent = parent.parentNode) {
    const editable = parent.nodeType === Node.ELEMENT_NODE ? (parent as Element).getAttribute('contenteditable') : null
    if (editable === 'true') return parent as Element
    if (editable === 'false') return undefined
  }
  return body
}
