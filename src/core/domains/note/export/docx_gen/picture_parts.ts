import { createHash } from 'node:crypto'
import { text } from 'node:stream/consumers'
import { fromBufferPromise } from 'yauzl'
import { ZipFile } from 'yazl'

/**
 * The pictures of one document. They are compressed already, and packing them again takes most of an export's time: the
 * document is made with a short name in the place of each, and they are put in afterwards as they are.
 */
export class PictureParts {
  private readonly pictures = new Map<string, Uint8Array>()

  /** What stands for the picture; the same for the same picture, which the file then holds once. */
  nameOf(picture: Uint8Array): Buffer {
    const name = createHash('sha256').update(picture).digest('hex')
    this.pictures.set(name, picture)
    return Buffer.from(name)
  }

  /** The finished file, piece by piece. */
  async putInto(packed: Buffer): Promise<AsyncIterable<Uint8Array>> {
    const file = new ZipFile()
    const source = await fromBufferPromise(packed)
    for await (const entry of source.eachEntry()) {
      const part = await text(await source.openReadStreamPromise(entry))
      const picture = entry.fileName.startsWith('word/media/') ? this.pictures.get(part) : undefined
      if (picture)
        file.addBuffer(Buffer.from(picture.buffer, picture.byteOffset, picture.length), entry.fileName, STORED)
      else file.addBuffer(Buffer.from(part), entry.fileName)
    }
    file.end()
    return file.outputStream as NodeJS.ReadableStream & AsyncIterable<Uint8Array>
  }
}

const STORED = { compress: false }
