import { isLinux, isMac, isWin, useNativeFrame } from '../../../base/env.ts'

/** Loading this module marks the platform, sets the height of the title bar and darkens the page by night. */

const TITLE_BAR = '32px'

const ROOT_VARIABLES: Readonly<Record<string, string>> = { '--main-header-height': TITLE_BAR }

const root = document.documentElement

root.classList.toggle('jmq-platform-linux', isLinux)
root.classList.toggle('jmq-platform-mac', isMac)
root.classList.toggle('jmq-platform-win', isWin && !isLinux)
if (isWin && !useNativeFrame)
  for (const [name, value] of Object.entries(ROOT_VARIABLES)) root.style.setProperty(name, value)

// The engine is a tenth of the scripts with which a window starts, so it loads with the first night.
const scheme = matchMedia('(prefers-color-scheme: dark)')
if (scheme.matches) void startDark()
else scheme.addEventListener('change', () => void darken(), { once: true })

/**
 * Nothing is seen before the engine has loaded. The page itself doesn't wait for it: the main process sends a window its
 * data as soon as the scripts have run.
 */
async function startDark(): Promise<void> {
  root.style.opacity = '0' // unlike a hidden page, this one can have the focus
  try {
    await darken()
  } finally {
    root.style.removeProperty('opacity')
  }
}

/** Our own colours follow the engine's mark at once, the others when it has loaded. It takes the mark away by day. */
async function darken(): Promise<void> {
  root.dataset['darkreaderScheme'] = 'dark'
  await import('./night_engine.ts')
}

/** The page draws its own title bar except on macOS outside full screen and where the system draws it. */
export function setMainHeaderHeight(isFullScreen: boolean): void {
  const drawn = !useNativeFrame && (!isMac || isFullScreen)
  root.style.setProperty('--main-header-height', drawn ? TITLE_BAR : '0px')
}
