/** Finds a newer version in the feed, fetches its package and starts it. Every byte that runs has been checked. */
import { removeLeftover, renameWhenFree } from '../../base/node/whole_file.ts'
import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { createReadStream, createWriteStream } from 'node:fs'
import { mkdir, readFile, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { isMac } from '../../base/env.ts'
import { fieldsOf } from '../../base/is_record.ts'
import { startInstaller } from '../../base/node/start_installer.ts'
import { spareMemory } from '../../base/node/spare_memory.ts'
import type { SilentUpdaterState } from '../../base/page_records.ts'
import { compareVersion } from '../../base/utils/compare_versions.ts'
import { joinUrl } from './update_feed.ts'

interface UpdateFile {
  readonly url: string
  readonly size: number
  /** In Base64. */
  readonly sha512: string
}

export interface UpdateInfo {
  readonly version: string
  readonly path: string
  readonly files: readonly UpdateFile[]
}

export type DownloadProgress = NonNullable<SilentUpdaterState['progress']>

interface InstallMode {
  /** Without windows of its own, and the program starts again afterwards. */
  readonly isSilent: boolean
}

const ANSWER_LIMIT_MS = 30_000
const SILENCE_LIMIT_MS = 60_000
const PROGRESS_MS = 500
/** Twice as fast as the usual ones for a digest. */
const BLOCK_BYTES = 1 << 20
const SILENT_INSTALL = ['/S', '--force-run']

export class UpdateClient {
  private readonly send: typeof fetch
  private readonly folder: string
  private readonly findFeed: () => Promise<string>

  constructor(send: typeof fetch, folder: string, feed: string, packagedSettings: string) {
    this.send = send
    this.folder = folder
    this.findFeed = async () => feed || readPackagedFeed(packagedSettings)
  }

  /** The version that the feed offers, when it is a newer one. */
  async findUpdate(current: string): Promise<UpdateInfo | undefined> {
    const feed = joinUrl(await this.findFeed(), 'latest.json')
    const response = await this.send(feed, { signal: AbortSignal.timeout(ANSWER_LIMIT_MS) })
    if (!response.ok) throw new Error(`the update feed answers ${response.status}`)
    const info = readInfo(await response.json(), feed)
    return info && compareVersion(info.version, current) === 1 ? info : undefined
  }

  /** A package that an earlier run has fetched is used again. */
  async download(info: UpdateInfo, onProgress: (progress: DownloadProgress) => void, signal: AbortSignal) {
    const file = fileOf(info)
    const path = this.packagePath
    if (await isIntact(path, file)) return
    await rm(this.folder, { recursive: true, force: true })
    await mkdir(this.folder, { recursive: true, mode: 0o700 })
    const beside = `${path}.part`
    const silence = new AbortController()
    const timer = setTimeout(() => silence.abort(new Error('the download has stalled')), SILENCE_LIMIT_MS)
    try {
      const response = await this.send(file.url, { signal: AbortSignal.any([signal, silence.signal]) })
      if (!response.ok || !response.body) throw new Error(`the package's address answers ${response.status}`)
      const pieces = counted(spareMemory(Readable.fromWeb(response.body)), file.size, () => timer.refresh(), onProgress)
      await pipeline(pieces, createWriteStream(beside, { flush: true }))
      if (!(await isIntact(beside, file))) throw new Error('the downloaded package is not the published one')
      await renameWhenFree(beside, path)
    } catch (error) {
      await this.discard()
      throw error
    } finally {
      clearTimeout(timer)
    }
  }

  /** Checks the package once more and starts it; fulfilled when it runs. */
  async install(info: UpdateInfo, { isSilent }: InstallMode): Promise<void> {
    const path = this.packagePath
    if (!(await isIntact(path, fileOf(info)))) {
      await this.discard()
      throw new Error('the downloaded package has been changed')
    }
    if (!isMac) return startInstaller(path, isSilent ? SILENT_INSTALL : [])
    const installer = spawn('open', [path], { detached: true, stdio: 'ignore' })
    await once(installer, 'spawn')
    installer.unref()
  }

  /** The package has been installed, or is not the published one. */
  async discard(): Promise<void> {
    await removeLeftover(this.folder)
  }

  private get packagePath(): string {
    return join(this.folder, isMac ? 'update.pkg' : 'update.exe')
  }
}

/** The line "url: …" of the settings that were packaged with the program. */
async function readPackagedFeed(path: string): Promise<string> {
  const url = /^url:\s*['"]?(\S+?)['"]?\s*$/m.exec(await readFile(path, 'utf8'))?.[1]
  if (!url) throw new Error('the packaged settings name no update feed')
  return url
}

/** Nothing when the feed offers no version, or one that is not finished, such as "6.0.0-beta". */
function readInfo(value: unknown, feed: string): UpdateInfo | undefined {
  const { version, path, files } = fieldsOf(value)
  if (typeof version !== 'string' || !/^\d+(?:\.\d+)*$/.test(version) || !Array.isArray(files)) return undefined
  return {
    version,
    path: typeof path === 'string' ? path : '',
    files: files.map((file) => {
      const { url, size, sha512 } = fieldsOf(file)
      return { url: new URL(String(url), feed).href, size: Number(size), sha512: String(sha512) }
    }),
  }
}

function fileOf({ files }: UpdateInfo): UpdateFile {
  const [file] = files
  if (!file || !Number.isSafeInteger(file.size)) throw new Error('the update feed names no package')
  return file
}

async function isIntact(path: string, { size, sha512 }: UpdateFile): Promise<boolean> {
  const found = await stat(path).catch(() => undefined) // there is none yet
  if (found?.size !== size) return false
  const digest = createHash('sha512')
  await pipeline(createReadStream(path, { highWaterMark: BLOCK_BYTES }), digest)
  return digest.digest('base64') === sha512
}

async function* counted(
  pieces: AsyncIterable<Uint8Array>,
  total: number,
  onPiece: () => void,
  onProgress: (progress: DownloadProgress) => void,
): AsyncGenerator<Uint8Array> {
  const start = Date.now()
  let transferred = 0
  let lastMs = 0
  for await (const piece of pieces) {
    yield piece
    onPiece()
    transferred += piece.length
    // a server that sends without end must not fill the disk
    if (transferred > total) throw new Error('the package is larger than announced')
    const now = Date.now()
    if (now - lastMs < PROGRESS_MS && transferred < total) continue
    lastMs = now
    const bytesPerSecond = Math.round((transferred * 1000) / Math.max(1, now - start))
    onProgress({ percent: (100 * transferred) / total, transferred, total, bytesPerSecond })
  }
}
