/** Unpacked e-books: the reader shows a book from its folder, which is made once and found again. */
import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, readdir, rm, stat } from 'node:fs/promises'
import { basename, extname, join } from 'node:path'
import { onceDone } from '../../base/async.ts'
import { logger } from '../../base/node/logger.ts'
import { unzip } from '../../base/node/unzip.ts'
import { readStored, removeLeftover, writeWholeFile } from '../../base/node/whole_file.ts'
import { epub_split } from './epub_split.ts'
import { LRUCache } from './lru_cache.ts'

const HOUR_MS = 3_600_000

export class ZipCache {
  private readonly cacheDir: string
  private readonly maxSize: number
  private readonly isOpen: (folder: string) => boolean
  private readonly timer: NodeJS.Timeout
  private readonly unpacking = new Map<string, Promise<string>>()
  private readonly index = onceDone(() => this.readIndex())

  /** The clean-up leaves alone what `isOpen`: a window may still show a book that fell out of the index. */
  constructor(
    cacheDir: string,
    maxSize = 30,
    cleanupInterval = HOUR_MS,
    isOpen: (folder: string) => boolean = () => false,
  ) {
    this.cacheDir = cacheDir
    this.maxSize = maxSize
    this.isOpen = isOpen
    this.timer = setInterval(() => {
      this.cleanUp().catch((error: unknown) => logger.error('[zip_cache] the clean-up failed', error))
    }, cleanupInterval)
    this.timer.unref()
  }

  stop(): void {
    clearInterval(this.timer)
  }

  /** The folder of the unpacked book; a Kindle book is read from the EPUB beside it. Undefined when it cannot be unpacked. */
  async get(filePath: string): Promise<string | undefined> {
    const path = filePath.replace(/\.(?:mobi|azw3)$/i, '.epub')
    try {
      const folder = await this.folderFor(path)
      const index = await this.index()
      if (index.get(path) === folder && existsSync(folder)) return folder
      const running =
        this.unpacking.get(folder) ?? this.unpack(path, folder).finally(() => this.unpacking.delete(folder))
      this.unpacking.set(folder, running)
      return await running
    } catch (error) {
      logger.error('Error reading or unzipping file:', filePath, error)
      return undefined
    }
  }

  /** Removes the folders of books that are neither in the index nor open. */
  async cleanUp(): Promise<void> {
    const kept = new Set((await this.index()).values())
    const root = join(this.cacheDir, 'unzip')
    for (const name of existsSync(root) ? await readdir(root) : []) {
      const folder = join(root, name)
      if (!kept.has(folder) && !this.unpacking.has(folder) && !this.isOpen(folder)) await removeLeftover(folder)
    }
  }

  /** Two books may have one name, and a book may be replaced by a newer one, so the name alone does not do. */
  private async folderFor(path: string): Promise<string> {
    const { mtimeMs, size } = await stat(path)
    const mark = createHash('sha256').update(`${path}\n${mtimeMs}\n${size}`).digest('hex').slice(0, 8)
    return join(this.cacheDir, 'unzip', `${basename(path, extname(path))}-${mark}`)
  }

  private async unpack(path: string, folder: string): Promise<string> {
    await rm(folder, { recursive: true, force: true })
    await mkdir(folder, { recursive: true })
    try {
      await unzip(path, folder)
      await epub_split(folder)
    } catch (error) {
      await removeLeftover(folder)
      throw error
    }
    const index = await this.index()
    index.set(path, folder)
    await writeWholeFile(join(this.cacheDir, '.json'), index.toJSON())
    return folder
  }

  private async readIndex(): Promise<LRUCache> {
    await mkdir(this.cacheDir, { recursive: true })
    const stored = await readStored(join(this.cacheDir, '.json'), (bytes) =>
      LRUCache.fromJSON(bytes.toString('utf8'), this.maxSize),
    )
    return stored.kind === 'found' ? stored.value : new LRUCache(this.maxSize)
  }
}
