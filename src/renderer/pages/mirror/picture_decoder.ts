/**
 * Reads JPEG files into pixels, one at a time. `createImageBitmap` takes twice as long, since the browser turns the
 * colours of a picture of that kind one by one.
 */
export class PictureDecoder {
  private pixels = new Uint8ClampedArray()

  /** The pixels hold until the next picture is read. */
  async decode(picture: ArrayBuffer): Promise<ImageData> {
    const decoder = new ImageDecoder({ data: picture, type: 'image/jpeg' })
    try {
      const { image } = await decoder.decode()
      const { width, height } = image.visibleRect ?? { width: 0, height: 0 }
      const size = image.allocationSize({ format: 'RGBA' })
      if (this.pixels.length !== size) this.pixels = new Uint8ClampedArray(size)
      await image.copyTo(this.pixels, { format: 'RGBA' })
      image.close()
      return new ImageData(this.pixels, width, height)
    } finally {
      decoder.close()
    }
  }
}
