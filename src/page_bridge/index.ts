import type { BridgeName, BridgeObjects, Shell } from '../base/bridge_types.ts'
import type { PageHost } from '../base/page_host.ts'
import { analyticsMembers } from './analytics.ts'
import { environmentMembers, languageMembers, openingMembers, textMembers, windowMembers } from './common_members.ts'
import { contextMenuMember } from './context_menu.ts'
import { clipboardMembers, dialogMembers, fileMembers } from './file_members.ts'
import { MainProcess } from './main_process.ts'
import { guardMedia } from './media.ts'
import { messageMembers } from './message_members.ts'
import { followSession } from './stored_user.ts'
import { transferMembers } from './transfer_members.ts'
import { docuTransfer, exportBridge, fontMember, loginBridge, mainBridge, personalBridge } from './window_bridges.ts'

/** Each bridge is a choice of member groups, on top of what `shell` has in every window. */
const BRIDGES: { readonly [K in BridgeName]: (main: MainProcess, shell: Shell) => BridgeObjects[K] } = {
  common_api: (main, shell) => ({ shell: { ...shell, ...contextMenuMember(main) } }),
  main_api: (main, shell) => ({
    shell: {
      ...shell,
      ...clipboardMembers(main),
      ...dialogMembers(main),
      ...languageMembers(main),
      ...analyticsMembers(main, shell),
      ...transferMembers(main),
    },
    main: mainBridge(main, shell),
    docuTransfer: docuTransfer(main),
  }),
  login_api: (main, shell) => ({
    shell: { ...shell, ...dialogMembers(main), ...analyticsMembers(main, shell) },
    loginBridge: loginBridge(main),
  }),
  personal_api: (main, shell) => ({
    shell: { ...shell, ...dialogMembers(main), ...analyticsMembers(main, shell) },
    personalBridge: personalBridge(main),
  }),
  export_api: (main, shell) => ({
    shell: { ...shell, ...dialogMembers(main), ...analyticsMembers(main, shell) },
    export: exportBridge(main, shell),
  }),
  preview_api: (main, shell) => ({
    shell: { ...shell, ...dialogMembers(main), ...contextMenuMember(main), docuPath: () => main.constants.docuPath },
  }),
  reader_api: (main, shell) => ({ shell: { ...shell, ...contextMenuMember(main), ...fontMember } }),
  desktop_note_api: (_main, shell) => ({ shell }),
  canvas_api: (_main, shell) => ({ shell }),
}

/** Runs before the page's own scripts, which must find every object complete. */
export function startBridge(host: PageHost, name: BridgeName): void {
  guardMedia()
  const main = new MainProcess(host)
  const shell: Shell = {
    ...textMembers(main),
    ...windowMembers(main),
    ...messageMembers(main),
    ...environmentMembers(main),
    ...fileMembers(main),
    ...openingMembers(main),
  }
  host.publish('strivoPlatform', main.constants.platform)
  for (const [global, object] of Object.entries(BRIDGES[name](main, shell))) host.publish(global, object as object)
  applyFontSize(main.constants.fontSize)
  if (name === 'main_api') followSession(main)
}

/** For the start; later changes come from the main process. */
function applyFontSize(level: string | undefined): void {
  if (level !== 'small' && level !== 'medium' && level !== 'large') return
  const apply = (root: HTMLElement) => {
    root.dataset['fontSize'] = level
    root.style.setProperty('--jmq-font-size-level', level)
  }
  const waiting = new MutationObserver(() => {
    if (!document.documentElement) return
    waiting.disconnect()
    apply(document.documentElement)
  })
  if (document.documentElement) apply(document.documentElement)
  else waiting.observe(document, { childList: true })
}
