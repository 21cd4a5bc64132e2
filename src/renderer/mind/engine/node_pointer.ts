/*
 * Translates mouse events into selection, hovering and button commands. A plain left press is
 * remembered in `press`, and the release decides whether it was a click or a drag. Buttons and
 * pictures are handled by listeners on the whole SVG, which find the node through the data-uid of
 * its group, so elements may come and go without binding anew.
 */
import type { DrawnNode } from './drawn_node.ts'
import type { MindMap } from './mind_map.ts'

/** A press that has moved less than this, in pixels, is still a click. */
const CLICK_SLACK = 4

/** What the pointer does to nodes: selecting, hovering, and their two buttons. */
export function bindNodePointer(mindMap: MindMap): void {
  const { renderer, svg, signal, opt } = mindMap
  let press: { node: DrawnNode; event: MouseEvent } | undefined

  mindMap.on('node_mousedown', (node, event) => {
    const isLeft = event.button === 0
    // Cleared first, so a press with a modifier or another button is not taken for a click on
    // release.
    press = undefined
    mindMap.focus()
    if (isLeft && (event.ctrlKey || event.metaKey)) mindMap.execCommand('SET_NODE_ACTIVE', node, !node.data.isActive)
    else if (isLeft && event.shiftKey && renderer.activeNodeList.length) mindMap.emit('shift_click_node', node, event)
    else {
      // A selection of several stays until the release: the press may be the start of dragging them all.
      if (!node.data.isActive) renderer.select([node])
      if (isLeft) press = { node, event }
    }
  })
  mindMap.on('node_mouseup', (node, event) => {
    // A move of 2 by 3 pixels is about 3.6 and still a click; 3 by 3 is about 4.2 and is not.
    const isClick = press?.node === node && Math.hypot(event.x - press.event.x, event.y - press.event.y) < CLICK_SLACK
    press = undefined
    if (!isClick) return
    // A click on one of several selected nodes narrows the selection to it, which the press had
    // put off.
    if (node !== renderer.onlyActiveNode) renderer.select([node])
    if (opt.deviceType === 'eink' && !opt.readonly) mindMap.execCommand('ADD_FLOAT_BUTTON_NODE', node)
  })
  mindMap.on('draw_click', () => {
    const { x, y } = mindMap.event.mousemoveOffset
    if (Math.hypot(x, y) < CLICK_SLACK && renderer.activeNodeList.length) mindMap.execCommand('CLEAR_ACTIVE_NODE')
  })

  const ownerOf = ({ target }: Event) => {
    const uid = target instanceof Element ? target.closest('.qtx-node')?.getAttribute('data-uid') : undefined
    return uid ? renderer.findNodeByUid(uid) : undefined
  }
  const clickButton = (event: MouseEvent) => {
    const node = ownerOf(event)
    if (!node || !(event.target instanceof Element)) return
    // The command is given no node: the add button is offered only on the sole active node.
    if (event.target.closest('.qtx-add-btn')) mindMap.execCommand('INSERT_CHILD_NODE')
    else if (event.target.closest('.qtx-expand-btn')) {
      // Sent before the command, so listeners still see the old fold state.
      mindMap.emit('expand_btn_click', node)
      mindMap.execCommand('SET_NODE_EXPAND', node, !node.isExpanded)
      mindMap.focus()
    }
  }
  svg.addEventListener('click', clickButton, { signal })
  // mouseover bubbles, so moving onto empty canvas arrives here too and ends the hover.
  svg.addEventListener('mouseover', (event) => renderer.painter.hover(ownerOf(event)), { signal })
  for (const name of ['dblclick', 'mouseenter', 'mouseleave', 'mousemove'] as const) {
    const reportPicture = (event: MouseEvent) => {
      const [node, image] = [ownerOf(event), event.target]
      if (!node || !(image instanceof SVGImageElement)) return
      if (name === 'dblclick') mindMap.emit('node_img_dblclick', node, event)
      else mindMap.emit(`node_img_${name}`, node, image, event)
    }
    // Entering and leaving do not bubble.
    svg.addEventListener(name, reportPicture, { signal, capture: true })
  }
  // Leaving the SVG brings no further mouseover inside it, so the hover is ended here.
  mindMap.on('svg_mouseleave', () => renderer.painter.hover(undefined))
}
