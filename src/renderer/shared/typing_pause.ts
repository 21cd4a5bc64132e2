import { delay } from '../../base/async.ts'
import { isComposing } from './finished_word.ts'

/** So long without a key or a click counts as a pause. */
const PAUSE_MS = 3000

/**
 * Runs `act` once nobody has typed for some seconds, neither in this page nor in the frames of its editors, and
 * nothing else is going on that `isBusy` knows of: at once when the pause began long ago. The signal is
 * aborted when somebody types on while `act` runs.
 */
export async function inTypingPause<T>(act: (pause: AbortSignal) => T | Promise<T>, isBusy = () => false): Promise<T> {
  const listening = new AbortController()
  let pause = new AbortController()
  let lastKey = performance.now()
  /** A mouse button is held down. */
  let isHeld = false
  const wait = () => {
    lastKey = performance.now()
    pause.abort()
  }
  // a frame with a page from elsewhere has no document here
  const frames = [...document.querySelectorAll('iframe')].flatMap(({ contentDocument }) => contentDocument ?? [])
  for (const page of [document, ...frames]) {
    const listen = (types: readonly string[], react: () => void) => {
      for (const type of types) page.addEventListener(type, react, { capture: true, signal: listening.signal })
    }
    listen(['keydown', 'input', 'pointerdown', 'pointerup', 'compositionend'], wait)
    listen(['pointerdown'], () => (isHeld = true))
    listen(['pointerup', 'pointercancel', 'dragend'], () => (isHeld = false))
  }
  try {
    const isOccupied = () => isHeld || isComposing() || isBusy()
    // the browser remembers a key or a click for 5 s, also one in a frame
    let rest = navigator.userActivation.isActive || isOccupied() ? PAUSE_MS : 0
    for (; rest > 0; rest = isOccupied() ? PAUSE_MS : lastKey + PAUSE_MS - performance.now()) await delay(rest)
    pause = new AbortController()
    return await act(pause.signal)
  } finally {
    listening.abort()
  }
}
