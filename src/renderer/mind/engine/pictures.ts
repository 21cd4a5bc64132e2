export const PNG_PREFIX = 'data:image/png;base64,'

/** A pixel is ink when red, green and blue are all below this. */
const INK_LIMIT = 50

/** Kept off the graphics card, since every one of these canvases is read back. */
export function createCanvas(width: number, height: number): CanvasRenderingContext2D {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d', { willReadFrequently: true })
  if (!context) throw new Error(`no canvas of ${width} × ${height}`)
  return context
}

export function loadImage(url: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    // A picture that would lock the canvas against reading fails here instead.
    image.crossOrigin = 'anonymous'
    image.addEventListener('load', () => resolve(image))
    image.addEventListener('error', () => reject(new Error('a picture did not load')))
    image.src = url
  })
}

interface TrimmedPicture {
  readonly url: string
  /** It holds no ink, and is left as it was. */
  readonly isWhite: boolean
  readonly width: number
  readonly height: number
}

/** Crops a picture to its ink. */
export async function trimHandwritingPicture(url: string): Promise<TrimmedPicture> {
  const image = await loadImage(url)
  const whole = createCanvas(image.width, image.height)
  whole.drawImage(image, 0, 0)
  const { data } = whole.getImageData(0, 0, image.width, image.height)
  const isDark = (at: number) => (data[at] ?? 0) < INK_LIMIT
  let [left, top, right, bottom] = [image.width, image.height, -1, -1]
  for (let at = 0; at < data.length; at += 4) {
    if (!data[at + 3] || !isDark(at) || !isDark(at + 1) || !isDark(at + 2)) continue
    const [x, y] = [(at / 4) % image.width, Math.floor(at / 4 / image.width)]
    left = Math.min(left, x)
    top = Math.min(top, y)
    right = Math.max(right, x)
    bottom = y
  }
  if (right < 0) return { url, isWhite: true, width: image.width, height: image.height }
  const [width, height] = [right - left + 1, bottom - top + 1]
  const cropped = createCanvas(width, height)
  cropped.drawImage(image, -left, -top)
  return { url: cropped.canvas.toDataURL(), isWhite: false, width, height }
}
