import type { TransferCommand } from '../../base/bridge_types.ts'
import { errorMessage } from '../../base/error_message.ts'
import { TransferClient } from '../../base/node/transfer_client.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { BridgeServices } from './services.ts'

/** One page's connection to the transfer server; the page's bridge sorts the replies by task. */
export class TransferLink {
  private readonly page: ShellWindow
  private readonly access: BridgeServices['transferAccess']
  private readonly client = new TransferClient()
  private sent = Promise.resolve()

  constructor(page: ShellWindow, access: BridgeServices['transferAccess']) {
    this.page = page
    this.access = access
    page.once('closed', () => this.client.close())
  }

  /** Commands wait, in their order, for a server that is still starting. */
  send(command: TransferCommand): void {
    const { page, client } = this
    const onReply = (text: string) => page.send('bridge:transfer-message', text)
    const onEnd = (error?: unknown) => page.send('bridge:transfer-end', error ? { error: errorMessage(error) } : {})
    this.sent = this.sent
      .then(async () => {
        const access = await this.access()
        if (!page.destroyed) client.start(command, access, onReply, onEnd)
      })
      .catch(onEnd)
  }
}
