import type { HtmlParser } from '../dom.ts'
import type { MarkdownConverterOptions } from '../markdown/options.ts'
import { DEFAULT_OPTIONS } from '../markdown/options.ts'
import { TextConverter } from '../markdown/text_converter.ts'
import { PageTextRenderer, PageTextSerializer, PageTextTokenizer } from './page_text_dialect.ts'
import { RECORD_NOTE_MARKDOWN_OPTIONS } from './page_text_options.ts'

/** The reduced dialect of notebook pages and of the generated texts of recordings. */
export class PageTextConverter extends TextConverter {
  constructor(given: MarkdownConverterOptions = {}, domParser?: HtmlParser) {
    // no line of a page is cut at a note or a file
    const options = { ...DEFAULT_OPTIONS, ...given, eableNoteItemBlock: false, eableFileUriLine: false }
    const dialect = {
      tokenizer: new PageTextTokenizer(options),
      renderer: new PageTextRenderer(options),
      serializer: new PageTextSerializer(options),
    }
    super(options, dialect, domParser)
  }
}

/** For the generated texts of recordings. */
export const createMarkdownConverter = (): PageTextConverter => new PageTextConverter(RECORD_NOTE_MARKDOWN_OPTIONS)

/** A generated text of a recording as HTML; blank lines between its blocks give no empty paragraphs. */
export function markdownToEditorHtml(markdown: string): string {
  const converter = createMarkdownConverter()
  converter.parse(markdown)
  // every block is one element
  return converter
    .renderBlocks()
    .filter((block) => !/^<p[^>]*>(?:\s*<br>)?\s*<\/p>$/.test(block))
    .join('')
}
