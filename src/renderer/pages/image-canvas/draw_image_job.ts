import type { CanvasJob } from '../../../base/note_export/print_jobs.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { isFileHere } from '../../shared/local_files.ts'

type Fields = CanvasJob['data']
type Format = 'image/png' | 'image/jpeg'

/** The frame into which scaled pictures are put. */
const SCREEN = { width: 1920, height: 1080 }

/** Each operation by the name that the core gives it. The answer is a data URL, or empty when there was nothing to do. */
const OPERATIONS: Readonly<Record<string, (data: Fields) => Promise<string>>> = {
  async imageOverlay(data) {
    const { canvas, context } = newCanvas(number(data, 'width'), number(data, 'height'))
    const back = await load(text(data, 'backImage'))
    const fore = await load(text(data, 'foreImage'))
    const width = (back.naturalWidth * canvas.height) / back.naturalHeight
    context.drawImage(back, (canvas.width - width) / 2, 0, width, canvas.height)
    context.drawImage(fore, 0, 0)
    return canvas.toDataURL(formatOf(data))
  },

  async imageScale(data) {
    const { canvas, context } = newCanvas(SCREEN.width, SCREEN.height, 'black')
    const [width, height] = [number(data, 'w'), number(data, 'h')]
    const [left, top] = [(SCREEN.width - width) / 2, (SCREEN.height - height) / 2]
    context.clearRect(left, top, width, height)
    context.drawImage(await load(text(data, 'inputImage')), left, top, width, height)
    return canvas.toDataURL(formatOf(data))
  },

  async imageRotate(data) {
    const { canvas, context } = newCanvas(number(data, 'height'), number(data, 'width'))
    context.translate(canvas.width, 0)
    context.rotate(Math.PI / 2)
    context.drawImage(await load(text(data, 'imagePath')), 0, 0)
    return canvas.toDataURL(formatOf(data))
  },

  async png2Jpg(data) {
    const { canvas, context } = newCanvas(number(data, 'width'), number(data, 'height'), 'white')
    context.drawImage(await load(text(data, 'srcPath')), 0, 0)
    return canvas.toDataURL('image/jpeg')
  },

  async mergePngImage(data) {
    const paths = Array.isArray(data['srcPath']) ? data['srcPath'].map(String) : []
    const { canvas, context } = newCanvas(number(data, 'width'), number(data, 'height'), 'white')
    const images = await Promise.all(
      paths.map((path, index) =>
        load(path).catch((error: unknown) => {
          throw new Error(`图片加载失败 Failed to load image at index ${index}: ${path}`, { cause: error })
        }),
      ),
    )
    let top = 0
    for (const image of images) {
      context.drawImage(image, 0, top)
      top += image.naturalHeight
    }
    return canvas.toDataURL('image/jpeg')
  },

  async compressImage(data) {
    const image = await load(text(data, 'imagePath'))
    const { naturalWidth, naturalHeight } = image
    const scale = Math.min(1, number(data, 'maxWidth') / naturalWidth, number(data, 'maxHeight') / naturalHeight)
    if (scale === 1 && number(data, 'fileSize') <= number(data, 'maxFileSize')) return ''
    const [width, height] = [Math.round(naturalWidth * scale), Math.round(naturalHeight * scale)]
    const { canvas, context } = newCanvas(width, height, 'white')
    context.drawImage(image, 0, 0, width, height)
    return canvas.toDataURL('image/jpeg', number(data, 'quality'))
  },
}

export async function drawImageJob({ what, data }: CanvasJob): Promise<string> {
  const operation = Object.hasOwn(OPERATIONS, what) ? OPERATIONS[what] : undefined
  if (!operation) throw new Error(`no such job: ${what}`)
  const result = await operation(data)
  // a canvas that is too large for the browser says so only in this way
  if (result === 'data:,') throw new Error('the canvas is too large')
  return result
}

function newCanvas(width: number, height: number, ground?: string) {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')
  if (!context) throw new Error('the browser gives no canvas')
  if (ground) {
    context.fillStyle = ground
    context.fillRect(0, 0, width, height)
  }
  return { canvas, context }
}

/** `source` is a path of this computer or an address. */
async function load(source: string): Promise<HTMLImageElement> {
  const image = new Image()
  image.crossOrigin = /^https?:/i.test(source) ? 'anonymous' : null
  image.src = (await isFileHere(source)) ? fileAddress(source) : source
  await image.decode()
  return image
}

const number = (data: Fields, name: string): number => Number(data[name]) || 0
const text = (data: Fields, name: string): string => (typeof data[name] === 'string' ? data[name] : '')
const formatOf = (data: Fields): Format => (/^\.png$/i.test(text(data, 'extname')) ? 'image/png' : 'image/jpeg')
