import { isUtf8 } from 'node:buffer'
import { createWriteStream } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname, resolve } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { type Entry, openPromise, validateFileName } from 'yauzl'

/** The package is whole, but not to be unpacked. */
export class RefusedZipError extends Error {}

const MAX_UNPACKED_BYTES = 1 << 30
/** What even an empty file takes on disk, so that a million of them count too. */
const MIN_ENTRY_BYTES = 4096
const FILE_TYPE_MASK = 0o170000
const LINK_TYPE = 0o120000

/** Unpacks files and folders; links are left out. Names and sizes are checked before the first byte is written. */
export async function unzip(zipPath: string, destination: string): Promise<void> {
  const zip = await openPromise(zipPath, { autoClose: false, decodeStrings: false })
  try {
    const entries: { entry: Entry; name: string }[] = []
    let bytes = 0
    for await (const entry of zip.eachEntry()) {
      // The reader fails an entry that holds more than it declares.
      bytes += Math.max(entry.uncompressedSize, MIN_ENTRY_BYTES)
      if (bytes > MAX_UNPACKED_BYTES) throw new RefusedZipError('ZIP 包解压后超过 1 GB 上限')
      entries.push({ entry, name: nameOf(entry) })
    }
    for (const { entry, name } of entries) {
      const mode = entry.externalFileAttributes >>> 16
      if ((mode & FILE_TYPE_MASK) === LINK_TYPE) continue
      const path = resolve(destination, name)
      const isFolder = name.endsWith('/')
      await mkdir(isFolder ? path : dirname(path), { recursive: true })
      if (isFolder) continue
      const content = await zip.openReadStreamPromise(entry)
      await pipeline(content, createWriteStream(path, { mode: mode & 0o100 ? 0o755 : 0o644 }))
    }
  } finally {
    zip.close()
  }
}

/** macOS writes UTF-8 without saying so, and Chinese Windows writes GBK. */
function nameOf({ fileNameRaw }: Entry): string {
  const name = new TextDecoder(isUtf8(fileNameRaw) ? 'utf-8' : 'gbk').decode(fileNameRaw).replaceAll('\\', '/')
  if (validateFileName(name)) throw new RefusedZipError(`ZIP 包中的路径不合法：${name}`)
  return name
}
