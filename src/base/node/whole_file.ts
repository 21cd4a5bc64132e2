/**
 * Files that are read and replaced whole. A reader finds the old content or the new one, never a mixture,
 * whenever the process or the machine stops.
 */
import { renameSync } from 'node:fs'
import { type FileHandle, open, readFile, rename, rm, stat } from 'node:fs/promises'
import { dirname, resolve } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { errorMessage } from '../error_message.ts'
import { writeLog } from './log.ts'

export type FilePiece = string | Uint8Array
export type FileContent = FilePiece | Iterable<FilePiece> | AsyncIterable<FilePiece>

interface WriteOptions {
  /** Permission bits of the new file; the system's default otherwise. */
  readonly mode?: number
  /** Several processes write this file: each uses a temporary name of its own. */
  readonly isShared?: boolean
  /** Runs when the new content is on disk, beside the file whose place it is about to take. */
  readonly beforeReplacing?: () => Promise<void>
}

export type StoredValue<T> =
  | { readonly kind: 'missing' }
  | { readonly kind: 'found'; readonly value: T }
  | { readonly kind: 'damaged'; readonly setAsidePath: string; readonly cause: unknown }

/**
 * Replaces the file whole; fulfilled when the new content is on disk. The folder must exist.
 * Writes of one file follow each other, and those that wait are joined: only the last content is written, and its
 * outcome answers them all. A function is asked for the content when its write begins, so a store that gives one
 * pays once for all changes that came meanwhile.
 */
export function writeWholeFile(
  path: string,
  content: FileContent | (() => FileContent),
  options: WriteOptions = {},
): Promise<void> {
  const target = resolve(path)
  const waiting = queues.get(target)
  if (waiting?.next) {
    waiting.next.content = content
    waiting.next.options = options
    return waiting.next.done.promise
  }
  const write: WaitingWrite = { content, options, done: Promise.withResolvers() }
  if (waiting) waiting.next = write
  else {
    queues.set(target, {})
    void writeInTurn(target, write)
  }
  return write.done.promise
}

/**
 * Writes the first file of a new folder; fulfilled when file and folder are on disk. There is no former content to keep,
 * so the system can flush everything at once, which takes a third of the time.
 */
export async function writeFirstFile(path: string, content: FileContent): Promise<void> {
  const file = await open(path, 'wx')
  try {
    for await (const block of inBlocks(content)) await file.writeFile(block)
    const folder = dirname(path)
    await Promise.all([file.sync(), flushFolder(folder), flushFolder(dirname(folder))])
  } catch (error) {
    await rm(path, { force: true }).catch(() => undefined) // the failure counts
    throw error
  } finally {
    await file.close()
  }
}

/** New content that lies on disk beside its file until it is told to take its place. */
export interface StagedFile {
  commit(): Promise<void>
  discard(): Promise<void>
}

/**
 * For a change that another file must know of first. Whoever stages a file keeps other writes of it away until the
 * end; the folder must exist.
 */
export async function stageWholeFile(
  path: string,
  content: FileContent,
  { beside = stagedPath(path), mode }: { readonly beside?: string; readonly mode?: number } = {},
): Promise<StagedFile> {
  await writeBeside(beside, content, mode)
  return stagedFile(path, beside)
}

/** What a crash has left staged. Undefined when there is nothing, or when the file itself was written since. */
export async function findStagedFile(path: string): Promise<(StagedFile & { readonly beside: string }) | undefined> {
  const beside = stagedPath(path)
  const [staged, present] = await Promise.all([beside, path].map((one) => stat(one).catch(() => undefined)))
  const isLatest = staged && staged.mtimeMs > (present?.mtimeMs ?? 0)
  return isLatest ? { ...stagedFile(path, beside), beside } : undefined
}

const stagedPath = (path: string): string => `${path}.staged`

const stagedFile = (path: string, beside: string): StagedFile => ({
  async commit() {
    await renameWhenFree(beside, path)
    await flushFolder(dirname(path))
  },
  discard: () => rm(beside, { force: true }),
})

/** The file's bytes, or undefined when there is none. A file that exists and cannot be read is a failure. */
export async function readWholeFile(path: string): Promise<Buffer | undefined> {
  try {
    return await whileBusy(() => readFile(path))
  } catch (error) {
    if (hasCode(error, 'ENOENT')) return undefined
    throw error
  }
}

/**
 * Reads a stored value. A file that `parse` refuses is damaged: it is kept under another name, so that its place is
 * free and what can be saved of it is not lost. A file that cannot be read stays as it is, and the failure is passed on.
 */
export async function readStored<T>(
  path: string,
  parse: (bytes: Buffer) => T | Promise<T>,
): Promise<StoredValue<Awaited<T>>> {
  const bytes = await readWholeFile(path)
  if (!bytes) return { kind: 'missing' }
  try {
    return { kind: 'found', value: await parse(bytes) }
  } catch (cause) {
    return { kind: 'damaged', setAsidePath: await setFileAside(path), cause }
  }
}

/** Gives a damaged file another name in its folder and returns that path. */
export async function setFileAside(path: string): Promise<string> {
  const setAsidePath = `${path}.damaged-${Date.now()}`
  await renameWhenFree(path, setAsidePath)
  return setAsidePath
}

/** For files and folders that another program may hold open just then. */
export const renameWhenFree = (path: string, target: string): Promise<void> => whileBusy(() => rename(path, target))

/** The same for the few callers that cannot await it: a busy file holds up the whole process. */
export function renameWhenFreeSync(path: string, target: string): void {
  for (const wait of BUSY_WAITS_MS) {
    try {
      return renameSync(path, target)
    } catch (error) {
      if (!hasCode(error, ...BUSY_CODES)) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, wait)
    }
  }
  renameSync(path, target)
}

interface WaitingWrite {
  content: FileContent | (() => FileContent)
  options: WriteOptions
  readonly done: PromiseWithResolvers<void>
}

const queues = new Map<string, { next?: WaitingWrite | undefined }>()

async function writeInTurn(target: string, first: WaitingWrite): Promise<void> {
  const queue = queues.get(target)
  for (let write: WaitingWrite | undefined = first; write; write = queue?.next) {
    if (queue) queue.next = undefined
    try {
      await replace(target, write.content, write.options)
      write.done.resolve()
    } catch (error) {
      write.done.reject(error)
    }
  }
  queues.delete(target)
}

async function replace(
  target: string,
  content: FileContent | (() => FileContent),
  { mode, isShared, beforeReplacing }: WriteOptions,
): Promise<void> {
  const beside = isShared ? `${target}.${process.pid}.tmp` : `${target}.tmp`
  const size = await writeBeside(beside, content, mode)
  const former = size < LARGE_BYTES ? undefined : await holdOpen(target)
  try {
    await beforeReplacing?.()
    await renameWhenFree(beside, target)
    await flushFolder(dirname(target))
  } catch (error) {
    await rm(beside, { force: true }).catch(() => undefined)
    throw error
  } finally {
    void former?.close().catch(() => undefined) // nothing was written through it
  }
}

const LARGE_BYTES = 1 << 22

/**
 * Freeing the space of 18 MB takes some ten milliseconds. Nobody has to wait for that: the system does it when the last
 * handle closes. Windows renames nothing over an open file.
 */
async function holdOpen(path: string): Promise<FileHandle | undefined> {
  return process.platform === 'win32' ? undefined : open(path, 'r').catch(() => undefined)
}

/** Fulfilled with the number of bytes when all of them are on disk. */
async function writeBeside(beside: string, content: FileContent | (() => FileContent), mode?: number): Promise<number> {
  try {
    const file = await open(beside, 'w', mode)
    try {
      // A leftover of an interrupted write keeps its old permissions.
      if (mode !== undefined) await file.chmod(mode)
      let size = 0
      for await (const block of inBlocks(typeof content === 'function' ? content() : content)) {
        await file.writeFile(block)
        size += block.length
      }
      await file.sync()
      return size
    } finally {
      await file.close()
    }
  } catch (error) {
    // The first failure counts; what stays of the temporary file is overwritten by the next write.
    await rm(beside, { force: true }).catch(() => undefined)
    throw error
  }
}

const BLOCK_BYTES = 1 << 20
const UNCOPIED_BYTES = BLOCK_BYTES / 4

/** Blocks of about one MiB: few system calls for many small pieces, and no long conversion of a large text. */
async function* inBlocks(content: FileContent): AsyncGenerator<Uint8Array> {
  let small: Uint8Array[] = []
  let size = 0
  const joined = () => {
    const block = Buffer.concat(small)
    small = []
    size = 0
    return block
  }
  const pieces = typeof content === 'string' || content instanceof Uint8Array ? [content] : content
  for await (const piece of pieces) {
    for (const bytes of typeof piece === 'string' ? textBlocks(piece) : [piece]) {
      if (bytes.length < UNCOPIED_BYTES) {
        small.push(bytes)
        size += bytes.length
        if (size >= BLOCK_BYTES) yield joined()
      } else {
        if (size) yield joined()
        yield bytes
      }
    }
  }
  if (size) yield joined()
}

/** The UTF-8 bytes of a text in blocks. */
export function* textBlocks(text: string): Generator<Buffer> {
  for (const part of textParts(text)) yield Buffer.from(part, 'utf8')
}

/** A text in parts of a size that holds nobody up; no character is cut in two. */
export function* textParts(text: string): Generator<string> {
  for (let start = 0; start < text.length;) {
    let end = Math.min(start + BLOCK_BYTES, text.length)
    if (end < text.length && isHighSurrogate(text.charCodeAt(end - 1))) end -= 1
    yield text.slice(start, end)
    start = end
  }
}

const isHighSurrogate = (unit: number): boolean => unit >= 0xd800 && unit < 0xdc00

/** The new name itself must survive a power cut; systems that cannot flush a folder keep it on their own. */
export async function flushFolder(path: string): Promise<void> {
  if (process.platform === 'win32') return
  const folder = await open(path, 'r')
  try {
    await folder.sync()
  } catch (error) {
    if (!hasCode(error, 'EINVAL', 'ENOTSUP', 'EISDIR')) throw error
  } finally {
    await folder.close()
  }
}

const BUSY_WAITS_MS = [20, 80, 320]
const BUSY_CODES = ['EBUSY', 'EPERM', 'EACCES', 'EMFILE', 'ENFILE']

/** Virus scanners and backups hold a file for a moment; after that, "busy" is a failure like any other. */
export async function whileBusy<T>(operation: () => Promise<T>): Promise<T> {
  for (const wait of BUSY_WAITS_MS) {
    try {
      return await operation()
    } catch (error) {
      if (!hasCode(error, ...BUSY_CODES)) throw error
      await delay(wait)
    }
  }
  return operation()
}

/**
 * For a file or folder that nobody needs any more; true when it is gone. Never fails: the work is done or about to
 * begin, and what another program holds must neither undo it nor hold it up.
 */
export async function removeLeftover(path: string): Promise<boolean> {
  try {
    await whileBusy(() => rm(path, { recursive: true, force: true }))
    return true
  } catch (error) {
    writeLog('default', 'warn', `[files] left behind: ${errorMessage(error)}`)
    return false
  }
}

function hasCode(error: unknown, ...codes: string[]): boolean {
  return error instanceof Error && 'code' in error && codes.includes(String(error.code))
}
