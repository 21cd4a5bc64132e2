/**
 * Control and the wheel would enlarge the whole window, under a notice of the browser's own. The listener is there all
 * the time: the key may have been pressed in another window, or a moment ago in a page that is busy.
 */
export function keepZoom(): void {
  addEventListener(
    'wheel',
    (event) => {
      if (event.ctrlKey) event.preventDefault()
    },
    { capture: true, passive: false },
  )
}
