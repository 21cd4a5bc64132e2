import type { NoteEditor } from '../types.ts'
import type { MenuEntry } from './floating_menu.ts'

interface LeftQuickMenu {
  /** What can be done with the block. */
  readonly fetch: (block: HTMLElement) => readonly (readonly MenuEntry[])[]
}

/** What the editor's registry of buttons and menus offers beyond that of the core. */
interface MenuRegistry {
  addQuickMenu(name: string, spec: MenuEntry): void
  addLeftQuickMenu(name: string, spec: LeftQuickMenu): void
  addRelatedComponent(name: string, spec: object): void
  getAll(): {
    readonly quickMenus: Readonly<Record<string, MenuEntry & { type: string }>>
    readonly leftQuickMenus: Readonly<Record<string, LeftQuickMenu & { type: string }>>
    readonly relatedComponents: Readonly<Record<string, object>>
  }
}

export function menuRegistry(editor: NoteEditor): MenuRegistry {
  return editor.ui.registry as unknown as MenuRegistry
}

export function extendRegistry(editor: NoteEditor): void {
  const registry = editor.ui.registry
  const added = { quickMenus: {}, leftQuickMenus: {}, relatedComponents: {} }
  const adder = (collection: Record<string, object>, type: string) => (name: string, spec: object) => {
    collection[name.toLowerCase()] = { ...spec, type }
  }
  const getAll = registry.getAll.bind(registry)
  Object.assign(registry, {
    addQuickMenu: adder(added.quickMenus, 'quickmenu'),
    addLeftQuickMenu: adder(added.leftQuickMenus, 'leftquickmenu'),
    addRelatedComponent: adder(added.relatedComponents, 'relatedcomponent'),
    getAll: () => ({ ...getAll(), ...added }),
  })
}
