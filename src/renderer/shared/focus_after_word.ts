import { INPUT_METHOD_KEY } from './composing_keys.ts'
import { copyClipboard, paste } from './copy_clipboard.ts'
import { isLate, PAUSE_MS, TypingGap } from './typing_gap.ts'

/** Takes what is typed in the place that has the focus, which keeps its own text. */
interface Collector {
  /** Reports the word's begin and end. */
  readonly source: EventTarget
  readonly ownValue: string
  /** Something is being written. */
  show?(): void
  /** What the input method has written. */
  read(): string
  restore(): void
}

/** Not in the compiler's library, as not all browsers have them. */
interface EditContext extends EventTarget {
  readonly text: string
  updateControlBounds(bounds: DOMRect): void
  updateSelectionBounds(bounds: DOMRect): void
}
interface PageWindow extends Window {
  readonly EditContext?: new () => EditContext
}

const EVENTS = [
  ['keydown', 'keypress', 'keyup', 'beforeinput', 'input', 'textupdate'],
  ['compositionstart', 'compositionend', 'paste', 'pointerdown'],
].flat()
const MODIFIER = /^(?:Shift|Control|Alt|AltGraph|Meta|CapsLock)$/

let current: Collector | undefined
/** Ends the wait. */
let finish: (() => void) | undefined

/** The window is about to close: what was typed goes to its place now. */
export const finishMove = (): void => finish?.()

/** Whether what is typed in the field belongs elsewhere. */
export const isCollecting = (field: HTMLTextAreaElement): boolean => current?.source === field

/** What belongs into the field, without what is typed there for another place. */
export const ownValue = (field: HTMLTextAreaElement): string =>
  isCollecting(field) && current ? current.ownValue : field.value

/**
 * Calls `move` at once, unless the key is handled so late that the next one may be pressed already: then after the word
 * that it begins, with all that was typed meanwhile.
 */
export function moveFocusAfterWord(key: KeyboardEvent, move: (typed: string) => void): void {
  const page = key.view as PageWindow | null
  const collector = page && !current && !key.isComposing && isLate(key) ? collectIn(page) : undefined
  if (!page || !collector) return move('')
  current = collector

  const gap = new TypingGap()
  const listening = new AbortController()
  const { signal } = listening
  let typed = ''
  /** How much of what the input method has written is in `typed`. */
  let taken = 0
  const take = (text = '') => {
    const written = collector.read()
    typed += written.slice(taken) + text
    taken = written.length
  }
  const end = () => {
    take()
    listening.abort()
    clearInterval(timer)
    current = finish = undefined
    collector.restore()
    move(typed)
  }
  finish = end
  /** A shortcut or paste inside a word waits for the word. */
  let postponed: (() => void) | undefined
  /** A key is pressed, and what it writes, which comes a moment later, would reach the new place without it. */
  let isWriting = false
  const check = () => {
    if (signal.aborted || gap.isComposing || (isWriting && !gap.hasPaused())) return
    if (postponed) postponed()
    else if (gap.isOpen()) end()
  }
  const timer = setInterval(() => gap.hasPaused() && check(), PAUSE_MS / 10)

  const onEvent = (event: Event) => {
    if (event.type === 'pointerdown') return end()
    event.stopImmediatePropagation() // nothing of it is for the place itself
    gap.follow(event)
    if (event.type === 'beforeinput') collector.show?.()
    if (event.type === 'paste') {
      const { clipboardData } = event as ClipboardEvent
      const copied = clipboardData && copyClipboard(clipboardData)
      return repeat(event, (place) => {
        if (copied) paste(place, copied)
        return true
      })
    }
    if (event.type === 'keydown') onKey(event as KeyboardEvent)
    if (!/^(?:input|textupdate|compositionend)$/.test(event.type)) return
    isWriting = false
    setTimeout(check) // once the word is in its place
  }
  const onKey = (event: KeyboardEvent) => {
    const { key: name, keyCode, ctrlKey, altKey, metaKey } = event
    // AltGr, which writes letters too, counts as both on Windows
    const isShortcut = ctrlKey !== altKey || metaKey
    if (gap.isComposing && !isShortcut) return
    isWriting = !isShortcut && (keyCode === INPUT_METHOD_KEY || name.length === 1)
    if (keyCode === INPUT_METHOD_KEY || MODIFIER.test(name) || (isShortcut && /^v$/i.test(name))) return
    if (isShortcut || (name.length > 1 && name !== 'Enter' && name !== 'Backspace'))
      return repeat(event, (place) => !place.dispatchEvent(new KeyboardEvent('keydown', event)))
    // it writes by itself: an input method may have made another sign of the key
    if (name.length === 1) return
    event.preventDefault()
    take(name === 'Enter' ? '\n' : '')
    if (name === 'Backspace') typed = typed.slice(0, -1)
    setTimeout(check)
  }
  /** What is no text acts in the new place, where the browser does the rest unless `act` has done all. */
  const repeat = (event: Event, act: (place: Element) => boolean) => {
    let isDone = true
    postponed = () => {
      end()
      const place = focusedElement()
      isDone = !place || act(place) || place.ownerDocument !== page.document
    }
    check()
    if (isDone) event.preventDefault()
  }
  for (const target of [page, collector.source])
    for (const type of EVENTS) target.addEventListener(type, onEvent, { capture: true, signal })
}

export function focusedElement(): Element | null {
  const focused = document.activeElement
  return (focused instanceof HTMLIFrameElement && focused.contentDocument?.activeElement) || focused
}

function collectIn(page: PageWindow): Collector | undefined {
  const place = page.document.activeElement
  if (!place) return undefined
  if (place.matches('textarea')) return collectInField(place as HTMLTextAreaElement)
  return (place as HTMLElement).isContentEditable ? collectInText(page, place as HTMLElement) : undefined
}

/** It stands in a line of its own, which shows once there is something in it, until it is taken out again. */
function collectInField(field: HTMLTextAreaElement): Collector | undefined {
  if (field.readOnly) return undefined
  const { value } = field
  const setHeight = (height: string) => Object.assign(field.style, { height, overflow: height && 'hidden' })
  setHeight(getComputedStyle(field).height)
  field.value = `${value}\n`
  return {
    source: field,
    ownValue: value,
    show: () => setHeight(''),
    read: () => field.value.slice(value.length + 1),
    restore() {
      setHeight('')
      field.value = value
    },
  }
}

/** What is typed goes into the context, and the text stays as it is. */
function collectInText({ EditContext: Context }: PageWindow, place: HTMLElement): Collector | undefined {
  if (!Context) return undefined
  const element = place as HTMLElement & { editContext: EditContext | null }
  const context = new Context()
  const bounds = place.ownerDocument.getSelection()?.getRangeAt(0).getBoundingClientRect()
  if (bounds) {
    context.updateControlBounds(bounds)
    context.updateSelectionBounds(bounds)
  }
  element.editContext = context
  return {
    source: context,
    ownValue: '',
    read: () => context.text,
    restore: () => (element.editContext = null),
  }
}
