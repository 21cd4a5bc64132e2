import { v1 as uuid } from 'uuid'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import type { UploadRequest } from '../../base/transfer.ts'

/** A core that ends during the upload reports nothing more. */
const SILENCE_MS = 150_000

/** Whether the core has got the file up. Uploads of other windows, also of the same type, do not count. */
export async function uploadByCore(request: Omit<UploadRequest, 'dbid'>): Promise<boolean> {
  const dbid = uuid()
  const { promise, resolve } = Promise.withResolvers<boolean>()
  const watch = () => window.setTimeout(() => resolve(false), SILENCE_MS)
  let timer = watch()
  const stop = ipcClient.listen('upload_progress', ({ what, data }) => {
    if (data.dbid !== dbid && data.id !== dbid) return
    window.clearTimeout(timer)
    timer = watch()
    if (what === 'success' || what === 'error' || what === 'cancel') resolve(what === 'success')
  })
  ipcClient.send('upload_file', { ...request, dbid })
  try {
    return await promise
  } finally {
    window.clearTimeout(timer)
    stop()
  }
}
