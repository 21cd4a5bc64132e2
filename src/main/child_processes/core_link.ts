/** Between pages and the core: the relay of messages, and the signature that each request of a page needs. */
import { ipcCentre } from '../../base/ipc/ipc_centre.ts'
import { callCore } from './core_call.ts'
import { signCoreRequest } from './core_security.ts'
import { mainContext, mainReady } from '../main_context.ts'
import { NoteServer } from './note_server.ts'
import { handlePageRequest } from '../messaging/page_messages.ts'
import type { MainService } from '../main_context.ts'
import { transferServer } from './transfer_server.ts'

/** Before the first start of the core, which may come before the shell: then there are no pages to hear of it yet. */
export function prepareRelay(): void {
  ipcCentre.useWindows({
    on(channel, listener) {
      void mainReady.then(({ shell }) => {
        shell.channels.on(channel, ({ sender }, payload) => listener(sender.id, payload))
      })
    },
    send(windowId, channel, envelope) {
      for (const window of mainContext?.shell.windows ?? []) if (window.id === windowId) window.send(channel, envelope)
    },
  })
}

export const coreLink: MainService = {
  register({ shell: { channels } }) {
    const server = NoteServer.getInstance()
    handlePageRequest(channels, 'core-auth-sign-request', (_event, input) =>
      server.whenReady(() => signCoreRequest(input)),
    )
    handlePageRequest(channels, 'core-call', (_event, input) =>
      server.whenReady(() => callCore(server.getPort(), input)),
    )
  },
  async stop() {
    const server = NoteServer.getInstance()
    server.stopServer()
    await Promise.all([server.stopped(), transferServer.stopServer()])
  },
}
