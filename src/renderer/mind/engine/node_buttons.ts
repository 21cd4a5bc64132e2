import { countDescendants, type MindMapNode } from '../data/mind_map_node.ts'
import { MindMapOptions } from './options.ts'
import { createSvg } from './svg.ts'

const MAX_SHOWN_COUNT = 99

/** What the fold button says: nothing while the children show, else how many nodes are hidden. */
export function expandLabel(record: MindMapNode): string {
  if (record.data.expand !== false) return ''
  const count = countDescendants(record)
  return count > MAX_SHOWN_COUNT ? '...' : String(count)
}

/** Both buttons are drawn from the node's edge, at (0, 0); `side` is 1 for its right edge and -1 for its left. */
export function createExpandButton(label: string, side: number): SVGGElement {
  const size = MindMapOptions.expandBtnSize
  const [centre, radius] = [(size * 5 * side) / 8, (size * 3) / 8 - 2]
  return createSvg(
    'g',
    { class: 'qtx-expand-btn' },
    createSvg('circle', { class: 'qtx-btn-target', cx: centre, r: size / 2 }),
    createSvg('path', { d: `M0 0H${centre}` }),
    createSvg('circle', { cx: centre, r: radius }),
    label ? createSvg('text', { x: centre }, label) : createSvg('path', { d: `M${centre - radius / 2} 0h${radius}` }),
  )
}

/** `offset` leaves room for the fold button. */
export function createAddButton(offset: number, side: number): SVGGElement {
  const size = MindMapOptions.addBtnSize
  const centre = (offset + size) * side
  return createSvg(
    'g',
    { class: 'qtx-add-btn' },
    createSvg('circle', { class: 'qtx-btn-target', cx: centre, r: size * 0.7 }),
    createSvg('path', { d: `M${(offset + 2) * side} 0H${centre}` }),
    createSvg('circle', { cx: centre, r: size / 2 }),
    createSvg('path', { d: `M${centre - size / 4} 0h${size / 2}M${centre} ${-size / 4}v${size / 2}` }),
  )
}
