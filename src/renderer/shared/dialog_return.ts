import { focusedElement } from './focus_after_word.ts'

/** What the kit's dialogs tell themselves before they take the focus, and before they give it back. */
const OPENED = 'focus-trap.focus-after-trapped'
const CLOSED = 'focus-trap.focus-after-released'
const DIALOG = '[aria-modal="true"]'
const BUTTON = 'button, [role="button"]'
const MENU = '.el-popper'

interface Place {
  readonly element: HTMLElement
  /** Is gone when another note's text has taken this one's place. */
  readonly cursorNode: Node | null
}

/**
 * The kit gives the focus back to the button that has opened a dialog or a menu, or to the frame around a text. Who goes
 * on writing afterwards finds the cursor where it was.
 */
export function returnToTextAfterDialogs(): void {
  /** Where the focus was before a press took it to a button. */
  let left: Place | undefined
  let isLeavingMenu = false
  const places = new WeakMap<EventTarget, Place>()
  const listen = (type: string, act: (event: Event) => void) => window.addEventListener(type, act, { capture: true })

  listen('pointerdown', () => {
    const place = currentPlace()
    // a menu's own lines go with it
    if (place && !place.element.closest(MENU)) left = place
    isLeavingMenu = false
  })
  listen('keydown', (event) => {
    const { key, target } = event as KeyboardEvent
    // who goes to a button by key stays there
    if (key === 'Tab') left = undefined
    const isInMenu = key === 'Escape' && target instanceof Element && isMenuOrButton(target)
    // a button that can't be pressed for a moment loses the focus
    isLeavingMenu = isInMenu || (key === 'Escape' && target === document.body)
    const field = nameField(event as KeyboardEvent)
    if (isInMenu || field) setTimeout(() => left && !isHidden(field) && returnTo(left))
  })
  listen(OPENED, ({ target }) => {
    const place = currentPlace() ?? left
    if (place && target instanceof Element && target.closest(DIALOG)) places.set(target, place)
  })
  listen(CLOSED, ({ target }) => {
    const place = (target && places.get(target)) ?? (isLeavingMenu ? left : undefined)
    // by then the kit has moved the focus
    if (place) queueMicrotask(() => returnTo(place))
  })
}

/** A menu that closes leaves the focus on its button, where the blank after a word would open it again. */
const isMenuOrButton = (element: Element): boolean =>
  !element.closest(DIALOG) && !element.matches('input, textarea') && !!element.closest(`${BUTTON}, ${MENU}`)

/** The field of a name, which these keys end: it loses the focus, and then goes. */
const nameField = ({ key, isComposing, target }: KeyboardEvent): HTMLInputElement | undefined =>
  /^(?:Enter|Escape)$/.test(key) && !isComposing && target instanceof HTMLInputElement && !target.closest(DIALOG)
    ? target
    : undefined

/** As the search's, which opens another note. */
const isHidden = (field?: Element): boolean => !!field?.isConnected && !field.checkVisibility()

function currentPlace(): Place | undefined {
  const element = focusedElement()?.closest<HTMLElement>('*')
  if (!element || element === document.body || element.matches(BUTTON)) return undefined
  return { element, cursorNode: element.ownerDocument.getSelection()?.anchorNode ?? null }
}

function returnTo({ element, cursorNode }: Place): void {
  const isThere = element.isConnected && element.checkVisibility() && cursorNode?.isConnected !== false
  const current = currentPlace()?.element
  const isInSameFrame = current?.ownerDocument === element.ownerDocument && current.ownerDocument !== document
  // what the dialog has led to keeps the focus
  if (isThere && (!current || isInSameFrame)) element.focus({ preventScroll: true })
}
