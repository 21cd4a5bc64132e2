import { PageTextConverter } from './page_text_converter.ts'
import { PAGE_LOAD_OPTIONS } from './page_text_options.ts'

/** The content of a `page.bin` as HTML, without the lines at its beginning that only the devices read. */
export function htmlOfPage(stored: string): string {
  const converter = new PageTextConverter(PAGE_LOAD_OPTIONS)
  converter.parse(stored.replace(/^\uFEFF/, ''))
  return converter.render()
}
