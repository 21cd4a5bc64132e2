import type { Point } from '../engine/geometry.ts'
import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'
import { applyStroke } from './stroke_gesture.ts'

const RIGHT_BUTTON = 2

/** Asks the host for the menu of the selected nodes, and takes the notebook's pen strokes. */
export class RightClick extends MindMapPlugin {
  private strokeStart: Point | undefined

  constructor(args: PluginArguments) {
    super(args)
    const { mindMap } = this
    const fromDevice = (x: number, y: number) =>
      mindMap.toPos(Math.round(x / devicePixelRatio), Math.round(y / devicePixelRatio))
    mindMap.command.add('GESTURE', ({ downX, downY, upX, upY }) =>
      applyStroke(mindMap, fromDevice(downX, downY), fromDevice(upX, upY)),
    )
    mindMap.on('node_mousedown', (_node, event) => {
      if (event.button === RIGHT_BUTTON) this.strokeStart = mindMap.toPos(event.clientX, event.clientY)
    })
    mindMap.on('node_mouseup', (_node, event) => event.button === RIGHT_BUTTON && this.askForMenu(event))
    mindMap.on('mouseup', (event) => {
      const from = this.strokeStart
      this.strokeStart = undefined
      if (from && event?.button === RIGHT_BUTTON)
        applyStroke(mindMap, from, mindMap.toPos(event.clientX, event.clientY))
    })
  }

  private askForMenu({ clientX: x, clientY: y }: MouseEvent): void {
    const { activeNodeList, onlyActiveNode } = this.mindMap.renderer
    if (!activeNodeList.length) return
    window.EXT_API?.contextMenu?.({ type: onlyActiveNode ? 0 : 1, x, y, isRoot: !!onlyActiveNode?.isRoot })
  }
}
