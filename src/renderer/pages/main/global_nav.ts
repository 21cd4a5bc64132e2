import { appStore } from '../../shared/store/app_store.ts'

/** How usage reports name the parts of the program. */
const MODULES: Readonly<Record<string, readonly string[]>> = {
  settings: ['settings'],
  note: ['notes', 'recycle', 'cloud', 'article', 'document', 'screen'],
  schedule: ['schedule', 'calendar', 'things', 'nimble'],
  tessary: ['mentra'],
  reading: ['book', 'book_bookshelf', 'book_offcie', 'book_cloud', 'book_article', 'book_fileport'],
}

export function resolveGlobalNavAnalyticsModule(menu: string): string | undefined {
  return Object.keys(MODULES).find((module) => MODULES[module]?.includes(menu.trim()))
}

export function trackGlobalNavItemSwitch(before: string | undefined, after: string, navState: string): void {
  if (!before || before === after) return
  const fields = { module_before: before, module_after: after, nav_state: navState }
  globalThis.VexoCollector?.onEvent('nav_item_switch', fields, 'global_nav')
}

/** Notes where the user comes from; the returned function reports the switch once it has happened. */
export function watchNavSwitch(): (after: string) => void {
  const before = resolveGlobalNavAnalyticsModule(appStore.activeMenu || 'notes')
  const state = appStore.sidebarShow ? 'expanded' : 'collapsed'
  return (after) => trackGlobalNavItemSwitch(before, after, state)
}
