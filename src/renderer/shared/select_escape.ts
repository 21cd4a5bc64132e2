/**
 * A list that has been chosen from keeps the focus, and the kit's control takes Escape even while its list is closed.
 * The key then belongs to the dialog or window around it.
 */
export function passEscapeOfClosedLists(): void {
  const pass = (event: KeyboardEvent) => {
    const { key, code, target } = event
    const select = key === 'Escape' && target instanceof Element && target.closest('.el-select')
    if (!select || select.querySelector('[aria-expanded="true"]')) return
    event.stopPropagation()
    select.parentElement?.dispatchEvent(new KeyboardEvent('keydown', { key, code, bubbles: true, cancelable: true }))
  }
  window.addEventListener('keydown', pass, { capture: true })
}
