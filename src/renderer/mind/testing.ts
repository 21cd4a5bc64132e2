import { onTestFinished } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import '../shared/theme/tokens.css'
import { createEngine } from './create_engine.ts'
import type { MindMapNode, NodeData } from './data/mind_map_node.ts'
import type { Point } from './engine/geometry.ts'
import type { ConstructionOptions } from './engine/options.ts'
import { createCanvas } from './engine/pictures.ts'

/** A node whose uid is its text. */
export function branch(text: string | NodeData, ...children: (MindMapNode | string)[]): MindMapNode {
  const data = typeof text === 'string' ? { text, uid: text } : text
  return { data, children: children.map((child) => (typeof child === 'string' ? branch(child) : child)) }
}

/** "R(A(A1) B)"; an empty text reads "_". */
export function shape(node: MindMapNode | undefined): string {
  const children = node?.children?.length ? `(${node.children.map(shape).join(' ')})` : ''
  return node ? (node.data.text || '_') + children : ''
}

/** A transparent picture with a black block in it. */
export function inkPicture(width: number, height: number, color = '#000'): string {
  const context = createCanvas(width + 30, height + 40)
  context.fillStyle = color
  context.fillRect(10, 20, width, height)
  return context.canvas.toDataURL()
}

export function handwriting(uid: string, recognised: string): NodeData {
  return {
    uid,
    text: '',
    _showType: 0,
    _oldText: recognised,
    image: inkPicture(90, 20),
    imageSize: { width: 120, height: 60 },
  }
}

/** An engine of 900 × 600 pixels with this tree, until the test ends. */
export async function showMap(tree = branch('R', branch('A', 'A1'), 'B'), options?: Partial<ConstructionOptions>) {
  await page.viewport(900, 600)
  const el = document.body.appendChild(document.createElement('div'))
  el.style.cssText = 'position: fixed; left: 0; top: 0; width: 900px; height: 600px'
  for (const [name, place] of Object.entries({
    horizontal: 'inset: auto 0 0; height: 12px',
    vertical: 'inset: 0 0 0 auto; width: 12px',
  })) {
    const track = el.appendChild(Object.assign(document.createElement('div'), { id: `${name}Scrollbar` }))
    const thumb = track.appendChild(Object.assign(document.createElement('div'), { id: `${name}Thumb` }))
    track.style.cssText = `position: absolute; ${place}`
    thumb.style.cssText = 'position: absolute; width: 100%; height: 100%'
  }
  const { mindMap, operations } = createEngine({ el, theme: 'color', deviceType: 'electron', ...options })
  onTestFinished(() => {
    mindMap.destroy()
    el.remove()
  })
  const changes: string[] = []
  mindMap.on('data_change', (changed) => changes.push(shape(changed)))
  operations.setData(tree)

  const node = (uid: string) => {
    const found = mindMap.renderer.findNodeByUid(uid)
    if (!found) throw new Error(`no node ${uid}`)
    return found
  }
  const middleOf = (uid: string) => {
    const { left, top, width, height } = mindMap.view.toScreen(node(uid))
    return { x: left + width / 2, y: top + height / 2 }
  }
  return {
    el,
    mindMap,
    operations,
    node,
    middleOf,
    click: (uid: string, button: 'left' | 'right' = 'left') => userEvent.click(el, { position: middleOf(uid), button }),
    doubleClick: (uid: string) => userEvent.dblClick(el, { position: middleOf(uid) }),
    selected: () => mindMap.renderer.activeNodeList.map(({ data }) => data.text).join(' '),
    shown: () => shape(mindMap.getData()),
    /** The trees that were reported as changes, with one that was still waiting. */
    recorded: () => {
      mindMap.command.addHistory.flush()
      return changes
    },
  }
}

export const ctrl = (keys: string): string => `{Control>}${keys}{/Control}`
export const shift = (keys: string): string => `{Shift>}${keys}{/Shift}`

/** Sends a command of the DevTools protocol, for input that `userEvent` cannot make. */
export function devTools(method: string, params: object): Promise<unknown> {
  return (cdp() as unknown as { send(method: string, params: object): Promise<unknown> }).send(method, params)
}

/** Presses a button at the first point and moves through the others; gives the function that releases it. */
export async function holdMouse(path: readonly Point[], button: 'left' | 'right' = 'left', modifiers = 0) {
  // The test's page is a scaled frame.
  const frame = window.frameElement?.getBoundingClientRect() ?? { left: 0, top: 0, width: innerWidth }
  const scale = frame.width / innerWidth
  const send = (type: string, { x, y }: Point) =>
    devTools('Input.dispatchMouseEvent', {
      type,
      x: frame.left + x * scale,
      y: frame.top + y * scale,
      button,
      buttons: type === 'mouseReleased' ? 0 : { left: 1, right: 2 }[button],
      clickCount: 1,
      modifiers,
    })
  for (const [index, point] of path.entries()) await send(index ? 'mouseMoved' : 'mousePressed', point)
  return () => send('mouseReleased', path.at(-1) ?? { x: 0, y: 0 })
}
