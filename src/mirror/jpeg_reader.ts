import { MAX_PICTURE_BYTES, type PictureReader } from './picture.ts'

const FIRST_SIZE = 262_144
const START = Buffer.from([0xff, 0xd8])
const MARKER = { START: 0xd8, END: 0xd9, SCAN: 0xda } as const

/**
 * Reads JPEG pictures that follow each other without anything between them. It goes from marker to marker, so a small
 * picture inside a segment does not end the large one.
 */
export class JpegReader implements PictureReader {
  private readonly onPicture: (picture: Buffer) => void
  private data = Buffer.allocUnsafe(FIRST_SIZE)
  private filled = 0
  /** How far the picture at the beginning of `data` is understood; 0 while none has begun. */
  private place = 0
  private isInScan = false

  constructor(onPicture: (picture: Buffer) => void) {
    this.onPicture = onPicture
  }

  read(bytes: Buffer): void {
    this.append(bytes)
    while (this.advance());
    if (this.filled > MAX_PICTURE_BYTES) this.drop(this.filled)
  }

  private append(bytes: Buffer): void {
    const needed = this.filled + bytes.length
    if (needed > this.data.length) {
      const larger = Buffer.allocUnsafe(Math.max(needed, this.data.length * 2))
      this.data.copy(larger, 0, 0, this.filled)
      this.data = larger
    }
    bytes.copy(this.data, this.filled)
    this.filled = needed
  }

  /** False when it takes more bytes to go on. */
  private advance(): boolean {
    if (!this.place) return this.findStart()
    if (this.place + 2 > this.filled) return false
    return this.isInScan ? this.passScan() : this.passSegment()
  }

  private findStart(): boolean {
    const start = this.data.subarray(0, this.filled).indexOf(START)
    // the last byte may be the first half of one
    this.drop(start < 0 ? Math.max(0, this.filled - 1) : start)
    if (start < 0) return false
    this.place = START.length
    return true
  }

  private passScan(): boolean {
    const mark = this.data.subarray(0, this.filled - 1).indexOf(0xff, this.place)
    if (mark < 0) {
      this.place = this.filled - 1
      return false
    }
    const kind = this.data[mark + 1] ?? 0
    const isData = kind === 0 || isAlone(kind)
    this.isInScan = isData
    this.place = isData ? mark + 2 : mark
    return true
  }

  private passSegment(): boolean {
    const { data, place } = this
    const kind = data[place + 1] ?? 0
    if (data[place] !== 0xff || kind === 0) return this.giveUp()
    if (kind === 0xff) this.place += 1
    else if (isAlone(kind)) this.place += 2
    else if (kind === MARKER.END) this.finish(place + 2)
    else if (kind === MARKER.START) this.drop(place) // the one before was cut short
    else if (place + 4 > this.filled) return false
    else {
      this.isInScan = kind === MARKER.SCAN
      this.place += 2 + data.readUInt16BE(place + 2)
    }
    return true
  }

  private finish(end: number): void {
    const picture = Buffer.from(this.data.subarray(0, end))
    this.drop(end)
    this.onPicture(picture)
  }

  /** This is no picture; another one may begin behind its first bytes. */
  private giveUp(): boolean {
    this.drop(START.length)
    return true
  }

  private drop(bytes: number): void {
    this.data.copyWithin(0, bytes, this.filled)
    this.filled -= bytes
    this.place = 0
    this.isInScan = false
  }
}

/** Markers without a segment behind them. */
const isAlone = (kind: number): boolean => kind === 0x01 || (kind >= 0xd0 && kind <= 0xd7)
