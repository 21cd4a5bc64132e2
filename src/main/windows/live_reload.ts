import { unwatchFile, watchFile } from 'node:fs'
import { saveWindows } from '../lifecycle/last_save.ts'
import type { MainService } from '../main_context.ts'

const POLL_MS = 100

/** Set by `npm start -- --watch`, which touches this file after each build of the pages. */
const stamp = process.env.STRIVO_RELOAD_STAMP

/** For development: reloads every window when the pages were built anew. */
export const liveReload: MainService = {
  register({ shell }) {
    if (!stamp) return
    const reload = async () => {
      await saveWindows()
      await Promise.all([...shell.windows].map((window) => window.reload()))
    }
    watchFile(stamp, { interval: POLL_MS }, ({ mtimeMs }) => mtimeMs && shell.guarded('live reload', reload()))
  },
  stop() {
    if (stamp) unwatchFile(stamp)
  },
}
