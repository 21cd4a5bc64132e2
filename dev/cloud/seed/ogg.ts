/**
 * A recording is an Ogg file that the notebook uploads in pieces while it records. Joined in order, the pieces must
 * be one stream: page numbers and times go on, and no page but the last says that the stream ends.
 */
const HEADER_PAGES = 2
const [FLAGS, POSITION, NUMBER, CHECKSUM, SEGMENTS] = [5, 6, 18, 22, 26]
const [BEGINS_STREAM, ENDS_STREAM] = [2, 4]

/** 20 ms in which nothing is heard, and one second of them: what a page holds. */
const QUIET_FRAME = Buffer.from([0xf8, 0xff, 0xfe])
const [FRAME_MS, FRAMES_PER_PAGE, SAMPLES_PER_MS] = [20, 50, 48]

/** The recording as the notebook would have sent it: its header with the first sound, then one piece after another. */
export function oggPieces(file: Buffer, count: number): Buffer[] {
  const pages = pagesOf(file).map((page) => rewritten(page, {}))
  const size = Math.ceil(pages.length / count)
  return Array.from({ length: count }, (_, i) => Buffer.concat(pages.slice(i * size, (i + 1) * size))).filter(
    ({ length }) => length,
  )
}

/** A further piece with the sound of another recording, made to follow `before`. */
export function oggContinuation(before: Buffer, sound: Buffer): Buffer {
  const last = pagesOf(before).at(-1)
  if (!last) throw new Error('the recording holds no sound')
  const [number, position] = [last.readUInt32LE(NUMBER), last.readBigUInt64LE(POSITION)]
  const pages = pagesOf(sound).slice(HEADER_PAGES)
  return Buffer.concat(
    pages.map((page, i) =>
      rewritten(page, { number: number + 1 + i, position: position + page.readBigUInt64LE(POSITION) }),
    ),
  )
}

/** A recording of this length in which nothing is heard. */
export function quietRecording(ms: number): Buffer {
  const head = Buffer.from('OpusHead\x01\x01\0\0\x80\xbb\0\0\0\0\0', 'latin1')
  const tags = Buffer.from('OpusTags\x05\0\0\0quiet\0\0\0\0', 'latin1')
  const pages = [pageOf([head], 0, BEGINS_STREAM), pageOf([tags], 1)]
  const count = Math.ceil(ms / FRAME_MS)
  for (let done = 0; done < count;) {
    const frames = Array.from({ length: Math.min(FRAMES_PER_PAGE, count - done) }, () => QUIET_FRAME)
    done += frames.length
    pages.push(pageOf(frames, pages.length, done === count ? ENDS_STREAM : 0, done * FRAME_MS * SAMPLES_PER_MS))
  }
  return Buffer.concat(pages)
}

/** A page of packets that are each shorter than 255 bytes. */
function pageOf(packets: readonly Buffer[], number: number, flags = 0, position = 0): Buffer {
  const header = Buffer.alloc(SEGMENTS + 1)
  header.write('OggS')
  header.writeUInt8(flags, FLAGS)
  header.writeBigUInt64LE(BigInt(position), POSITION)
  header.writeUInt32LE(number, NUMBER)
  header.writeUInt8(packets.length, SEGMENTS)
  return sealed(Buffer.concat([header, Buffer.from(packets.map(({ length }) => length)), ...packets]))
}

function pagesOf(file: Buffer): Buffer[] {
  const pages: Buffer[] = []
  for (let start = 0; start < file.length;) {
    if (file.toString('latin1', start, start + 4) !== 'OggS') throw new Error('not an Ogg file')
    const count = file.readUInt8(start + SEGMENTS)
    const segments = file.subarray(start + SEGMENTS + 1, start + SEGMENTS + 1 + count)
    const end = start + SEGMENTS + 1 + count + segments.reduce((sum, length) => sum + length, 0)
    pages.push(file.subarray(start, end))
    start = end
  }
  return pages
}

function rewritten(original: Buffer, change: { number?: number; position?: bigint }): Buffer {
  const page = Buffer.from(original)
  page.writeUInt8(page.readUInt8(FLAGS) & ~ENDS_STREAM, FLAGS)
  if (change.number !== undefined) page.writeUInt32LE(change.number, NUMBER)
  if (change.position !== undefined) page.writeBigUInt64LE(change.position, POSITION)
  return sealed(page)
}

function sealed(page: Buffer): Buffer {
  page.writeUInt32LE(0, CHECKSUM)
  page.writeUInt32LE(checksum(page), CHECKSUM)
  return page
}

const TABLE = Array.from({ length: 256 }, (_, byte) => {
  let value = byte << 24
  for (let bit = 0; bit < 8; bit++) value = value < 0 ? (value << 1) ^ 0x04c11db7 : value << 1
  return value
})

function checksum(bytes: Buffer): number {
  let sum = 0
  for (const byte of bytes) sum = (sum << 8) ^ (TABLE[((sum >>> 24) ^ byte) & 255] ?? 0)
  return sum >>> 0
}
