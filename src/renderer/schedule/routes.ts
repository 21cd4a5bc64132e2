import type { RouteRecordRaw } from 'vue-router'
import { preloadWhenIdle } from '../shared/preload_when_idle.ts'
import { readAheadOfCalendar } from './calendar_state.ts'

const SchedulePage = () => import('./schedule_page.vue')
const Calendar = () => import('./calendar/calendar.vue')
const Things = () => import('./things/things.vue')
const Nimble = () => import('./nimble/nimble.vue')

export const SCHEDULE_ROUTE: RouteRecordRaw = {
  path: 'schedule',
  component: SchedulePage,
  redirect: { name: 'calendar' },
  children: [
    { path: 'calendar/:date?/:id?', name: 'calendar', component: Calendar, beforeEnter: () => readAheadOfCalendar() },
    { path: 'things/:dirId?/:id?', name: 'things', component: Things },
    { path: 'nimble', name: 'nimble', component: Nimble },
  ],
}

export const preloadScheduleViews = (): void =>
  preloadWhenIdle('the schedule', () => Promise.all([SchedulePage(), Calendar()]))
