import { MarkdownConverter } from '../../../note_format/markdown/markdown_converter.ts'
import { RICH_EDITOR_OPTIONS } from '../../../note_format/markdown/options.ts'
import type { TextConverter } from '../../../note_format/markdown/text_converter.ts'
import { PageTextConverter } from '../../../note_format/page_text/page_text_converter.ts'
import { PAGE_SAVE_OPTIONS } from '../../../note_format/page_text/page_text_options.ts'

/** Writes the note dialect. Only with `eableFront` does it keep styles. */
export function noteToMarkdown(html: string): string {
  return write(new MarkdownConverter({ ...RICH_EDITOR_OPTIONS, eableFront: true }), html)
}

export function markdownToNote(markdown: string): string {
  const converter = new MarkdownConverter(RICH_EDITOR_OPTIONS)
  converter.parse(markdown)
  return converter.render()
}

/** Reads a text of the note dialect that comes in pieces. */
export const streamToNote = (): MarkdownConverter => new MarkdownConverter(RICH_EDITOR_OPTIONS)

/** The text layer of a notebook page as page text. */
export function pageToMarkdown(html: string): string {
  return write(new PageTextConverter(PAGE_SAVE_OPTIONS), html)
}

function write(converter: TextConverter, html: string): string {
  const { body } = document.implementation.createHTMLDocument('')
  const root = body.appendChild(body.ownerDocument.createElement('div'))
  root.innerHTML = converter.formatHtml(html)
  return converter.seiralize(root)
}
