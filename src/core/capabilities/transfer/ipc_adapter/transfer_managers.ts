/** The core's own transfers. Each sends "start", and exactly one of "success", "cancel" and "error". */
import { v1 as uuid } from 'uuid'
import type { DownloadNotice, DownloadRequest, UploadNotice, UploadRequest } from '../../../../base/transfer.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { download, type FailureTexts, type Outcome, outcomeOf, throttlePercent, upload } from '../kernel/transfer.ts'

const LIMITS = { idleTimeoutMs: 15_000, answerTimeoutMs: 120_000, progressIntervalMs: 1000 }
/** Pages give up on a core that says nothing, and one percent of a slow transfer can take minutes. */
const ALIVE_MS = 30_000

const DOWNLOAD_FAILURES: FailureTexts = {
  refused: null,
  partial: null,
  vanished: '本地文件被删了',
  incomplete: '关闭下载流时检查到下载错误',
  stalled: '下载卡住了',
}
const UPLOAD_FAILURES: FailureTexts = { stalled: '上传卡住了' }

abstract class RunningTransfers<Notice> {
  protected readonly send: (notice: Notice) => void
  protected readonly limits: typeof LIMITS
  private readonly running = new Map<string, AbortController>()

  constructor(send: (notice: Notice) => void, limits = LIMITS) {
    this.send = send
    this.limits = limits
  }

  /** Nothing happens to a transfer that has ended. */
  cancel(id: string): void {
    this.running.get(id)?.abort()
  }

  protected async run(
    id: string,
    alive: Notice,
    texts: FailureTexts,
    work: (signal: AbortSignal) => Promise<number>,
  ): Promise<Outcome> {
    const abort = new AbortController()
    this.running.set(id, abort)
    const timer = setInterval(() => this.send(alive), ALIVE_MS)
    const outcome = await outcomeOf(work(abort.signal), abort.signal, texts)
    clearInterval(timer)
    this.running.delete(id)
    return outcome
  }
}

export class FileDownloadManager extends RunningTransfers<DownloadNotice> {
  /** Answers the id that cancels it. */
  addTask(request: DownloadRequest): string {
    const { filepath, downloadUrl, dbid, downType, isPreview, fileId, size } = request
    const id = uuid()
    const { idleTimeoutMs, progressIntervalMs } = this.limits
    const report = throttlePercent(progressIntervalMs, (progress) =>
      this.send({ what: 'progress', data: { id: dbid ?? id, progress } }),
    )
    const onBytes = (bytes: number, total: number) => report(Math.round((100 * bytes) / (total || size)))
    const work = (signal: AbortSignal) =>
      download(downloadUrl, filepath, '.download', { idleTimeoutMs, signal, onBytes })

    this.send({ what: 'start', data: { id, dbid, filepath } })
    this.send({ what: 'download_task', data: { id, downloadUrl, filepath } })
    void this.run(id, { what: 'alive', data: { id, dbid } }, DOWNLOAD_FAILURES, work).then((outcome) => {
      if (outcome.what === 'cancel') return this.send({ what: 'cancel', data: { id, dbid } })
      if (outcome.what === 'success')
        return this.send({ what: 'success', data: { id, dbid, filepath, downType, isPreview, fileId } })
      LOG_ERR(`[transfer] 下载失败 id=${id} path="${filepath}" ${outcome.reason}`)
      this.send({ what: 'error', data: { id, dbid, msg: outcome.msg, downType } })
    })
    return id
  }
}

export class FileUploadManager extends RunningTransfers<UploadNotice> {
  /** Answers the id that cancels it. */
  addTask(request: UploadRequest): string {
    const { filepath, uploadUrl, size, objectName, dbid, uploadType } = request
    const id = uuid()
    const report = throttlePercent(0, (progress) =>
      this.send({ what: 'progress', data: { id: dbid ?? id, dbid, taskId: id, progress, uploadType } }),
    )
    const onBytes = (bytes: number, total: number) => report(Math.round((100 * bytes) / (size || total)))
    const work = (signal: AbortSignal) =>
      upload(uploadUrl, filepath, { ...this.limits, signal, onBytes }).then(() => size)

    this.send({ what: 'start', data: { id, dbid, filepath, uploadType } })
    this.send({ what: 'upload_task', data: { id, filepath, uploadUrl, size } })
    void this.run(id, { what: 'alive', data: { id, dbid } }, UPLOAD_FAILURES, work).then((outcome) => {
      if (outcome.what === 'cancel') return this.send({ what: 'cancel', data: { id } })
      if (outcome.what === 'success')
        return this.send({ what: 'success', data: { id, dbid, filepath, uploadUrl, size, objectName, uploadType } })
      LOG_ERR(`[transfer] 上传过程中出错 id=${id} path="${filepath}" ${outcome.reason}`)
      this.send({ what: 'error', data: { id, dbid, msg: outcome.msg, uploadType, filepath } })
    })
    return id
  }
}
