import {
  AlignmentType,
  Bookmark,
  BorderStyle,
  Document,
  Footer,
  HeadingLevel,
  InternalHyperlink,
  type IParagraphOptions,
  LineRuleType,
  Packer,
  PageNumber,
  Paragraph,
  ShadingType,
  Table,
  TableBorders,
  TableCell,
  TableLayoutType,
  TableRow,
  TextRun,
  WidthType,
} from 'docx'
import { writeWholeFile } from '../../../../../base/node/whole_file.ts'
import { ListNumbering } from './list_numbering.ts'
import { PictureParts } from './picture_parts.ts'
import type { ImageNode, ParagraphLayout, TableCellNode, TextNode, WordDocOptions, WordJsonNode } from './word_json.ts'
import { CODE_PAPER } from './word_colour.ts'
import { asXmlText, lineHeight, makeImageRun, makeTextChild, makeTextRun, resolveAlignment } from './word_runs.ts'

/** A full disk and a place without write access. Windows answers EPERM for a file that another program has open. */
const NO_WAY_TO_WRITE: ReadonlySet<string> = new Set(['ENOSPC', 'EROFS', 'EACCES'])

type Node<Type extends WordJsonNode['type']> = Extract<WordJsonNode, { type: Type }>

/** Sets one document. Widths and distances of the format are twentieths of a point, here "twips". */
export class WordJsonDocx {
  private readonly numbering = new ListNumbering()
  private readonly pictures = new PictureParts()

  converWordJson2Document(nodes: readonly WordJsonNode[], title: string, options: WordDocOptions = {}): Document {
    const { toc, customProperties, sideMargin, showPageNumber } = options
    const children = [...(toc ? this.converWordJson2Toc(toc) : []), ...this.converWordJson2Paragraph(nodes)]
    const margin = sideMargin && { left: sideMargin, right: sideMargin }
    return new Document({
      creator: '墨笺笔记',
      description: '墨笺笔记导出文档',
      title: asXmlText(title),
      ...(customProperties?.length && { customProperties }),
      features: { updateFields: true },
      styles: {
        default: {
          heading1: { run: { size: '7.76mm', bold: true, color: '000000' } },
          heading2: { run: { size: '5.64mm', bold: true, color: '000000' } },
          heading3: { run: { size: '5.64mm', bold: true, color: '000000' } },
        },
      },
      numbering: { config: this.numbering.definitions },
      sections: [
        {
          ...(margin && { properties: { page: { margin } } }),
          ...(showPageNumber && { footers: { default: pageNumberFooter() } }),
          children,
        },
      ],
    })
  }

  /** The file takes its place once it is complete; an older one stays until then. */
  async wirte(path: string, document: Document): Promise<void> {
    const bytes = await Packer.toBuffer(document).catch((cause: unknown) => {
      throw new Error((cause instanceof Error && cause.message) || '文档生成失败，可能是内容过大或格式问题', { cause })
    })
    await writeWholeFile(path, await this.pictures.putInto(bytes)).catch((cause: unknown) => {
      if (NO_WAY_TO_WRITE.has(String((cause as NodeJS.ErrnoException).code))) throw cause
      throw new Error('文件被占用，写文件失败!', { cause })
    })
  }

  /** The title, the date, and the sections with a link to each. */
  private converWordJson2Toc({ noteName, date, heading, entries }: NonNullable<WordDocOptions['toc']>): Paragraph[] {
    const line = (val: string, font_size: number, more: IParagraphOptions) =>
      new Paragraph({ children: [makeTextRun({ val, opt: { font_face: FONT, font_size, bold: true } })], ...more })
    return [
      line(noteName, 26, {
        heading: HeadingLevel.TITLE,
        alignment: AlignmentType.CENTER,
        spacing: { before: 200, after: 400 },
      }),
      line(date, 12, { alignment: AlignmentType.CENTER, spacing: { after: 400 } }),
      line(heading, 16, { spacing: { after: 400 } }),
      ...entries.map(
        ({ title, id }) =>
          new Paragraph({
            spacing: { before: 120, after: 200 },
            children: [
              new InternalHyperlink({
                anchor: id,
                children: [makeTextRun({ val: title, opt: { font_face: FONT, font_size: 11, color: '000000' } })],
              }),
            ],
          }),
      ),
    ]
  }

  /** `width` is what the page or the cell around has. */
  private converWordJson2Paragraph(nodes: readonly WordJsonNode[], width = TEXT_WIDTH): (Paragraph | Table)[] {
    const blocks = nodes.flatMap((node) => this.blocksOf(node, width))
    // two tables without a paragraph between them would become one
    return blocks.flatMap((block, place) =>
      block instanceof Table && blocks[place + 1] instanceof Table ? [block, new Paragraph({})] : [block],
    )
  }

  private blocksOf(node: WordJsonNode, width: number): (Paragraph | Table)[] {
    switch (node.type) {
      case 'text':
        return [node.isDocumentTitle ? paragraph(node, { spacing: {} }) : paragraph(node)]
      case 'item':
        return [paragraph(node, { numbering: this.numbering.place(node.list, node.level, node.number) })]
      case 'h1':
      case 'h2':
      case 'h3':
        return [paragraph(node, HEADINGS[node.type])]
      case 'title-link':
        return sectionTitle(node)
      case 'image':
        return [
          new Paragraph({
            children: [makeImageRun(narrowed(node, width / TWIPS_PER_PIXEL), this.pictures)],
            ...alignment(node.align),
            spacing: { before: 120, after: 120 },
          }),
        ]
      case 'inline-image-table':
        return [pictureRow(node, Math.min(node.tableWidth, width / TWIPS_PER_PIXEL), this.pictures)]
      case 'horizontalline':
        return [new Paragraph({ thematicBreak: true, spacing: { before: 120, after: 120 } })]
      case 'table':
        return [this.table(node, width)]
    }
  }
  private table({ rows }: Node<'table'>, whole: number): Table {
    const columns = Math.max(...rows.map(({ cells }) => cells.reduce((sum, { colSpan }) => sum + colSpan, 0)))
    const width = Math.floor(whole / columns)
    return new Table({
      width: { size: width * columns, type: WidthType.DXA },
      columnWidths: Array.from({ length: columns }, () => width),
      rows: rows.map(
        ({ isHead, cells }) =>
          new TableRow({ tableHeader: isHead, children: cells.map((cell) => this.cell(cell, width)) }),
      ),
    })
  }

  private cell({ children, colSpan, rowSpan }: TableCellNode, columnWidth: number): TableCell {
    const inner = columnWidth * colSpan - CELL_MARGINS.left - CELL_MARGINS.right
    const blocks = this.converWordJson2Paragraph(children, Math.max(inner, TWIPS_PER_PIXEL))
    // the format wants a paragraph at the end of each cell
    if (!(blocks.at(-1) instanceof Paragraph)) blocks.push(new Paragraph({}))
    return new TableCell({
      children: blocks,
      width: { size: columnWidth * colSpan, type: WidthType.DXA },
      ...(colSpan > 1 && { columnSpan: colSpan }),
      ...(rowSpan > 1 && { rowSpan }),
      margins: CELL_MARGINS,
      borders: { top: LINE, bottom: LINE, left: NO_LINE, right: NO_LINE },
    })
  }
}

const FONT = '微软雅黑'
/** Between the default margins of an A4 page. */
const TEXT_WIDTH = 9026
const TWIPS_PER_PIXEL = 15
const INDENT_PER_PIXEL = 18
const CELL_MARGINS = { top: 50, bottom: 50, left: 50, right: 50 }
const LINE = { style: BorderStyle.SINGLE, size: 1, color: '000000' }
const NO_LINE = { style: BorderStyle.SINGLE, size: 1, color: 'FFFFFF' }

const HEADINGS = {
  h1: { heading: HeadingLevel.HEADING_1, keepNext: true, spacing: { before: 240, after: 120 } },
  h2: { heading: HeadingLevel.HEADING_2, keepNext: true, spacing: { before: 200, after: 100 } },
  h3: { heading: HeadingLevel.HEADING_3, keepNext: true, spacing: { before: 160, after: 80 } },
} as const satisfies Record<string, IParagraphOptions>

const LOOKS = {
  quote: () => ({
    indent: { left: 300 },
    border: { left: { style: BorderStyle.SINGLE, size: 4, color: 'A0A4AB', space: 10 } },
  }),
  code: (line) => ({
    shading: { type: ShadingType.CLEAR, color: 'auto', fill: CODE_PAPER },
    spacing: { before: 0, after: 0, ...line },
  }),
} as const satisfies Record<string, (line: IParagraphOptions['spacing']) => IParagraphOptions>

function paragraph(
  {
    id,
    children,
    lopt,
  }: { readonly id?: string; readonly children: readonly TextNode[]; readonly lopt?: ParagraphLayout },
  options: IParagraphOptions = {},
): Paragraph {
  const content = children.map(makeTextChild)
  const line = { line: lineHeight(children), lineRule: LineRuleType.EXACT }
  const isFromRight = RIGHT_TO_LEFT.test(children.map(({ val }) => val).join(''))
  return new Paragraph({
    children: id ? [new Bookmark({ id, children: content })] : content,
    spacing: { before: 120 + Math.round((lopt?.gap ?? 0) * TWIPS_PER_PIXEL), after: 120, ...line },
    ...(isFromRight && { bidirectional: true }),
    ...alignment(isFromRight ? (OPPOSITE[lopt?.align ?? ''] ?? lopt?.align) : lopt?.align),
    ...(lopt?.indent && { indent: { left: Math.floor(lopt.indent * INDENT_PER_PIXEL) } }),
    ...(lopt?.look && LOOKS[lopt.look](line)),
    ...options,
  })
}

/** The first letter decides, as in the program. */
const RIGHT_TO_LEFT = /^\P{L}*[\p{Script=Arabic}\p{Script=Hebrew}]/u
/** In such a paragraph the format's left is where the line begins. */
const OPPOSITE: Readonly<Record<string, string>> = { left: 'right', right: 'left' }

function alignment(name: string | undefined): Pick<IParagraphOptions, 'alignment'> {
  const found = resolveAlignment(name)
  return found ? { alignment: found } : {}
}

function sectionTitle({ val, id, aiLabel, isOnNewPage }: Node<'title-link'>): Paragraph[] {
  const title = makeTextRun({ val, opt: { font_face: FONT, bold: true, font_size: 16, color: '000000' } })
  const notice = makeTextRun({ val: '内容由AI生成', opt: { font_face: FONT, font_size: 9, color: '808080' } })
  return [
    new Paragraph({
      heading: HeadingLevel.HEADING_3,
      keepNext: true,
      pageBreakBefore: isOnNewPage,
      spacing: { before: 180, after: 180 },
      children: [new Bookmark({ id, children: [title] })],
    }),
    ...(aiLabel ? [new Paragraph({ keepNext: true, spacing: { before: 0, after: 0 }, children: [notice] })] : []),
  ]
}

function narrowed(image: ImageNode, width: number): ImageNode {
  const scale = Math.min(1, width / image.cx)
  return { ...image, cx: image.cx * scale, cy: image.cy * scale }
}

/** Scales all pictures by one factor, so that they keep one height and the row is as wide as the table. */
function pictureRow({ images, align }: Node<'inline-image-table'>, tableWidth: number, pictures: PictureParts): Table {
  const margins = CELL_MARGINS.left + CELL_MARGINS.right
  const room = Math.max(1, tableWidth - (images.length * margins) / TWIPS_PER_PIXEL)
  const scale = room / images.reduce((sum, { cx }) => sum + cx, 0)
  const borders = { top: NONE, bottom: NONE, left: NONE, right: NONE }
  const sized = images.map((image) => ({
    ...image,
    cx: Math.max(1, image.cx * scale),
    cy: Math.max(1, image.cy * scale),
  }))
  const widths = sized.map(({ cx }) => Math.round(cx * TWIPS_PER_PIXEL) + margins)
  const cells = sized.map(
    (image, place) =>
      new TableCell({
        width: { size: widths[place] ?? margins, type: WidthType.DXA },
        margins: CELL_MARGINS,
        borders,
        children: [new Paragraph({ ...alignment(align), children: [makeImageRun(image, pictures)] })],
      }),
  )
  return new Table({
    ...alignment(align),
    layout: TableLayoutType.FIXED,
    width: { size: widths.reduce((sum, width) => sum + width, 0), type: WidthType.DXA },
    columnWidths: widths,
    borders: TableBorders.NONE,
    rows: [new TableRow({ children: cells })],
  })
}

const NONE = { style: BorderStyle.NONE, size: 0, color: 'auto' }

const pageNumberFooter = (): Footer =>
  new Footer({
    children: [
      new Paragraph({ alignment: AlignmentType.CENTER, children: [new TextRun({ children: [PageNumber.CURRENT] })] }),
    ],
  })
