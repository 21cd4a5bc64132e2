import { PictureDecoder } from './picture_decoder.ts'

/** A smaller change of width is no turned screen. */
const SAME_WIDTH_PX = 100

/** The notebook's screen in the page: its pictures, and over them a surface of the same size for the pointer. */
export class DeviceView {
  /** Page pixels for each pixel of the notebook. */
  scale = 1
  /** The last picture, as the notebook has sent it. */
  lastImg: ArrayBuffer | undefined
  readonly qCursorCanvas = document.createElement('canvas')
  private readonly qDeviceController = document.createElement('div')
  private readonly player = document.createElement('canvas')
  private readonly content: HTMLElement
  private devW = 0
  private devH = 0
  private isFilling = false
  private next: ArrayBuffer | undefined
  /** Two, so that a picture that comes while another one is read need not wait for it. */
  private readonly idle = [new PictureDecoder(), new PictureDecoder()]
  /** How many pictures have been taken up, and which of them is on the screen. */
  private taken = 0
  private drawn = 0

  constructor(content: HTMLElement) {
    this.content = content
    this.qDeviceController.append(this.player, this.qCursorCanvas)
    content.replaceChildren(this.qDeviceController)
  }

  /** Draws the picture, unless a newer one comes before its turn. */
  show(picture: ArrayBuffer): void {
    this.next = picture
    const decoder = this.idle.pop()
    if (decoder) void this.decode(decoder)
  }

  /** Fills the window's width, and the rest is scrolled to; else the whole screen is seen. */
  fill(isFilling: boolean): void {
    this.isFilling = isFilling
    this.rePositionDeviceView()
  }

  rePositionDeviceView(): void {
    const { devW, devH, content, qDeviceController, qCursorCanvas } = this
    if (!devW || !devH) return
    const { clientWidth: width, clientHeight: height } = content
    this.scale = this.isFilling ? width / devW : Math.min(width / devW, height / devH)
    const size = { width: Math.round(devW * this.scale), height: Math.round(devH * this.scale) }
    Object.assign(qDeviceController.style, { width: `${size.width}px`, height: `${size.height}px` })
    Object.assign(qCursorCanvas, size)
  }

  private async decode(decoder: PictureDecoder): Promise<void> {
    for (let picture = this.next; picture; picture = this.next) {
      this.next = undefined
      const place = ++this.taken
      try {
        const image = await decoder.decode(picture)
        if (place < this.drawn) continue
        this.drawn = place
        this.lastImg = picture
        this.draw(image)
      } catch {
        // a picture that cannot be read leaves the one before it on the screen
      }
    }
    this.idle.push(decoder)
  }

  private draw(image: ImageData): void {
    const { player } = this
    if (Math.abs(image.width - this.devW) > SAME_WIDTH_PX) {
      player.width = this.devW = image.width
      player.height = this.devH = image.height
      this.rePositionDeviceView()
    }
    player.getContext('2d', { alpha: false })?.putImageData(image, 0, 0)
  }
}
