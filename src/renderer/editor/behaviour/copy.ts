import { withoutCaretSpaces } from '../../../base/stored_html.ts'
import type { OrderedItemInfo } from '../model/flatten.ts'
import { encodeCopiedHtml, htmlToPlainText, INTERNAL_TYPE, markInternalHtml } from '../model/clipboard_html.ts'
import { listFragmentWrappers } from '../model/list_fragments.ts'
import { isListElement, listStartNumber } from '../model/lists.ts'
import { markPartialLines } from '../model/partial_lines.ts'
import { hostOf } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { deleteMarked } from './delete_marked.ts'
import { withoutHiddenPictures } from './local_pictures.ts'
import { markedCells, markedRange, markWhole } from './marked.ts'
import { PENDING_PICTURE } from './pending_pictures.ts'

interface CopyPayload {
  readonly html: string
  readonly text: string
}

const IS_WINDOWS = /windows/i.test(navigator.userAgent)
const IS_MAC = /mac/i.test(navigator.userAgent)
const PICTURE_MS = 100
/** Programs of Windows and Linux swallow a paragraph without content. */
const EMPTY_LINE = /\n(?=<p\b[^>]*><\/p ?>)/g

/** Copies lists as lists for the editor and as numbered lines for every other program. */
export function setupCopy(editor: NoteEditor, profile: EditorProfile): void {
  editor.options.register('fix_copy', { processor: 'number', default: 50000 })
  editor.on('copy cut', (event) => {
    if (
      event.isDefaultPrevented() ||
      !event.clipboardData ||
      (editor.selection.isCollapsed() && !markedCells(editor).length)
    )
      return
    markWhole(editor)
    const { html, text } = buildCopyPayload(editor, false, { event, profile })
    event.preventDefault()
    event.stopImmediatePropagation()
    if (!html && !text) return
    event.clipboardData.clearData()
    event.clipboardData.setData('text/html', withoutCaretSpaces(html))
    event.clipboardData.setData(INTERNAL_TYPE, html)
    event.clipboardData.setData('text/plain', text)
    if (event.type !== 'cut' || !editor.getBody().isContentEditable) return
    deleteMarked(editor)
    editor.dispatch('input', new InputEvent('input', { inputType: 'deleteByCut' }))
  })
}

/** Nothing at all, when the host puts the copied picture onto the clipboard as a file. */
export function buildCopyPayload(
  editor: NoteEditor,
  isPlain = false,
  copy?: { event: ClipboardEvent; profile: EditorProfile },
): CopyPayload {
  const words =
    markedCells(editor)
      .map((cell) => cell.textContent)
      .join('') || editor.selection.getRng().toString()
  const { length } = words.replaceAll('\uFEFF', '')
  let html = withoutHiddenPictures(editor, selectionHtml(editor)).replace(/ data-thing-id="[^"]*"/g, '')
  if (IS_WINDOWS) html = html.replaceAll(' src="file://', ' src="')
  const picture = IS_MAC && copy && window.deviceType === 'electron' ? localPicture(html, length) : undefined
  if (picture && copy) {
    copy.event.preventDefault()
    setTimeout(() => hostOf(copy.profile).writeClipboardImage?.(picture), PICTURE_MS)
    return { html: '', text: '' }
  }
  const longest: number = editor.options.get('fix_copy')
  if (isPlain || !length || length >= longest) {
    // The core lays the whole selection out for its text, which a copy of everyday length does not wait for.
    const text = editor.selection.getContent({ format: 'text' }).replace(/[\u200B\uFEFF]/g, '')
    return { html: markInternalHtml(html), text }
  }
  const encoded = withShownSizes(editor, encodeCopiedHtml(html, orderedItemInfo(editor)))
  const plain = htmlToPlainText(encoded)
  return { html: IS_MAC ? encoded : encoded.replace(EMPTY_LINE, '&zwnj;$&'), text: plain }
}

/** A note fits a large picture to its lines; other programs would show it beyond the edge of their page. */
function withShownSizes(editor: NoteEditor, html: string): string {
  return html.replace(/<img\b(?![^>]*\swidth=)[^>]*\sdata-mce-jmq-id="([^"]*)"/gi, (tag, name: string) => {
    const image = editor.getBody().querySelector<HTMLElement>(`img[data-mce-jmq-id="${CSS.escape(name)}"]`)
    return image?.offsetWidth ? `${tag} width="${image.offsetWidth}" height="${image.offsetHeight}"` : tag
  })
}

/** The address of the only thing copied, when it is a picture on the disk. */
function localPicture(html: string, length: number): string | undefined {
  if (length || !/<img\b/i.test(html)) return undefined
  const images = new DOMParser().parseFromString(html, 'text/html').querySelectorAll('img')
  const source = images.length === 1 ? images[0]?.getAttribute('src')?.trim() : undefined
  return source && !/^https?:\/\//i.test(source) ? source : undefined
}

/** The selection with the marks of words around it, and as a list item when it holds one whole. */
export function selectionHtml(editor: NoteEditor): string {
  const range = markedRange(editor)
  const spanned = spannedHtml(editor, range)
  if (spanned !== undefined) return spanned
  const inline = editor.schema.getTextInlineElements()
  const ancestors: Node[] = []
  for (let node: Node | null = range.commonAncestorContainer; node && node !== editor.getBody(); node = node.parentNode)
    ancestors.push(node)
  const table = tableOf(markedCells(editor))
  const words = range.cloneContents()
  if (!table) markPartialLines(range, words.firstElementChild, words.lastElementChild)
  let content: Node = table ?? words
  const wrap = (element: Element) => {
    element.append(content)
    content = element
  }
  const around = (pattern: RegExp) => {
    for (const node of ancestors) {
      if (!pattern.test(node.nodeName)) break
      wrap(node.cloneNode(false) as Element)
    }
  }
  if (!table) {
    for (const node of ancestors)
      if (inline[node.nodeName] || node.nodeName === 'A') wrap(node.cloneNode(false) as Element)
    const heading = ancestors.find((node) => /^H[1-3]$/.test(node.nodeName))
    if (isListElement(ancestors[0])) wrap(ancestors[0].cloneNode(false) as Element)
    else if (heading && heading.textContent?.trim() === range.toString().trim())
      wrap(heading.cloneNode(false) as Element)
    else if (/^(?:TR|TBODY|TABLE)$/.test(ancestors[0]?.nodeName ?? '')) around(/^(?:TR|TBODY|TABLE)$/)
    else for (const wrapper of listFragmentWrappers(ancestors, range)) wrap(wrapper)
  }
  return serialise(editor, content)
}

/** A selection over many blocks: only the first and the last, of which it may hold a part, are written out anew. */
function spannedHtml(editor: NoteEditor, range: Range): string | undefined {
  const body = editor.getBody()
  if (range.commonAncestorContainer !== body || !editor.savedBlocks || body.querySelector(PENDING_PICTURE))
    return undefined
  const blocks = [...body.childNodes]
  const from =
    range.startContainer === body ? range.startOffset : blocks.findIndex((one) => one.contains(range.startContainer))
  const to =
    range.endContainer === body ? range.endOffset - 1 : blocks.findIndex((one) => one.contains(range.endContainer))
  const between = blocks.slice(from + 1, Math.max(0, to))
  if (!between.length) return undefined
  const [head, tail] = [range.cloneRange(), range.cloneRange()]
  head.setEnd(body, from + 1)
  tail.setStart(body, to)
  const [first, last] = [head.cloneContents(), tail.cloneContents()]
  markPartialLines(range, first.firstElementChild, last.lastElementChild)
  const parts = [serialise(editor, first), ...editor.savedBlocks(between), serialise(editor, last)]
  return parts.filter(Boolean).join('\n')
}

function serialise(editor: NoteEditor, content: Node): string {
  const holder = editor.dom.create('div')
  holder.append(content)
  // the core would put coloured words, code and pictures into lines of their own
  const isWords = [...holder.children].every(({ localName }) => editor.schema.isValidChild('p', localName))
  const context = isWords ? { context: 'p' } : {}
  const html = editor.serializer.serialize(holder, { getInner: true, selection: true, ...context })
  return String(html).replaceAll('\uFEFF', '')
}

function tableOf(cells: readonly Element[]): Element | undefined {
  const table = cells[0]?.closest('table')?.cloneNode(false) as HTMLTableElement | undefined
  for (const row of Map.groupBy(cells, (cell) => cell.parentElement).values())
    table?.insertRow().append(...row.map((cell) => cell.cloneNode(true)))
  return table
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
