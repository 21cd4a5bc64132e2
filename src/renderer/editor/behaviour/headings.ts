import {
  addNumberMark,
  headingToOrderedItem,
  headingToParagraph,
  isHeading,
  isNumberedHeading,
  itemToHeading,
  splitAroundImages,
} from '../model/headings.ts'
import { clearLineMarks, takeWords } from '../model/lines.ts'
import { contentList, isListElement, listDepth } from '../model/lists.ts'
import { renumberOrderedLists } from '../model/numbering.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { padEmptyBlock, selectedBlocks, wrapLooseText } from './selection.ts'

/** What the heading plug-in offers, when it is loaded. */
interface HeadingPlugin {
  createNum?(editor: NoteEditor): string
  updateAllHeadTag?(): void
}

const LINK_COMMANDS = new Set(['mcelink', 'mceinsertlink', 'createlink'])

/** Headings hold no links: saved with one, a heading would come back in pieces. */
export function keepLinksOutOfHeadings(editor: NoteEditor): void {
  editor.on('BeforeExecCommand', (event) => {
    if (LINK_COMMANDS.has(event.command.toLowerCase()) && editor.dom.getParent(editor.selection.getStart(), 'h1,h2,h3'))
      event.preventDefault()
  })
  // A deletion can join a line with a link to a heading.
  editor.on('input', () => {
    const heading = editor.dom.getParent(editor.selection.getStart(), 'h1,h2,h3')
    if (heading?.querySelector('a')) editor.undoManager.amend(() => dropLinks(heading))
  })
}

function dropLinks(heading: Element) {
  for (const link of heading.querySelectorAll('a')) link.replaceWith(...link.childNodes)
}

/** Makes headings of the selected blocks, or paragraphs, with lists and numbers following. */
export function formatHeading(editor: NoteEditor, value: unknown, profile: EditorProfile): void {
  const level = typeof value === 'string' ? value.toLowerCase() : 'p'
  const plugin = editor.plugins['jmqheading'] as HeadingPlugin | undefined
  editor.undoManager.transact(() => {
    wrapLooseText(editor)
    // A heading cannot stand in the middle of a list that holds deeper ones.
    if (selectedBlocks(editor).some((block) => block.querySelector('li :is(ol, ul)')))
      editor.execCommand('UpdateListStore')
    const bookmark = editor.selection.getBookmark()
    const results = isHeadingLevel(level) ? toHeadings(editor, level, plugin, profile) : toPlain(editor, level)
    results.forEach(padEmptyBlock)
    editor.selection.moveToBookmark(bookmark)
    const isLost = !editor.getBody().contains(editor.selection.getRng().startContainer)
    if (isLost) selectAcross(editor, results)
    editor.nodeChanged()
  })
  if (plugin?.updateAllHeadTag) editor.undoManager.amend(() => plugin.updateAllHeadTag?.())
}

/** For menus: the same format a second time would lead back to a paragraph, which they do not promise. */
export function setBlockFormat(editor: NoteEditor, name: string): void {
  if (!hasBlockFormat(editor, name)) return void editor.execCommand('FormatBlockH', false, name)
  // as after a command
  editor.focus()
  editor.nodeChanged()
}

/** Whether all selected lines are paragraphs, or headings of this level. */
function hasBlockFormat(editor: NoteEditor, name: string): boolean {
  const lines = selectedBlocks(editor).filter((block) => /^(?:P|H[1-6]|[OU]L)$/.test(block.tagName))
  return lines.length > 0 && lines.every((line) => line.tagName.toLowerCase() === name)
}

function isHeadingLevel(level: string) {
  return /^h[1-6]$/.test(level)
}

function toPlain(editor: NoteEditor, format: string): Element[] {
  const blocks = selectedBlocks(editor)
  if (blocks.some(isListElement)) editor.execCommand('RemoveList')
  const results: Element[] = []
  for (const block of selectedBlocks(editor)) {
    clearLineMarks(block)
    results.push(isHeading(block) && format === 'p' ? headingToParagraph(block) : block)
  }
  if (format !== 'p') editor.formatter.toggle(format)
  return results
}

function toHeadings(editor: NoteEditor, level: string, plugin: HeadingPlugin | undefined, profile: EditorProfile) {
  const results: Element[] = []
  const number = () => (profile.numbersHeadings ? plugin?.createNum?.(editor) : undefined)
  let needsNumbering = false
  // a second call with the same level leads back, as the core's own formats do
  const isOff = hasBlockFormat(editor, level)
  const items = new Set(selectedItems(editor))
  for (const block of selectedBlocks(editor)) {
    if (!isListElement(block)) continue
    if (listDepth(block) > 1) {
      results.push(deepBlockToHeading(block, level, number()))
      needsNumbering = true
      continue
    }
    for (const item of block.querySelectorAll(':scope > li')) {
      if (!items.has(item)) continue
      const made = itemToHeading(item, level, number())
      if (made.heading) results.push(made.heading)
      needsNumbering ||= made.needsOrderedListRecalc
    }
  }
  const blocks = selectedBlocks(editor).filter((block) => !results.includes(block) && !isListElement(block))
  for (const block of blocks) {
    clearLineMarks(block)
    if (isOff && isNumberedHeading(block)) {
      results.push(headingToOrderedItem(block))
      needsNumbering = true
    } else if (block.querySelector('img')) {
      const headings = /^(P|H[1-6])$/.test(block.tagName) ? splitAroundImages(block, level) : []
      for (const heading of headings) {
        editor.formatter.remove('removeformat', {}, heading)
        continueNumbers(heading, plugin)
      }
      results.push(...headings)
    } else if (/^(P|H[1-6]|PRE|ADDRESS)$/.test(block.tagName)) {
      results.push(editor.dom.rename(block, isOff ? 'p' : level))
    }
  }
  results.forEach(dropLinks)
  // the headings of a page have no look of their own, such as the indentation that the line had
  if (profile.kind === 'pageText') for (const result of results) editor.dom.setAttrib(result, 'style', null)
  if (needsNumbering) renumberOrderedLists(editor.getBody(), profile.kind === 'pageText')
  return results
}

function deepBlockToHeading(block: Element, level: string, number: string | undefined): Element {
  const content = contentList(block)
  const heading = block.ownerDocument.createElement(level)
  const item = content.firstElementChild
  if (item?.hasAttribute('data-id')) heading.setAttribute('data-id', item.getAttribute('data-id') ?? '')
  if (item) heading.append(...takeWords(item))
  if (content.tagName === 'OL' && number !== undefined) addNumberMark(heading, number)
  block.replaceWith(heading)
  return heading
}

/** A heading behind a numbered one is numbered too; the plug-in then writes the real number. */
function continueNumbers(heading: Element, plugin: HeadingPlugin | undefined) {
  if (!plugin) return
  let before = heading.previousElementSibling
  while (before && !/^H[123]$/.test(before.tagName)) before = before.previousElementSibling
  if (before?.firstElementChild?.tagName === 'SAMP') addNumberMark(heading, '1.')
}

function selectedItems(editor: NoteEditor): Element[] {
  const range = editor.selection.getRng()
  if (range.collapsed) {
    const item = editor.dom.getParent(range.startContainer, 'li')
    return item ? [item] : []
  }
  return [...editor.getBody().querySelectorAll('li')].filter((item) => range.intersectsNode(item))
}

function selectAcross(editor: NoteEditor, results: readonly Element[]) {
  const left = results.filter((element) => element.isConnected)
  const first = left[0]
  const last = left.at(-1)
  if (!first || !last) return
  const range = editor.dom.createRng()
  range.setStart(first, 0)
  range.setEnd(last, last.childNodes.length)
  editor.selection.setRng(range)
}
