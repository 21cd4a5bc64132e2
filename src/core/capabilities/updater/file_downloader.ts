import { EventEmitter } from 'node:events'
import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { errorMessage } from '../../../base/error_message.ts'
import type { DownloadedBytes } from '../../../base/installer_download.ts'
import { TransferError, transferErrorKind } from '../../platform/http/transfer_error.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'

interface DownloadEvents {
  start: []
  progress: [DownloadedBytes]
  success: [savePath: string, url: string]
  error: [code: number, message: string]
}

const SUFFIX = '.temp'
const IDLE_TIMEOUT_MS = 60_000
/** Each report goes to every window. */
const REPORT_MS = 100
const FAILED = -1
const VANISHED = -2

/** Serves a single download. */
export class FileDownloader {
  private readonly savePath: string
  private readonly url: string
  private readonly events = new EventEmitter<DownloadEvents>()
  private readonly abort = new AbortController()

  constructor(savePath: string, url: string) {
    this.savePath = savePath
    this.url = url
  }

  /** Fulfilled when the download has ended, however it did. */
  async start(): Promise<void> {
    const { signal } = this.abort
    if (signal.aborted) return
    this.events.emit('start')
    try {
      await mkdir(dirname(this.savePath), { recursive: true })
      const [{ replaceFile }, { makeDispatcher }] = await Promise.all([
        import('../../platform/http/file_transfer.ts'),
        import('../../platform/http/dispatcher.ts'),
      ])
      await replaceFile(this.url, this.savePath, SUFFIX, {
        dispatcher: makeDispatcher({}),
        idleTimeoutMs: IDLE_TIMEOUT_MS,
        signal,
        onBytes: this.reporter(),
      })
      this.events.emit('success', this.savePath, this.url)
    } catch (error) {
      if (!signal.aborted || signal.reason instanceof TransferError) this.fail(signal.reason ?? error)
    }
  }

  /** Ends the download without a further event; nothing stays of it. */
  cancel(): void {
    this.abort.abort()
  }

  on<K extends keyof DownloadEvents>(event: K, listener: (...args: DownloadEvents[K]) => void): this {
    this.events.on(event, listener as never)
    return this
  }

  getSavePath(): string {
    return this.savePath
  }

  getDownloadUrl(): string {
    return this.url
  }

  private reporter(): (bytes: number, total: number) => void {
    let lastMs = 0
    let hasFile = false
    return (bytes, total) => {
      const now = Date.now()
      if (now - lastMs < REPORT_MS && bytes !== total) return
      lastMs = now
      // the first bytes may come before the file is open; later the system would go on writing into a deleted one
      const isThere = existsSync(this.savePath + SUFFIX)
      if (hasFile && !isThere) return this.abort.abort(new TransferError('vanished', '文件不存在'))
      hasFile = isThere
      this.events.emit('progress', { file_size: total || null, file_downloaded: bytes })
    }
  }

  private fail(error: unknown): void {
    if (transferErrorKind(error) === 'vanished') {
      LOG_INF('由于下载文件路径没建立成功，因此在file-download管理器中销毁响应流')
      this.events.emit('error', VANISHED, '文件不存在')
      return
    }
    LOG_ERR('下载安装包时请求遇到问题:', error)
    this.events.emit('error', FAILED, errorMessage(error))
  }
}
