import { createRouter, createWebHashHistory } from 'vue-router'

/**
 * The main window's router, for everything that opens notes and views there. Its routes stand in pages/main/routes.ts:
 * the window adds them before it starts.
 */
export const mainRouter = createRouter({ history: createWebHashHistory(), routes: [] })
