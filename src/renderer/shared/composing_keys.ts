/**
 * While a word is being composed, Escape belongs to the input method: it drops the word. The kit would also close the
 * dialog around the field, with all that was written in it.
 */
export function keepComposingKeys(): void {
  const keep = (event: KeyboardEvent) => {
    if (event.isComposing && event.code === 'Escape') event.stopPropagation()
  }
  window.addEventListener('keydown', keep, { capture: true })
}
