import { fork } from 'node:child_process'
import { EventEmitter, once } from 'node:events'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { downloadFile } from '../../../../platform/http/file_transfer.ts'
import { LOG_ERR, LOG_INF } from '../../../../platform/logging/core_log.ts'
import { ProxyContext } from '../../../../platform/runtime/proxy_context.ts'
import { DOWNLOAD_PROXY } from './download_proxy.ts'

export interface DownloadTask {
  readonly downloadUrl: string
  readonly filepath: string
  /** The caller's key for the end of the download. */
  readonly id: string
}

interface DownloadEnd {
  readonly event: 'success' | 'error'
  readonly task: DownloadTask
}

interface DownloadOutcome {
  readonly task: DownloadTask
  /** 0 when the file is complete. */
  readonly code: number
}

const MAX_RUNNING = 3
const MAX_HANDLERS = 100
/** A long timeout for background downloads: it tolerates a slow store and still ends a dead connection. */
const IDLE_TIMEOUT_MS = 180_000

/** Downloads for whoever wants to queue them, three at a time; the last one added comes first. */
export class DownloadManager {
  readonly taskList: DownloadTask[] = []
  readonly runningTask = new Map<string, Promise<void>>()
  readonly emitter = new EventEmitter()
  running = false

  /** The number of listeners above which a listener leak is warned of. */
  init(): void {
    this.emitter.setMaxListeners(MAX_HANDLERS)
  }

  addTask(downloadUrl: string, filepath: string, id: string): void {
    if (!this.hasTask(filepath)) this.taskList.push({ downloadUrl, filepath, id })
    void this.run3()
  }

  /** Only those that wait count, not those that run. */
  hasTask(filepath: string): boolean {
    return this.taskList.some((task) => task.filepath === filepath)
  }

  once(id: string, handler: (end: DownloadEnd) => void): void {
    this.emitter.once(id, handler)
  }

  async run3(): Promise<void> {
    if (this.running) return
    this.running = true
    for (let task = this.taskList.pop(); task; task = this.taskList.pop()) {
      // Listeners for this id get the result of the running download.
      if (this.runningTask.has(task.id)) continue
      while (this.runningTask.size >= MAX_RUNNING) await Promise.race(this.runningTask.values())
      this.runningTask.set(task.id, this.finish(task))
    }
    this.running = false
  }

  /** One after the other; nothing here starts it. */
  async run(): Promise<void> {
    if (this.running) return
    this.running = true
    for (let task = this.taskList.pop(); task; task = this.taskList.pop()) {
      try {
        await this.downloadFile(task, task.downloadUrl, task.filepath)
        LOG_INF('文件下载成功：', task.id, task.filepath)
        this.end('success', task)
      } catch (error) {
        LOG_ERR('下载异常', task.id, task.filepath, error)
        this.end('error', task)
      }
    }
    this.running = false
  }

  downloadFile(_task: DownloadTask, url: string, path: string): Promise<void> {
    return downloadFile(url, path, IDLE_TIMEOUT_MS)
  }

  /** In a process of its own. */
  async downloadFile2(task: DownloadTask, url: string, path: string): Promise<DownloadOutcome> {
    const child = fork(WORKER, ['--config', url, path], {
      execArgv: [],
      env: { ...process.env, [DOWNLOAD_PROXY]: JSON.stringify(ProxyContext.getInstance()) },
    })
    child.send(JSON.stringify({ downloadUrl: url, filepath: path }))
    const [code] = (await once(child, 'close')) as [number | null]
    return { task, code: code ?? -1 }
  }

  /** Never fails. */
  async downloadFile3(task: DownloadTask, url: string, path: string): Promise<DownloadOutcome> {
    try {
      await this.downloadFile(task, url, path)
      return { task, code: 0 }
    } catch (error) {
      LOG_ERR('下载失败', task.id, path, error)
      return { task, code: -1 }
    }
  }

  private async finish(task: DownloadTask): Promise<void> {
    const { code } = await this.downloadFile3(task, task.downloadUrl, task.filepath)
    this.runningTask.delete(task.id)
    this.end(code === 0 ? 'success' : 'error', task)
  }

  private end(event: DownloadEnd['event'], task: DownloadTask): void {
    this.emitter.emit(task.id, { event, task } satisfies DownloadEnd)
  }
}

/** Beside this module in the sources, beside the core's entry once the program is built. */
const WORKER =
  [join(import.meta.dirname, 'download_process.ts')].find(existsSync) ??
  join(import.meta.dirname, '../core/download_process.js')

/** One for all callers. */
export const downloadManager = new DownloadManager()
