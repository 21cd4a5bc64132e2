import { MarkdownBlockType } from '../markdown/tokens.ts'
import { removeHtml } from '../text/html_text.ts'
import { PageTextConverter } from './page_text_converter.ts'
import { PageTextRenderer } from './page_text_dialect.ts'
import { PAGE_LOAD_OPTIONS } from './page_text_options.ts'

/** The content of a `page.bin` as HTML, without the lines at its beginning that only the devices read. */
export function htmlOfPage(stored: string): string {
  const converter = new PageTextConverter(PAGE_LOAD_OPTIONS)
  converter.parse(stored.replace(/^\uFEFF/, ''))
  return converter.render()
}

/** The words of one of its blocks, without their marks. */
export function wordsOfBlock(text: string): string {
  const [html = ''] = new PageTextRenderer(PAGE_LOAD_OPTIONS).render([{ type: MarkdownBlockType.Paragraph, text }])
  return removeHtml(html)
}
