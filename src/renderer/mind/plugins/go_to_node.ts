import type { DrawnNode } from '../engine/drawn_node.ts'
import { shiftInto } from '../engine/geometry.ts'
import type { MindMap } from '../engine/mind_map.ts'
import { MindMapOptions } from '../engine/options.ts'
import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'

const FIT_PADDING = 60

/** Goes to a node, wherever it is folded away, and fits each new tree into the view. */
export class GoToNode extends MindMapPlugin {
  constructor(args: PluginArguments) {
    super(args)
    const { mindMap } = this
    mindMap.on('set_data', () => fitWholeMap(mindMap))
    mindMap.command.replace('GO_TARGET_NODE', (target, done) => {
      const uid = typeof target === 'string' ? target : target.uid
      mindMap.renderer.expandToNodeUid(uid)
      const node = mindMap.renderer.findNodeByUid(uid)
      if (!node) return
      mindMap.renderer.select([node])
      bringNodeIntoView(mindMap, node)
      done?.(node)
    })
  }
}

export function fitWholeMap({ view }: MindMap): void {
  view.fit(undefined, false, FIT_PADDING, false)
}

function bringNodeIntoView({ view, width, height }: MindMap, node: DrawnNode): void {
  const margin = MindMapOptions.fitPadding * view.scale
  const box = view.toScreen(node)
  view.translateXY(
    shiftInto(box.left, box.width, margin, width - margin),
    shiftInto(box.top, box.height, margin, height - margin),
  )
}
