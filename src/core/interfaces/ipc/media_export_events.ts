import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { writeWholeFile } from '../../../base/node/whole_file.ts'
import { once } from '../../../base/once.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'

/** What the pages' hidden canvases have drawn, for the files that their jobs named. */
export const registerMediaExportEvents = once(() => {
  ipcServer
    .on('mind2md', ({ data, outImage }) => {
      if (outImage) keep(outImage, data, 'mind2md导出保存失败')
    })
    .on('canvas2image', (answer) => {
      if (answer.event !== 'success' || !answer.outImage) return
      const base64 = answer.data.replace(/^data:image\/\w+;base64,/, '')
      keep(answer.outImage, Buffer.from(base64, 'base64'), 'canvas2image导出图片保存失败')
    })
})

function keep(path: string, content: string | Buffer, failure: string): void {
  writeWholeFile(path, content).catch((error: unknown) => LOG_ERR(failure, path, error))
}
