import { onScopeDispose } from 'vue'
import type { RouteRecordRaw } from 'vue-router'

const PRELOAD_AFTER_MS = 5000

const SchedulePage = () => import('./schedule_page.vue')
const Calendar = () => import('./calendar/calendar.vue')

export const SCHEDULE_ROUTE: RouteRecordRaw = {
  path: 'schedule',
  component: SchedulePage,
  redirect: { name: 'calendar' },
  children: [
    { path: 'calendar/:date?/:id?', name: 'calendar', component: Calendar },
    // The lists have no view yet: the calendar shows a to-do that is asked for.
    {
      path: 'things/:dirId?/:id?',
      name: 'things',
      redirect: ({ params, query }) => ({
        path: '/layout/schedule/calendar',
        query: { ...query, thing: params['id'] },
      }),
    },
    { path: 'nimble', name: 'nimble', redirect: { name: 'calendar' } },
  ],
}

/** Loads the views' code in an idle moment after the start. */
export function preloadScheduleViews(): void {
  const load = () => {
    Promise.all([SchedulePage(), Calendar()]).catch((error: unknown) =>
      shell.logger.warn('[schedule] preload failed', error),
    )
  }
  const timer = window.setTimeout(() => requestIdleCallback(load), PRELOAD_AFTER_MS)
  onScopeDispose(() => window.clearTimeout(timer))
}
