/*
 * Works out what a node shows and how much room that takes. contentSource reduces the node's data
 * to the values that matter for its look, and measureContent turns them into a size and boxes for
 * picture and text. The source stays in the result, so isSameSource can compare it with a newer
 * one.
 */
import { getNodeDisplayText, type NodeData } from '../data/mind_map_node.ts'
import { type Box, fitSize } from './geometry.ts'
import { MindMapOptions } from './options.ts'
import type { TextMeasure } from './text_measure.ts'
import { type LevelStyle, LINE_HEIGHT, type Theme } from './theme.ts'

/** What a node shows. */
interface ContentSource {
  readonly style: LevelStyle
  readonly text: string | undefined
  readonly url: string
  readonly imageWidth: number
  readonly imageHeight: number
}

/** The same, measured; the boxes are relative to the node's corner. */
export interface NodeContent {
  readonly source: ContentSource
  readonly width: number
  readonly height: number
  readonly image?: Box
  readonly text?: Box & { readonly lines: readonly string[] }
}

export const isShowImage = (data: NodeData): boolean => data._showType === 0 && !!data.image

/** `draft` is the text being typed, which stands in place of text and handwriting alike. */
export function contentSource(data: NodeData, style: LevelStyle, draft?: string): ContentSource {
  const isHandwriting = isShowImage(data)
  // Handwriting gives way to a draft, even an empty one. Without a _showType the picture stays
  // beside the text or draft; with other values it is not shown.
  const showsImage = isHandwriting ? draft === undefined : data._showType === undefined
  // A missing or unreadable image size becomes 0, which measureContent replaces with the theme's
  // maximum.
  return {
    style,
    text: draft ?? (isHandwriting ? undefined : getNodeDisplayText(data)),
    url: (showsImage && data.image) || '',
    imageWidth: Number(data.imageSize?.width) || 0,
    imageHeight: Number(data.imageSize?.height) || 0,
  }
}

/**
 * Styles are compared by identity, so an equal style in a new object counts as a change.
 */
export function isSameSource(a: ContentSource, b: ContentSource): boolean {
  const isSameImage = a.url === b.url && a.imageWidth === b.imageWidth && a.imageHeight === b.imageHeight
  return a.style === b.style && a.text === b.text && isSameImage
}

/** A picture stands above the text, both in the middle of the node. */
export function measureContent(source: ContentSource, theme: Theme, measure: TextMeasure): NodeContent {
  const { style, url } = source
  const { imgMaxWidth, imgMaxHeight } = theme
  const [imageWidth, imageHeight] = url
    ? fitSize(source.imageWidth || imgMaxWidth, source.imageHeight || imgMaxHeight, imgMaxWidth, imgMaxHeight)
    : [0, 0]
  // Beside a picture, empty text takes no line and no margin.
  const lines = source.text === undefined || (url && !source.text) ? [] : measure.wrap(source.text, style)
  const textWidth = Math.ceil(Math.max(0, ...lines.map((line) => measure.width(line, style))))
  const textHeight = Math.ceil(lines.length * style.fontSize * LINE_HEIGHT)
  const textTop = style.paddingY + imageHeight + (url && lines.length ? MindMapOptions.imgTextMargin : 0)
  // The wider part decides. With font size 16, paddingX 10 and text 100 wide, the text needs 136;
  // a picture 200 wide with imagePaddingX 5 needs 210, so the node is 210 wide and the text starts
  // at 55.
  const width = Math.max(
    imageWidth + 2 * style.imagePaddingX * (url ? 1 : 0),
    textWidth + style.fontSize + 2 * style.paddingX,
  )
  const image = { left: (width - imageWidth) / 2, top: style.paddingY, width: imageWidth, height: imageHeight }
  const text = { left: (width - textWidth) / 2, top: textTop, width: textWidth, height: textHeight, lines }
  return {
    source,
    width,
    height: textTop + textHeight + style.paddingY,
    image: url ? image : undefined,
    text: lines.length ? text : undefined,
  }
}

/** The height of a line's middle below the text's top. */
export const lineMiddle = (style: LevelStyle, index: number): number => (index + 0.5) * style.fontSize * LINE_HEIGHT
