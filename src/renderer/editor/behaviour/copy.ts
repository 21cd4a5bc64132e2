import type { OrderedItemInfo } from '../model/flatten.ts'
import { encodeCopiedHtml, htmlToPlainText, INTERNAL_TYPE, markInternalHtml } from '../model/clipboard_html.ts'
import { listFragmentWrappers } from '../model/list_fragments.ts'
import { isListElement, listStartNumber } from '../model/lists.ts'
import type { NoteEditor } from '../types.ts'

export interface CopyPayload {
  readonly html: string
  readonly text: string
}

const IS_WINDOWS = /windows/i.test(navigator.userAgent)

/** Copies lists as lists for the editor and as numbered lines for every other program. */
export function setupCopy(editor: NoteEditor): void {
  editor.options.register('fix_copy', { processor: 'number', default: 50000 })
  editor.on('copy cut', (event) => {
    if (event.isDefaultPrevented() || !event.clipboardData || editor.selection.isCollapsed()) return
    const { html, text } = buildCopyPayload(editor)
    event.preventDefault()
    event.stopImmediatePropagation()
    event.clipboardData.clearData()
    event.clipboardData.setData('text/html', html)
    event.clipboardData.setData(INTERNAL_TYPE, html)
    event.clipboardData.setData('text/plain', text)
    if (event.type === 'cut' && editor.getBody().isContentEditable) editor.execCommand('Delete')
  })
}

export function buildCopyPayload(editor: NoteEditor, isPlain = false): CopyPayload {
  const text = editor.selection.getContent({ format: 'text' }).replaceAll('\uFEFF', '')
  let html = selectionHtml(editor).replace(/ data-thing-id="[^"]*"/g, '')
  if (IS_WINDOWS) html = html.replaceAll(' src="file://', ' src="')
  const longest: number = editor.options.get('fix_copy')
  if (isPlain || !text || text.length >= longest) return { html: markInternalHtml(html), text }
  const encoded = encodeCopiedHtml(html, orderedItemInfo(editor))
  return { html: encoded, text: htmlToPlainText(encoded) }
}

/** The selection with the marks of words around it, and as a list item when it holds one whole. */
function selectionHtml(editor: NoteEditor): string {
  const range = editor.selection.getRng()
  const inline = editor.schema.getTextInlineElements()
  const ancestors: Node[] = []
  for (let node: Node | null = range.commonAncestorContainer; node && node !== editor.getBody(); node = node.parentNode)
    ancestors.push(node)
  let content: Node = range.cloneContents()
  const wrap = (element: Element) => {
    element.append(content)
    content = element
  }
  for (const node of ancestors) if (inline[node.nodeName]) wrap(node.cloneNode(false) as Element)
  const list = ancestors[0]
  if (isListElement(list)) wrap(list.cloneNode(false) as Element)
  else for (const wrapper of listFragmentWrappers(ancestors, range)) wrap(wrapper)
  const holder = editor.dom.create('div')
  holder.append(content)
  const html = editor.serializer.serialize(holder, { getInner: true, selection: true })
  return String(html).replaceAll('\uFEFF', '')
}

function orderedItemInfo(editor: NoteEditor): OrderedItemInfo | undefined {
  const item = editor.dom.getParent(editor.selection.getStart(true), 'li')
  const list = item?.parentElement
  if (!item || list?.tagName !== 'OL') return undefined
  const items = [...list.children].filter((child) => child.tagName === 'LI')
  const position = items.indexOf(item)
  const startNumber = listStartNumber(list)
  return { position, totalCount: items.length, startNumber, actualNumber: startNumber + position }
}
