import { type FileHandle, open } from 'node:fs/promises'

/** Where the table of objects begins stands in the last bytes of the file. */
const TAIL_BYTES = 64
const ENTRY_BYTES = 20
const TRAILER_BYTES = 512
/** Texts and bytes within an object, in which nothing refers to another one. */
const STRING = String.raw`\((?:\\[^]|[^\\()])*\)|<[\dA-Fa-f\s]*>`
const REFERENCE = new RegExp(String.raw`${STRING}|\b(\d+) \d+ R\b`, 'g')

/**
 * A PDF file as the browser prints it: each object stands for itself, and a table at the end says where. Objects are
 * read one by one, since a note full of photos is larger than what the program may hold.
 */
export class PrintedPdf {
  private readonly file: FileHandle
  private readonly offsets: readonly number[]
  /** The offset of whatever follows an object. */
  private readonly ends: ReadonlyMap<number, number>
  readonly trailer: string
  readonly tableAt: number

  /** Closes the file when the work is done. */
  static async use<T>(path: string, work: (pdf: PrintedPdf) => Promise<T>): Promise<T> {
    const file = await open(path)
    try {
      const { size } = await file.stat()
      const tail = await read(file, Math.max(0, size - TAIL_BYTES), TAIL_BYTES)
      const tableAt = Number(/startxref\s+(\d+)\s+%%EOF\s*$/.exec(tail)?.[1])
      const [head = '', first, count] = /^xref\s+(\d+) (\d+)\s*\n/.exec(await read(file, tableAt, TAIL_BYTES)) ?? []
      if (first !== '0') throw new Error(`not a printed PDF: ${path}`)
      const table = await read(file, tableAt + head.length, Number(count) * ENTRY_BYTES)
      const offsets = Array.from({ length: Number(count) }, (_none, number) => {
        const entry = table.slice(number * ENTRY_BYTES, (number + 1) * ENTRY_BYTES)
        return entry[17] === 'n' ? Number(entry.slice(0, 10)) : 0
      })
      const trailer = await read(file, tableAt + head.length + table.length, TRAILER_BYTES)
      return await work(new PrintedPdf(file, offsets, trailer, tableAt))
    } finally {
      await file.close()
    }
  }

  private constructor(file: FileHandle, offsets: readonly number[], trailer: string, tableAt: number) {
    this.file = file
    this.offsets = offsets
    this.trailer = trailer
    this.tableAt = tableAt
    const sorted = [...offsets.filter(Boolean), tableAt].toSorted((a, b) => a - b)
    this.ends = new Map(sorted.map((offset, place) => [offset, sorted[place + 1] ?? tableAt]))
  }

  get root(): number {
    return referenceAt('Root', this.trailer) ?? 0
  }

  /** What stands between the object's marks: its dictionary, and the bytes of its stream, if it has one. */
  async object(number: number): Promise<{ readonly text: string; readonly stream: Buffer | undefined }> {
    const offset = this.offsets[number]
    if (!offset) throw new Error(`the PDF has no object ${number}`)
    const bytes = Buffer.alloc((this.ends.get(offset) ?? offset) - offset)
    await this.file.read(bytes, 0, bytes.length, offset)
    const end = bytes.lastIndexOf('endobj')
    const start = bytes.indexOf('obj') + 'obj'.length
    const mark = /stream\r?\n/.exec(bytes.toString('latin1', 0, Math.min(end, bytes.indexOf('stream') + 8)))
    if (!mark || !/>>\s*$/.test(bytes.toString('latin1', start, mark.index)))
      return { text: bytes.toString('latin1', start, end), stream: undefined }
    return { text: bytes.toString('latin1', start, mark.index), stream: bytes.subarray(mark.index, end) }
  }
}

/** The object to which a member of a dictionary refers. */
export function referenceAt(member: string, dictionary: string): number | undefined {
  const found = new RegExp(String.raw`/${member}\s+(\d+) \d+ R`).exec(dictionary)?.[1]
  return found === undefined ? undefined : Number(found)
}

export const referencesIn = (text: string): number[] =>
  [...text.matchAll(REFERENCE)].flatMap(([, number]) => (number === undefined ? [] : Number(number)))

export const renumbered = (text: string, numberOf: (number: number) => number): string =>
  text.replace(REFERENCE, (whole, number?: string) =>
    number === undefined ? whole : `${numberOf(Number(number))} 0 R`,
  )

async function read(file: FileHandle, offset: number, length: number): Promise<string> {
  const bytes = Buffer.alloc(length)
  const { bytesRead } = await file.read(bytes, 0, length, offset)
  return bytes.toString('latin1', 0, bytesRead)
}
