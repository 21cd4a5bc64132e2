import { connect, type Socket } from 'node:net'
import type { TransferCommand } from '../bridge_types.ts'
import { appFolders } from './app_folders.ts'
import { FrameSplitter } from './message_channels/message_frame.ts'

export type TransferEndpoint = { path: string } | { host: string; port: number }

/** Where this copy's transfer server listens, unless another user's has been there first. */
export const PIPE_PATH = (folders = appFolders()): TransferEndpoint =>
  process.platform === 'win32'
    ? { path: folders.socketPath('strivo_download_tool.pipe') }
    : { host: '127.0.0.1', port: folders.transferPort }

/** The running transfer server's place, and the secret without which it obeys nobody. */
export interface TransferAccess {
  readonly endpoint: TransferEndpoint
  readonly token: string
}

/** One connection to the transfer server, opened by any command that finds none. */
export class TransferClient {
  private socket: Socket | undefined
  private listener?: (text: string) => void
  private endListener?: (error?: Error) => void

  /** From now on these listeners get the replies of all tasks. */
  start(
    message: TransferCommand,
    { endpoint, token }: TransferAccess,
    listener: (text: string) => void,
    endListener: (error?: Error) => void,
  ): void {
    this.listener = listener
    this.endListener = endListener
    this.socket ??= this.open(endpoint)
    this.socket.write(JSON.stringify({ ...message, token }))
  }

  close(): void {
    this.socket?.destroy()
  }

  private open(endpoint: TransferEndpoint): Socket {
    const socket = connect(endpoint)
    const replies = new FrameSplitter((text) => this.listener?.(text))
    let failure: Error | undefined
    socket.on('data', (bytes) => replies.push(bytes))
    socket.on('error', (error) => (failure = error))
    socket.on('close', () => {
      this.socket = undefined
      this.endListener?.(failure)
    })
    return socket
  }
}
