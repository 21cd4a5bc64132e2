/** When a key is handled later than this after it was pressed, the next one may be on its way already. */
const PROMPT_MS = 30
/** So long without a key press counts as a pause in typing. After a shorter one the next word may have been begun. */
export const PAUSE_MS = 1000

/** Whether the next key may have been pressed already. Each frame has a clock of its own. */
export const isLate = ({ timeStamp, view }: UIEvent): boolean =>
  (view ?? window).performance.now() - timeStamp > PROMPT_MS

/**
 * Knows when the focus can move without losing a letter. An input method composes for the element that has the focus:
 * when that changes, the browser ends the word, also one whose keys the page has not been given yet.
 */
export class TypingGap {
  isComposing = false
  /** When the last key arrived; before the first one, since when it is waited for. */
  private lastKeyTime = performance.now()
  private isPrompt = false
  private wasLate = false

  /** To be called with each key and composition event of the element. */
  follow(event: Event): void {
    if (event.type === 'compositionstart') this.isComposing = true
    else if (event.type === 'compositionend') this.isComposing = false
    else if (event.type === 'keyup') this.wasLate = isLate(event as KeyboardEvent)
    else if (event.type === 'keydown') {
      this.lastKeyTime = performance.now()
      // a key that an input method has taken can bear the time of the one after it, its release does not
      this.isPrompt = !this.wasLate && !isLate(event as KeyboardEvent)
    }
  }

  /** Nothing more is to be waited for. */
  end(): void {
    this.lastKeyTime = -Infinity
  }

  restart(): void {
    this.lastKeyTime = performance.now()
  }

  hasPaused(pauseMs = PAUSE_MS): boolean {
    return this.sinceKey() >= pauseMs
  }

  /** Right after a letter or a finished word that came promptly, or in a pause. */
  isOpen(pauseMs = PAUSE_MS): boolean {
    return !this.isComposing && ((this.isPrompt && this.sinceKey() < PROMPT_MS) || this.hasPaused(pauseMs))
  }

  private sinceKey(): number {
    return performance.now() - this.lastKeyTime
  }
}
