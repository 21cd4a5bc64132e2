import { onScopeDispose } from 'vue'
import type { RouteRecordRaw } from 'vue-router'

const PRELOAD_AFTER_MS = 5000

const SchedulePage = () => import('./schedule_page.vue')
const Calendar = () => import('./calendar/calendar.vue')
const Things = () => import('./things/things.vue')
const Nimble = () => import('../things/nimble/nimble.vue')

export const SCHEDULE_ROUTE: RouteRecordRaw = {
  path: 'schedule',
  component: SchedulePage,
  redirect: { name: 'calendar' },
  children: [
    { path: 'calendar/:date?/:id?', name: 'calendar', component: Calendar },
    { path: 'things/:dirId?/:id?', name: 'things', component: Things },
    { path: 'nimble', name: 'nimble', component: Nimble },
  ],
}

/** Loads the views' code in an idle moment after the start. */
export function preloadScheduleViews(): void {
  const load = () => {
    Promise.all([SchedulePage(), Calendar(), Things()]).catch((error: unknown) =>
      shell.logger.warn('[schedule] preload failed', error),
    )
  }
  const timer = window.setTimeout(() => requestIdleCallback(load), PRELOAD_AFTER_MS)
  onScopeDispose(() => window.clearTimeout(timer))
}
