import { auto } from 'darkreader'
import { isLinux, isMac, isWin, useNativeFrame } from '../../../base/env.ts'
import corrections from './night.css?inline'
import { INVERTED_PICTURES, KEPT_INLINE_STYLES, KEPT_PICTURES } from './night_pictures.ts'

/** Loading this module marks the platform, sets the height of the title bar and darkens the page by night. */

const TITLE_BAR = '32px'

const ROOT_VARIABLES: Readonly<Record<string, string>> = { '--main-header-height': TITLE_BAR }

const root = document.documentElement

root.classList.toggle('jmq-platform-linux', isLinux)
root.classList.toggle('jmq-platform-mac', isMac)
root.classList.toggle('jmq-platform-win', isWin && !isLinux)
if (isWin && !useNativeFrame)
  for (const [name, value] of Object.entries(ROOT_VARIABLES)) root.style.setProperty(name, value)

// Automatic mode follows the preferred colour scheme, which the main process sets for all windows at once.
auto(
  { brightness: 100, contrast: 100, sepia: 0, selectionColor: '' }, // selected text has its colour in tokens.css
  {
    invert: [...INVERTED_PICTURES],
    css: corrections,
    ignoreInlineStyle: [...KEPT_INLINE_STYLES],
    ignoreImageAnalysis: [...KEPT_PICTURES],
    // The kit takes all its colours from tokens.css, and its sheet alone would keep the engine busy for 0.1 s.
    ignoreCSSUrl: ['/assets/kit-'],
    disableStyleSheetsProxy: false,
  },
)

/** The page draws its own title bar except on macOS outside full screen and where the system draws it. */
export function setMainHeaderHeight(isFullScreen: boolean): void {
  const drawn = !useNativeFrame && (!isMac || isFullScreen)
  root.style.setProperty('--main-header-height', drawn ? TITLE_BAR : '0px')
}
