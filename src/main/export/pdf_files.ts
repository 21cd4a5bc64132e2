/** What is done to printed PDF files. Nothing here holds a whole file, nor the main process for longer than an object. */
import { createHash } from 'node:crypto'
import { type FileHandle, open } from 'node:fs/promises'
import { PrintedPdf, referenceAt, referencesIn, renumbered } from './printed_pdf.ts'

export interface PdfProperties {
  readonly title: string
  /** The machine-readable notice of AI content. */
  readonly label?: object | undefined
}

const PROGRAM = '墨笺笔记'

/** On which page each target of a link inside the document lies, counted from 1; undefined when there is none. */
export function findAnchorPages(path: string): Promise<Record<string, number> | undefined> {
  return PrintedPdf.use(path, async (pdf) => {
    const { text: catalog } = await pdf.object(pdf.root)
    const targets = referenceAt('Dests', catalog)
    if (targets === undefined) return undefined
    const pages = await pagesBelow(pdf, referenceAt('Pages', catalog) ?? 0)
    const { text } = await pdf.object(targets)
    const found = text.matchAll(/\/([^\s/[\]<>()]+)\s*\[\s*(\d+) \d+ R/g)
    return Object.fromEntries(
      [...found].map(([, name = '', page]) => [decodeName(name), pages.indexOf(Number(page)) + 1]),
    )
  })
}

async function pagesBelow(pdf: PrintedPdf, node: number): Promise<number[]> {
  const { text } = await pdf.object(node)
  const kids = /\/Kids\s*\[([^\]]*)\]/.exec(text)?.[1]
  if (kids === undefined) return [node]
  const pages: number[] = []
  for (const kid of referencesIn(kids)) pages.push(...(await pagesBelow(pdf, kid)))
  return pages
}

const decodeName = (name: string): string =>
  Buffer.from(
    name.replace(/#([\dA-F]{2})/gi, (_sign, code: string) => String.fromCharCode(parseInt(code, 16))),
    'latin1',
  ).toString()

/** One document of all pages, in the order of the files. What several of them hold is written once, such as letters. */
export async function mergePDFs(files: readonly string[], target: string): Promise<void> {
  const writer = new PdfWriter(await open(target, 'w'))
  try {
    await writer.write('%PDF-1.4\n%\u00E2\u00E3\u00CF\u00D3\n')
    const [catalog, root] = [writer.reserve(), writer.reserve()]
    const trees: number[] = []
    let count = 0
    for (const file of files)
      await PrintedPdf.use(file, async (pdf) => {
        const tree = referenceAt('Pages', (await pdf.object(pdf.root)).text) ?? 0
        count += (await pagesBelow(pdf, tree)).length
        trees.push(await copyTree(pdf, tree, root, writer))
      })
    await writer.object(catalog, `<< /Type /Catalog /Pages ${root} 0 R >>`)
    await writer.object(
      root,
      `<< /Type /Pages /Count ${count} /Kids [${trees.map((tree) => `${tree} 0 R`).join(' ')}] >>`,
    )
    await writer.end(catalog)
  } finally {
    await writer.close()
  }
}

/** Copies the pages with all that they need, and hangs them below `parent`. */
async function copyTree(pdf: PrintedPdf, tree: number, parent: number, writer: PdfWriter): Promise<number> {
  const numbers = new Map<number, number>()
  const numberOf = (old: number) => numbers.get(old) ?? 0
  const waiting: { readonly old: number; readonly text: string }[] = []
  /** Pages and what lists them name each other, so they wait. A stream names at most smaller parts of itself. */
  const copyNamed = async (text: string): Promise<void> => {
    for (const old of referencesIn(text)) if (!numbers.has(old)) await copy(old)
  }
  const copy = async (old: number): Promise<void> => {
    const { text, stream } = await pdf.object(old)
    if (stream) {
      await copyNamed(text)
      numbers.set(old, await writer.stream(renumbered(text, numberOf), stream))
    } else {
      numbers.set(old, writer.reserve())
      waiting.push({ old, text })
    }
  }
  await copy(tree)
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    const { old, text } = next
    await copyNamed(text)
    const copied = renumbered(text, numberOf)
    await writer.object(numberOf(old), old === tree ? copied.replace('<<', `<< /Parent ${parent} 0 R`) : copied)
  }
  return numberOf(tree)
}

/** Objects one after the other, and the table of them. */
class PdfWriter {
  private readonly file: FileHandle
  private readonly offsets: number[] = [0]
  /** By their digests. */
  private readonly streams = new Map<string, number>()
  private size = 0

  constructor(file: FileHandle) {
    this.file = file
  }

  reserve(): number {
    return this.offsets.push(0) - 1
  }

  /** Gives the number of the stream, which may stand in the file already. */
  async stream(text: string, stream: Buffer): Promise<number> {
    const digest = createHash('sha256').update(text).update(stream).digest('base64')
    const known = this.streams.get(digest)
    if (known !== undefined) return known
    const number = this.reserve()
    this.streams.set(digest, number)
    await this.object(number, text, stream)
    return number
  }

  async object(number: number, text: string, stream?: Buffer): Promise<void> {
    this.offsets[number] = this.size
    await this.write(`${number} 0 obj\n${text.trim()}\n`)
    if (stream) await this.write(stream)
    await this.write('\nendobj\n')
  }

  async write(content: string | Buffer): Promise<void> {
    const bytes = typeof content === 'string' ? Buffer.from(content, 'latin1') : content
    await this.file.write(bytes)
    this.size += bytes.length
  }

  async end(catalog: number): Promise<void> {
    const table = this.size
    const entries = this.offsets.slice(1).map((offset) => tableEntry(offset))
    const size = this.offsets.length
    await this.write(`xref\n0 ${size}\n0000000000 65535 f \n${entries.join('')}`)
    await this.write(`trailer\n<< /Size ${size} /Root ${catalog} 0 R >>\nstartxref\n${table}\n%%EOF\n`)
  }

  close(): Promise<void> {
    return this.file.close()
  }
}

const tableEntry = (offset: number): string => `${String(offset).padStart(10, '0')} 00000 n \n`

/** Says whose the document is, in place of what the browser says of itself, and reads the notice back. */
export async function describePdf(path: string, { title, label }: PdfProperties): Promise<void> {
  const { trailer, tableAt } = await PrintedPdf.use(path, (pdf) => Promise.resolve(pdf))
  const size = Number(/\/Size\s+(\d+)/.exec(trailer)?.[1])
  const notice = label && hexText(JSON.stringify(label))
  const program = hexText(PROGRAM)
  const date = `(D:${new Date().toISOString().replace(/\D/g, '').slice(0, 14)}Z)`
  const fields = [
    `/Title ${hexText(title)}`,
    `/Creator ${program}`,
    `/Producer ${program}`,
    `/CreationDate ${date}`,
    `/ModDate ${date}`,
    ...(notice ? [`/AIGC ${notice}`] : []),
  ]
  const file = await open(path, 'r+')
  try {
    const at = (await file.stat()).size
    const object = `${size} 0 obj\n<< ${fields.join(' ')} >>\nendobj\n`
    const root = referenceAt('Root', trailer)
    const end =
      `xref\n${size} 1\n${tableEntry(at)}trailer\n<< /Size ${size + 1} /Root ${root} 0 R /Info ${size} 0 R ` +
      `/Prev ${tableAt} >>\nstartxref\n${at + object.length}\n%%EOF\n`
    await file.write(object + end, at, 'latin1')
    const written = Buffer.alloc(object.length)
    await file.read(written, 0, written.length, at)
    if (notice && !written.includes(notice)) throw new Error('PDF AIGC 隐式标识写入校验失败')
  } finally {
    await file.close()
  }
}

/** UTF-16 with its mark, as digits: no sign of it can end the text. */
const hexText = (text: string): string =>
  `<${Buffer.from(`\uFEFF${text}`, 'utf16le').swap16().toString('hex').toUpperCase()}>`
