import { LEAST_TILES, type MixturePage } from '../../../base/model/mixture_note_model.ts'
import type { DeviceSizeTable } from '../devices/size_tables.ts'
import type { PageResourceLoader } from '../page_resource_loader.ts'
import type { FusionNoteInfo, RendererExtraConfig } from '../types.ts'

/** What the layers of one page are drawn from. */
export interface LayerContext {
  readonly note: FusionNoteInfo
  readonly page: MixturePage
  readonly sizes: DeviceSizeTable
  readonly config: RendererExtraConfig
  readonly loader: PageResourceLoader
}

/** Far beyond any real page, and within what a browser lays out. A damaged count is drawn as this many. */
export const MOST_TILES = 500

export function tileCountOf({ hwCount }: MixturePage): number {
  return hwCount >= 1 ? Math.min(Math.ceil(hwCount), MOST_TILES) : LEAST_TILES
}

export function box(className: string, style: Partial<CSSStyleDeclaration> = {}): HTMLDivElement {
  const element = document.createElement('div')
  if (className) element.className = className
  Object.assign(element.style, style)
  return element
}

/** The picture stays without a source when the host does not have it. */
export function loadPicture({ loader, page, config }: LayerContext, image: HTMLImageElement, objectName: string): void {
  image.alt = ''
  // A page's handwriting takes a tenth of a second to decode, for which its text would wait; a printed page has both.
  if (!config.readonly) image.decoding = 'async'
  image.id = loader.addCache({
    type: 'image',
    objectName,
    idx: page.index,
    callback: (address) => {
      if (address) image.src = address
    },
  })
}
