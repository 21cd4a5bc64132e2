import { existsSync } from 'node:fs'
import { errorMessage } from '../../../base/error_message.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { LOG_INF } from '../../platform/logging/core_log.ts'
import { convertMobi2Epub } from '../../platform/media/mobi_tool.ts'

let isRegistered = false

/** The reader shows MOBI and AZW3 books from an EPUB, which it asks for when there is none. */
export function registerBookEvents(): void {
  if (isRegistered) return
  isRegistered = true
  ipcServer.on('mobi2epub', ({ srcPath, localId }) => {
    LOG_INF('[book] EPUB wanted', localId, srcPath)
    const path = String(srcPath).replace(/\.(?:mobi|azw3)$/, '.epub')
    if (path === srcPath || existsSync(path)) return
    convertMobi2Epub(srcPath).then(
      (coverPath) => ipcServer.send('convert_mobi2epub', { type: 1, localId, path, coverPath, msg: '转换成功' }),
      (error: unknown) => {
        const msg = errorMessage(error)
        ipcServer.send('convert_mobi2epub', { type: 0, localId, path, msg })
      },
    )
  })
}
