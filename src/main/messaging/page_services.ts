/** What every page needs of the main process: its bridge's other end, and a way to the cloud. */
import { appEvent } from '../../base/event/app_event.ts'
import { resolveProfile } from '../../base/env_profiles.ts'
import { isMentraDistributionBlocked } from '../../base/node/mentra_vidi_feature_config.ts'
import { announceToBridges, registerBridge } from '../bridge/index.ts'
import { currentFontSize } from '../settings/font_size.ts'
import { NoteServer } from '../child_processes/note_server.ts'
import { readUnsavedTexts } from '../lifecycle/unsaved_texts.ts'
import { openOutside } from '../links/open_outside.ts'
import { showInFolderOrTell } from '../links/reveal_item.ts'
import { outsideFetch } from '../network/outside_fetch.ts'
import { distributionFolder } from '../program_files.ts'
import type { MainService } from '../main_context.ts'
import { transferServer } from '../child_processes/transfer_server.ts'
import { join } from 'node:path'

export const pageServices: MainService = {
  register({ shell }) {
    const fetch = outsideFetch(shell)
    // the cloud answers no page of another origin
    const addresses = Object.values(resolveProfile()).filter((address) => /^https?:/.test(address))
    for (const origin of new Set(addresses.map((address) => new URL(address).origin))) shell.relay(origin, fetch)
    registerBridge({
      shell,
      programFolder: join(distributionFolder, 'page_bridge'),
      corePort: () => NoteServer.getInstance().getPort(),
      fontSize: currentFontSize,
      isAssistantBlocked: isMentraDistributionBlocked,
      openOutside,
      showInFolder: showInFolderOrTell,
      fetch,
      unsavedTexts: readUnsavedTexts,
      transferAccess: () => transferServer.ready(),
    })
    // Each further core may have a port of its own, and knows nothing of the pages; these ask it anew at once, so they
    // hear of it when it answers. The first one has been there before them.
    appEvent.on('server_ready', () => {
      const server = NoteServer.getInstance()
      if (server.starts > 1) announceToBridges({ shell }, { port: server.getPort() })
    })
  },
}
