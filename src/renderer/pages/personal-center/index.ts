import '../../shared/theme/theme.ts'
import { createRouter, createWebHashHistory } from 'vue-router'
import { startPage } from '../../shared/start_page.ts'
import App from './app.vue'
import { routes } from './routes.ts'

/** The side list chooses its first tab in this time; a tab that the main window then names comes after it. */
const READY_MS = 500

const router = createRouter({ history: createWebHashHistory(), routes })
startPage(App, { plugins: [router] })
void router
  .isReady()
  .catch(() => undefined) // a first navigation that another one replaced; the window is there all the same
  .then(() => window.setTimeout(tellReady, READY_MS))

/** Now, and whenever the window is shown again: the main window may have a tab waiting for it. */
function tellReady(): void {
  const tell = () => shell.send('notify_main', { event: 'person-window-ready' })
  shell.on('notify_person', (_record, { event }) => {
    if (event === 'refresh-user-info') tell()
  })
  tell()
}
