import { renameWhenFree } from '../../base/node/whole_file.ts'
import { type Stats, chmodSync, createWriteStream, existsSync, mkdirSync, readFileSync, statSync } from 'node:fs'
import { copyFile, mkdir, open, rm, stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'
import type { FileStatus } from '../../base/bridge_calls.ts'
import { FileUtils } from '../../base/node/file_utils.ts'
import { logger } from '../../base/node/logger.ts'
import { pictures } from '../pictures/index.ts'
import { record, text, textOrBytes, texts } from './arguments.ts'
import type { BridgeCalls } from './calls.ts'
import { downloadFile } from './download.ts'
import type { BridgeServices } from './services.ts'
import { readTextFile, saveTextFile } from './text_files.ts'

const READ_BITS = 0o444
const PREVIEW_PIXELS = 205
const LONGEST_CHUNK = 8_388_608

/** Files by their paths, as pages read and write them. */
export function fileCalls({ fetch }: BridgeServices) {
  return {
    existsSync: (_page, path) => FileUtils.existsSync(text(path)),
    existsFolderSync: (_page, path) => FileUtils.existsFolderSync(text(path)),
    statSync: (_page, path) => statusOf(FileUtils.statSync(text(path))),
    readFileSync: (_page, path) => FileUtils.readFileSync(text(path)),
    writeFileSync: (_page, path, data) => FileUtils.writeFileSync(text(path), textOrBytes(data)),
    mkdirs: quietly('mkdirs', (path) => FileUtils.mkdirs(text(path))),
    renameSync: quietly('renameSync', (from, to) => FileUtils.renameSync(text(from), text(to))),
    unlinkSync: quietly('unlinkSync', (path) => FileUtils.unlinkSync(text(path))),
    copyFileSync: (_page, from, to) => FileUtils.copyFileSync(text(from), text(to)),
    readonlySync: (_page, path) => chmodSync(text(path), statSync(text(path)).mode & READ_BITS),
    getImageSize: (_page, path) => FileUtils.getImageSize(text(path)),
    createBufferFromPath: (_page, path) => preview(text(path)),

    readFile: (_page, path) => FileUtils.readFile(text(path)),
    readTextFile: (_page, path) => readTextFile(text(path)),
    saveTextFile: (_page, path, before, edited) => saveTextFile(text(path), text(before), text(edited)),
    readFileMd5: (_page, path) => FileUtils.readFileMd5(text(path)),
    copyFile: async (_page, from, to) => {
      await mkdir(dirname(text(to)), { recursive: true })
      await copyFile(text(from), text(to))
    },
    fileStatuses: (_page, paths) =>
      Promise.all(texts(paths).map((path) => stat(path).then(statusOf, (): FileStatus => MISSING))),
    writeThumbnail: async (_page, picture, path) => {
      const bytes = await preview(text(picture))
      if (bytes.length) await FileUtils.writeFileSync(text(path), bytes)
      return bytes.length
    },
    readChunk: (_page, path, offset, length) => readChunk(text(path), Number(offset), Number(length)),
    fileToBase64: (_page, path) => FileUtils.fileToBase64(text(path)),
    writeImgSync: (_page, path, image) => FileUtils.writeImgSync(text(path), text(image)),
    writeImgBufferSync: (_page, path, bytes) => FileUtils.writeFileSync(text(path), textOrBytes(bytes)),
    deleteFile: (_page, path) => rm(text(path)),
    getMatchingFiles: (_page, folder, pattern) => {
      const { source, flags } = record(pattern)
      return FileUtils.getMatchingFiles(text(folder), new RegExp(text(source), text(flags)))
    },
    downloadFile: (_page, task) => {
      const { download_url, filepath } = record(task)
      return downloadFile(fetch, { download_url: text(download_url), filepath: text(filepath) })
    },
    yazlzip: (_page, paths, target) => packFiles(texts(paths), text(target)),
    decryption: (_page, ...args) => {
      const [source = '', temporary = '', key = '', iv = ''] = args.map(text)
      return FileUtils.decryption(source, temporary, key, iv)
    },
  } satisfies BridgeCalls
}

/**
 * Calls whose failure pages don't hear of; the log does. They only tidy up or prepare: what is then read or written at
 * that place fails by itself, and nothing that somebody wrote is lost.
 */
function quietly(name: string, action: (...args: unknown[]) => Promise<void>) {
  return async (_page: unknown, ...args: unknown[]): Promise<void> => {
    try {
      await action(...args)
    } catch (error) {
      logger.error(`[page_bridge] ${name} failed`, error)
    }
  }
}

const MISSING: FileStatus = { size: 0, mtimeMs: 0, kind: 'missing', isExecutable: false }

function statusOf(found: Stats): FileStatus {
  const kind = found.isFile() ? 'file' : found.isDirectory() ? 'folder' : 'other'
  const isExecutable = kind === 'file' && process.platform !== 'win32' && (found.mode & 0o111) !== 0
  return { size: found.size, mtimeMs: found.mtimeMs, kind, isExecutable }
}

/** The picture squeezed into a square, as PNG; nothing when the file holds no picture. */
async function preview(path: string): Promise<Uint8Array> {
  const { toPng } = await pictures()
  try {
    return await toPng(path, PREVIEW_PIXELS)
  } catch {
    return new Uint8Array() // callers take an empty answer for "no picture"
  }
}

async function readChunk(path: string, offset: number, length: number): Promise<Uint8Array> {
  const file = await open(path)
  try {
    const buffer = Buffer.alloc(Math.min(length, LONGEST_CHUNK))
    const { bytesRead } = await file.read(buffer, 0, buffer.length, offset)
    return buffer.subarray(0, bytesRead)
  } finally {
    await file.close()
  }
}

/** Packs log files, each read at once: a log that grows meanwhile would break the archive. */
async function packFiles(paths: readonly string[], target: string): Promise<string> {
  const archive = new ZipFile()
  for (const path of paths) {
    if (FileUtils.existsSync(path)) archive.addBuffer(readFileSync(path), basename(path))
    else console.warn('skip missing feedback log file', path)
  }
  archive.end()
  const partial = `${target}.temp`
  await pipeline(archive.outputStream, createWriteStream(partial))
  await renameWhenFree(partial, target)
  return '压缩完成-----'
}

/** Stores a pasted picture under a free name and gives its path; "" without a picture. */
export async function writePicture(folder: string, png: Uint8Array): Promise<string> {
  mkdirSync(folder, { recursive: true })
  if (!png.length) return ''
  let time = Date.now()
  while (existsSync(join(folder, `${time}.png`))) time++
  const path = join(folder, `${time}.png`)
  await FileUtils.writeFileSync(path, png)
  return path
}
