/** Text and pictures of a Word file. */
import {
  AlignmentType,
  CarriageReturn,
  ExternalHyperlink,
  type IFontAttributesProperties,
  ImageRun,
  InternalHyperlink,
  type IRunOptions,
  type ParagraphChild,
  ShadingType,
  Tab,
  TextRun,
  UnderlineType,
} from 'docx'
import type { PictureParts } from './picture_parts.ts'
import { wordColour } from './word_colour.ts'
import type { ImageNode, TextNode } from './word_json.ts'

const LINK_COLOUR = '0563C1'
const DEFAULT_SIZE = 11

export function makeTextChild(node: TextNode): ParagraphChild {
  const link = node.opt?.link?.trim() ?? ''
  if (!link) return makeTextRun(node)
  const opt = { underline: true, ...node.opt, color: wordColour(node.opt?.color) ?? LINK_COLOUR }
  const children = [makeTextRun({ ...node, opt })]
  return link.startsWith('#')
    ? new InternalHyperlink({ anchor: link.slice(1), children })
    : new ExternalHyperlink({ link: asAddress(link), children })
}

export function makeTextRun({ val, opt = {} }: TextNode): TextRun {
  const [color, fill] = [wordColour(opt.color), wordColour(opt.back)]
  return new TextRun({
    children: asXmlText(val)
      .split(/([\n\t])/)
      .map((part) => (part === '\n' ? new CarriageReturn() : part === '\t' ? new Tab() : part)),
    ...(opt.font_face && { font: fontOf(opt.font_face) }),
    ...(opt.font_size && { size: Math.round(2 * opt.font_size) }),
    ...(opt.bold && { bold: true }),
    ...(opt.italic && { italics: true }),
    ...(opt.strikethrough && { strike: true }),
    ...(opt.underline && { underline: { type: UnderlineType.SINGLE } }),
    ...(color && { color }),
    ...(fill && { shading: { type: ShadingType.CLEAR, color: 'auto', fill } }),
  } satisfies IRunOptions)
}

export const makeImageRun = ({ data, format, cx, cy, hasOutline }: ImageNode, pictures: PictureParts): ImageRun =>
  new ImageRun({
    type: format,
    data: pictures.nameOf(data),
    transformation: { width: Math.round(cx), height: Math.round(cy) },
    ...(hasOutline && {
      outline: { width: POINT_EMU, type: 'solidFill', solidFillType: 'rgb', value: 'C6C6C6' },
    }),
  })

const POINT_EMU = 12_700

/** What CSS and the notebook call an alignment, as Word does. */
export function resolveAlignment(
  name: string | undefined,
): (typeof AlignmentType)[keyof typeof AlignmentType] | undefined {
  const key = name?.trim().toLowerCase() ?? ''
  return Object.hasOwn(ALIGNMENTS, key) ? ALIGNMENTS[key] : undefined
}

const ALIGNMENTS: Readonly<Record<string, (typeof AlignmentType)[keyof typeof AlignmentType]>> = {
  ...Object.fromEntries(Object.values(AlignmentType).map((value) => [value.toLowerCase(), value])),
  justify: AlignmentType.BOTH,
  'num-tab': AlignmentType.NUM_TAB,
}

/** The height of a line in twentieths of a point, for the largest text in it. */
export function lineHeight(children: readonly TextNode[]): number {
  const size = Math.max(0, ...children.map(({ opt }) => opt?.font_size ?? 0)) || DEFAULT_SIZE
  return 20 * Math.ceil(1.2 * size)
}

const LATIN_FONTS: ReadonlySet<string> = new Set(['Arial', 'Consolas'])

/** Chinese text in a Latin font would be drawn in whatever font the reader's system finds. */
const fontOf = (name: string): string | IFontAttributesProperties =>
  LATIN_FONTS.has(name) ? { ascii: name, hAnsi: name, cs: name, eastAsia: '微软雅黑' } : name

/** Word refuses a document with a character that XML does not know. */
// oxlint-disable-next-line no-control-regex -- those are the characters
export const asXmlText = (text: string): string => text.toWellFormed().replace(/[\0-\b\v\f\x0E-\x1F\uFFFE\uFFFF]/g, '')

/** It refuses one with a link that is no address, too. */
const asAddress = (link: string): string =>
  asXmlText(link)
    .replace(/%(?![\da-f]{2})/gi, '%25')
    .replace(/[^\w!#$%&'()*+,./:;=?@[\]~-]/gu, encodeURIComponent)
