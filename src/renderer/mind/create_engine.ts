import { MindMap } from './engine/mind_map.ts'
import { Drag } from './plugins/drag.ts'
import { ExportHelpers } from './plugins/export_helpers.ts'
import { GoToNode } from './plugins/go_to_node.ts'
import { HostBridge, type MindOperations } from './plugins/host_bridge.ts'
import { KeyboardNavigation } from './plugins/keyboard_navigation.ts'
import { MarkdownImport } from './plugins/markdown_import.ts'
import { MindScrollbar } from './plugins/mind_scrollbar.ts'
import { Outline } from './plugins/outline.ts'
import { RectSelect } from './plugins/rect_select.ts'
import { RightClick } from './plugins/right_click.ts'
import type { ConstructionOptions } from './engine/options.ts'

MindMap.usePlugin(KeyboardNavigation)
  .usePlugin(ExportHelpers)
  .usePlugin(MarkdownImport)
  .usePlugin(GoToNode)
  .usePlugin(Drag)
  .usePlugin(HostBridge)
  .usePlugin(RightClick)
  .usePlugin(Outline)
  .usePlugin(MindScrollbar)
  .usePlugin(RectSelect)

export interface Engine {
  readonly mindMap: MindMap
  /** The engine's members of `JSHook`, with their types. */
  readonly operations: MindOperations
}

/** An engine with all plug-ins. A page has one at a time. */
export function createEngine(options: ConstructionOptions): Engine {
  const mindMap = new MindMap(options)
  const bridge = MindMap.plugins.find(HostBridge)
  if (bridge?.mindMap !== mindMap) throw new Error('the page has a mind map already')
  return { mindMap, operations: bridge.operations }
}
