/** Where the blocks of a page's typed text stand on the page; nothing but their order and size is known of them. */
import { fieldsOf } from '../../../base/is_record.ts'
import { type MarkdownToken, MarkdownBlockType } from '../../../note_format/markdown/tokens.ts'
import { PageTextConverter } from '../../../note_format/page_text/page_text_converter.ts'
import { wordsOfBlock } from '../../../note_format/page_text/page_html.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import type { RectF } from '../../platform/ocr/ocr_content_bean.ts'
import { normalizeMarkdownTables, serializeTableTokenContent } from './table_sentences.ts'

/** A piece of text and its place on the page. */
export interface RegularParagraph {
  readonly content: string
  readonly bounds: RectF
}

/** The measures of a page, in its own units. */
export interface PageSizes {
  readonly px1404: number
  readonly px120y: number
  readonly px108: number
  readonly px36: number
  readonly px24y: number
}

const PAGE: PageSizes = { px1404: 1920, px120y: 164.1, px108: 147.69, px36: 49.23, px24y: 32.82 }
/** By the device that the note is from. Its pages have the same measures so far. */
export const SizesConfig = { K9: PAGE, K7: PAGE } as const

const HEADING_SIZES: Readonly<Record<number, number>> = { 1: 1.5, 2: 1.3, 3: 1.15 }
const GAP_HEIGHT = 20
const IMAGE_DEFAULT_HEIGHT = 200
const RESERVE_HEIGHT = 100
const LIST_INDENT = 60
const TABLE_LINE_EXTRA = 10
const MIND_MAP_MODAL_TYPE = 'mind_map'
const OPTIONS = { eableFront: true, eableHighlight: false, eableCode: true, eableQuote: true } as const

export function calculateParagraphRects(markdown: string, sizes: PageSizes = SizesConfig.K9): RegularParagraph[] {
  if (!markdown.trim()) return []
  const text = normalizeMarkdownTables(markdown)
  try {
    const blocks = new PageTextConverter(OPTIONS)
      .parse(text)
      .filter(({ type }) => type !== MarkdownBlockType.FrontMatter)
    return stack(sizes, blocks, (block) => measure(block, sizes))
  } catch (error) {
    LOG_ERR('[generation] text layer laid out line by line', error)
    return stack(sizes, text.split('\n'), (line) => ({ text: line, height: lineHeight(line, sizes) }))
  }
}

interface Measured {
  /** Blank for what takes room and has no words. */
  readonly text: string
  readonly height: number
}

function stack<T>(sizes: PageSizes, blocks: readonly T[], measureBlock: (block: T) => Measured): RegularParagraph[] {
  const { px1404, px120y, px108, px24y } = sizes
  const paragraphs: RegularParagraph[] = []
  let top = px120y
  for (const block of blocks) {
    const { text, height } = measureBlock(block)
    const bottom = top + height
    if (text.trim()) paragraphs.push({ content: text, bounds: { left: px108, top, right: px1404 - px108, bottom } })
    top = bottom + px24y
  }
  return paragraphs
}

function measure(block: MarkdownToken, sizes: PageSizes): Measured {
  const { type } = block
  const line = sizes.px36
  if (type === MarkdownBlockType.Horizontal) return { text: '', height: GAP_HEIGHT }
  if (type === MarkdownBlockType.Image) return { text: '', height: heightIn(block.content) || IMAGE_DEFAULT_HEIGHT }
  if (type === MarkdownBlockType.Multimodal) {
    const isMap = block.modalType.trim().toLowerCase() === MIND_MAP_MODAL_TYPE
    return { text: '', height: (isMap && heightIn(block.content)) || RESERVE_HEIGHT }
  }
  const isTable = type === MarkdownBlockType.Table
  const text = isTable && !block.text.trim() ? serializeTableTokenContent(block.content) : wordsOfBlock(block.text)
  if (!text.trim()) return { text, height: line }
  switch (type) {
    case MarkdownBlockType.Heading: {
      const size = line * (HEADING_SIZES[block.level || 1] ?? 1)
      return { text, height: lineHeight(text, sizes, size) }
    }
    case MarkdownBlockType.BulletList:
    case MarkdownBlockType.NumberedList:
    case MarkdownBlockType.TodoList:
    case MarkdownBlockType.DoneList:
      return { text, height: lineHeight(text, sizes, line, LIST_INDENT) }
    case MarkdownBlockType.Code:
      return { text, height: text.split('\n').length * line }
    case MarkdownBlockType.Table:
      return { text, height: text.split('\n').filter((row) => row.trim()).length * (line + TABLE_LINE_EXTRA) }
    default:
      return { text, height: lineHeight(text, sizes) }
  }
}

function lineHeight(text: string, { px1404, px108, px36 }: PageSizes, size = px36, indent = 0): number {
  if (!text.trim()) return size
  const width = px1404 - 2 * px108 - indent
  let [lines, x] = [1, 0]
  for (const character of text) {
    const step = CJK.test(character) ? size : size / 2
    x += step
    if (x <= width) continue
    lines += 1
    x = step
  }
  return lines * size
}

const CJK = /^[\u4E00-\u9FFF\u3400-\u4DBF\u3040-\u30FF\uAC00-\uD7AF]/

/** The height that a picture's record names; 0 for none. */
function heightIn(content: unknown): number {
  try {
    const { height } = fieldsOf(typeof content === 'string' ? JSON.parse(content) : content)
    const value = typeof height === 'string' || typeof height === 'number' ? Number(height) : 0
    return value > 0 && Number.isFinite(value) ? value : 0
  } catch {
    return 0 // no record, no height
  }
}
