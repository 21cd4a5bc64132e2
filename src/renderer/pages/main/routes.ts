import type { RouteRecordRaw } from 'vue-router'
import { BOOK_ROUTE } from '../../books/routes.ts'
import { NOTE_KINDS } from '../../notes/open/note_kinds.ts'
import List from '../../notes/list/list.vue'
import Note from '../../notes/list/note.vue'
import { SCHEDULE_ROUTE } from '../../schedule/routes.ts'
import { resolveMainStartRoute } from '../../shared/store/route_memory.ts'
import MainFrame from './frame/main_frame.vue'
import { mayOpenAssistant } from './layout/assistant_entry.ts'
import MainLayout from './layout/main_layout.vue'

/**
 * Every view of the main window. A view whose component name contains "Schedule", "Book", "List" or "MentraVidiRoute"
 * keeps its state while another one is shown. A new view adds its line here.
 */
const VIEW_ROUTES: readonly RouteRecordRaw[] = [
  {
    // the note list with its column; the open note, or the grid, is its child
    path: 'list',
    component: List,
    redirect: { name: 'home' },
    children: [
      { path: 'home', name: 'home', component: Note },
      ...Object.values(NOTE_KINDS).map(({ route, view }) => ({
        path: `${route}/:id`,
        name: route,
        component: view,
        meta: { noteReader: true },
      })),
    ],
  },
  {
    path: 'mentra',
    name: 'mentra',
    component: () => import('../../assistant/mentra_vidi_route.vue'),
    beforeEnter: () => mayOpenAssistant() || '/layout/list',
  },
  { path: 'recycle', name: 'recycle', component: () => import('../../notes/recycle/recycle.vue') },
  SCHEDULE_ROUTE,
  BOOK_ROUTE,
]

export const mainRoutes = (): RouteRecordRaw[] => [
  {
    path: '/layout',
    component: MainFrame,
    children: [{ path: '', component: MainLayout, children: [...VIEW_ROUTES] }],
  },
  // a remembered view may be gone, after the assistant was switched off for instance
  { path: '/:rest(.*)*', redirect: () => '/layout/list' },
  { path: '/', redirect: () => resolveMainStartRoute() },
]
