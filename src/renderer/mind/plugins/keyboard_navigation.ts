import type { DrawnNode } from '../engine/drawn_node.ts'
import { DIR, type Direction } from '../engine/options.ts'
import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'

/** Arrow keys move the selection; with Shift they, and a click, extend it. */
export class KeyboardNavigation extends MindMapPlugin {
  /** Where the range of a Shift+click begins. */
  private firstShiftNode: DrawnNode | undefined

  constructor(args: PluginArguments) {
    super(args)
    for (const direction of Object.values(DIR)) {
      this.mindMap.keyCommand.addShortcut(direction, () => this.move(direction))
      this.mindMap.keyCommand.addShortcut(`Shift+${direction}`, () => this.extend(direction))
    }
    this.mindMap.on('shift_click_node', (node) => this.selectRange(node))
  }

  private move(direction: Direction): void {
    const { renderer } = this.mindMap
    const current = renderer.activeNodeList.at(-1)
    const target = current ? (this.neighbourOf(current, direction) ?? current) : renderer.root
    if (target) this.mindMap.execCommand('GO_TARGET_NODE', target)
  }

  /** Going back to a node that is selected already shrinks the selection. */
  private extend(direction: Direction): void {
    const { renderer, view } = this.mindMap
    const current = renderer.activeNodeList.at(-1)
    const target = current && this.neighbourOf(current, direction)
    if (!target) return
    if (target.data.isActive) renderer.removeNodeFromActiveList(current)
    else renderer.addNodeToActiveList(target)
    view.reveal(target)
  }

  private selectRange(node: DrawnNode): void {
    const { renderer } = this.mindMap
    if (!node.parent || node.isGeneralization) return
    if (renderer.activeNodeList.some((one) => one.parent !== node.parent || one.isGeneralization))
      return renderer.select([])
    const siblings = node.parent.children
    if (renderer.onlyActiveNode || !this.firstShiftNode || !siblings.includes(this.firstShiftNode))
      this.firstShiftNode = renderer.activeNodeList[0]
    const ends = [siblings.indexOf(this.firstShiftNode ?? node), siblings.indexOf(node)]
    renderer.select(siblings.slice(Math.min(...ends), Math.max(...ends) + 1))
  }

  private neighbourOf(node: DrawnNode, direction: Direction): DrawnNode | undefined {
    const { renderer, opt } = this.mindMap
    if (direction === DIR.LEFT || direction === DIR.RIGHT)
      return (direction === DIR.LEFT) === !opt.isUseLeft ? node.parent : (node.children[0] ?? node.generalizationNode)
    const layer = renderer.nodes
      .filter((one) => one.layerIndex === node.layerIndex && !one.isGeneralization)
      .sort((a, b) => a.top - b.top)
    return direction === DIR.UP
      ? (layer.findLast((one) => one.top < node.top) ?? node.parent)
      : (layer.find((one) => one.top > node.top) ?? node.children[0])
  }
}
