import { MindMap } from './engine/mind_map.ts'
import { ExportHelpers } from './plugins/export_helpers.ts'
import { GoToNode } from './plugins/go_to_node.ts'
import { HostBridge, type MindOperations } from './plugins/host_bridge.ts'
import { MarkdownImport } from './plugins/markdown_import.ts'
import { RightClick } from './plugins/right_click.ts'
import type { ConstructionOptions } from './engine/options.ts'

MindMap.usePlugin(ExportHelpers)
  .usePlugin(MarkdownImport)
  .usePlugin(GoToNode)
  .usePlugin(HostBridge)
  .usePlugin(RightClick)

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
