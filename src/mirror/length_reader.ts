import { hasJpegEnds, MAX_PICTURE_BYTES, type PictureReader } from './picture.ts'
import type { HeaderFinder } from './picture_headers.ts'

const NOTHING = Buffer.alloc(0)

/** Reads pictures behind headers that tell their length. */
export class LengthReader implements PictureReader {
  private readonly findHeader: HeaderFinder
  private readonly onPicture: (picture: Buffer) => void
  /** The beginning of what may become a header. */
  private begun = NOTHING
  private isLost = false
  private picture: Buffer | undefined
  private filled = 0

  constructor(findHeader: HeaderFinder, onPicture: (picture: Buffer) => void) {
    this.findHeader = findHeader
    this.onPicture = onPicture
  }

  read(bytes: Buffer): void {
    let rest = bytes
    while (rest.length) rest = this.picture ? this.fill(this.picture, rest) : this.begin(rest)
  }

  private begin(bytes: Buffer): Buffer {
    const all = this.begun.length ? Buffer.concat([this.begun, bytes]) : bytes
    const search = this.findHeader(all, this.isLost)
    if (search.kind === 'more') {
      this.begun = Buffer.from(all.subarray(search.keep))
      this.isLost ||= search.isLost ?? false
      return NOTHING
    }
    this.begun = NOTHING
    // each chunk is copied straight to its place
    if (search.length <= MAX_PICTURE_BYTES) this.picture = Buffer.allocUnsafe(search.length)
    this.filled = 0
    return all.subarray(search.end)
  }

  private fill(picture: Buffer, bytes: Buffer): Buffer {
    const used = bytes.copy(picture, this.filled)
    this.filled += used
    const rest = bytes.subarray(used)
    if (this.filled < picture.length) return rest
    this.picture = undefined
    this.isLost = !hasJpegEnds(picture)
    if (!this.isLost) this.onPicture(picture)
    // a picture that was cut short has taken the next header for its own bytes
    return this.isLost ? Buffer.concat([picture, rest]) : rest
  }
}
