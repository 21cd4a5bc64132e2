/** A document between a note and its Word file: one node for each paragraph, picture or table. */

/** Sizes in points; colours as CSS writes them. */
export interface RunStyle {
  readonly font_face?: string
  readonly font_size?: number
  readonly bold?: boolean
  readonly italic?: boolean
  readonly underline?: boolean
  readonly strikethrough?: boolean
  readonly color?: string
  /** The colour behind the text. */
  readonly back?: string
  readonly link?: string
}

export interface ParagraphLayout {
  readonly align?: string
  /** In pixels. */
  readonly indent?: number
  /** Pixels above the paragraph, beside the usual distance. */
  readonly gap?: number
  readonly look?: 'quote' | 'code'
}

export interface TextNode {
  readonly val: string
  readonly opt?: RunStyle
}

export interface ImageNode {
  readonly type: 'image'
  readonly data: Uint8Array
  readonly format: 'jpg' | 'png' | 'gif' | 'bmp'
  /** Width and height in pixels. */
  readonly cx: number
  readonly cy: number
  readonly align?: string
  /** A thin grey line around the picture. */
  readonly hasOutline?: boolean
}

export type ListKind = 'number' | 'bullet' | 'undoTask' | 'doTask'

export type WordJsonNode =
  | {
      readonly type: 'text'
      readonly children: readonly TextNode[]
      readonly lopt?: ParagraphLayout
      /** The title line of a handwritten note, which stands close to what follows. */
      readonly isDocumentTitle?: boolean
    }
  | {
      readonly type: 'item'
      readonly list: ListKind
      /** From 1. */
      readonly level: number
      /** What a numbered item shows. */
      readonly number?: number
      readonly children: readonly TextNode[]
      readonly lopt?: ParagraphLayout
    }
  | {
      readonly type: 'h1' | 'h2' | 'h3'
      /** The bookmark to which links of the document lead. */
      readonly id?: string
      readonly children: readonly TextNode[]
      readonly lopt?: ParagraphLayout
    }
  /** A section's title, which the outline leads to. */
  | {
      readonly type: 'title-link'
      readonly val: string
      readonly id: string
      readonly aiLabel: boolean
      readonly isOnNewPage: boolean
    }
  | ImageNode
  /** Pictures side by side, which fill the width together. */
  | {
      readonly type: 'inline-image-table'
      readonly images: readonly ImageNode[]
      readonly tableWidth: number
      readonly align?: string
    }
  | { readonly type: 'horizontalline' }
  | { readonly type: 'table'; readonly rows: readonly TableRowNode[] }

export interface TableRowNode {
  readonly isHead: boolean
  readonly cells: readonly TableCellNode[]
}

export interface TableCellNode {
  readonly children: readonly WordJsonNode[]
  readonly colSpan: number
  readonly rowSpan: number
}

export interface TocEntry {
  readonly title: string
  /** The bookmark of the section's title. */
  readonly id: string
}

export interface WordDocOptions {
  /** The first page lists these sections; the first of them begins the next one. */
  readonly toc?: {
    readonly noteName: string
    readonly date: string
    readonly heading: string
    readonly entries: readonly TocEntry[]
  }
  readonly showPageNumber?: boolean
  readonly customProperties?: readonly { readonly name: string; readonly value: string }[]
  /** The left and right margin in twentieths of a point. */
  readonly sideMargin?: number
}
