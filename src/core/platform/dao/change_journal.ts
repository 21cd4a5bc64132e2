/**
 * The changes of a large file since it was last written whole, in a file beside it. Each line stands for itself, with a
 * checksum: one that was cut off or damaged takes no other with it. All are enciphered, since some stores are.
 */
import { open, rm } from 'node:fs/promises'
import { dirname } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { crc32 } from 'node:zlib'
import { decryptBytes, encryptBytes } from '../../../base/node/aes_codec.ts'
import { type FilePiece, flushFolder, readWholeFile, whileBusy } from '../../../base/node/whole_file.ts'
import { LOG_WRN } from '../logging/core_log.ts'

const LONG_LINE_BYTES = 1 << 18
const LINE_END = Buffer.from('\n')

export type JournalLine<C> =
  /** Changes are numbered in their order. */
  | { readonly n: number; readonly change: C }
  /** A file with this mark holds all changes up to the number. */
  | { readonly n: number; readonly file: string }

/** Tells a file from every other one by its size and its bytes. */
export class FileMark {
  private size = 0
  private sum = 0

  add(piece: FilePiece): void {
    this.size += typeof piece === 'string' ? Buffer.byteLength(piece) : piece.length
    this.sum = crc32(piece, this.sum)
  }

  get bytes(): number {
    return this.size
  }

  toString(): string {
    return `${this.size}-${this.sum.toString(16)}`
  }
}

export class ChangeJournal<C> {
  /** What the file held when it was opened. */
  readonly found: readonly JournalLine<C>[]
  /** It has lost lines, or the end of one that was never answered for. */
  readonly isDamaged: boolean
  private readonly path: string
  private isHere: boolean
  /** Up to here every line is whole. */
  private end: number
  private last: number

  private constructor(path: string, bytes: Buffer | undefined) {
    this.path = path
    this.isHere = !!bytes
    const lines = bytes ? [...soundLines<C>(bytes)] : []
    this.found = lines.map(({ line }) => line)
    this.end = lines.at(-1)?.end ?? 0
    this.last = this.found.reduce((last, { n }) => Math.max(last, n), 0)
    this.isDamaged =
      !!bytes &&
      (this.end === 0 || lines.length < bytes.toString('latin1').split('\n').length - 1 || this.end < bytes.length)
  }

  static async of<C>(file: string): Promise<ChangeJournal<C>> {
    const path = `${file}.journal`
    return new ChangeJournal(path, await readWholeFile(path))
  }

  get size(): number {
    return this.end
  }

  /** Fulfilled when the change is on disk. `base` is the file that has everything before it. */
  async add(change: C, base: FileMark): Promise<void> {
    const n = this.last + 1
    const mark = this.end ? [] : [{ n: this.last, file: String(base) }]
    await this.append([...mark, { n, change }])
    this.last = n
  }

  /** A file with all changes so far lies beside the present one and is about to take its place. */
  async mergedInto(file: FileMark): Promise<void> {
    if (this.end) await this.append([{ n: this.last, file: String(file) }])
  }

  /** The changes are in the file. When this fails the next ones go behind them. */
  async clear(): Promise<void> {
    if (!this.isHere) return
    try {
      await whileBusy(() => rm(this.path, { force: true }))
      this.isHere = false
      this.end = 0
    } catch (error) {
      LOG_WRN(`[store] ${this.path} stays`, error)
    }
  }

  private async append(lines: readonly JournalLine<C>[]): Promise<void> {
    const bytes = Buffer.concat(await Promise.all(lines.map(bytesOfLine)))
    const isNew = !this.end
    this.isHere = true
    const file = await whileBusy(() => open(this.path, isNew ? 'w' : 'r+'))
    try {
      await file.write(bytes, 0, bytes.length, this.end).then(({ bytesWritten }) => {
        if (bytesWritten < bytes.length) throw Object.assign(new Error('no room for the change'), { code: 'ENOSPC' })
      })
      await file.datasync()
      if (isNew) await flushFolder(dirname(this.path))
    } catch (error) {
      // Whoever asked is told that it failed: it must not come back after a restart.
      await file.truncate(this.end).catch(() => undefined)
      if (isNew) await this.clear()
      throw error
    } finally {
      await file.close()
    }
    this.end += bytes.length
  }
}

/** Pauses within a long line: that of a thousand notes would hold up everybody for a tenth of a second. */
async function bytesOfLine(line: JournalLine<unknown>): Promise<Buffer> {
  const plain = Buffer.from(JSON.stringify(line))
  const pause = () => (plain.length > LONG_LINE_BYTES ? nextTurn() : undefined)
  await pause()
  const text = Buffer.from(encryptBytes(plain).toString('base64'), 'latin1')
  await pause()
  return Buffer.concat([Buffer.from(`${crc32(text).toString(16).padStart(8, '0')} `), text, LINE_END])
}

function* soundLines<C>(bytes: Buffer): Generator<{ line: JournalLine<C>; end: number }> {
  for (let start = 0, end = 0; (end = bytes.indexOf('\n', start) + 1) > 0; start = end) {
    const [sum = '', text = ''] = bytes.toString('latin1', start, end - 1).split(' ')
    if (Number.parseInt(sum, 16) !== crc32(text)) continue
    yield { line: JSON.parse(decryptBytes(Buffer.from(text, 'base64')).toString('utf8')) as JournalLine<C>, end }
  }
}
