/** Files and pictures that pages copy, paste and take from the web. */
import { readFile } from 'node:fs/promises'
import { errorMessage } from '../../base/error_message.ts'
import { logger } from '../../base/node/logger.ts'
import { detectSafeHistoryImageMime } from '../../base/node/note_history/image_format.ts'
import { NoteHistoryRemoteImageLoader } from '../../base/node/note_history/remote_image_loader.ts'
import type { MainService } from '../main_context.ts'
import { outsideFetch } from '../network/outside_fetch.ts'
import { pictures } from '../pictures/index.ts'
import { handlePageRequest, onPageMessage } from './page_messages.ts'

export const clipboardChannels: MainService = {
  register({ shell }) {
    const { channels, clipboard } = shell
    const web = new NoteHistoryRemoteImageLoader({ fetch: outsideFetch(shell) })
    handlePageRequest(channels, 'read_clipboard_files', async () => {
      try {
        // macOS also lists files by number, which nothing else can read
        return (await clipboard.readFiles()).filter((path) => !path.includes('/.file/id='))
      } catch (error) {
        logger.error('读取剪贴板文件失败:', error)
        return []
      }
    })
    handlePageRequest(channels, 'fetch_picture', async (_event, address) => {
      try {
        const { bytes, contentType } = await web.load(address)
        return `data:${contentType};base64,${bytes.toString('base64')}`
      } catch (error) {
        logger.warn('[clipboard] a picture of a web page was not fetched', errorMessage(error))
        return ''
      }
    })
    onPageMessage(channels, 'write_clipboard', (_event, paths) => report(clipboard.writeFiles(paths)))
    onPageMessage(channels, 'write_clipboard_image', (_event, path) => report(copyPicture(path)))

    async function copyPicture(path: string): Promise<void> {
      // notes name photos .png, too
      const picture = await readFile(path)
      const isPng = detectSafeHistoryImageMime(picture) === 'image/png'
      await clipboard.writeImage(isPng ? picture : await (await pictures()).toPng(path))
    }
  },
}

function report(work: Promise<void>): void {
  work.catch((error: unknown) => logger.error('[clipboard] copying has failed', error))
}
