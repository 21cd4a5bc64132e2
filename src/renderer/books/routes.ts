/*
 * Defines the route whose page is loaded on demand, and a preload that fetches the same code early
 * together with the shelf and file station data. Importing a module again reuses the loaded one,
 * so opening the page later needs no second load.
 */
import type { RouteRecordRaw } from 'vue-router'
import { refreshBookshelf } from '../shared/bookshelf/files_status.ts'
import { preloadWhenIdle } from '../shared/preload_when_idle.ts'

const ReadingPage = () => import('./reading_page.vue')

export const BOOK_ROUTE: RouteRecordRaw = { path: 'book', name: 'book', component: ReadingPage }

export const loadFileStation = () => import('../drive/station/fileport_panel.vue')

async function readFileStation(): Promise<void> {
  await loadFileStation()
  const { initFileStationStore } = await import('../drive/station/station_list.ts')
  await initFileStationStore()
}

/** The views' code, and the shelf and the file station themselves, which may be large. */
export const preloadShelf = (): void =>
  preloadWhenIdle('the shelf', () => Promise.all([ReadingPage(), refreshBookshelf(), readFileStation()]))
