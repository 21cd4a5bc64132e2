/** What the made-up notebook shows: a sheet on which somebody writes, and which takes strokes from the computer. */
import type { Socket } from 'node:net'
import sharp from 'sharp'
import { delay } from '../../src/base/async.ts'
import { asset, handwriting } from '../cloud/seed/assets.ts'
import { frame, type FrameFormat } from './notebook.ts'

const WIDTH = 1404
const HEIGHT = 1872
const COLOURS = 3
const SHEET = 'carpenter_sheet.png'
const PEN_PX = 5
const FRAME_MS = 100

export class Screen {
  isTurned = false
  private readonly page = Buffer.alloc(WIDTH * HEIGHT * COLOURS, 0xff)
  private readonly ink: Buffer
  private readonly boxes = handwriting()[SHEET] ?? []
  private written = 0
  private last: readonly [x: number, y: number] | undefined

  static async open(): Promise<Screen> {
    return new Screen(await sharp(asset(SHEET)).removeAlpha().raw().toBuffer())
  }

  private constructor(ink: Buffer) {
    this.ink = ink
  }

  /** The next character; gives the height at which the pen is. At the end the sheet begins anew. */
  write(): number {
    const [, left, top, right, bottom] = this.boxes[this.written++] ?? ['', 0, 0, 0, 0]
    if (!right) {
      this.written = 0
      this.page.fill(0xff)
    }
    for (let y = top; y < bottom; y++) {
      const [from, to] = [(y * WIDTH + left) * COLOURS, (y * WIDTH + right) * COLOURS]
      this.ink.copy(this.page, from, from, to)
    }
    return bottom
  }

  /** A stroke of the computer's pointer: its `touch` message. */
  touch({ x, y, evt }: { readonly x?: unknown; readonly y?: unknown; readonly evt?: unknown }): void {
    const point = this.isTurned ? ([Number(y), HEIGHT - Number(x)] as const) : ([Number(x), Number(y)] as const)
    const [fromX, fromY] = (evt === 2 && this.last) || point
    this.last = evt === 0 || evt === 2 ? point : undefined
    if (!this.last) return
    const steps = Math.max(1, Math.ceil(Math.hypot(point[0] - fromX, point[1] - fromY)))
    for (let step = 0; step <= steps; step++) {
      this.dot(fromX + ((point[0] - fromX) * step) / steps, fromY + ((point[1] - fromY) * step) / steps)
    }
  }

  /** Writes on until the computer closes the connection; `onPen` hears where the pen is. */
  async show(connection: Socket, format: FrameFormat, onPen?: (y: number) => void): Promise<void> {
    for (let time = 0; !connection.destroyed; time++) {
      const y = time % 4 ? undefined : this.write()
      if (y !== undefined) onPen?.(y)
      connection.write(frame(format, await this.picture()))
      await delay(FRAME_MS)
    }
  }

  /** As a JPEG file. */
  picture(quality = 80): Promise<Buffer> {
    const raw = { width: WIDTH, height: HEIGHT, channels: COLOURS } as const
    const page = sharp(this.page, { raw })
    return (this.isTurned ? page.rotate(90) : page).jpeg({ quality }).toBuffer()
  }

  private dot(x: number, y: number): void {
    const left = Math.min(WIDTH - PEN_PX, Math.max(0, Math.round(x - PEN_PX / 2)))
    const top = Math.min(HEIGHT - PEN_PX, Math.max(0, Math.round(y - PEN_PX / 2)))
    for (let row = top; row < top + PEN_PX; row++) {
      this.page.fill(0, (row * WIDTH + left) * COLOURS, (row * WIDTH + left + PEN_PX) * COLOURS)
    }
  }
}
