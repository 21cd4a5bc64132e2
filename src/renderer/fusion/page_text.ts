import type { MarkdownConverterOptions } from '../../note_format/markdown/options.ts'
import { MarkdownBlockType } from '../../note_format/markdown/tokens.ts'
import { PageTextConverter } from '../../note_format/page_text/page_text_converter.ts'
import { PAGE_LOAD_OPTIONS } from '../../note_format/page_text/page_text_options.ts'
import { FusionNoteUtils } from './fusion_note_utils.ts'

const PLACEHOLDER = /<([a-z][a-z0-9]*)\s+data-rep-id="([^"]*)"[^>\n]*>(.*?)<\/\1>/gi

/** The content of a `page.bin` as HTML. */
export function pageTextToHtml(text: string): string {
  const converter = new PageTextConverter(PAGE_LOAD_OPTIONS)
  converter.parse(text.replace(/^\uFEFF/, ''))
  const blocks = converter.renderBlocks()
  // what was edited here ends with a line end, behind which no line was written
  const isEnded = blocks.length > 1 && /[^\n]\n$/.test(text)
  return FusionNoteUtils.replaceSpace((isEnded ? blocks.slice(0, -1) : blocks).join(''))
}

/** The editor's HTML as page text, without the header. */
export function htmlToPageText(html: string, options: MarkdownConverterOptions): string {
  // a rule on the first line cannot be taken for the header, which comes before it
  const converter = new PageTextConverter({ ...options, eableFront: false })
  // a table's row is one line
  const lines = html.replace(/<table[\s>].*?<\/table>/gis, (table) => table.replace(/[\r\n]+/g, ''))
  const formatted = converter.formatHtml(lines.replace(PLACEHOLDER, '<$1>$3{{$2}}</$1>'))
  const markup = `<!DOCTYPE html><body><div>${FusionNoteUtils.replaceEmptyTagContent(formatted)}</div>`
  const { body } = new DOMParser().parseFromString(markup, 'text/html')
  const root = body.firstElementChild ?? body
  for (const image of root.querySelectorAll('img')) {
    describePicture(image)
    giveOwnLine(image)
  }
  return converter.seiralize(root)
}

/** A picture that was put in here gets what one that was read from page text has. */
function describePicture(image: HTMLImageElement): void {
  const name = image.getAttribute('data-mce-jmq-id')
  if (name && !image.hasAttribute('data-data'))
    image.setAttribute('data-data', encodeURIComponent(JSON.stringify({ width: 0, height: 0, name })))
  if (!image.hasAttribute('data-modal-type')) image.setAttribute('data-type', String(MarkdownBlockType.Image))
}

/** In page text a picture is a line. Words and other pictures in its paragraph would be lost. */
function giveOwnLine(image: HTMLImageElement): void {
  const paragraph = image.closest('p')
  if (!paragraph) return
  const cut = (place: (range: Range) => void): Node[] => {
    const range = image.ownerDocument.createRange()
    range.selectNodeContents(paragraph)
    place(range)
    const content = range.extractContents()
    if (!content.textContent.trim() && !content.querySelector('img')) return []
    const line = paragraph.cloneNode()
    line.appendChild(content)
    return [line]
  }
  paragraph.before(...cut((range) => range.setEndBefore(image)))
  paragraph.after(...cut((range) => range.setStartAfter(image)))
}
