import { DeviceTypeResolver } from '../devices/size_tables.ts'
import { setVariables } from '../devices/text_measures.ts'
import { fileByRole } from '../fusion_note_utils.ts'
import type { FusionNoteInfo } from '../types.ts'
import { box, type LayerContext, loadPicture } from './layer_context.ts'

const BG_TOP_TRIM_PX = 2
const BG_DOT_REFERENCE_WIDTH = 1200
const BG_DOT_PATTERN = { sourceHeight: 72, firstCenterX: 202, firstCenterY: 2 } as const
const LINED_MODES = new Set([1, 2, 3, 6, 7])
const DOTTED_MODE = 4

/** Draws the page's template picture, or else its ruling, into the layer. */
export function drawBackground(context: LayerContext, layer: HTMLElement, totalHeight: number): void {
  const { note, page } = context
  const template = fileByRole(page.src, 'template.jpg')
  if (template) layer.replaceChildren(templateBox(context, template, totalHeight))
  else
    PageBackgroundRenderer.renderBackgroundChunked({
      noteInfo: note,
      container: layer,
      totalHeight,
      bgMode: page.bgMode,
    })
}

function templateBox(context: LayerContext, objectName: string, totalHeight: number): HTMLElement {
  const { note, sizes, config } = context
  const { editWidth, sourceWidth } = note
  const image = document.createElement('img')
  const isFitted = normalizeTemplateVersion(config.version) === 'v2'
  const holder = box('template-box', {
    paddingTop: `${sizes.px88}px`,
    width: `${isFitted ? editWidth : sourceWidth}px`,
    height: `${isFitted ? sourceWidth : totalHeight}px`,
  })
  if (isFitted)
    image.addEventListener('load', () => applyImageFit(image, { maxWidth: editWidth, maxHeight: sourceWidth }))
  else
    Object.assign(image.style, { width: `${editWidth}px`, height: `${sourceWidth - sizes.px88}px`, margin: '0 auto' })
  holder.append(image)
  loadPicture(context, image, objectName)
  return holder
}

interface RulingOptions {
  readonly noteInfo: FusionNoteInfo
  readonly container: HTMLElement
  readonly totalHeight: number
  readonly bgMode: number
}

export const PageBackgroundRenderer = {
  renderBackgroundChunked(options: RulingOptions): void {
    options.container.replaceChildren()
    PageBackgroundRenderer.renderChunked(options)
  },

  /** The patterns themselves stand in rulings.css, as "bg-1" to "bg-7". */
  renderChunked({ noteInfo: { source, editWidth, sourceWidth }, container, totalHeight, bgMode }: RulingOptions): void {
    const { round } = Math
    const sizes = DeviceTypeResolver.getDeviceType(source, editWidth)
    const pitch = round(sizes.px110y)
    const textLeft = round((sourceWidth - editWidth) / 2 + sizes.px50)
    const firstDotX = (BG_DOT_PATTERN.firstCenterX * sourceWidth) / BG_DOT_REFERENCE_WIDTH
    const firstDotY = round((BG_DOT_PATTERN.firstCenterY * pitch) / BG_DOT_PATTERN.sourceHeight)
    const ruling = box(`bg-render bg-${Number(bgMode) || 0}`, { width: `${sourceWidth}px` })
    setVariables(ruling, {
      '--bg-line-height-one': `${pitch}px`,
      '--bg-line-height-two': `${round(sizes.px77y)}px`,
      '--bg-line-height-three': `${round(sizes.px51)}px`,
      '--bg-dashed-line-length': `${round(sizes.px77y)}px`,
      '--bg-page-size': `${sourceWidth}px`,
      '--bg-dot-offset-x': `${round(textLeft + round(sizes.px2) - firstDotX)}px`,
    })
    container.style.height = `${totalHeight}px`
    const trim = bgMode === DOTTED_MODE ? round(sizes.px2) + firstDotY : BG_TOP_TRIM_PX
    if (bgMode === DOTTED_MODE || LINED_MODES.has(bgMode))
      container.style.paddingTop = `${Math.max(0, round(sizes.px186) - trim)}px`
    container.append(ruling)
  },
}

const normalizeTemplateVersion = (version?: string) => (version === 'v2' ? 'v2' : 'v1')

export const isPositiveNumber = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value > 0

interface Room {
  readonly maxWidth: number
  readonly maxHeight: number
}

export function fitImageSize({
  imageWidth,
  imageHeight,
  maxWidth,
  maxHeight,
}: Room & Record<'imageWidth' | 'imageHeight', number>) {
  if (![imageWidth, imageHeight, maxWidth, maxHeight].every(isPositiveNumber)) return undefined
  const height = (imageHeight * maxWidth) / imageWidth
  return height > maxHeight
    ? { width: (imageWidth * maxHeight) / imageHeight, height: maxHeight }
    : { width: maxWidth, height }
}

function applyImageFit(image: HTMLImageElement, room: Room): void {
  const size = fitImageSize({ imageWidth: image.naturalWidth, imageHeight: image.naturalHeight, ...room })
  if (size) Object.assign(image.style, { width: `${size.width}px`, height: `${size.height}px` })
}
