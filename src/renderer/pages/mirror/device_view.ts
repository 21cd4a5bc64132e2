/** A smaller change of width is no turned screen. */
const SAME_WIDTH_PX = 100

/** The notebook's screen in the page: its pictures, and over them a surface of the same size for the pointer. */
export class DeviceView {
  /** Page pixels for each pixel of the notebook. */
  scale = 1
  /** The last picture, as the notebook has sent it. */
  lastImg: Blob | undefined
  readonly qCursorCanvas = document.createElement('canvas')
  private readonly qDeviceController = document.createElement('div')
  private readonly player = document.createElement('canvas')
  private readonly content: HTMLElement
  private devW = 0
  private devH = 0
  private isFilling = false
  private next: Blob | undefined
  private isDecoding = false

  constructor(content: HTMLElement) {
    this.content = content
    this.qDeviceController.append(this.player, this.qCursorCanvas)
    content.replaceChildren(this.qDeviceController)
  }

  /** Draws the picture, unless a newer one comes before its turn. */
  show(picture: Blob): void {
    this.next = picture
    if (!this.isDecoding) void this.decode()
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

  private async decode(): Promise<void> {
    this.isDecoding = true
    for (let picture = this.next; picture; picture = this.next) {
      this.next = undefined
      try {
        const image = await createImageBitmap(picture)
        this.lastImg = picture
        this.draw(image)
        image.close()
      } catch {
        // a picture that cannot be read leaves the one before it on the screen
      }
    }
    this.isDecoding = false
  }

  private draw(image: ImageBitmap): void {
    const { player } = this
    if (Math.abs(image.width - this.devW) > SAME_WIDTH_PX) {
      player.width = this.devW = image.width
      player.height = this.devH = image.height
      this.rePositionDeviceView()
    }
    player.getContext('2d', { alpha: false })?.drawImage(image, 0, 0)
  }
}
