/*
 * Decides from the pen events whether the content has to scroll. A pen well inside the visible
 * part starts a timer, and while that runs a lift outside does not move the page; otherwise the
 * lifted line glides to the middle. Events from `record` also bring a later scroll to a fixed
 * offset. `stop` ends the timers and the glide.
 */
import type { MirrorPen } from '../../../base/mirror.ts'

const PEN_UP = 1
const INSIDE_MS = 3000
const RECORD_MS = 6000
/** Where a page of a recording begins. */
const RECORD_OFFSET_PX = 105
const SCROLL_MS = 500

/** Scrolls the enlarged screen to where the pen writes, once it has been lifted outside the part that is seen. */
export class PenFollowing {
  private readonly content: HTMLElement
  private readonly scale: () => number
  private insideTimer: number | undefined
  private recordTimer: number | undefined
  private scrolling = 0

  constructor(content: HTMLElement, scale: () => number) {
    this.content = content
    this.scale = scale
  }

  follow({ y, action, app }: MirrorPen): void {
    const line = Math.trunc(y * this.scale())
    const { scrollTop, clientHeight } = this.content
    if (app === 'record') {
      clearTimeout(this.recordTimer)
      this.recordTimer = window.setTimeout(() => this.scrollTo(RECORD_OFFSET_PX), RECORD_MS)
    }
    // A quarter of the height at the top and at the bottom counts as outside: with 800 pixels seen
    // from 0, only lines between 200 and 600 are inside.
    const margin = clientHeight / 4
    if (line + margin < scrollTop + clientHeight && line - margin > scrollTop) {
      clearTimeout(this.insideTimer)
      // The callback empties the field because `undefined` is what tells the branch below that the
      // time has run out.
      this.insideTimer = window.setTimeout(() => (this.insideTimer = undefined), INSIDE_MS)
    } else if (action === PEN_UP && this.insideTimer === undefined) this.scrollTo(line - clientHeight / 2)
  }

  stop(): void {
    clearTimeout(this.insideTimer)
    clearTimeout(this.recordTimer)
    cancelAnimationFrame(this.scrolling)
  }

  private scrollTo(offset: number): void {
    const { content } = this
    const from = content.scrollTop
    const start = performance.now()
    const step = (now: number) => {
      // A frame's time can lie slightly before `start`, hence the lower bound of 0.
      const part = Math.min(1, Math.max(0, now - start) / SCROLL_MS)
      // Starts fast and slows down: after half the time, 0.5 * 1.5 puts it at three quarters of
      // the way.
      content.scrollTop = from + (offset - from) * part * (2 - part)
      if (part < 1) this.scrolling = requestAnimationFrame(step)
    }
    cancelAnimationFrame(this.scrolling)
    this.scrolling = requestAnimationFrame(step)
  }
}
