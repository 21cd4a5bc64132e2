/**
 * Texts on a byte stream: two magic bytes, the payload's length in four bytes (lowest first), the payload in UTF-8.
 */

const MAGIC = 0xaa
const HEADER_BYTES = 6
const LONGEST_PAYLOAD = 0x7fff_ffff

export function msgAddHeader(text: string): Buffer {
  const payload = Buffer.from(text, 'utf8')
  const header = Buffer.from([MAGIC, MAGIC, 0, 0, 0, 0])
  header.writeUInt32LE(payload.length, 2)
  return Buffer.concat([header, payload])
}

/** For bytes that hold whole frames only: an incomplete last one is lost. A stream needs a `FrameSplitter`. */
export function msgSplit(bytes: Uint8Array, callback: (text: string) => void): void {
  new FrameSplitter(callback).push(bytes)
}

/** Puts the frames of one connection together, wherever the reads cut them. An empty frame delivers nothing. */
export class FrameSplitter {
  private readonly deliver: (text: string) => void
  /** what has arrived of the current frame; nothing is reserved for what has not */
  private pieces: Uint8Array[] = []
  private size = 0
  /** undefined while the header is due */
  private payloadBytes: number | undefined

  constructor(deliver: (text: string) => void) {
    this.deliver = deliver
  }

  /** A read that is no frame, or whose handling fails, is dropped from that point on; the next one starts afresh. */
  push(bytes: Uint8Array): void {
    try {
      let rest = bytes
      while (rest.length) rest = this.take(rest)
    } catch (error) {
      console.error(error)
      this.reset()
    }
  }

  /** Takes what the current header or payload still lacks, and returns the rest. */
  private take(bytes: Uint8Array): Uint8Array {
    const due = (this.payloadBytes ?? HEADER_BYTES) - this.size
    const piece = bytes.subarray(0, due)
    if (this.payloadBytes === undefined && piece.some((byte, index) => this.size + index < 2 && byte !== MAGIC)) {
      this.reset()
      return bytes.subarray(bytes.length)
    }
    this.pieces.push(piece)
    this.size += piece.length
    if (piece.length === due) this.complete()
    return bytes.subarray(piece.length)
  }

  private complete(): void {
    const whole = Buffer.concat(this.pieces)
    const isHeader = this.payloadBytes === undefined
    this.reset()
    if (!isHeader) return this.deliver(whole.toString('utf8'))
    const length = whole.readUInt32LE(2)
    if (length > LONGEST_PAYLOAD) throw new RangeError(`a frame of ${length} bytes`)
    if (length > 0) this.payloadBytes = length
  }

  private reset(): void {
    this.pieces = []
    this.size = 0
    this.payloadBytes = undefined
  }
}
