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
