/** One transfer of the core as a promise. */
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import type { DownloadNotice, DownloadRequest, UploadNotice, UploadRequest } from '../../base/transfer.ts'

/** A running core says something at least twice a minute. */
const SILENCE_MS = 180_000

export interface TransferWatch {
  /** Cancels the transfer in the core. */
  readonly signal: AbortSignal
  readonly onProgress: (percent: number) => void
}

export const uploadInCore = (request: UploadRequest & { dbid: string }, watch?: TransferWatch): Promise<void> =>
  follow('upload', request.dbid, watch, () => ipcClient.send('upload_file', request))

export const downloadInCore = (request: DownloadRequest & { dbid: string }, watch: TransferWatch): Promise<void> =>
  follow('download', request.dbid, watch, () => ipcClient.send('download_file', request))

async function follow(
  direction: 'upload' | 'download',
  dbid: string,
  watch: TransferWatch | undefined,
  start: () => void,
): Promise<void> {
  const signal = watch?.signal
  signal?.throwIfAborted()
  const end = Promise.withResolvers<void>()
  let taskId: string | undefined
  let silence: number | undefined
  const cancel = () => taskId && ipcClient.send(`${direction}_cancel`, { taskId })
  const giveUp = (reason: string) => {
    cancel()
    end.reject(new Error(reason))
  }
  const awaitNews = () => {
    clearTimeout(silence)
    silence = window.setTimeout(() => giveUp('the core has fallen silent'), SILENCE_MS)
  }
  const hear = (notice: UploadNotice | DownloadNotice) => {
    const { id } = notice.data
    if (id !== taskId && (notice.data.dbid ?? id) !== dbid) return
    awaitNews()
    if (notice.what === 'start') {
      taskId = id
      if (signal?.aborted) cancel() // it was cancelled before its id was known
    } else if (notice.what === 'progress') watch?.onProgress(notice.data.progress)
    else if (notice.what === 'success') end.resolve()
    else if (notice.what === 'cancel') end.reject(new Error('cancelled'))
    else if (notice.what === 'error') end.reject(new Error(JSON.stringify(notice.data.msg)))
  }

  const stopHearing = ipcClient.listen(`${direction}_progress`, hear)
  const stopWatchingCore = shell.on('bridge:changed', (_record, { port }) => {
    if (port !== undefined) giveUp('the core was restarted')
  })
  signal?.addEventListener('abort', cancel)
  try {
    awaitNews()
    start()
    await end.promise
  } finally {
    clearTimeout(silence)
    stopHearing()
    stopWatchingCore()
    signal?.removeEventListener('abort', cancel)
  }
}
