import { pageStorage } from '../../../base/page_storage.ts'
import { isMentraVidiEnabled } from '../mentra_vidi_feature.ts'

/** The main window opens on the page that it showed last. */

export const MAIN_MENUS = ['notes', 'schedule', 'book', 'things', 'recycle', 'mentra'] as const
export type MainMenu = (typeof MAIN_MENUS)[number]
const SCHEDULE_MENUS = ['calendar', 'things', 'nimble'] as const
export type ScheduleMenu = (typeof SCHEDULE_MENUS)[number]

const HAS_OPENED = 'main_has_opened_v1'
const LAST_ROUTE = 'main_last_route_v1'
const ACTIVE_MENU = 'main_active_menu_v1'
const ACTIVE_SCHEDULE_MENU = 'main_active_schedule_menu_v1'

const ROOTS = ['/layout/list', '/layout/schedule', '/layout/mentra', '/layout/recycle', '/layout/book']

interface VisitedRoute {
  path: string
  fullPath?: string
  name?: unknown
}

/** Called by the main window's router. */
export function routeMemory(route: VisitedRoute): void {
  pageStorage.setText(HAS_OPENED, '1')
  const path = normalize(route.fullPath || route.path)
  if (isRestorable(path)) pageStorage.setText(LAST_ROUTE, path)
  if (isScheduleMenu(route.name)) {
    rememberScheduleMenu(route.name)
    rememberMenu('schedule')
  } else if (path.startsWith('/layout/book')) rememberMenu('book')
  else if (path.startsWith('/layout/list')) rememberMenu('notes')
  else if (isOpenMenu(route.name)) rememberMenu(route.name)
}

export function resolveMainStartRoute(): string {
  const last = normalize(read(LAST_ROUTE))
  return read(HAS_OPENED) === '1' && isRestorable(last) ? last : defaultRoute()
}

export function initialMenu(): MainMenu {
  const stored = read(ACTIVE_MENU)
  return isOpenMenu(stored) ? stored : menuOf(resolveMainStartRoute())
}

export function initialScheduleMenu(): ScheduleMenu {
  const stored = read(ACTIVE_SCHEDULE_MENU)
  return isScheduleMenu(stored) ? stored : 'calendar'
}

export function rememberMenu(menu: string): void {
  if (isMenu(menu)) pageStorage.setText(ACTIVE_MENU, menu)
}

export function rememberScheduleMenu(menu: string): void {
  if (isScheduleMenu(menu)) pageStorage.setText(ACTIVE_SCHEDULE_MENU, menu)
}

const read = (key: string): string => pageStorage.getText(key)?.trim() ?? ''

const defaultRoute = (): string => (isMentraVidiEnabled() ? '/layout/mentra' : '/layout/list')

/** The next start shows the shelf and not a book, and follows no link a second time. */
function normalize(path: string): string {
  const trimmed = path.trim()
  if (trimmed.startsWith('/layout/schedule/')) return trimmed.replace(/\?.*/, '')
  return trimmed.startsWith('/layout/book/') ? '/layout/book' : trimmed
}

function isRestorable(path: string): boolean {
  const root = ROOTS.find((one) => path === one || path.startsWith(`${one}/`))
  return root !== undefined && (root !== '/layout/mentra' || isMentraVidiEnabled())
}

function menuOf(path: string): MainMenu {
  const menus = ['schedule', 'book', 'mentra', 'recycle'] as const
  return menus.find((menu) => path.startsWith(`/layout/${menu}`)) ?? 'notes'
}

const isMenu = (name: unknown): name is MainMenu => MAIN_MENUS.some((menu) => menu === name)
const isOpenMenu = (name: unknown): name is MainMenu => isMenu(name) && (name !== 'mentra' || isMentraVidiEnabled())
const isScheduleMenu = (name: unknown): name is ScheduleMenu => SCHEDULE_MENUS.some((menu) => menu === name)
