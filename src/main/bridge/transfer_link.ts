import { connect, type Socket } from 'node:net'
import { appFolders } from '../../base/node/app_folders.ts'
import { FrameSplitter } from '../../base/node/message_channels/message_frame.ts'
import type { ShellWindow } from '../shell/window.ts'

/** One page's connection to the transfer server. It opens with the first command and again after it has ended. */
export class TransferLink {
  private readonly page: ShellWindow
  private readonly token: () => string
  private socket: Socket | undefined

  constructor(page: ShellWindow, token: () => string) {
    this.page = page
    this.token = token
    page.once('closed', () => this.socket?.destroy())
  }

  /** Commands follow each other without a delimiter; the token proves that they come from this program. */
  send(command: object): void {
    this.socket ??= this.open()
    this.socket.write(JSON.stringify({ ...command, token: this.token() }))
  }

  private open(): Socket {
    const folders = appFolders()
    const socket =
      process.platform === 'win32'
        ? connect(folders.socketPath('strivo_download_tool.pipe'))
        : connect({ host: '127.0.0.1', port: folders.transferPort })
    const replies = new FrameSplitter((text) => this.page.send('bridge:transfer-message', text))
    let failure: Error | undefined
    socket.on('data', (bytes) => replies.push(bytes))
    socket.on('error', (error) => (failure = error))
    socket.on('close', () => {
      if (this.socket === socket) this.socket = undefined
      this.page.send('bridge:transfer-end', failure ? { error: failure.message } : {})
    })
    return socket
  }
}
