import type { RouteRecordRaw } from 'vue-router'
import { refreshBookshelf } from '../shared/bookshelf/files_status.ts'
import { preloadWhenIdle } from '../shared/preload_when_idle.ts'

const ReadingPage = () => import('./reading_page.vue')

export const BOOK_ROUTE: RouteRecordRaw = { path: 'book', name: 'book', component: ReadingPage }

/** The view's code and the shelf itself, which may be large. */
export const preloadShelf = (): void =>
  preloadWhenIdle('the shelf', () => Promise.all([ReadingPage(), refreshBookshelf()]))
