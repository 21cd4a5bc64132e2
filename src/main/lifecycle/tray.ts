/** The program's icon in the panel: while its windows are hidden, the way back and the way out. */
import { appEvent } from '../../base/event/app_event.ts'
import { isLinux } from '../../base/env.ts'
import { language } from '../../base/locales/lang.ts'
import { logger } from '../../base/node/logger.ts'
import { type MainService, mainContext } from '../main_context.ts'
import { onPageMessage } from '../messaging/page_messages.ts'
import { iconFile } from '../program_files.ts'
import { allowNextMentraQuitWithoutConfirm, confirmMentraQuitIfNeeded } from './quit_confirmation.ts'
import type { MenuItem } from '../shell/menu.ts'
import { createTray, type TrayIcon } from '../shell/tray.ts'
import { mainWindow, showMain } from '../windows/first_windows.ts'

/** What the menu does with the notes that lie on the desktop. */
interface DesktopNotes {
  showAll(): void
  hideAll(): void
}

let appIcon: Promise<TrayIcon> | undefined
let builtIcon: TrayIcon | undefined
let desktopNotes: DesktopNotes | undefined

export const tray: MainService = {
  register({ shell: { channels } }) {
    onPageMessage(channels, 'show-tray', showTray)
    appEvent.on('signed-out', closeTray)
    mainWindow.wayBack = {
      isShown: () => builtIcon?.isShown ?? !isLinux,
      quit: () => void requestQuitAppFromTray(),
    }
  },
  stop: closeTray,
}

export function showTray(): void {
  if (appIcon) return
  appIcon = buildTray()
  appIcon.catch((error: unknown) => logger.error('[tray] there is no icon', error))
}

export function closeTray(): void {
  appIcon?.then(
    (icon) => icon.destroy(),
    () => undefined, // has been reported when it was made
  )
  appIcon = builtIcon = undefined
}

/** The menu offers to show and hide them as long as there is one. */
export function showDesktopTray(notes: DesktopNotes): void {
  desktopNotes = notes
  rebuildMenu()
}

export function removeDesktopTray(): void {
  desktopNotes = undefined
  rebuildMenu()
}

export function buildMenu(notes = desktopNotes): MenuItem[] {
  return [
    { label: language.open, click: () => void showMain() },
    ...(notes
      ? ([
          { label: language.desktop_show, click: () => notes.showAll() },
          { label: language.desktop_hide, click: () => notes.hideAll() },
          { type: 'separator' },
        ] as const)
      : []),
    { label: language.close, click: () => void requestQuitAppFromTray() },
  ]
}

export async function requestQuitAppFromTray(): Promise<void> {
  try {
    if (!(await confirmMentraQuitIfNeeded())) return
    allowNextMentraQuitWithoutConfirm()
    mainContext?.quit()
  } catch (error) {
    logger.error('右击托盘退出报错', error)
  }
}

async function buildTray(): Promise<TrayIcon> {
  const icon = await createTray({
    title: language.strivo,
    icon: iconFile(),
    onClick: () => void showMain(),
  })
  icon.setMenu(buildMenu())
  builtIcon = icon
  return icon
}

function rebuildMenu(): void {
  appIcon?.then(
    (icon) => icon.setMenu(buildMenu()),
    () => undefined, // has been reported when it was made
  )
}
