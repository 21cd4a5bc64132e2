/*
 * Builds a menu as a `div` in the page's body and returns an object that fills it, feeds it keys
 * and closes it. The box starts out empty: the caller has to call `show`, and an entry with
 * `entries` calls `show` again, so its list replaces the old one in the same box. Clicks and keys
 * both end in `choose`, which closes the menu before it runs the entry. One abort signal ties the
 * listeners on the documents and the window to the life of the menu.
 */
import type { NoteEditor } from '../types.ts'
import { menuIcon } from './icons.ts'

/** An entry of the editor's menus; one with `entries` leads on to those. */
export interface MenuEntry {
  readonly text: string
  readonly icon: string
  readonly isActive?: () => boolean
  readonly onAction?: () => void
  readonly entries?: () => readonly (readonly MenuEntry[])[]
}

export interface FloatingMenu {
  readonly element: HTMLElement
  show(groups: readonly (readonly MenuEntry[])[]): void
  /** True when the menu took the key. */
  press(key: string): boolean
  close(): void
}

export interface MenuPlace {
  readonly x: number
  readonly top: number
  readonly bottom: number
}

/** A menu beside a place of the page. Only one is open at a time. */
export function openFloatingMenu(
  editor: NoteEditor,
  place: MenuPlace,
  run: (entry: MenuEntry) => void,
  onClose: () => void = () => {},
): FloatingMenu {
  const element = document.createElement('div')
  element.className = 'note-menu'
  element.role = 'menu'
  let buttons: [HTMLButtonElement, MenuEntry][] = []
  let current = 0
  const stop = new AbortController()

  // Wraps at both ends: of 5 entries, index 5 gives 0 and index -1 gives 4 % 5 = 4. Without
  // entries the result is NaN, which finds no button until the next `show` marks 0.
  const mark = (index: number) => {
    current = (index + buttons.length) % buttons.length
    for (const [at, [button]] of buttons.entries()) button.classList.toggle('is-hover', at === current)
    buttons[current]?.[0].scrollIntoView({ block: 'nearest' })
  }
  const choose = (entry: MenuEntry) => {
    const next = entry.entries?.()
    if (next) return menu.show(next)
    menu.close()
    run(entry)
  }
  const menu: FloatingMenu = {
    element,
    show(groups) {
      buttons = []
      element.replaceChildren()
      // Empty groups are left out, so a rule stands only between two groups that have entries.
      for (const group of groups.filter(({ length }) => length)) {
        if (buttons.length) element.append(document.createElement('hr'))
        for (const entry of group) {
          const button = entryButton(editor, entry)
          button.addEventListener('click', () => choose(entry))
          button.addEventListener('mousemove', () => mark(buttons.findIndex(([one]) => one === button)))
          buttons.push([button, entry])
          element.append(button)
        }
      }
      mark(0)
      put(element, place)
    },
    press(key) {
      if (key === 'ArrowDown') mark(current + 1)
      else if (key === 'ArrowUp') mark(current - 1)
      else if (key === 'Escape') menu.close()
      else if (key === 'Enter' || key === 'Tab') {
        const entry = buttons[current]?.[1]
        if (entry) choose(entry)
      } else return false
      return true
    },
    close() {
      // Keys, clicks outside, scrolling, blur and the editor's removal can each close the menu;
      // the aborted signal sees to it that `onClose` runs once.
      if (stop.signal.aborted) return
      stop.abort()
      element.remove()
      onClose()
    },
  }
  element.addEventListener('mousedown', (event) => event.preventDefault())
  const outside = (event: Event) => {
    if (!element.contains(event.target as Node)) menu.close()
  }
  // Other parts of the page may scroll; the menu closes when the text moves away from it.
  const moved = ({ target }: Event) => {
    const place = target as Node
    if (place.ownerDocument === editor.getDoc() || place === editor.getDoc() || place.contains(editor.getContainer()))
      menu.close()
  }
  // Events inside the iframe do not reach the outer document, so both are listened to.
  for (const target of [document, editor.getDoc()]) {
    target.addEventListener('mousedown', outside, { capture: true, signal: stop.signal })
    target.addEventListener('scroll', moved, { capture: true, signal: stop.signal })
    target.addEventListener(
      'keydown',
      (event) => {
        // While an input method is composing, the keys belong to it.
        if (event.isComposing || !menu.press(event.key)) return
        event.preventDefault()
        event.stopImmediatePropagation()
      },
      { capture: true, signal: stop.signal },
    )
  }
  // Focus that goes into the editor's iframe blurs the window too; the menu stays open then.
  window.addEventListener('blur', () => document.activeElement !== editor.iframeElement && menu.close(), {
    signal: stop.signal,
  })
  editor.once('remove', () => menu.close())
  document.body.append(element)
  return menu
}

function entryButton(editor: NoteEditor, entry: MenuEntry) {
  const button = document.createElement('button')
  button.type = 'button'
  button.role = 'menuitem'
  button.tabIndex = -1
  button.className = 'note-menu__item'
  // Without `isActive` the call gives undefined, and `toggle` would take that as no second
  // argument and switch the class on; the comparison turns it into false.
  button.classList.toggle('is-active', entry.isActive?.() === true)
  button.append(menuIcon(entry.icon), editor.translate(entry.text))
  if (entry.entries) {
    const more = menuIcon('down')
    more.classList.add('note-menu__more')
    button.append(more)
  }
  return button
}

/** Below the place, or above it where there is more room. */
function put(element: HTMLElement, { x, top, bottom }: MenuPlace) {
  // The limit from an earlier `show` has to go first, or the height measured below would be the
  // cut one.
  element.style.maxHeight = ''
  const { offsetWidth: width, offsetHeight: height } = element
  const below = window.innerHeight - bottom - 12
  const above = top - 12
  // In a window 800 high, a place from 700 to 724 and a menu 300 high: below is 64 and above 688,
  // so the menu goes above, with its top at 700 - 4 - 300 = 396.
  const isBelow = height <= below || below >= above
  element.style.maxHeight = `${Math.max(120, isBelow ? below : above)}px`
  element.style.left = `${Math.max(8, Math.min(x, window.innerWidth - width - 8))}px`
  element.style.top = `${isBelow ? bottom + 4 : Math.max(8, top - 4 - Math.min(height, above))}px`
}
