/** Finds the pictures in a notebook's stream, wherever the network has cut it. One reader belongs to one connection. */
import { JpegReader } from './jpeg_reader.ts'
import { LengthReader } from './length_reader.ts'
import type { PictureReader } from './picture.ts'
import { findBinaryHeader, textHeaderFinder } from './picture_headers.ts'

/** How the stream is laid out, by the `clientVersion` of the cast. */
export const MirrorFrameFormat = {
  /** JPEG pictures one after the other, with nothing between them. */
  RAW_JPEG: 0,
  /** "===" JSON "===" before each picture. */
  TEXT_HEADERS: 1,
  /** Three bytes of length and 0xAA before each picture. */
  BINARY_LENGTH: 2,
} as const

interface FrameReaderOptions {
  /** Asked for each chunk: a notebook may start its cast anew on the same connection. */
  readonly format: () => number
  readonly onPicture: (picture: Buffer) => void
  /** Answers the notebook on its own connection. */
  readonly answer: (text: string) => void
}

export class FrameReader implements PictureReader {
  private readonly options: FrameReaderOptions
  private format = -1
  private reader: PictureReader | undefined

  constructor(options: FrameReaderOptions) {
    this.options = options
  }

  read(bytes: Buffer): void {
    const format = this.options.format()
    if (format !== this.format) this.reader = this.readerFor(format)
    this.format = format
    this.reader?.read(bytes)
  }

  /** None for a form that is not known; its bytes are dropped. */
  private readerFor(format: number): PictureReader | undefined {
    const { onPicture, answer } = this.options
    if (format === MirrorFrameFormat.RAW_JPEG) return new JpegReader(onPicture)
    if (format === MirrorFrameFormat.TEXT_HEADERS) return new LengthReader(textHeaderFinder(answer), onPicture)
    if (format === MirrorFrameFormat.BINARY_LENGTH) return new LengthReader(findBinaryHeader, onPicture)
    return undefined
  }
}
