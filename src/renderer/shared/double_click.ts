const dialogOf = ({ target }: Event): Element | null =>
  target instanceof Element ? target.closest('[aria-modal="true"]') : null

/**
 * Who clicks twice on what opens a dialog with the first click does not mean what then stands under the pointer: the
 * second click would mark a word there, or press a button that nobody has seen.
 */
export function keepDoubleClicksOutOfNewDialogs(): void {
  let pressedIn: Element | null = null
  const guard = (event: MouseEvent) => {
    const dialog = dialogOf(event)
    if (event.type === 'mousedown' && event.detail < 2) pressedIn = dialog
    if (event.detail < 2 || !dialog || dialog === pressedIn) return
    event.preventDefault()
    event.stopPropagation()
  }
  for (const type of ['mousedown', 'click', 'dblclick'] as const)
    window.addEventListener(type, guard, { capture: true })
}
