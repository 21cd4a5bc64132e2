import { fieldsOf } from '../../../base/is_record.ts'
import type { MixturePage } from '../../../base/model/mixture_note_model.ts'
import { fileByRole } from '../fusion_note_utils.ts'
import { box, type LayerContext, loadPicture, MOST_TILES } from './layer_context.ts'

/** The object names of a page's tiles from the top; "" where nothing is written. */
export function tilesOf({ hwSrc }: MixturePage): string[] {
  const numbers = Object.keys(fieldsOf(hwSrc))
    .filter((key) => key.includes('_hw.png'))
    .map((key) => Number.parseInt(key, 10))
    .filter((number) => number < MOST_TILES)
  return Array.from({ length: Math.max(-1, ...numbers) + 1 }, (_none, tile) => fileByRole(hwSrc, `${tile}_hw.png`))
}

export function handwritingLayer(context: LayerContext): HTMLElement {
  const layer = box('hw-layer-wrapper')
  const side = `${context.note.sourceWidth}px`
  for (const objectName of tilesOf(context.page)) {
    const tile = document.createElement(objectName ? 'img' : 'div')
    Object.assign(tile.style, { width: side, height: side })
    layer.append(tile)
    if (tile instanceof HTMLImageElement) loadPicture(context, tile, objectName)
  }
  return layer
}
