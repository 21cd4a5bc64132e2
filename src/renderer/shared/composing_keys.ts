/** The `keyCode` of a key that the input method takes. */
export const INPUT_METHOD_KEY = 229

/**
 * While a word is being composed, Escape and Enter belong to the input method: they drop the word, or take it as it
 * stands. The kit would also close the dialog around the field, and a field would end or send what is written in it.
 */
export function keepComposingKeys(): void {
  const keep = (event: KeyboardEvent) => {
    // the first keys can reach the page before the word does
    const isComposing = event.isComposing || event.keyCode === INPUT_METHOD_KEY
    if (isComposing && /^(?:Escape|(?:Numpad)?Enter)$/.test(event.code || event.key)) event.stopPropagation()
  }
  window.addEventListener('keydown', keep, { capture: true })
}
