import { escapeLine } from '../../../base/utils/string_utils.ts'
import { decodeCopiedHtml, INTERNAL_TYPE, isEncodedHtml, unmarkInternalHtml } from '../model/clipboard_html.ts'
import { keepMeaning, keepQuotations, quoteMarkedLines } from '../model/foreign_html.ts'
import { formulasToWords } from '../model/formulas.ts'
import { markdownToNote } from '../model/markdown.ts'
import { hideLiterals, isMarkdown, showLiterals } from '../model/pasted_markdown.ts'
import { hasWords } from '../model/lines.ts'
import { htmlOf } from '../../shared/html/clean_html.ts'
import { textsIn } from '../../shared/text_ranges.ts'
import { cleanPastedHtml } from '../model/pasted_html.ts'
import { quoteLinesToParagraphs } from '../model/quote_lines.ts'
import { tablesToLines } from '../model/table_lines.ts'
import { hostOf } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor, UpdateImageValue } from '../types.ts'
import { afterWord } from './composition.ts'
import { insertPictureEarly } from './images.ts'
import { insertHtml } from './insert_html.ts'
import type { PictureSources } from './pasted_pictures.ts'
import { awaitPicture } from './pending_pictures.ts'
import { adoptPictures, showSources } from './pasted_pictures.ts'

/** Old programs end lines with CR alone, others with Unicode's own line and paragraph ends. */
const LINE_END = /\r\n?|[\u0085\u2028\u2029]/g

export interface PastedContent {
  readonly html: string
  readonly pictures?: PictureSources
  /** It was copied out of a note. */
  readonly isOwn?: boolean
}

/** Text and lists come in by the clipboard's HTML, pictures by the host, which makes them files of the note. */
export function setupPasteHandling(editor: NoteEditor, profile: EditorProfile): void {
  editor.options.register('post_paste_markdown', { processor: 'boolean', default: false })
  let wantsPlainText = false
  editor.on('keydown', (event) => {
    const isPaste = (event.ctrlKey || event.metaKey) && event.key.toLowerCase() === 'v'
    if (isPaste && !event.isDefaultPrevented()) wantsPlainText = event.shiftKey
  })
  editor.on('paste', (event) => {
    const data = event.clipboardData
    if (event.isDefaultPrevented() || !data) return
    const isPlain = wantsPlainText || editor.queryCommandState('mceTogglePlainTextPaste')
    wantsPlainText = false
    const html = data.getData('text/html')
    const text = data.getData('text/plain')
    event.preventDefault()
    const own = window.deviceType === 'electron' ? data.getData(INTERNAL_TYPE) : ''
    const isPicture = ((!html || !text) && data.types.includes('Files')) || isPictureHtml(html, text)
    // A picture out of a note brings its name, by which its file is found.
    if (isPicture && !own) {
      const file = [...data.files].find(({ type }) => type.startsWith('image/'))
      return afterWord(editor, () => awaitPicture(pastePicture(editor, profile, file)))
    }
    afterWord(editor, () => {
      if (isPlain) insertText(editor, text || plainTextOf(html))
      else if (own || html) insertPasted(editor, readPastedHtml(editor, profile, own || html, own !== ''))
      else if (text) {
        const marked = editor.options.get('post_paste_markdown') ? readMarkdown(editor, text) : undefined
        if (marked) insert(editor, marked)
        else insertText(editor, text)
      }
    })
  })
}

/** What may be inserted of the clipboard's HTML. */
export function readPastedHtml(
  editor: NoteEditor,
  profile: EditorProfile,
  copied: string,
  isOwn: boolean,
  { keepsPictures = false } = {},
): PastedContent {
  const html = isEncodedHtml(copied) ? decodeCopiedHtml(copied) : unmarkInternalHtml(copied)
  const content = cleanPastedHtml(isOwn ? html : formulasToWords(html), isOwn)
  if (profile.kind === 'pageText') keepPageText(content)
  if (isOwn) {
    const pictures = adoptPictures(editor, profile, content)
    return { html: htmlOf(content), pictures, isOwn }
  }
  if (!keepsPictures) for (const image of content.querySelectorAll('img')) image.remove()
  // What another program kept of a copy out of a note is still the note's own form.
  if (isEncodedHtml(copied)) return { html: htmlOf(content), isOwn: true }
  keepMeaning(content)
  if (profile.kind === 'rich') keepQuotations(content)
  return { html: quoteLinesToParagraphs(htmlOf(content)) }
}

/** Page text has neither tables nor links; what it cannot store must not be shown first. */
function keepPageText(content: DocumentFragment) {
  for (const link of content.querySelectorAll('a')) link.replaceWith(...link.childNodes)
  tablesToLines(content)
}

export function insertPasted(editor: NoteEditor, { html, pictures, isOwn }: PastedContent): void {
  insert(editor, html, isOwn)
  if (pictures) showSources(editor, pictures)
}

/** The first line goes on with the words before it, each other one gets a paragraph, or an item in a list. */
export function insertText(editor: NoteEditor, text: string): void {
  const lines = text.replace(LINE_END, '\n').replace(/\n$/, '').split('\n').map(escapeLine)
  insert(editor, lines.map((line) => `<p>${line || '<br>'}</p>`).join(''))
}

function insert(editor: NoteEditor, html: string, isOwn?: boolean) {
  if (!html) return
  editor.undoManager.transact(() => {
    // The core lays the cells of a table over those at the caret.
    const isCells = editor.dom.getParent(editor.selection.getStart(), 'td,th') && isOneTable(html)
    if (isCells) editor.execCommand('mceInsertClipboardContent', false, { html, internal: true })
    else insertHtml(editor, html, isOwn)
    editor.execCommand('UpdateListStore', false, undefined, { skip_focus: true })
  })
  editor.dispatch('input', new InputEvent('input', { inputType: 'insertFromPaste' }))
  const headings = editor.plugins['jmqheading'] as { updateAllHeadTag?(): void } | undefined
  editor.undoManager.amend(() => headings?.updateAllHeadTag?.())
}

function isOneTable(html: string): boolean {
  if (!/^\s*<table\b.*<\/table>\s*$/is.test(html)) return false
  const { children } = new DOMParser().parseFromString(html, 'text/html').body
  return children.length === 1
}

/**
 * The HTML of a text that is marked up, as the assistant's answers are. Nothing for a piece of a sentence, for program
 * code, and where words would get lost on the way.
 */
function readMarkdown(editor: NoteEditor, text: string): string | undefined {
  if (!isMarkdown(text)) return undefined
  const line = editor.dom.getParent(editor.selection.getStart(), 'p,li,h1,h2,h3')
  if (!text.trim().includes('\n') && line && hasWords(line)) return undefined
  const written = hideLiterals(text, true)
  const content = cleanPastedHtml(markdownToNote(written), false)
  for (const image of content.querySelectorAll('img')) image.remove()
  // blank lines only part the blocks, which have their own distance here
  for (const line of content.querySelectorAll('p:not([data-mce-type])'))
    if (line.parentNode === content && !hasWords(line)) line.remove()
  const letters = (of: string) => of.replace(/\P{L}/gu, '').length
  const addressesAside = written.replace(/(?<!!\[[^\]]*)\]\([^)]*\)|^\s*[-*] \[x\]/gim, '')
  if (letters(content.textContent) < letters(addressesAside)) return undefined
  for (const text of textsIn(content)) text.data = text.data.replace(/ (?= )/g, '\u00A0')
  keepMeaning(content)
  quoteMarkedLines(content)
  return showLiterals(htmlOf(content))
}

/** A picture copied in a browser comes as HTML with nothing but it; the host finds the picture itself. */
function isPictureHtml(html: string, text: string): boolean {
  if (!html || text.trim() || isEncodedHtml(html) || !/<img\b/i.test(html)) return false
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  return body.querySelectorAll('img').length === 1 && !body.textContent.trim()
}

function plainTextOf(html: string): string {
  return new DOMParser().parseFromString(html, 'text/html').body.textContent
}

async function pastePicture(editor: NoteEditor, profile: EditorProfile, file: File | undefined): Promise<void> {
  const { isWanted, finish } = insertPictureEarly(editor, profile, file?.size ? file : undefined)
  let picture: UpdateImageValue | undefined
  try {
    const dataUrl = file?.size ? await readAsDataUrl(file) : ''
    const stored = isWanted() ? await hostOf(profile).addImageFromPaste?.(dataUrl) : undefined
    if (!stored?.imagePath || !isWanted()) return
    const { objectName, imagePath: src, width = 0, height = 0 } = stored
    picture = { objectName, src, ...(profile.kind === 'pageText' && { width, height }) }
  } catch (error) {
    console.error('[editor] a pasted picture was not stored', error)
  } finally {
    finish(picture)
  }
}

function readAsDataUrl(file: File): Promise<string> {
  return new Promise((done, fail) => {
    const reader = new FileReader()
    reader.onload = () => done(typeof reader.result === 'string' ? reader.result : '')
    reader.onerror = () => fail(reader.error ?? new Error('the picture cannot be read'))
    reader.readAsDataURL(file)
  })
}
