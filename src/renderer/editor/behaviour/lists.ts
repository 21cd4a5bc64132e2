import { STORED_CLASS } from '../../../base/stored_html.ts'
import type { ListKind } from '../model/list_blocks.ts'
import {
  blockItem,
  blockToParagraph,
  kindOfList,
  paragraphToBlock,
  setBlockKind,
  shiftBlock,
  splitListBlocks,
} from '../model/list_blocks.ts'
import { isListElement } from '../model/lists.ts'
import { renumberOrderedLists } from '../model/numbering.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { blockContainer, keepSelection, padEmptyBlock, selectedBlocks, wrapLooseText } from './selection.ts'

const LIST_COMMANDS: Readonly<Record<string, ListKind>> = {
  InsertOrderedList: 'ordered',
  InsertUnorderedList: 'bullet',
  inserttask: 'task',
}

/** Lists as blocks: making and leaving them, their depth, their numbers, and the ticks of tasks. */
export function setupLists(editor: NoteEditor, profile: EditorProfile): void {
  const update = () => updateLists(editor, profile)
  editor.on('PreInit', () => {
    for (const [command, kind] of Object.entries(LIST_COMMANDS)) {
      editor.addCommand(command, () => toggleList(editor, kind, update))
      editor.addQueryStateHandler(command, () => {
        const list = editor.dom.getParent(editor.selection.getStart(), 'ol,ul')
        return list !== null && kindOfList(list) === kind
      })
    }
    // the headings of a page have no place for it
    const indented = profile.kind === 'rich' ? /^(P|H[1-6])$/ : /^P$/
    editor.addCommand('Indent', () => shiftSelection(editor, 1, { indented, update }))
    editor.addCommand('Outdent', () => shiftSelection(editor, -1, { indented, update }))
    editor.addCommand('RemoveList', () => removeLists(editor, update))
    editor.addCommand('UpdateListStore', update)
  })
  followStructure(editor, update)
  editor.on('keydown', (event) => onKey(editor, event, update))
  setupTicks(editor)
}

/** One block for each line, numbered throughout. */
function updateLists(editor: NoteEditor, profile: EditorProfile): void {
  const containers = new Set([editor.getBody(), blockContainer(editor)])
  keepRange(editor, () => {
    for (const container of containers) {
      splitListBlocks(container)
      renumberOrderedLists(container, profile.kind === 'pageText')
    }
  })
}

/** Lines that move to a list of their own would lose the selection. */
function keepRange(editor: NoteEditor, change: () => void): void {
  const { startContainer, startOffset, endContainer, endOffset } = editor.selection.getRng()
  change()
  const now = editor.selection.getRng()
  if (now.startContainer === startContainer && now.startOffset === startOffset && now.endContainer === endContainer)
    return
  const isThere = (node: Node, offset: number) =>
    node.isConnected && offset <= (node.nodeValue ?? node.childNodes).length
  if (!isThere(startContainer, startOffset) || !isThere(endContainer, endOffset)) return
  const back = editor.dom.createRng()
  back.setStart(startContainer, startOffset)
  back.setEnd(endContainer, endOffset)
  editor.selection.setRng(back)
}

function toggleList(editor: NoteEditor, kind: ListKind, update: () => void) {
  wrapLooseText(editor)
  keepSelection(editor, () => {
    const blocks = selectedLines(editor)
    const lists = blocks.filter(isListElement)
    const isOff = lists.length === blocks.length && lists.every((list) => kindOfList(list) === kind)
    for (const block of blocks) {
      if (isOff) padEmptyBlock(blockToParagraph(block))
      else if (isListElement(block)) setBlockKind(block, kind)
      else if (canBeListed(block)) paragraphToBlock(block, kind)
    }
  })
  update()
  editor.nodeChanged()
}

function removeLists(editor: NoteEditor, update: () => void) {
  keepSelection(editor, () => {
    for (const block of selectedLines(editor)) if (isListElement(block)) padEmptyBlock(blockToParagraph(block))
  })
  update()
}

function shiftSelection(
  editor: NoteEditor,
  by: 1 | -1,
  { indented, update }: { indented: RegExp; update: () => void },
) {
  wrapLooseText(editor)
  keepSelection(editor, () => {
    for (const block of selectedLines(editor)) {
      if (isListElement(block)) padEmptyBlock(shiftBlock(block, by))
      else if (indented.test(block.tagName)) shiftParagraph(editor, block as HTMLElement, by)
    }
  })
  update()
  editor.nodeChanged()
}

function shiftParagraph(editor: NoteEditor, block: HTMLElement, by: 1 | -1) {
  const step = Number.parseInt(editor.options.get('indentation'), 10) || 40
  const padding = Math.max(0, (Number.parseInt(block.style.paddingLeft, 10) || 0) + by * step)
  editor.dom.setStyle(block, 'padding-left', padding ? `${padding}px` : '')
}

/** The selected blocks, after every line of the lists among them has become a block. */
function selectedLines(editor: NoteEditor): Element[] {
  const container = blockContainer(editor)
  if (selectedBlocks(editor, container).some(isListElement)) keepRange(editor, () => splitListBlocks(container))
  return selectedBlocks(editor, container)
}

function canBeListed(block: Element): boolean {
  return /^(P|H[1-6])$/.test(block.tagName) && !block.querySelector('img,hr,table')
}

function onKey(editor: NoteEditor, event: KeyboardEvent & { isDefaultPrevented(): boolean }, update: () => void) {
  if (event.isDefaultPrevented() || event.ctrlKey || event.altKey || event.metaKey) return
  if (event.key === 'Tab') {
    // In a table the key leads to the next cell.
    if (editor.dom.getParent(editor.selection.getStart(), 'td,th,li')?.matches('td,th')) return
    event.preventDefault()
    editor.execCommand(event.shiftKey ? 'Outdent' : 'Indent')
  } else if (event.key === 'Backspace' && !editor.disableModule.deleteBackspaceEvent) {
    const block = listAtCaretStart(editor)
    if (!block) return
    event.preventDefault()
    editor.undoManager.transact(() => {
      keepSelection(editor, () => padEmptyBlock(shiftBlock(block, -1)))
      update()
    })
    editor.dispatch('input', new InputEvent('input', { inputType: 'deleteContentBackward' }))
  }
}

/** The list block whose line begins at the caret. */
function listAtCaretStart(editor: NoteEditor): Element | undefined {
  const range = editor.selection.getRng()
  const item = editor.dom.getParent(range.startContainer, 'li')
  if (!range.collapsed || !item) return undefined
  const before = range.cloneRange()
  before.setStart(item, 0)
  if (before.toString().replace(/[\u200B\uFEFF]/g, '') || before.cloneContents().querySelector('img')) return undefined
  const block = selectedLines(editor)[0]
  return block && isListElement(block) && blockItem(block)?.contains(item) ? block : undefined
}

/** Numbers follow when typing or deleting adds or removes blocks, without looking at the note for each letter. */
function followStructure(editor: NoteEditor, update: () => void) {
  editor.on('init', () => {
    let hasChanged = false
    const observer = new MutationObserver((records) => (hasChanged ||= records.some(isStructural)))
    observer.observe(editor.getBody(), { childList: true, subtree: true })
    editor.on('input', ({ isComposing, inputType }) => {
      if (isComposing) return
      hasChanged ||= observer.takeRecords().some(isStructural)
      // Enter and commands have numbered the lists themselves.
      if (hasChanged && inputType !== 'insertParagraph') editor.undoManager.amend(update)
      observer.takeRecords()
      hasChanged = false
    })
    editor.on('SetContent ExecCommand Undo Redo', (event) => {
      hasChanged ||= observer.takeRecords().some(isStructural)
      const isDeletion = /^(?:forward)?delete$/i.test((event as { command?: string }).command ?? '')
      if (hasChanged && isDeletion) editor.undoManager.amend(update)
      observer.takeRecords()
      hasChanged = false
    })
    editor.on('remove', () => observer.disconnect())
  })
}

/** A block of the note, or an item anywhere, came or went. */
function isStructural({ target, addedNodes, removedNodes }: MutationRecord): boolean {
  if (!/^(?:BODY|OL|UL)$/.test(target.nodeName) && ![...removedNodes].some(isListElement)) return false
  return [...addedNodes, ...removedNodes].some((node) => !(node as Element).hasAttribute?.('data-mce-bogus'))
}

function setupTicks(editor: NoteEditor) {
  const boxAt = ({ target, clientX }: MouseEvent) => {
    const item = target as HTMLElement
    const isBox =
      item.classList?.contains(STORED_CLASS.TASK_ITEM) &&
      item.tagName === 'LI' &&
      clientX < item.getBoundingClientRect().left
    return isBox && editor.getBody().isContentEditable && !editor.disableModule.taskEvent ? item : undefined
  }
  editor.on('mousedown', (event) => {
    const item = boxAt(event)
    if (!item) return
    event.preventDefault()
    if (editor.hasFocus()) return
    // Ctrl+Z is to reach the note, and not to show another place in it
    editor.getBody().focus({ preventScroll: true })
    editor.selection.setCursorLocation(item, 0)
  })
  editor.on('click', (event) => {
    const item = boxAt(event)
    if (!item) return
    editor.undoManager.transact(() => item.classList.toggle(STORED_CLASS.DONE))
    editor.dispatch('TaskToggled', { item })
    editor.nodeChanged()
  })
}
