import { DRAW_MENU } from '#shell_in_page'
import type { MenuItem as PageMenuItem } from '../../base/bridge_types.ts'
import { isMac } from '../../base/env.ts'
import type { DrawnItem } from './drawn.ts'
import type { ShellWindow } from './window.ts'

/** Editing commands that the browser carries out itself, with the labels that they have by default. */
const ROLES = {
  undo: '撤销',
  redo: '还原',
  cut: '剪切',
  copy: '复制',
  paste: '粘贴',
  pasteandmatchstyle: '粘贴并匹配格式',
  delete: '删除',
  selectall: '全选',
} as const

const ROLE_COMMANDS: Readonly<Record<string, string>> = {
  pasteandmatchstyle: 'pasteAndMatchStyle',
  selectall: 'selectAll',
}

/** Windows in which a menu shows. */
const withMenu = new WeakSet<ShellWindow>()

export interface MenuItem extends Readonly<Omit<PageMenuItem, 'submenu' | 'click'>> {
  readonly submenu?: readonly MenuItem[]
  readonly click?: (event: { readonly triggeredBySelftest?: boolean }, window: ShellWindow | undefined) => void
}

/** Tells of every menu before it shows. */
export interface MenuPopup {
  readonly source: 'menu-popup' | 'tray-popup'
  readonly items: readonly MenuItem[]
  readonly window: ShellWindow | undefined
}

/** Draws a menu in the window's page and runs what the user chooses; settles when the menu is gone. */
export async function popUpMenu(
  window: ShellWindow,
  items: readonly MenuItem[],
  at: { readonly x: number; readonly y: number },
): Promise<void> {
  const byNumber = new Map<number, MenuItem>()
  withMenu.add(window)
  const number = await window.ask(DRAW_MENU, toDrawn(items, byNumber), at)
  withMenu.delete(window)
  const item = byNumber.get(Number(number))
  if (item) await chooseMenuItem(item, window)
}

/** Does what the item stands for, as if the user had chosen it; a menu that still shows goes away. */
export async function chooseMenuItem(item: MenuItem, window: ShellWindow | undefined, event = {}): Promise<void> {
  // the browser runs this after whatever draws the menu, whereas a key event could arrive before it
  if (window && withMenu.has(window)) await window.evaluate(`void dispatchEvent(new Event('shell-close-menu'))`)
  const role = item.role?.toLowerCase() ?? ''
  if (role in ROLES) await window?.input.edit(ROLE_COMMANDS[role] ?? role)
  item.click?.(event, window)
}

export function labelOf(item: MenuItem): string {
  return item.label ?? ROLES[item.role?.toLowerCase() as keyof typeof ROLES] ?? item.role ?? ''
}

function toDrawn(items: readonly MenuItem[], byNumber: Map<number, MenuItem>): DrawnItem[] {
  return items
    .filter((item) => item.visible !== false)
    .map((item) => {
      const number = byNumber.size + 1
      byNumber.set(number, item)
      return {
        number,
        label: labelOf(item),
        keys: item.accelerator?.replace('CommandOrControl', isMac ? 'Command' : 'Ctrl') ?? '',
        isSeparator: item.type === 'separator',
        isEnabled: item.enabled !== false,
        isChecked: item.checked === true,
        ...(item.submenu && { items: toDrawn(item.submenu, byNumber) }),
      }
    })
}
