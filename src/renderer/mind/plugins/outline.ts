import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'
import { caretIn } from '../outline/outline_edits.ts'
import { OutlineView } from '../outline/outline_view.ts'

/** The map as an indented list, which lies over the canvas and edits the same tree in the same history. */
export class Outline extends MindMapPlugin {
  private outlineView: OutlineView | undefined

  constructor(args: PluginArguments) {
    super(args)
    const { mindMap } = this
    mindMap.command.add('show_outline', () => this.show())
    mindMap.command.add('hide_outline', () => this.hide())
    mindMap.command.add('undo_outline', () => this.outlineView?.undo())
    mindMap.command.add('redo_outline', () => this.outlineView?.redo())
    mindMap.on('save_edit_status', () => this.outlineView?.commit())
    mindMap.on('set_data', () => this.outlineView?.reload())
    mindMap.on('update_data', () => this.outlineView?.update())
  }

  /** The items in which the selection begins and ends. */
  selectedUids(): string[] {
    const range = this.outlineView?.renderer.getRangeInfo()
    return range ? [range.start.uid, range.end.uid] : []
  }

  override beforePluginDestroy(): void {
    this.hide()
  }

  /** The caret begins in the node that was selected. */
  private show(): void {
    const { mindMap } = this
    if (this.outlineView) return
    mindMap.emit('save_edit_status')
    const selected = mindMap.renderer.onlyActiveNode?.nodeData
    mindMap.renderer.select([])
    this.outlineView = new OutlineView(mindMap)
    mindMap.isOutlineShown = mindMap.el.inert = true
    if (selected) this.outlineView.renderer.applyRangeInfo({ start: caretIn(selected), end: caretIn(selected) })
  }

  private hide(): void {
    const { mindMap } = this
    if (!this.outlineView) return
    this.outlineView.remove()
    this.outlineView = undefined
    mindMap.isOutlineShown = mindMap.el.inert = false
    mindMap.render()
    mindMap.view.transform()
  }
}
