import { existsSync } from 'node:fs'
import { stat } from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'
import { errorMessage } from '../../../base/error_message.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { once } from '../../../base/once.ts'
import { imageOverlay } from '../../platform/images/image_utils.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import { convertMobi2Epub } from '../../platform/media/mobi_tool.ts'

const LOOK_AGAIN_MS = 200
const LOOKS = 150

/** Pictures and books that pages want converted. */
export const registerMediaConvertEvents = once(() => {
  ipcServer
    .on('merge_pic', ({ back, fore }) => {
      mergePictures(back, fore).catch((error: unknown) => LOG_ERR('[note_tools] pictures not merged', fore, error))
    })
    .on('mobi2epub', ({ srcPath, localId }) => void makeEpub(srcPath, localId))
})

/** The page may ask before the pictures have arrived: each must be there and have stopped growing. */
async function mergePictures(back: string, fore: string): Promise<void> {
  const sizes = () => Promise.all([back, fore].map(async (path) => (await stat(path).catch(() => undefined))?.size))
  for (let before = await sizes(), look = 0; ; look++) {
    await delay(LOOK_AGAIN_MS)
    const now = await sizes()
    if (now.every((size, place) => size && size === before[place])) break
    if (look === LOOKS) throw new Error('the pictures have not come')
    before = now
  }
  await imageOverlay(back, fore, `${fore}merge.png`)
}

/** The reader shows MOBI and AZW3 books from an EPUB, which it asks for when there is none. */
async function makeEpub(srcPath: string, localId: string): Promise<void> {
  LOG_INF('[book] EPUB wanted', localId, srcPath)
  const path = String(srcPath).replace(/\.(?:mobi|azw3)$/i, '.epub')
  if (path === srcPath) return
  try {
    // left from an earlier download: the book opens from it as well
    const coverPath = existsSync(path) ? '' : await convertMobi2Epub(srcPath)
    ipcServer.send('convert_mobi2epub', { type: 1, localId, path, coverPath, msg: '转换成功' })
  } catch (error) {
    ipcServer.send('convert_mobi2epub', { type: 0, localId, path, msg: errorMessage(error) })
  }
}
