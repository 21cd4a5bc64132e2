import type { MainService } from '../main_context.ts'
import { kindOfWindow } from './window.ts'

/** A window that was hidden shows its background again before its page, so that follows the theme. */
export const windowBackgrounds: MainService = {
  register({ shell }) {
    shell.on('theme-changed', () => {
      for (const window of shell.windows) {
        const color = kindOfWindow(window)?.background(shell.theme.isDark)
        if (color) window.setBackgroundColor(color).catch(() => undefined) // the window has just closed
      }
    })
  },
}
