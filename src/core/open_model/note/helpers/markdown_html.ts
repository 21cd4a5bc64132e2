import { once } from 'node:events'
import { BLOCK_TYPE } from '../../../../base/stored_html.ts'
import { escapeHtmlEntities, keepBlanks } from '../../../../base/utils/string_utils.ts'
import { MarkdownConverter } from '../../../../note_format/markdown/markdown_converter.ts'
import { RICH_EDITOR_OPTIONS } from '../../../../note_format/markdown/options.ts'
import { removeHtml } from '../../../../note_format/text/html_text.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'
import { startThread } from '../../../platform/threads/start_thread.ts'

const OPTIONS = {
  ...RICH_EDITOR_OPTIONS,
  eableCode: true,
  keepsCode: true,
  showsPictures: true,
  eableCode2Quote: true,
  eableQuote: true,
  listsBeautify: true,
  isFromModel: true,
}
const BLANK_LINE = /^<p[^>]*><br><\/p>$/
const CODE_LINE = new RegExp(`(?<=<p data-mce-type="${BLOCK_TYPE.CODE_LINE}"[^>]*>)[^<]+`, 'g')

/** From here on the conversion would hold the core for more than some 50 ms. */
const LONG_TEXT_CHARS = 30_000

export interface NewText {
  readonly markdown: string
  readonly noteName: string
}

/** The editor's HTML for a new note, and the words in it. A long text is converted in a thread of its own. */
export async function convertMarkdown(markdown: string, noteName: string): Promise<ReturnType<typeof toNewText>> {
  if (markdown.length < LONG_TEXT_CHARS) return toNewText(markdown, noteName)
  const thread = startThread(import.meta.dirname, 'markdown_worker', { markdown, noteName } satisfies NewText)
  const [converted] = (await once(thread, 'message')) as [ReturnType<typeof toNewText>]
  return converted
}

export function toNewText(markdown: string, noteName: string): { readonly html: string; readonly text: string } {
  const html = markdownToHtml(markdown, noteName)
  return { html, text: removeHtml(html) }
}

/**
 * The editor's HTML for a new note; text that the converter fails on becomes plain paragraphs. Blank lines only separate
 * the blocks of Markdown, and the name has a field of its own, so a heading that repeats it goes.
 */
function markdownToHtml(markdown: string, noteName: string): string {
  if (!markdown.trim()) return ''
  try {
    const converter = new MarkdownConverter(OPTIONS)
    converter.parse(markdown)
    const blocks = converter.renderBlocks().filter((block) => !BLANK_LINE.test(block))
    const [first = '', ...rest] = blocks
    const isName = first.startsWith('<h1') && removeHtml(first) === noteName.trim()
    return (isName ? rest : blocks).join('').replace(CODE_LINE, keepBlanks)
  } catch (error) {
    LOG_WRN('[open-model-note] Markdown is stored as plain text', error)
    return `<p>${escapeHtmlEntities(markdown).replaceAll(/\r?\n/g, '</p><p>')}</p>`
  }
}
