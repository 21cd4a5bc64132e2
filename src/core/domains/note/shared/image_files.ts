import { createHash } from 'node:crypto'
import { createReadStream, existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { v1 as timeUuid } from 'uuid'
import { removeLeftover, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'

/** An object name that was made for another note. */
const NOTE_IMAGE_NAME = /_[0-9a-f]{32}\.[^.]+$/

/** The cloud stores a note's pictures in another folder than its other files. */
export const isPictureName = (name: string): boolean => /\.(?:png|jpe?g|jpe|bmp|webp|gif)$/i.test(name)

/** The path that a page means: it sends a path or the address of a file. */
export function localPath(srcPath: string): string {
  // The address of a file on a Windows drive has a slash before the drive's letter.
  const path = srcPath.replace(/^file:\/\/(?:\/(?=[a-z]:))?/i, '')
  if (existsSync(path)) return path
  try {
    return decodeURI(path)
  } catch {
    LOG_WRN('图片路径解码失败，按原始路径继续处理')
    return path
  }
}

/** A picture pasted from another note gets a name of this note, or deleting that note would take it along. */
export function comesFromOtherNote(source: string, objectName: string, noteId: string): boolean {
  const [folder, res] = source.replaceAll('\\', '/').split('/').slice(-3)
  if (res === 'res' && folder && folder !== noteId) return true
  return NOTE_IMAGE_NAME.test(objectName) && !objectName.startsWith(`${noteId}_`)
}

export async function md5OfFile(path: string): Promise<string> {
  const hash = createHash('md5')
  await pipeline(createReadStream(path), hash)
  return hash.digest('hex')
}

/**
 * Gives `work` a copy of a file from anywhere, which is gone afterwards. A slow drive then holds up nobody who writes in
 * the note, as it would from within the note's queue.
 */
export async function withLocalCopy<T>(source: string, work: (copy: string) => Promise<T>): Promise<T> {
  // what a crash leaves in this folder goes at the next start
  const copy = join(UserContext.getInstance().cachePath, 'export-temp', `${timeUuid()}${extname(source)}`)
  try {
    await copyWhole(source, copy)
    return await work(copy)
  } finally {
    await removeLeftover(copy)
  }
}

/** Atomic: a failed copy leaves no partial file. */
export async function copyWhole(source: string, target: string): Promise<void> {
  await mkdir(dirname(target), { recursive: true })
  await writeWholeFile(target, () => createReadStream(source))
}
