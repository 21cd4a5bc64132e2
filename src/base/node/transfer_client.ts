import { connect, type Socket } from 'node:net'
import type { TransferCommand } from '../bridge_types.ts'
import { appFolders } from './app_folders.ts'
import { FrameSplitter } from './message_channels/message_frame.ts'

export type TransferEndpoint = { path: string } | { host: string; port: number }

/** Where this copy's transfer server listens. */
export const PIPE_PATH = (folders = appFolders()): TransferEndpoint =>
  process.platform === 'win32'
    ? { path: folders.socketPath('strivo_download_tool.pipe') }
    : { host: '127.0.0.1', port: folders.transferPort }

/** One connection to the transfer server. It opens with the first command and again after it has ended. */
export class TransferClient {
  private readonly endpoint: TransferEndpoint
  private socket: Socket | undefined
  private listener?: (text: string) => void
  private endListener?: (error?: Error) => void

  constructor(endpoint = PIPE_PATH()) {
    this.endpoint = endpoint
  }

  /** All replies, also those of earlier tasks, go to the listeners of the latest call. */
  start(
    message: TransferCommand & { token: string },
    listener: (text: string) => void,
    endListener: (error?: Error) => void,
  ): void {
    this.listener = listener
    this.endListener = endListener
    this.socket ??= this.open()
    this.socket.write(JSON.stringify(message))
  }

  close(): void {
    this.socket?.destroy()
  }

  private open(): Socket {
    const socket = connect(this.endpoint)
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
