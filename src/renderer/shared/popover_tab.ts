const FOCUSABLE = 'a[href], button:not(:disabled), input:not(:disabled), textarea:not(:disabled), [tabindex="0"]'

/** The kit draws a popover at the page's end, where Tab would come to it last: from its button the key leads into it. */
export function leadTabIntoPopovers(): void {
  window.addEventListener('keydown', (event) => {
    const { key, shiftKey, target } = event
    if (key !== 'Tab' || shiftKey || event.defaultPrevented || !(target instanceof Element)) return
    const button = target.closest('[aria-describedby]')
    const popover = document.getElementById(button?.getAttribute('aria-describedby') ?? '')
    // a dialog is described by its own content, which Tab goes through by itself
    if (!popover || button?.contains(popover)) return
    const inside = popover.querySelectorAll<HTMLElement>(FOCUSABLE)
    const first = [...inside].find((one) => one.checkVisibility({ visibilityProperty: true }))
    if (!first) return
    event.preventDefault()
    first.focus()
  })
  // The kit hears no press in the editor's frame, and would take the focus back from the text into the popover.
  window.addEventListener('blur', () => {
    if (document.activeElement instanceof HTMLIFrameElement) document.dispatchEvent(new MouseEvent('mousedown'))
  })
}
