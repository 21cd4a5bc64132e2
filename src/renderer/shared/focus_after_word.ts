import { INPUT_METHOD_KEY } from './composing_keys.ts'

/**
 * While a page is busy, the input method goes on composing a word from keys that the page has not handled yet. As soon
 * as another element gets the focus, the browser ends that word, and its letters are lost. So the focus moves after it.
 */

/** Takes the word in the place that has the focus, which keeps its own text. */
interface Collector {
  /** Reports the word's begin and end. */
  readonly source: EventTarget
  readonly ownValue: string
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
  readonly navigator: Navigator & { readonly scheduling?: { isInputPending(): boolean } }
}

const CHECK_MS = 10
/** Who has not gone on typing by then pauses. An input method passes the keys on late when the computer is busy. */
const PAUSE_MS = 300
const EVENTS = ['keydown', 'keypress', 'keyup', 'beforeinput', 'input', 'compositionstart', 'compositionend'] as const

let current: Collector | undefined

/** What belongs into the field, without a word that is on its way elsewhere. */
export const ownValue = (field: HTMLTextAreaElement): string =>
  current?.source === field ? current.ownValue : field.value

/** Calls `move` at once or, when further keys are waiting, after them and the word that they begin; with their text. */
export function moveFocusAfterWord({ view, isComposing }: KeyboardEvent, move: (word: string) => void): void {
  const page = view as PageWindow | null
  const isKeyWaiting = () => !!page?.navigator.scheduling?.isInputPending()
  const collector = page && !current && !isComposing && isKeyWaiting() ? collectIn(page) : undefined
  if (!page || !collector) return move('')
  current = collector

  let word: 'none' | 'begun' | 'composed' = 'none'
  let quietSince = performance.now()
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
    current = undefined
    collector.restore()
    move(typed)
  }
  // a waiting key may be one of another frame, so its event alone would not do
  const check = () => {
    if (word === 'none' && !isKeyWaiting() && performance.now() - quietSince > PAUSE_MS) end()
  }
  const timer = setInterval(check, CHECK_MS)

  const onEvent = (event: Event) => {
    event.stopImmediatePropagation() // nothing of it is for the place itself
    if (event.type === 'compositionstart') word = 'composed'
    else if (event.type === 'compositionend' || (event.type === 'keyup' && word === 'begun')) {
      word = 'none'
      quietSince = -Infinity // the next key is farthest now
    } else if (event.type === 'keydown' && word !== 'composed') onKey(event as KeyboardEvent)
  }
  const onKey = (event: KeyboardEvent) => {
    if (event.keyCode === INPUT_METHOD_KEY) return void (word = 'begun')
    event.preventDefault()
    const isText = event.key.length === 1 && !event.ctrlKey && !event.metaKey
    if (!isText && event.key !== 'Enter') return end()
    take(isText ? event.key : '\n')
    quietSince = -Infinity
  }
  for (const target of [page, collector.source])
    for (const type of EVENTS) target.addEventListener(type, onEvent, { capture: true, signal })
}

function collectIn(page: PageWindow): Collector | undefined {
  const place = page.document.activeElement
  if (!place) return undefined
  if (place.matches('textarea')) return collectInField(place as HTMLTextAreaElement)
  return (place as HTMLElement).isContentEditable ? collectInText(page, place as HTMLElement) : undefined
}

/** The word stands at the caret, until it is taken out again: to move that would end the word, too. */
function collectInField(field: HTMLTextAreaElement): Collector | undefined {
  if (field.readOnly) return undefined
  const { value, selectionStart, selectionEnd } = field
  return {
    source: field,
    ownValue: value,
    read: () => field.value.slice(selectionStart, field.value.length - (value.length - selectionEnd)),
    restore: () => (field.value = value),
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
