/** An answer's Markdown as the HTML of a text note. */
import { escapeLine } from '../../../base/utils/string_utils.ts'
import { MarkdownConverter } from '../../../note_format/markdown/markdown_converter.ts'

const OPTIONS = {
  eableNoteItemBlock: true,
  eableNoteItemBlockFullRender: true,
  eableCode: true,
  keepsCode: true,
  showsPictures: true,
  eableHtmlTag: true,
  eableQuote: true,
  eableTable: true,
  eableFileUriLine: true,
  eableHighlight: false,
  listsBeautify: true,
  isFromModel: true,
}
const FENCED_CODE = /^([ \t]*)(`{3,}|~{3,})[^\n]*\n(?:[^]*?\n)?\1\2[ \t]*(?:\n|$)/gm
const EMPTY_PARAGRAPH = /<p[^>]*>(?:\s|<br\s*\/?>)*<\/p>/gi
/** Before a text that belongs to a list's item. */
const ITEM_BLANKS = /(<p[^>]*>)[ \t]+/g
const ENTITIES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

/** Fenced code stays as it was written, a paragraph for each of its lines. */
export function renderReplyHtmlForExport(markdown: string): string {
  if (!markdown.trim()) return ''
  const blocks: string[] = []
  const text = markdown.replaceAll('\r\n', '\n').replace(FENCED_CODE, (block, indent: string) => {
    blocks.push(block.replace(/\n$/, ''))
    // as far in as the code, else it ends the list around it
    return `\n${indent}@@MENTRA_EXPORT_CODE_BLOCK_${blocks.length - 1}@@\n\n`
  })
  const html = renderMarkdown(text).replace(EMPTY_PARAGRAPH, '').replace(ITEM_BLANKS, '$1')
  if (!html.trim()) return linesToParagraphHtml(markdown)
  return html.replace(
    /<p[^>]*>\s*@@MENTRA_EXPORT_CODE_BLOCK_(\d+)@@\s*<\/p>|@@MENTRA_EXPORT_CODE_BLOCK_(\d+)@@/g,
    (_token, whole?: string, within?: string) => linesToParagraphHtml(blocks[Number(whole ?? within)] ?? ''),
  )
}

export function plainTextToParagraphHtml(text: string): string {
  const paragraphs = text
    .replaceAll('\r\n', '\n')
    .trim()
    .split(/\n{2,}/)
  const escaped = (part: string) => part.replace(/[&<>"']/g, (sign) => ENTITIES[sign] ?? sign)
  return paragraphs.map((part) => `<p>${escaped(part).replaceAll('\n', '<br/>') || '<br/>'}</p>`).join('')
}

export const hasStandaloneFileUriLine = (text: string): boolean =>
  text.split('\n').some((line) => /^file:\/\/\/\S+$/i.test(line.trim()))

function renderMarkdown(text: string): string {
  try {
    const converter = new MarkdownConverter(OPTIONS)
    converter.parse(text)
    return converter.render()
  } catch (error) {
    console.warn('[mentra] an answer stays plain text', error)
    return ''
  }
}

export const linesToParagraphHtml = (text: string): string =>
  text
    .split('\n')
    .map((line) => `<p>${escapeLine(line) || '<br/>'}</p>`)
    .join('')
