import { fieldsOfJson } from '../../../base/read_values.ts'
import { HtmlCleaner } from '../../shared/html/clean_html.ts'
import { decodeAnswer, FusionNoteUtils } from '../fusion_note_utils.ts'
import { box, type LayerContext } from './layer_context.ts'

export const EDITOR_ID = 'fusion-rich-editor'
/** The editor's frame reaches beyond the text, for the handles of pictures and the caret. */
const EDITOR_MARGINS_PX = 40

let cleaner: HtmlCleaner | undefined

export function textLayerWidth({ note, sizes, config }: Pick<LayerContext, 'note' | 'sizes' | 'config'>): number {
  return note.editWidth - 2 * sizes.px108 + 9 + (config.readonly ? 0 : EDITOR_MARGINS_PX)
}

/** The text of a page that is only read. `onMissing` tells that the host did not have it. */
export function readonlyTextLayer(context: LayerContext, objectName: string, onMissing: () => void): HTMLElement {
  const wrapper = box('text-layer-wrapper')
  const layer = wrapper.appendChild(box('text-layer fusion-text', { width: `${textLayerWidth(context)}px` }))
  layer.id = context.loader.addCache({
    type: 'txt',
    objectName,
    relativeKey: 'page.bin',
    idx: context.page.index,
    callback: (html) => {
      if (html === undefined) return onMissing()
      layer.replaceChildren((cleaner ??= new HtmlCleaner()).fragment(html))
      handleTxtDirection(layer, context.config.readonlyAutoDirection)
      renderTxtImage(context, layer)
    },
  })
  return wrapper
}

/**
 * Gives the pictures of page text their sizes and sources. Each change is made through `change`, by which the editor
 * keeps it from counting as an edit.
 */
export function renderTxtImage(
  { page, loader, config }: LayerContext,
  root: HTMLElement,
  change = (apply: () => void) => apply(),
): void {
  for (const image of root.querySelectorAll<HTMLImageElement>('img[data-data]')) {
    if (image.getAttribute('src')) continue
    const data = fieldsOfJson(decodeAnswer(image.getAttribute('data-data') ?? ''))
    const isMindMap = data['type'] === 'mind_map'
    const given = data[isMindMap ? 'timeName' : 'name']
    const name = typeof given === 'string' || typeof given === 'number' ? String(given) : ''
    const objectName = FusionNoteUtils.getUrl(name, isMindMap ? 'mind_map' : '', 'image', page)
    change(() => {
      for (const side of ['width', 'height'])
        if (Number(data[side]) > 0 && !image.hasAttribute(side)) image.setAttribute(side, String(data[side]))
      if (name) image.setAttribute('data-mce-jmq-id', isMindMap ? `mm_pic_${name}.png` : name)
      if (config.directionality === 'rtl' && image.parentElement?.tagName === 'P')
        image.parentElement.classList.add('rgt')
    })
    if (!objectName) continue
    loader.addCache({
      type: 'image',
      objectName,
      idx: page.index,
      callback: (address) => address && change(() => image.setAttribute('src', address)),
    })
  }
}

const hasArabicText = (element: Element): boolean => /\p{Script=Arabic}/u.test(element.textContent)

function handleTxtDirection(layer: HTMLElement, setsDirection: boolean): void {
  for (const block of [...layer.children].filter(hasArabicText)) {
    block.classList.add('rgt')
    if (setsDirection) block.setAttribute('dir', 'rtl')
  }
}
