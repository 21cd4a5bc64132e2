import type { ContextMenuMember, MenuItem } from '../base/bridge_types.ts'
import type { MainProcess } from './main_process.ts'

let lastMenu = 0

/** Context menus: the shell shows them, the chosen item's action runs here. */
export function contextMenuMember(main: MainProcess): ContextMenuMember {
  let shown: { readonly id: number; readonly items: readonly MenuItem[] } | undefined
  main.on('bridge:context-menu-choose', ({ id, path }) => {
    if (id !== shown?.id) return
    const list = path.slice(0, -1).reduce((items, index) => items[index]?.submenu ?? [], shown.items)
    list[path.at(-1) ?? -1]?.click?.()
  })
  return {
    contextMenu(template, { x, y } = {}) {
      shown = { id: ++lastMenu, items: [...template] }
      const place = x === undefined || y === undefined ? undefined : { x, y }
      main.send('bridge:context-menu', { id: shown.id, items: template, place })
    },
  }
}
