/**
 * When a composed word is undone, the browser marks as many characters behind it as the word had, and the next word that
 * is typed would replace them.
 */
export function unmarkUndoneWords(): void {
  let length = 0
  const listen = (type: 'beforeinput' | 'input', react: (target: EventTarget | null) => void) =>
    window.addEventListener(type, (event) => (event as InputEvent).inputType === 'historyUndo' && react(event.target), {
      capture: true,
    })
  listen('beforeinput', (target) => (length = lengthOf(target)))
  listen('input', (target) => {
    if (lengthOf(target) >= length) return
    if (!isField(target)) getSelection()?.collapseToStart()
    else if (target.selectionStart !== null) target.setSelectionRange(target.selectionStart, target.selectionStart)
  })
}

const isField = (target: EventTarget | null) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

const lengthOf = (target: EventTarget | null): number =>
  isField(target) ? target.value.length : target instanceof Node ? (target.textContent?.length ?? 0) : 0
