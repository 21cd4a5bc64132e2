import { execFileSync } from 'node:child_process'
import { createDecipheriv, createHash } from 'node:crypto'
import {
  type Stats,
  chmodSync,
  closeSync,
  copyFile,
  copyFileSync,
  createReadStream,
  createWriteStream,
  existsSync,
  fsyncSync,
  lstatSync,
  mkdirSync,
  openSync,
  readFileSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  unlink,
  unlinkSync,
  writeFileSync,
} from 'node:fs'
import { readFile, readdir, stat } from 'node:fs/promises'
import { basename, dirname, extname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { imageSize } from 'image-size'
import { isLinux } from '../env.ts'
import { errorMessage } from '../error_message.ts'
import { bareName } from '../outside_names.ts'
import { getCachePath } from './cache_path.ts'
import { writeLog } from './log.ts'
import { renameWhenFree, writeWholeFile } from './whole_file.ts'

interface FileRecord {
  name: string
  /** with its dot */
  ext: string
  /** the folder that holds the file */
  path: string
  /** folder, a backslash, name and extension; a middle part of the name is dropped */
  fullpath: string
}

interface FolderRecord {
  name: string
  list: FileTree
}

type FileTree = FileRecord | (FileRecord | FolderRecord)[] | false | undefined

/**
 * Operations on files and folders. Those named "Sync" that return a promise have done their work when they return, unless
 * another program holds the file just then; the promise tells how it went.
 */
export class FileUtils {
  static async mkdirs(path: string): Promise<void> {
    makeFolders(path)
  }

  /** Deletes a file or a folder with all it holds; a symbolic link given as the path itself is left alone. */
  static rmraf(path: string): void {
    const own = existsSync(path) ? lstatSync(path) : undefined
    if (own?.isFile() || own?.isDirectory()) rmSync(path, { recursive: true })
  }

  static copyFileSync(source: string, target: string): void {
    makeFolders(dirname(target))
    copyFileSync(source, target)
  }

  static deleteFile(path: string, onSuccess?: () => void, onFailure?: (error: Error) => void): void {
    unlink(path, (error) => (error ? onFailure?.(error) : onSuccess?.()))
  }

  static existsFileSync(path: string): boolean {
    return existsSync(path) && !lstatSync(path).isDirectory()
  }

  static existsFolderSync(path: string): boolean {
    return existsSync(path) && lstatSync(path).isDirectory()
  }

  /** False for a folder, as `existsFileSync`. */
  static existsSync(path: string): boolean {
    return FileUtils.existsFileSync(path)
  }

  static readFileSync(path: string): string | undefined {
    if (!isRegularFile(path)) return undefined
    try {
      return readFileSync(path, 'utf8')
    } catch (error) {
      console.log('读取文件失败,内容是', errorMessage(error))
      return undefined
    }
  }

  static emptySync(path: string): boolean {
    return FileUtils.sizeSync(path) === 0
  }

  static sizeSync(path: string): number {
    return path && FileUtils.existsFileSync(path) ? lstatSync(path).size : 0
  }

  static async readFileMd5(path: string): Promise<string> {
    const digest = createHash('md5')
    for await (const piece of createReadStream(path)) digest.update(piece as Buffer)
    return digest.digest('hex')
  }

  static async renameSync(source: string, target: string): Promise<void> {
    if (existsSync(source)) await renameAtOnce(source, target)
  }

  static async unlinkSync(path: string): Promise<void> {
    if (existsSync(path)) unlinkSync(path)
  }

  /** Describes a file, or a folder with all it holds. */
  static fileToJson(path: string): FileTree {
    const status = statSync(path, { throwIfNoEntry: false })
    if (!status) return false
    if (status.isFile()) return fileRecord(path)
    if (!status.isDirectory()) return undefined
    return readdirSync(path).map((entry) => {
      const inside = join(path, entry)
      return isRegularFile(inside) ? fileRecord(inside) : { name: firstPart(entry), list: FileUtils.fileToJson(inside) }
    })
  }

  /** Replaces the file whole: a reader, or a crash, finds the old content or the new one. */
  static async writeFileSync(path: string, data: string | Uint8Array): Promise<void> {
    makeFolders(dirname(path))
    const beside = `${path}.${process.pid}.tmp`
    try {
      const handle = openSync(beside, 'w')
      try {
        writeFileSync(handle, data)
        fsyncSync(handle)
      } finally {
        closeSync(handle)
      }
      await renameAtOnce(beside, path)
    } catch (error) {
      rmSync(beside, { force: true })
      throw error
    }
  }

  /** Stores a picture given as Base64, with or without the head of a data address. Code 1 means stored. */
  static async writeImgSync(path: string, data: string): Promise<{ code: 0 | 1; msg: string }> {
    try {
      makeFolders(dirname(path))
      await writeWholeFile(path, FileUtils.base64Decode(data.replace(/^data:image\/\w+;base64,/, '')))
      return { code: 1, msg: '下载成功' }
    } catch {
      return { code: 0, msg: '下载失败' }
    }
  }

  static async fileToBase64(path: string): Promise<string> {
    return readFileSync(path, 'base64')
  }

  static saveUsersCacheFolder(account = '0'): void {
    makeFolders(join(getCachePath(), 'users', bareName(account)))
  }

  static statSync(path: string): Stats {
    return statSync(path)
  }

  static copyFile(source: string, target: string, onSuccess?: () => void, onFailure?: (error: Error) => void): void {
    makeFolders(dirname(target))
    copyFile(source, target, (error) => (error ? onFailure?.(error) : onSuccess?.()))
  }

  static base64Decode(text: string): Buffer {
    return Buffer.from(text, 'base64')
  }

  /**
   * Opens an encrypted download in place. The whole file is AES-256-GCM ciphertext without a tag, so nothing can be
   * verified here. Until the plain file is complete the encrypted one stays.
   */
  static async decryption(source: string, temporary: string, key: string, iv: string): Promise<void> {
    const decipher = createDecipheriv('aes-256-gcm', FileUtils.base64Decode(key), FileUtils.base64Decode(iv))
    const decipherAll = async function* (chunks: AsyncIterable<Buffer>) {
      for await (const chunk of chunks) yield decipher.update(chunk)
    }
    await pipeline(createReadStream(source), decipherAll, createWriteStream(temporary, { flush: true }))
    await renameWhenFree(temporary, source)
  }

  /** Names of the files directly in the folder; an empty list when it cannot be read. */
  static async getMatchingFiles(folder: string, pattern: RegExp): Promise<string[]> {
    try {
      const names = (await readdir(folder)).filter((name) => name.search(pattern) >= 0)
      const statuses = await Promise.all(names.map((name) => stat(join(folder, name))))
      return names.filter((_name, index) => statuses[index]?.isFile())
    } catch (error) {
      console.error('Error reading folder: ', errorMessage(error))
      return []
    }
  }

  static async readFile(path: string): Promise<string> {
    try {
      return await readFile(path, 'utf8')
    } catch (error) {
      console.error('Error reading readFile: ', error)
      return ''
    }
  }

  static getImageSize(path: string): { width: number; height: number } {
    const { width, height } = imageSize(readFileSync(path))
    return { width: width || 0, height: height || 0 }
  }

  /** Programs that come with the application may have lost their permission to run on the way here. */
  static async ensureExecutable(path: string): Promise<void> {
    if (!isLinux || !existsSync(path)) return
    try {
      const { mode } = statSync(path)
      if ((mode & 0o777) === 0o755) return
      chmodSync(path, 0o755)
      const change = mode & 0o111 ? 'Updated permission to 755 for: ' : 'Set execute permission (755) for: '
      writeLog('default', 'info', change + path)
    } catch (error) {
      writeLog('default', 'warn', `Failed to set execute permission for ${path}: ${String(error)}`)
      runChmod(path)
    }
  }
}

async function renameAtOnce(source: string, target: string): Promise<void> {
  try {
    renameSync(source, target)
  } catch {
    await renameWhenFree(source, target)
  }
}

function runChmod(path: string): void {
  try {
    execFileSync('chmod', ['+x', path], { stdio: 'ignore' })
    writeLog('default', 'info', `Set execute permission via chmod command for: ${path}`)
  } catch (error) {
    writeLog('default', 'error', `Failed to set execute permission via chmod command for ${path}: ${String(error)}`)
  }
}

/** Whatever exists at the path counts as the folder. */
function makeFolders(path: string): void {
  if (!existsSync(path)) mkdirSync(path, { recursive: true })
}

function isRegularFile(path: string): boolean {
  return statSync(path, { throwIfNoEntry: false })?.isFile() ?? false
}

function fileRecord(path: string): FileRecord {
  const name = firstPart(basename(path))
  const ext = extname(path)
  const folder = dirname(path)
  return { name, ext, path: folder, fullpath: `${folder}\\${name}${ext}` }
}

const firstPart = (name: string): string => name.split('.', 1)[0] ?? ''
