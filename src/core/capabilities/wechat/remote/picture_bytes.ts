/** Whether bytes are a picture, whatever their file is called. */
import { open } from 'node:fs/promises'
import { detectSafeHistoryImageMime } from '../../../../base/node/note_history/image_format.ts'

const HEAD_BYTES = 1024
const AVIF = /^[^]{4}ftypavi[fs]/
const ICON = '\0\0\x01\0'
/** Only declarations and comments may stand before the element. */
const SVG = /^(?:\xef\xbb\xbf)?\s*(?:<[?!][^>]*>\s*)*<svg[\s/>]/i

export function isPicture(bytes: Buffer): boolean {
  const head = bytes.toString('latin1', 0, HEAD_BYTES)
  return !!detectSafeHistoryImageMime(bytes) || AVIF.test(head) || SVG.test(head) || head.startsWith(ICON)
}

export async function isPictureFile(path: string): Promise<boolean> {
  const file = await open(path)
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(HEAD_BYTES), 0, HEAD_BYTES, 0)
    return isPicture(buffer.subarray(0, bytesRead))
  } finally {
    await file.close()
  }
}
