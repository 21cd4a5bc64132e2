import type { DrawnNode } from '../engine/drawn_node.ts'
import { type Box, boundingBox, fitSize, growBox } from '../engine/geometry.ts'
import { connectorPath, SKETCH_SCALE } from '../engine/layout.ts'
import type { MindMap } from '../engine/mind_map.ts'
import { expandLabel } from '../engine/node_buttons.ts'
import { lineMiddle, type NodeContent } from '../engine/node_content.ts'
import { MindMapErrorTypes, MindMapOptions } from '../engine/options.ts'
import { createCanvas, loadImage, PNG_PREFIX } from '../engine/pictures.ts'
import { loadFont } from '../engine/text_measure.ts'
import { fontOf, type Theme } from '../engine/theme.ts'

/**
 * The map as a PNG, in the colours of the day and without selection. It is drawn on a canvas from the layout: an SVG
 * shown as a picture cannot use the page's fonts, and the live one holds only what is in view.
 */

/** Somewhat beyond this the browser gives an empty picture, without an error. */
const MAX_CANVAS_SIDE = 32_767

export function renderPng(mindMap: MindMap, isTransparent = false): Promise<string> {
  const { minExportImgCanvasScale, maxCanvasSize } = MindMapOptions
  const ratio = Math.max(devicePixelRatio, minExportImgCanvasScale)
  return drawPicture(mindMap, isTransparent, (box) => {
    const [width, height] = [box.width * ratio, box.height * ratio]
    return fitSize(width, height, maxCanvasSize, width > maxCanvasSize ? MAX_CANVAS_SIDE : maxCanvasSize)
  })
}

export function renderCappedPng(mindMap: MindMap, maxSize = MindMapOptions.maxCanvasSize): Promise<string> {
  const ratio = Math.min(devicePixelRatio, 1)
  return drawPicture(mindMap, false, ({ width, height }) =>
    fitSize(width * ratio, height * ratio, maxSize * ratio, maxSize * ratio),
  )
}

/** What is drawn of a node, taken before the first wait: the map may be edited or replaced meanwhile. */
interface Figure extends Box {
  readonly content: NodeContent
  readonly line: string
  readonly foldLabel: string
}

async function drawPicture(
  mindMap: MindMap,
  isTransparent: boolean,
  sizeFor: (box: Box) => [number, number],
): Promise<string> {
  const { themeConfig: theme, opt } = mindMap
  if (mindMap.isOutlineShown) mindMap.render()
  const figures = mindMap.renderer.nodes.flatMap(figureOf)
  if (!figures.length) throw new Error('no map to draw')
  const reach = figures.map((figure) => (figure.foldLabel ? growBox(figure, MindMapOptions.expandBtnSize, 0) : figure))
  const box = growBox(boundingBox(reach), MindMapOptions.exportPaddingX, MindMapOptions.exportPaddingY)
  const [width, height] = sizeFor(box)
  const scale = width / box.width
  const isSketched = scale < SKETCH_SCALE / 2
  const [images] = await Promise.all([loadImages(isSketched ? [] : figures), loadFonts(isSketched ? [] : figures)])

  const context = createCanvas(Math.max(1, Math.round(width)), Math.max(1, Math.round(height)))
  context.fillStyle = theme.backgroundColor
  if (!isTransparent) context.fillRect(0, 0, context.canvas.width, context.canvas.height)
  context.setTransform(scale, 0, 0, scale, -box.left * scale, -box.top * scale)
  Object.assign(context, { strokeStyle: theme.lineColor, lineWidth: theme.lineWidth, textBaseline: 'middle' })
  for (const { line } of figures) context.stroke(new Path2D(line))
  context.fillStyle = theme.node.color
  for (const figure of figures) {
    if (isSketched) context.fillRect(figure.left, figure.top, figure.width, figure.height)
    else drawNode(context, figure, images.get(figure), !!opt.isUseLeft)
    if (figure.foldLabel && !isSketched) drawFoldMark(context, figure, theme, !!opt.isUseLeft)
  }
  const url = context.canvas.toDataURL()
  Object.assign(context.canvas, { width: 0, height: 0 })
  if (!url.startsWith(PNG_PREFIX)) throw new Error('the picture came out empty')
  return url
}

function figureOf(node: DrawnNode): Figure[] {
  const { left, top, width, height, content, nodeData } = node
  const foldLabel = nodeData.children?.length ? expandLabel(nodeData) : ''
  return content ? [{ left, top, width, height, content, foldLabel, line: connectorPath(node) }] : []
}

async function loadImages(figures: readonly Figure[]): Promise<Map<Figure, HTMLImageElement>> {
  const images = new Map<Figure, HTMLImageElement>()
  const load = (figure: Figure) =>
    loadImage(figure.content.source.url).then(
      (image) => images.set(figure, image),
      (error: unknown) => MindMapOptions.errorHandler(MindMapErrorTypes.EXPORT_LOAD_IMAGE_ERROR, error),
    )
  await Promise.all(figures.filter((figure) => figure.content.image).map(load))
  return images
}

async function loadFonts(figures: readonly Figure[]): Promise<void> {
  const byStyle = Map.groupBy(figures, ({ content }) => content.source.style)
  const textOfFigures = (some: Figure[]) => some.map(({ content }) => content.source.text ?? '').join('')
  await Promise.all([...byStyle].map(([style, some]) => loadFont(style, textOfFigures(some))))
}

function drawNode(
  context: CanvasRenderingContext2D,
  { left, top, width, height, content }: Figure,
  picture: HTMLImageElement | undefined,
  isRightToLeft: boolean,
): void {
  const { image, text, source } = content
  const { style } = source
  context.beginPath()
  context.roundRect(left, top, width, height, style.borderRadius)
  Object.assign(context, { fillStyle: style.fillColor, strokeStyle: style.borderColor, lineWidth: style.borderWidth })
  context.fill()
  if (style.borderWidth) context.stroke()
  if (image && picture) context.drawImage(picture, left + image.left, top + image.top, image.width, image.height)
  if (!text) return
  const direction = isRightToLeft ? 'rtl' : 'ltr'
  Object.assign(context, { fillStyle: style.color, font: fontOf(style), textAlign: 'start', direction })
  const x = left + text.left + (isRightToLeft ? text.width : 0)
  for (const [index, line] of text.lines.entries()) context.fillText(line, x, top + text.top + lineMiddle(style, index))
}

/** A folded branch is not in the picture; its count says so. */
function drawFoldMark(context: CanvasRenderingContext2D, figure: Figure, theme: Theme, isLeft: boolean): void {
  const radius = MindMapOptions.expandBtnSize * 0.4
  const x = isLeft ? figure.left - radius - 2 : figure.left + figure.width + radius + 2
  const y = figure.top + figure.height / 2
  Object.assign(context, { strokeStyle: theme.lineColor, lineWidth: theme.lineWidth, fillStyle: theme.node.color })
  Object.assign(context, { font: `${radius}px sans-serif`, textAlign: 'center' })
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.stroke()
  context.fillText(figure.foldLabel, x, y)
}
