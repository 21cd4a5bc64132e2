import type { MindMap } from './mind_map.ts'

/** Tab repeats while it is held, and each time adds a child: not faster than this. */
const CHILD_REPEAT_MS = 100

export function registerDefaultShortcuts(mindMap: MindMap): void {
  const { keyCommand, renderer } = mindMap
  let lastChildAt = -Infinity
  // The child is there at once: what is typed right after Tab belongs to it.
  const insertChild = (event: KeyboardEvent) => {
    if (event.repeat && event.timeStamp - lastChildAt < CHILD_REPEAT_MS) return
    lastChildAt = event.timeStamp
    mindMap.execCommand('INSERT_CHILD_NODE')
  }
  const edits: Record<string, (event: KeyboardEvent) => void> = {
    'Control+z': () => mindMap.execCommand('BACK'),
    'Control+y': () => mindMap.execCommand('FORWARD'),
    'Tab|Insert': insertChild,
    Enter: () => mindMap.execCommand(renderer.onlyActiveNode?.isRoot ? 'INSERT_CHILD_NODE' : 'INSERT_NODE'),
    'Shift+Enter': () => mindMap.execCommand('INSERT_NODE', true, [], null, [], 'UP'),
    'Control+Enter': () => mindMap.execCommand('INSERT_PARENT_NODE'),
    'Del|Backspace': () => mindMap.execCommand('REMOVE_NODE'),
    'Shift+Backspace': () => mindMap.execCommand('REMOVE_CURRENT_NODE'),
    'Control+g': () => mindMap.execCommand('ADD_GENERALIZATION'),
    'Control+l': () => mindMap.execCommand('RESET_LAYOUT'),
    'Control+Up': () => mindMap.execCommand('UP_NODE'),
    'Control+Down': () => mindMap.execCommand('DOWN_NODE'),
    F2: () => renderer.onlyActiveNode && mindMap.emit('node_dblclick', renderer.onlyActiveNode),
  }
  for (const [keys, edit] of Object.entries(edits))
    keyCommand.addShortcut(keys, (event) => !mindMap.opt.readonly && edit(event))
  keyCommand.addShortcut('/', () => toggleActiveExpand(mindMap))
  keyCommand.addShortcut('Control+a', () => mindMap.execCommand('SELECT_ALL'))
  keyCommand.addShortcut('Control+r', () => renderer.setRootNodeCenter())
}

export function toggleActiveExpand(mindMap: MindMap): void {
  const { renderer } = mindMap
  for (const node of renderer.activeNodeList)
    if (renderer.findNodeByUid(node.uid)) mindMap.execCommand('SET_NODE_EXPAND', node, !node.isExpanded)
}
