/** Files and pictures that pages copy and paste. */
import { readFile } from 'node:fs/promises'
import { extname } from 'node:path'
import { logger } from '../../base/node/logger.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest, onPageMessage } from './page_messages.ts'

export const clipboardChannels: MainService = {
  register({ shell: { channels, clipboard } }) {
    handlePageRequest(channels, 'read_clipboard_files', async () => {
      try {
        // macOS also lists files by number, which nothing else can read
        return (await clipboard.readFiles()).filter((path) => !path.includes('/.file/id='))
      } catch (error) {
        logger.error('读取剪贴板文件失败:', error)
        return []
      }
    })
    onPageMessage(channels, 'write_clipboard', (_event, paths) => report(clipboard.writeFiles(paths)))
    onPageMessage(channels, 'write_clipboard_image', (_event, path) => report(copyPicture(path)))

    async function copyPicture(path: string): Promise<void> {
      const picture = await readFile(path)
      await clipboard.writeImage(extname(path).toLowerCase() === '.png' ? picture : await toPng(picture))
    }
  },
}

async function toPng(picture: Uint8Array): Promise<Uint8Array> {
  // a large library, and copying pictures is rare
  const { default: sharp } = await import('sharp')
  return sharp(picture).png().toBuffer()
}

function report(work: Promise<void>): void {
  work.catch((error: unknown) => logger.error('[clipboard] copying has failed', error))
}
