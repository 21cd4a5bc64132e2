import type { MindMap } from '../engine/mind_map.ts'
import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'

const AXES = {
  horizontal: { start: 'left', length: 'width', at: 'x' },
  vertical: { start: 'top', length: 'height', at: 'y' },
} as const
const MIN_THUMB_PX = 24

/** Scroll thumbs for a container that holds `#horizontalScrollbar > #horizontalThumb` and its vertical twin. */
export class MindScrollbar extends MindMapPlugin {
  constructor(args: PluginArguments) {
    super(args)
    bindScrollbar(this.mindMap, 'horizontal')
    bindScrollbar(this.mindMap, 'vertical')
  }
}

/** The map can be moved until its edge is in the middle of the canvas: the track stands for the map and one canvas. */
function bindScrollbar(mindMap: MindMap, name: keyof typeof AXES): void {
  const { el, view, renderer, signal } = mindMap
  const { start, length, at } = AXES[name]
  const track = el.querySelector<HTMLElement>(`#${name}Scrollbar`)
  const thumb = el.querySelector<HTMLElement>(`#${name}Thumb`)
  if (!track || !thumb) return
  /** Where the pointer holds the thumb, from the thumb's start. */
  let grip: number | undefined

  const update = () => {
    thumb.style.display = renderer.bounds ? 'block' : 'none'
    if (!renderer.bounds) return
    const [map, canvas] = [view.toScreen(renderer.bounds), mindMap[length]]
    const size = `max(${MIN_THUMB_PX}px, ${(100 * canvas) / (map[length] + canvas)}%)`
    const share = Math.min(1, Math.max(0, (canvas / 2 - map[start]) / map[length]))
    thumb.style[length] = size
    thumb.style[start] = `calc((100% - ${size}) * ${share})`
  }
  const moveThumbTo = (thumbStart: number) => {
    const [trackBox, thumbBox] = [track.getBoundingClientRect(), thumb.getBoundingClientRect()]
    const room = trackBox[length] - thumbBox[length]
    if (!renderer.bounds || room <= 0) return
    const map = view.toScreen(renderer.bounds)
    const share = Math.min(1, Math.max(0, (thumbStart - trackBox[start]) / room))
    const shift = mindMap[length] / 2 - share * map[length] - map[start]
    if (at === 'x') view.translateX(shift)
    else view.translateY(shift)
  }
  const press = (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
    if (event.button !== 0) return
    renderer.textEdit.hideEditTextBox()
    const box = thumb.getBoundingClientRect()
    // A press on the track brings the thumb's middle there.
    grip = event.target === thumb ? event[at] - box[start] : box[length] / 2
    thumb.className = `${name}Thumb-active`
    if (event.target !== thumb) moveThumbTo(event[at] - grip)
  }
  const release = () => {
    grip = undefined
    thumb.className = ''
  }

  track.addEventListener('mousedown', press, { signal })
  mindMap.on('mousemove', (event) => grip !== undefined && (event.buttons ? moveThumbTo(event[at] - grip) : release()))
  mindMap.on('mouseup', release)
  mindMap.event.ons('node_tree_render_end view_data_change resize', update)
  update()
}
