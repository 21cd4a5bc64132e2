/** The transfer server's downloader and uploader. */
import { stat } from 'node:fs/promises'
import { readProxyFile } from '../../../../base/node/proxy_store.ts'
import type { TransferTask } from '../../../../base/transfer.ts'
import type { DispatcherCache } from '../../../platform/http/dispatcher.ts'
import type { TransferOptions } from '../../../platform/http/file_transfer.ts'
import { TransferError } from '../../../platform/http/transfer_error.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { download, type FailureTexts, type Outcome, outcomeOf, throttlePercent, upload } from './transfer.ts'

export interface WorkerLimits {
  readonly idleTimeoutMs: number
  readonly progressIntervalMs: number
}

export const WORKER_LIMITS: WorkerLimits = { idleTimeoutMs: 120_000, progressIntervalMs: 1000 }

interface TaskRun {
  readonly signal: AbortSignal
  readonly limits: WorkerLimits
  readonly onProgress: (percent: number) => void
}

const DOWNLOAD_FAILURES: FailureTexts = {
  refused: null,
  partial: '网络请求失败',
  incomplete: '文件下载失败，文件流未下载完整',
  vanished: '文件下载失败，没有获取到下载文件',
  rename: (message) => `写文件错误, ${message}`,
  file: '写文件错误',
  stalled: '下载超时',
}

const UPLOAD_FAILURES: FailureTexts = {
  refused: '上传出错',
  incomplete: '上传出错',
  transport: '上传出错',
  file: (message) => message,
  stalled: '上传超时',
}

export const FileDownloader = {
  start(task: TransferTask, run: TaskRun): Promise<Outcome> {
    const work = async () => download(task.url, task.filepath, '.down', await optionsOf(task, run, Math.floor))
    return outcomeOf(work(), run.signal, DOWNLOAD_FAILURES)
  },
}

export const FileUploader = {
  start(task: TransferTask, run: TaskRun): Promise<Outcome> {
    const work = async () => {
      const { size } = await stat(task.filepath)
      // before the request, so that a file that has been cut short replaces nothing in the store
      if (size < (task.size ?? 0)) throw new TransferError('incomplete', `only ${size} of ${task.size} bytes`)
      await upload(task.url, task.filepath, await optionsOf(task, run, Math.round))
      return size
    }
    return outcomeOf(work(), run.signal, UPLOAD_FAILURES)
  },
}

let dispatchers: DispatcherCache | undefined

/** Read for each transfer, as the user may have changed the proxy since the last one. */
async function getRequestOption2Transfer(): Promise<Pick<TransferOptions, 'dispatcher'>> {
  const proxy = await readProxyFile().catch((error: unknown) => {
    // a parser's message quotes the file, which may hold a password in clear
    LOG_ERR('[transfer] uploader options error:', error instanceof Error ? error.name : '')
  })
  const { DispatcherCache } = await import('../../../platform/http/dispatcher.ts')
  dispatchers ??= new DispatcherCache()
  return { dispatcher: dispatchers.get(proxy ?? {}) }
}

async function optionsOf(task: TransferTask, run: TaskRun, round: (value: number) => number): Promise<TransferOptions> {
  const options = { ...(await getRequestOption2Transfer()), signal: run.signal }
  if (!task.statProgress) return options
  const report = throttlePercent(run.limits.progressIntervalMs, run.onProgress)
  const onBytes = (bytes: number, total: number) => report(round((100 * bytes) / total))
  return { ...options, idleTimeoutMs: run.limits.idleTimeoutMs, onBytes }
}
