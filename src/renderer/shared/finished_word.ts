import { copyClipboard, paste } from './copy_clipboard.ts'

/** The field in which a word is being composed. */
let composing: Element | undefined

/** To be called for the document of each frame in which somebody writes. */
export function followComposition(page: Document): void {
  page.addEventListener('compositionstart', ({ target }) => (composing = target as Element), { capture: true })
  page.addEventListener('compositionend', () => (composing = undefined), { capture: true })
}
followComposition(document)

/** A field that was taken away does not tell the end of its word. */
export const isComposing = () => !!composing?.isConnected && !!composing.ownerDocument.defaultView

/** Fulfilled at once, or when the word that is being composed has its place in the text: without its field it is lost. */
export const wordFinished = (): Promise<void> =>
  new Promise((resolve) => {
    if (!composing || !isComposing()) return resolve()
    for (const end of ['compositionend', 'blur'])
      composing.addEventListener(end, () => setTimeout(resolve), { once: true })
  })

/** What is pasted inside a word stands behind it. The browser would put the finished word in the place of both. */
export function pasteBehindWords(): void {
  const delay = (event: ClipboardEvent) => {
    const { target, clipboardData } = event
    if (!isComposing() || !clipboardData || !(target instanceof Element)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    const copy = copyClipboard(clipboardData)
    void wordFinished().then(() => paste(target, copy))
  }
  window.addEventListener('paste', delay, { capture: true })
}
