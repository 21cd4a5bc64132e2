/** Remembers the menu that popped up last, so that drivers can read it and choose from it. */
import type { SelftestContextMenu, SelftestMenuItemSummary, SelftestMethods } from '../../base/selftest.ts'
import { logger } from '../../base/node/logger.ts'
import { chooseMenuItem, type MenuItem, type MenuPopup } from '../shell/menu.ts'
import type { Shell } from '../shell/shell.ts'
import { matchesText, normalizeIndex, normalizeText, type Params } from './values.ts'

const UNSUPPORTED_SYSTEM_EDIT_ROLES = ['undo', 'redo', 'copy', 'cut', 'paste', 'pasteandmatchstyle', 'selectall']

interface MenuRecord {
  readonly item: MenuItem
  readonly summary: SelftestMenuItemSummary
}

let latestMenu: (MenuPopup & { readonly timestamp: number; readonly records: readonly MenuRecord[] }) | undefined
let popupCount = 0

export function installSelftestContextMenuHooks(shell: Shell): void {
  shell.on('menu', rememberContextMenu)
}

export function rememberContextMenu(popup: MenuPopup): void {
  popupCount++
  latestMenu = { ...popup, timestamp: Date.now(), records: flattenMenuItems(popup.items) }
}

/** Each item is followed by those of its submenu. */
export function flattenMenuItems(items: readonly MenuItem[]): MenuRecord[] {
  const records: MenuRecord[] = []
  const add = (below: readonly MenuItem[], above: readonly string[]): void => {
    for (const [index, item] of below.entries()) {
      const label = normalizeText(item.label || item.role || item.type || `item-${index}`)
      const path = [...above, label]
      const summary = {
        id: path.map((part) => part.replace(/[^\w\u4e00-\u9fa5-]+/g, '-')).join('/'),
        label,
        path,
        commandId: records.length + 1,
        type: item.type ?? (item.submenu ? 'submenu' : 'normal'),
        role: normalizeText(item.role),
        accelerator: normalizeText(item.accelerator),
        enabled: item.enabled !== false,
        visible: item.visible !== false,
        checked: item.checked === true,
        submenu: item.submenu !== undefined,
      }
      records.push({ item, summary })
      add(item.submenu ?? [], path)
    }
  }
  add(items, [])
  return records
}

export function captureSelftestContextMenu(): SelftestContextMenu {
  const items = latestMenu?.records.map(({ summary }) => summary) ?? []
  const { source = '', timestamp = Date.now() } = latestMenu ?? {}
  return { timestamp, source, popupCount, hasMenu: latestMenu !== undefined, itemCount: items.length, items }
}

export async function clickSelftestContextMenuItem(
  params: Params,
): Promise<SelftestMethods['clickContextMenuItem']['result']> {
  if (!latestMenu) {
    throw new Error('selftest context menu is not captured yet. Trigger a native context menu first.')
  }
  const [itemId, text, path] = [params.itemId, params.text, params.path].map(normalizeText)
  const exact = params.exact === true
  const index = normalizeIndex(params.index)
  const isMeant = ({ id, commandId, label, path: labels }: SelftestMenuItemSummary): boolean => {
    if (itemId) return itemId === id || itemId === String(commandId)
    if (path) return matchesText(labels.join(' > '), path, exact)
    return !!text && matchesText(label, text, exact)
  }
  const matches = latestMenu.records.filter(
    ({ summary }) =>
      isMeant(summary) && summary.visible && summary.enabled && !summary.submenu && summary.type !== 'separator',
  )
  const match = matches[index]
  if (!match) {
    const details = { itemId, text, path, exact, index, matchedCount: matches.length }
    throw new Error(`selftest context menu item not found: ${JSON.stringify(details)}`)
  }
  const { item, summary } = match
  if (UNSUPPORTED_SYSTEM_EDIT_ROLES.includes(summary.role.toLowerCase())) {
    throw new Error(
      `selftest does not support clicking native edit role "${summary.role}" automatically. Verify it manually or skip this role in automation.`,
    )
  }
  try {
    await chooseMenuItem(item, latestMenu.window, { triggeredBySelftest: true })
  } catch (error) {
    logger.error('[selftest] context menu item click failed', error)
    throw error
  }
  return { timestamp: Date.now(), item: summary, matchedCount: matches.length }
}
