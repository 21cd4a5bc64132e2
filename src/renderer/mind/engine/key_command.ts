import type { MindMap } from './mind_map.ts'

type KeyHandler = (event: KeyboardEvent) => void

const KEY_NAMES: Readonly<Record<string, string>> = {
  Delete: 'Del',
  ArrowUp: 'Up',
  ArrowDown: 'Down',
  ArrowLeft: 'Left',
  ArrowRight: 'Right',
}

/** While a text is edited all other keys are the text's. These commit it first. */
const KEYS_WHILE_EDITING = new Set(['Control+z', 'Control+y', 'Control+=', 'Control+-', 'Control+i'])

/** The shortcuts of a map. Key strings read "Control+Shift+z", alternatives "Del|Backspace"; Cmd counts as Control. */
export class KeyCommand {
  private readonly mindMap: MindMap
  private readonly handlers = new Map<string, KeyHandler[]>()

  constructor(mindMap: MindMap) {
    this.mindMap = mindMap
    mindMap.el.addEventListener('keydown', (event) => this.onKeydown(event), { signal: mindMap.signal })
  }

  addShortcut(keys: string, handler: KeyHandler): void {
    for (const key of keys.split('|')) this.handlers.set(key, [...(this.handlers.get(key) ?? []), handler])
  }

  removeShortcut(keys: string, handler: KeyHandler): void {
    for (const key of keys.split('|'))
      this.handlers.set(key, this.handlers.get(key)?.filter((one) => one !== handler) ?? [])
  }

  hasCombinationKey(event: KeyboardEvent): boolean {
    return event.ctrlKey || event.metaKey || event.altKey || event.shiftKey
  }

  onKeydown(event: KeyboardEvent): void {
    if (event.altKey || isComposingKey(event)) return
    const keys = keyString(event)
    const handlers = this.handlers.get(keys) ?? []
    if (!handlers.length || (this.mindMap.renderer.textEdit.isEditing() && !KEYS_WHILE_EDITING.has(keys))) return
    event.preventDefault()
    event.stopPropagation()
    for (const handler of handlers) handler(event)
  }
}

/** The key that begins a composition has only the code 229 to show for it. */
export const isComposingKey = (event: KeyboardEvent): boolean => event.isComposing || event.keyCode === 229

function keyString({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent): string {
  const name = KEY_NAMES[key] ?? (key.length === 1 ? key.toLowerCase() : key)
  return `${ctrlKey || metaKey ? 'Control+' : ''}${shiftKey ? 'Shift+' : ''}${name}`
}
