/** A picture of a whole page, however long: no window draws it at once, and nobody holds it in memory. */
import { renameWhenFree } from '../../base/node/whole_file.ts'
import { once } from 'node:events'
import { type FileHandle, open, rm } from 'node:fs/promises'
import { promisify } from 'node:util'
import { crc32, createDeflate, inflate } from 'node:zlib'
import type { Bounds } from '../shell/desktop.ts'
import type { ShellWindow } from '../shell/window.ts'

/** In pixels of the page. Each piece crosses the pipe that all page calls use. */
const STRIP_PX = 200

/** Writes the part of the page as a PNG with `scale` pixels for each of the page's. The file is whole or not there. */
export async function captureToFile(window: ShellWindow, part: Bounds, scale: number, path: string): Promise<void> {
  const strips = async function* () {
    for (let top = 0; top < part.height; top += STRIP_PX)
      yield await window.capture({ ...part, y: part.y + top, height: Math.min(STRIP_PX, part.height - top) }, scale)
  }
  const beside = `${path}.${process.pid}-${Date.now()}.part`
  try {
    await joinPngs(strips(), beside)
    await renameWhenFree(beside, path)
  } finally {
    await rm(beside, { force: true })
  }
}

/** Each PNG begins with it. */
export const PNG_SIGNATURE = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
const HEADER_AT = PNG_SIGNATURE.length
const BYTES_PER_PIXEL: Readonly<Record<number, number>> = { 0: 1, 2: 3, 4: 2, 6: 4 }
/** Photos become hardly smaller with more effort. */
const EFFORT = 3

/** One picture of pictures of the same width, from top to bottom. */
export async function joinPngs(pictures: AsyncIterable<Buffer>, path: string): Promise<void> {
  const file = await open(path, 'w')
  try {
    const packer = createDeflate({ level: EFFORT })
    const packed = (async () => {
      for await (const piece of packer) await writeChunk(file, 'IDAT', piece as Buffer)
    })()
    packed.catch((error: Error) => packer.destroy(error)) // whoever feeds the packer hears of it
    let header: Buffer | undefined
    let height = 0
    for await (const picture of pictures) {
      const { header: own, data } = readPng(picture)
      if (!header) {
        header = Buffer.from(own)
        await file.write(PNG_SIGNATURE)
        await writeChunk(file, 'IHDR', header)
      } else if (!isAlike(header, own)) throw new Error('the strips of the picture differ')
      const rows = await promisify(inflate)(data)
      plainFirstRow(rows, own.readUInt32BE(0) * (BYTES_PER_PIXEL[own[9] ?? 0] ?? 1), BYTES_PER_PIXEL[own[9] ?? 0] ?? 1)
      height += own.readUInt32BE(4)
      if (!packer.write(rows)) await once(packer, 'drain')
    }
    packer.end()
    await packed
    if (!header) throw new Error('there is no picture')
    await writeChunk(file, 'IEND', Buffer.alloc(0))
    header.writeUInt32BE(height, 4)
    await writeChunk(file, 'IHDR', header, HEADER_AT)
  } finally {
    await file.close()
  }
}

function readPng(png: Buffer): { header: Buffer; data: Buffer } {
  let header: Buffer = Buffer.alloc(0)
  const data: Buffer[] = []
  for (let at = PNG_SIGNATURE.length; at < png.length;) {
    const length = png.readUInt32BE(at)
    const type = png.toString('latin1', at + 4, at + 8)
    const content = png.subarray(at + 8, at + 8 + length)
    if (type === 'IHDR') header = content
    if (type === 'IDAT') data.push(content)
    at += length + 12
  }
  if (!header.length || header[8] !== 8 || header[12]) throw new Error('not a picture as the browser makes them')
  return { header, data: Buffer.concat(data) }
}

/** All but the height. */
const isAlike = (one: Buffer, other: Buffer): boolean =>
  one.subarray(0, 4).equals(other.subarray(0, 4)) && one.subarray(8).equals(other.subarray(8))

/** A row may be stored as its difference to the one above, which is another one now. */
function plainFirstRow(rows: Buffer, length: number, pixel: number): void {
  const kind = rows[0] ?? 0
  for (let at = 1 + pixel; at <= length; at++) {
    const left = rows[at - pixel] ?? 0
    // with nothing above, the fourth kind counts from the left alone
    const base = kind === 1 || kind === 4 ? left : kind === 3 ? left >> 1 : 0
    rows[at] = ((rows[at] ?? 0) + base) & 0xff
  }
  rows[0] = 0
}

async function writeChunk(file: FileHandle, type: string, content: Buffer, at?: number): Promise<void> {
  const chunk = Buffer.alloc(content.length + 12)
  chunk.writeUInt32BE(content.length)
  chunk.write(type, 4, 'latin1')
  content.copy(chunk, 8)
  chunk.writeUInt32BE(crc32(chunk.subarray(4, content.length + 8)), content.length + 8)
  await file.write(chunk, 0, chunk.length, at)
}
