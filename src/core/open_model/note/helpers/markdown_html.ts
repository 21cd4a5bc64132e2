import { escapeHtmlEntities } from '../../../../base/utils/string_utils.ts'
import { MarkdownConverter } from '../../../../note_format/markdown/markdown_converter.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'

const OPTIONS = { eableFront: true, eableHighlight: false, eableCode: true, eableQuote: true }

/** The editor's HTML for a new note; text that the converter fails on becomes plain paragraphs. */
export function markdownToHtml(markdown: string): string {
  if (!markdown) return ''
  try {
    const converter = new MarkdownConverter(OPTIONS)
    converter.parse(markdown)
    return converter.render()
  } catch (error) {
    LOG_WRN('[open-model-note] Markdown is stored as plain text', error)
    return `<p>${escapeHtmlEntities(markdown).replaceAll(/\r?\n/g, '</p><p>')}</p>`
  }
}
