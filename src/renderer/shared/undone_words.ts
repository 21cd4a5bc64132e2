/**
 * When a composed word is undone, the browser marks as many characters from its beginning on as the word had, and the
 * next word that is typed would replace them. Only what comes back in the place of typed text stays marked.
 */
export function unmarkUndoneWords(): void {
  let before = ''
  const listen = (type: 'beforeinput' | 'input', react: (target: EventTarget | null) => void) =>
    window.addEventListener(type, (event) => (event as InputEvent).inputType === 'historyUndo' && react(event.target), {
      capture: true,
    })
  listen('beforeinput', (target) => (before = typedText(target)))
  listen('input', (target) => {
    const text = typedText(target)
    const [start, end] = markedIn(target)
    const removed = before.length - text.length
    const restored = Math.max(0, end - start - removed) // if the marked length is that of a composed word
    if (removed <= 0 || !before.endsWith(text.slice(start + restored))) return
    if (!isField(target)) getSelection()?.collapseToStart()
    else if (target.selectionStart !== null) target.setSelectionRange(start, start)
  })
}

const MOST_HALF_WORDS = 200

/**
 * The browser's history has steps inside a word that an input method composed, wherever something touched the selection
 * meanwhile. Nobody wants to come back to its letters: undo and redo go on to the next step.
 */
export function skipHalfWords(): void {
  /** What fields held while a word was being composed in them. */
  const halves = new WeakMap<EventTarget, Set<string>>()
  const onInput = (event: Event) => {
    const { target, inputType, data, isComposing } = event as InputEvent
    if (!target) return
    const half = halves.get(target) ?? new Set()
    const text = typedText(target)
    const step = { historyUndo: 'undo', historyRedo: 'redo' }[inputType]
    if (step && half.has(text)) setTimeout(() => document.execCommand(step))
    if (step) return
    if (!isComposing || !data) half.delete(text)
    else if (half.size < MOST_HALF_WORDS) halves.set(target, half.add(text))
    else halves.delete(target)
  }
  for (const type of ['input', 'compositionend']) window.addEventListener(type, onInput, { capture: true })
}

const isField = (target: EventTarget | null) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

const typedText = (target: EventTarget | null): string =>
  isField(target) ? target.value : target instanceof Node ? (target.textContent ?? '') : ''

function markedIn(target: EventTarget | null): readonly [start: number, end: number] {
  if (isField(target)) return [target.selectionStart ?? 0, target.selectionEnd ?? 0]
  const selection = getSelection()
  if (!(target instanceof Node) || !selection?.rangeCount) return [0, 0]
  const marked = selection.getRangeAt(0)
  const upToStart = new Range()
  upToStart.setStart(target, 0)
  upToStart.setEnd(marked.startContainer, marked.startOffset)
  const start = upToStart.toString().length
  return [start, start + marked.toString().length]
}
