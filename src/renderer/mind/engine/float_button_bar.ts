import type { DrawnNode } from './drawn_node.ts'
import { shiftInto } from './geometry.ts'
import type { MindMap } from './mind_map.ts'
import { nodeTexts } from './node_texts.ts'
import { MindMapOptions } from './options.ts'
import { createSvg, setAttributes } from './svg.ts'

/** All in pixels: the bar lies outside the drawing, so it keeps its size at any zoom. */
const GAP_TO_NODE = 24
const EDGE_MARGIN = 8
const POINTER = { halfWidth: 12, height: 16 }

/** Edit, fold, copy and delete right at a node, for the notebook, which has no context menu. */
export class FloatButtonBar {
  currentNode: DrawnNode | undefined
  private readonly mindMap: MindMap
  private readonly button = createSvg('g', { class: 'qtx-float-btn' })
  private readonly bar = createSvg('g')
  private readonly pointer = createSvg('path', { class: 'qtx-float-pointer' })
  private width = 0

  constructor(mindMap: MindMap) {
    this.mindMap = mindMap
    this.button.append(this.bar, this.pointer)
    for (const name of ['mousedown', 'mouseup', 'click', 'dblclick'])
      this.button.addEventListener(name, (event) => {
        event.stopPropagation()
        event.preventDefault()
      })
    mindMap.command.add('ADD_FLOAT_BUTTON_NODE', (node) => this.showFloatBtn(node))
    mindMap.command.add('HIDE_FLOAT_BUTTON_NODE', () => this.hideFloatBtn())
    for (const name of [
      'body_mousedown',
      'node_active',
      'before_show_text_edit',
      'expand_btn_click',
      'set_data',
    ] as const)
      mindMap.on(name, () => this.hideFloatBtn())
    for (const name of ['view_data_change', 'node_tree_render_end'] as const)
      mindMap.on(name, () => this.updateFloatBtnPos())
  }

  get floatBtnState(): boolean {
    return !!this.currentNode
  }

  showFloatBtn(node: DrawnNode): void {
    const { btnWidth, btnHeight: height, fontSize } = MindMapOptions.floatBtnConfig
    this.currentNode = node
    this.mindMap.svg.append(this.button)
    this.bar.replaceChildren()
    this.width = 0
    for (const [label, run] of this.actionsOf(node)) {
      const text = createSvg('text', { y: height / 2, 'font-size': fontSize }, label)
      const group = this.bar.appendChild(createSvg('g', { transform: `translate(${this.width})` }, text))
      const width = Math.ceil(text.getComputedTextLength()) + btnWidth / 2
      setAttributes(text, { x: width / 2 })
      group.prepend(createSvg('rect', { width, height, 'data-name': label }))
      if (this.width) group.append(createSvg('path', { d: `M0.5 10v${fontSize + 4}` }))
      group.addEventListener('click', () => {
        this.hideFloatBtn()
        run()
      })
      this.width += width
    }
    this.bar.prepend(createSvg('rect', { class: 'qtx-float-frame', width: this.width, height }))
    this.updateFloatBtnPos()
  }

  hideFloatBtn(): void {
    this.currentNode = undefined
    this.button.remove()
  }

  private actionsOf(node: DrawnNode): [label: string, run: () => void][] {
    const { mindMap } = this
    const fold = () => {
      mindMap.execCommand('SET_NODE_EXPAND', node, !node.isExpanded)
      mindMap.emit('expand_btn_click', node)
    }
    const duplicate = () => {
      mindMap.renderer.clipboard.copy()
      void mindMap.renderer.clipboard.paste(true)
    }
    const actions: [string, () => void][] = [
      [nodeTexts.edit, () => mindMap.emit('node_dblclick', node)],
      [node.isExpanded ? nodeTexts.fold : nodeTexts.expand, fold],
      [nodeTexts.copy, duplicate],
      [nodeTexts.delete, () => mindMap.execCommand('REMOVE_NODE')],
    ]
    return actions.filter(([, run]) => run !== duplicate || !node.isRoot)
  }

  /** Above the node, or below it where there is no room; never beyond the container's sides. */
  private updateFloatBtnPos(): void {
    if (!this.currentNode) return
    const { btnHeight } = MindMapOptions.floatBtnConfig
    const node = this.mindMap.view.toScreen(this.currentNode)
    const keptIn = (start: number, length: number) =>
      start + shiftInto(start, length, EDGE_MARGIN, this.mindMap.width - EDGE_MARGIN)
    const centre = node.left + node.width / 2
    const isBelow = node.top < btnHeight + GAP_TO_NODE
    const top = isBelow ? node.top + node.height + GAP_TO_NODE : node.top - GAP_TO_NODE - btnHeight
    const { halfWidth, height } = POINTER
    const tip = isBelow ? -height : height
    const start = `${keptIn(centre - halfWidth, 2 * halfWidth)} ${isBelow ? top + 1 : top + btnHeight - 1}`
    setAttributes(this.bar, { transform: `translate(${keptIn(centre - this.width / 2, this.width)} ${top})` })
    setAttributes(this.pointer, { d: `M${start}l${halfWidth} ${tip}l${halfWidth} ${-tip}` })
  }
}
