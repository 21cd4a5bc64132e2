import { copyClipboard, paste } from './copy_clipboard.ts'

let composedIn: Node | undefined
window.addEventListener('compositionstart', ({ target }) => (composedIn = target instanceof Node ? target : undefined))
window.addEventListener('compositionend', () => (composedIn = undefined))

/**
 * Fulfilled when no word is being composed. Text that is given to a field before is lost when the word ends: the field
 * then tells its owner only what is written in it.
 */
export async function wordFinished(): Promise<void> {
  if (!composedIn?.isConnected) return
  await new Promise((done) => window.addEventListener('compositionend', done, { once: true }))
}

/** What is pasted inside a word stands behind it. The browser would put the finished word in the place of both. */
export function pasteBehindWords(): void {
  const delay = (event: ClipboardEvent) => {
    const { target, clipboardData } = event
    if (!composedIn?.isConnected || !clipboardData || !(target instanceof Element)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    const copy = copyClipboard(clipboardData)
    void wordFinished().then(() => paste(target, copy))
  }
  window.addEventListener('paste', delay, { capture: true })
}
