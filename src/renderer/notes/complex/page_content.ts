import type { ComplexBlockView, ComplexPageView } from '../../../base/format-complex-note.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { movedLine } from '../../../base/moved_line.ts'
import { listOf, textOf } from '../../../base/read_values.ts'

/** What the views read from a handwritten note's content and files. */

/** `extendType` of a template, whose text is what was written on it. */
const TEMPLATE = 3001
const HEADING_MARK = 2

export interface ComplexTocSection {
  /** Empty for the pages before the first title. */
  readonly title: string
  readonly pages: ComplexTocPage[]
}

interface ComplexTocPage {
  readonly index: number
  readonly thumbnail: string
  readonly marks: readonly string[]
}

/** `titleTexts` by the object name of a title's text. */
export function tocSections(
  pages: readonly ComplexPageView[],
  titleTexts: ReadonlyMap<string, string>,
): ComplexTocSection[] {
  const sections: ComplexTocSection[] = []
  for (const [index, { src, blocks, nimbleStarInfoList }] of pages.entries()) {
    const marks = rowsOf(nimbleStarInfoList).filter(({ type }) => type === HEADING_MARK)
    const page = {
      index,
      thumbnail: textOf(fieldsOf(src)['thumbnail.jpeg']),
      marks: marks.map(({ content }) => textOf(content)),
    }
    const titles = blocks.flatMap(({ _title }) => titleTexts.get(_title?.text ?? '')?.trim() || [])
    if (!titles.length && !sections.length) titles.push('')
    if (titles.length) sections.push(...titles.map((title) => ({ title, pages: [page] })))
    else sections.at(-1)?.pages.push(page)
  }
  return sections
}

/** The first block with words gives the note its summary. */
export function summaryBlock(pages: readonly ComplexPageView[]): ComplexBlockView | undefined {
  return pages
    .flatMap(({ blocks }) => blocks)
    .find(
      ({ _write, _text, _image }) => _write?.text || _text?.text || (_image?.extendType === TEMPLATE && _image.text),
    )
}

/** Where whoever writes in a text block goes on in the newer pages: in the same one, or in the nearest that is left. */
export function blockToWriteIn(
  before: readonly ComplexPageView[],
  after: readonly ComplexPageView[],
  blockId: unknown,
): ComplexBlockView | undefined {
  const [old, now] = [before, after].map((pages) =>
    pages.flatMap(({ blocks }) => blocks.filter(({ _text }) => _text?.text)),
  ) as [ComplexBlockView[], ComplexBlockView[]]
  const idsOf = (blocks: readonly ComplexBlockView[]) => blocks.map(({ id }) => String(id))
  const place = movedLine(idsOf(old), idsOf(now), idsOf(old).indexOf(String(blockId)))
  return now[Math.max(0, place)]
}

/** A recording's transcript is a list of sentences as JSON, or plain text. */
export function transcriptText(file: string): string {
  let parsed: unknown
  try {
    parsed = JSON.parse(file)
  } catch {
    // a list that was cut off is no text to read
    return /^\s*\[\s*\{\s*"/.test(file) ? '' : file
  }
  if (typeof parsed !== 'object') return file
  return rowsOf(parsed)
    .map(({ content }) => textOf(content))
    .join('')
}

/** A part of the handwriting. Its edges are shares of the picture's width. */
export interface Region {
  readonly pageIndex: number
  /** The block whose picture shows it. */
  readonly blockId: unknown
  /** Pixels of that picture above the block that the edges count from. */
  readonly offset: number
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** Where the entries of a linked text's `dataRectF` lie; those that name no block are left out. */
export function regionsOf(content: unknown, dataRectF: unknown): Region[] {
  const pages = rowsOf(fieldsOf(content)['pages'])
  return rowsOf(dataRectF)
    .map(fieldsOf)
    .flatMap(({ pageName, blockName, rectF }) => {
      const pageIndex = pages.findIndex(({ name }) => name === pageName)
      const blocks = rowsOf(pages[pageIndex]?.['blocks'])
      const place = blocks.findIndex(({ name }) => name === blockName)
      if (place < 0) return []
      const isWriting = (at: number) => blocks[at]?.['type'] === 0
      let [first, last] = [place, place]
      while (isWriting(place) && isWriting(first - 1)) first -= 1
      while (isWriting(place) && isWriting(last + 1)) last += 1
      const offset = blocks.slice(first, place).reduce((sum, { height }) => sum + (Number(height) || 0), 0)
      const edge = (name: string) => Number(fieldsOf(rectF)[name]) || 0
      const edges = { left: edge('left'), top: edge('top'), right: edge('right'), bottom: edge('bottom') }
      return { pageIndex, blockId: blocks[last]?.['id'], offset, ...edges }
    })
}

const rowsOf = (value: unknown) => listOf(value).map(fieldsOf)
