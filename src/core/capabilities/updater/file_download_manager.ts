import { FileDownloader } from './file_downloader.ts'

/** A queue that runs one download at a time. */
export class FileDownloadManager {
  private static instance?: FileDownloadManager

  static getInstance(): FileDownloadManager {
    return (this.instance ??= new FileDownloadManager())
  }

  private waiting: FileDownloader[] = []
  private running: FileDownloader | undefined

  /** A path that waits or is being downloaded keeps its downloader. */
  addTask(savePath: string, url: string): FileDownloader {
    const known = this.find(savePath)
    if (known) return known
    const downloader = new FileDownloader(savePath, url)
    this.waiting.push(downloader)
    // the caller listens before it starts
    queueMicrotask(() => void this.tryRunTask())
    return downloader
  }

  hasTask(savePath: string): boolean {
    return this.find(savePath) !== undefined
  }

  /** Ends everything. */
  cancel(): void {
    this.waiting = []
    this.running?.cancel()
    this.running = undefined
  }

  async tryRunTask(): Promise<void> {
    if (this.running) return
    const next = this.waiting.shift()
    if (!next) return
    this.running = next
    await next.start()
    // after a cancel another one may run by now
    if (this.running === next) this.running = undefined
    await this.tryRunTask()
  }

  private find(savePath: string): FileDownloader | undefined {
    return [this.running, ...this.waiting].find((one) => one?.getSavePath() === savePath)
  }
}
