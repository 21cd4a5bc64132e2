/** What a text dialect takes and writes; all are off by default. */
export interface MarkdownConverterOptions {
  /** A front matter on the first line; coloured words keep their style when written back. */
  eableFront?: boolean
  eableCode?: boolean
  /** Code shows every sign as it was written: no markup works in it. */
  keepsCode?: boolean
  /** Code blocks become one paragraph per line. */
  eableCode2Quote?: boolean
  /** A formula over several lines stays one block of plain text; the page draws it. */
  eableFormula?: boolean
  /** "![title](address)" is a picture of this computer or a link into the web, and no object of a note. */
  showsPictures?: boolean
  /** The tags of `htmlTagWhitelist` stay tags. */
  eableHtmlTag?: boolean
  /** Inline code. */
  eableHighlight?: boolean
  eableHighlightDoubleBacktick?: boolean
  eableTable?: boolean
  /** Tables of to-dos gain a column for an action. */
  eableTableSchedule?: boolean
  eableQuote?: boolean
  eableHeadingInline?: boolean
  eableIndexing?: boolean
  eableNoteItemBlock?: boolean
  /** Notes within the text show their whole body instead of a card. */
  eableNoteItemBlockFullRender?: boolean
  eableFileUriLine?: boolean
  /** Leading tabs indent a paragraph by `indentPx` each. */
  enableIndent?: boolean
  indentPx?: number
  /** Text of a notebook page: only "-" opens a bullet. */
  isFusion?: boolean
  /** Each deeper line of a list lies one level below the one it follows, however far it is indented. */
  listsBeautify?: boolean
  /** As models write: lists with blank lines and with texts that belong to an item, tables with short dividers. */
  isFromModel?: boolean
  /** With `isFromModel`: what belongs to an item says in `data-item-depth` how far the page shall indent it. */
  showsItemDepth?: boolean
  language?: string
  dateFormat?: string
  /** The forms of the rich-text editor: strict tables, and numbers that count as set by hand. */
  isRichEditor?: boolean
}

export const DEFAULT_OPTIONS = {
  eableFront: false,
  eableCode: false,
  eableFormula: false,
  eableHighlight: true,
  eableTable: true,
  enableIndent: false,
  indentPx: 24,
  isFusion: false,
} as const satisfies MarkdownConverterOptions

/** Converts between the rich-text editor's HTML and the note dialect. */
export const RICH_EDITOR_OPTIONS = {
  eableHeadingInline: true,
  isRichEditor: true,
} as const satisfies MarkdownConverterOptions
