/** Space lets the notebook's screen fill the window's width, Esc shows the whole of it again. */
export function bindKeyMap(
  isFull: () => boolean,
  fullScreenTrigger: (flag: boolean) => void,
  signal: AbortSignal,
): void {
  // before a focused button takes the key for a click
  const onKey = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && isFull()) fullScreenTrigger(false)
    if (event.key !== ' ') return
    event.preventDefault()
    if (!isFull()) fullScreenTrigger(true)
  }
  addEventListener('keyup', onKey, { capture: true, signal })
}
