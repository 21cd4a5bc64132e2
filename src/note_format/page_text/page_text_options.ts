import type { MarkdownConverterOptions } from '../markdown/options.ts'

/** Width of one indentation step of page text. */
export const FUSION_INDENT_PX = 119

const PAGE_TEXT = {
  eableFront: true,
  eableCode: false,
  eableFormula: false,
  eableHeadingInline: true,
  eableHighlight: false,
} as const satisfies MarkdownConverterOptions

/** Reads a page's text for its editor. */
export const PAGE_LOAD_OPTIONS = {
  ...PAGE_TEXT,
  isFusion: true,
  enableIndent: true,
  indentPx: FUSION_INDENT_PX,
  eableTable: false,
} as const satisfies MarkdownConverterOptions

/** Writes the editor's content as a page's text. */
export const PAGE_SAVE_OPTIONS = {
  ...PAGE_TEXT,
  isFusion: true,
  enableIndent: true,
  indentPx: FUSION_INDENT_PX,
} as const satisfies MarkdownConverterOptions

/** Makes HTML from elsewhere the text of a new page. */
export const HTML_TO_PAGE_OPTIONS = { ...PAGE_TEXT, isFusion: true } as const satisfies MarkdownConverterOptions

export const RECORD_NOTE_MARKDOWN_OPTIONS = {
  ...PAGE_TEXT,
  eableQuote: true,
  eableCode2Quote: true,
} as const satisfies MarkdownConverterOptions
