export { delay as pause } from '../../../base/async.ts'

/** Runs the callback `delayMs` after the next frame: what was just changed is seen first. */
export function runAfterNextFrame(callback: () => void, delayMs = 0): void {
  const later = () => void setTimeout(callback, delayMs)
  if (typeof requestAnimationFrame === 'function') requestAnimationFrame(later)
  else later()
}
