/*
 * Draws a menu with submenus as lists in a shadow tree and handles pointer and keys itself. The
 * open lists form a stack: show pushes a level, mark highlights a line and drops the levels below
 * it, and choose either opens a submenu or ends the menu. Every ending goes through close, which
 * takes the listeners off, gives the focus back and settles the promise. The text of the function
 * alone is put into pages, so its styles and helpers are all inside it.
 */
import type { DrawnItem } from '../drawn.ts'

/**
 * Shows a menu over the page and settles with the number of the chosen item, or 0. It lives in a closed tree of its
 * own: the page's styles and scripts neither see nor disturb it.
 */
export function drawMenu(items: readonly DrawnItem[], at: { readonly x: number; readonly y: number }): Promise<number> {
  const STYLE = `
    :host { all: initial; color-scheme: inherit; display: block; position: fixed; inset: 0; }
    ul { position: fixed; margin: 0; padding: 4px; min-width: 148px; max-height: calc(100vh - 8px); overflow-y: auto;
      box-sizing: border-box; list-style: none; border-radius: var(--corner-3, 10px); color: var(--ink-1, #1f232a);
      background: var(--float, #fff); font: var(--font-body, 14px/22px sans-serif); user-select: none; outline: none;
      box-shadow: var(--shadow, 0 0 0 1px #1f232a14, 0 12px 32px #1f232a1f); }
    li { display: flex; align-items: center; padding: 5px 12px 5px 8px; border-radius: var(--corner-2, 6px);
      white-space: pre; cursor: default; }
    li::before { content: ''; flex: 0 0 20px; }
    ul:not(:has(.checked)) li::before { flex-basis: 2px; }
    li.checked::before { content: '✓'; }
    li.parent::after { content: '›'; margin-left: auto; padding-left: 20px; }
    li[data-keys]::after { content: attr(data-keys); margin-left: auto; padding-left: 24px; color: var(--ink-3, #6b7078);
      font: var(--font-small, 13px/20px sans-serif); }
    li.disabled { color: var(--ink-4, #969aa1); }
    li.current { background: var(--hover, #1f232a0d); }
    hr { margin: 4px 8px; border: 0; border-top: 1px solid var(--line, #d5d8d5); }`

  return new Promise((resolve) => {
    const host = document.createElement('div')
    const tree = host.attachShadow({ mode: 'closed' })
    const style = document.createElement('style')
    style.textContent = STYLE
    tree.append(style)
    // Root first, deepest submenu last; the last one gets the keys. `current` is the position of
    // the marked line, or -1 while none is marked.
    const open: { readonly list: HTMLUListElement; readonly items: readonly DrawnItem[]; current: number }[] = []
    const focusedBefore = document.activeElement
    // while the cursor stands in the editor's frame, the keys go there
    const frame = focusedBefore instanceof HTMLIFrameElement ? focusedBefore.contentDocument?.defaultView : undefined
    // a frame's element that gets the focus takes it from the text in the frame
    const writtenIn = (frame?.document.activeElement ?? focusedBefore)?.closest<HTMLElement>('*')

    // The listeners go first: a focus that moves into a frame blurs this window, and that would
    // otherwise cancel the menu a second time.
    const close = (number: number) => {
      removeEventListener('keydown', onKey, true)
      frame?.removeEventListener('keydown', onKey, true)
      removeEventListener('blur', cancel)
      removeEventListener('resize', cancel)
      removeEventListener('shell-close-menu', closeForCommand)
      host.remove()
      writtenIn?.focus({ preventScroll: true })
      resolve(number)
    }
    // Settles with 0 as cancel does, but without the event that tells the page of a cancelled
    // menu.
    const closeForCommand = () => close(0)
    const cancel = () => {
      close(0)
      dispatchEvent(new Event('shell-menu-cancelled'))
    }

    const choose = (item: DrawnItem | undefined, line: Element | undefined) => {
      // Enter with no marked line arrives here as undefined, since position -1 holds no item.
      // Disabled items can be marked, but end here too.
      if (!item?.isEnabled || item.isSeparator) return
      if (!item.items) close(item.number)
      else if (line) show(item.items, besides(line))
    }

    // With three levels open, mark(0, 2) removes levels 1 and 2 and highlights the third line of
    // the root.
    const mark = (level: number, index: number) => {
      const menu = open[level]
      if (!menu) return
      for (const deeper of open.splice(level + 1)) deeper.list.remove()
      menu.current = index
      for (const [place, line] of [...menu.list.children].entries()) line.classList.toggle('current', place === index)
      menu.list.children[index]?.scrollIntoView({ block: 'nearest' })
    }

    // The 4 pixels upwards make up for the list's padding, so a submenu's first line is level with
    // its parent line. `otherX` is where the right edge goes if the submenu has to open to the
    // left.
    const besides = (line: Element) => {
      const { right, left, top } = line.getBoundingClientRect()
      return { x: right + 2, y: top - 4, otherX: left - 2 }
    }

    const show = (entries: readonly DrawnItem[], place: { x: number; y: number; otherX?: number }) => {
      // Taken before the push, so the handlers below keep the level of their own list: 0 for the
      // root.
      const level = open.length
      const list = document.createElement('ul')
      list.role = 'menu'
      for (const [index, entry] of entries.entries()) {
        if (entry.isSeparator) {
          // A separator has its own child element, so positions in the list and in `entries`
          // agree.
          list.append(document.createElement('hr'))
          continue
        }
        const line = document.createElement('li')
        line.role = 'menuitem'
        line.textContent = entry.label
        if (entry.keys) line.dataset['keys'] = entry.keys
        line.classList.toggle('disabled', !entry.isEnabled)
        line.classList.toggle('checked', entry.isChecked)
        line.classList.toggle('parent', !!entry.items)
        line.addEventListener('mouseenter', () => {
          // Coming back from a submenu to its parent line must not close the submenu.
          if (open[level]?.current === index) return
          mark(level, index)
          if (entry.items) choose(entry, line)
        })
        line.addEventListener('click', () => {
          mark(level, index) // a submenu that the pointer has opened is not drawn twice
          choose(entry, line)
        })
        list.append(line)
      }
      tree.append(list)
      open.push({ list, items: entries, current: -1 })
      // The list has a size only once it is in the tree. In a window 1000 wide, a submenu 200 wide
      // at x 850 would end at 1050, beyond 996; with `otherX` 648 it starts at 448 instead. The
      // root has no `otherX` and opens to the left of its own point, at 650.
      const { width, height } = list.getBoundingClientRect()
      const fits = place.x + width <= innerWidth - 4
      const x = fits ? place.x : (place.otherX ?? place.x) - width
      // The outer Math.max wins, so a list that is too wide still shows its left edge.
      list.style.left = `${Math.max(4, Math.min(x, innerWidth - width - 4))}px`
      list.style.top = `${Math.max(4, Math.min(place.y, innerHeight - height - 4))}px`
    }

    const onKey = (event: KeyboardEvent) => {
      // Every key is swallowed, even one without a meaning here, so the page's shortcuts rest
      // while the menu is open.
      event.preventDefault()
      event.stopImmediatePropagation()
      const level = open.length - 1
      const menu = open[level]
      if (!menu) return
      const line = menu.list.children[menu.current]
      const step = event.key === 'ArrowDown' ? 1 : event.key === 'ArrowUp' ? -1 : 0
      if (step) {
        const count = menu.items.length
        // With three items and none marked, Down gives (-1 + 1 + 3) % 3 = 0, the first. Up starts
        // from 0 instead and gives 2, the last; from -1 it would land on 1.
        let next = menu.current < 0 && step < 0 ? 0 : menu.current
        // The bound ends the search in a menu that has nothing but separators.
        for (let tries = 0; tries < count; tries++) {
          next = (next + step + count) % count
          if (!menu.items[next]?.isSeparator) break
        }
        mark(level, next)
      } else if (event.key === 'Enter' || event.key === ' ') choose(menu.items[menu.current], line)
      else if (event.key === 'ArrowRight' && menu.items[menu.current]?.items) choose(menu.items[menu.current], line)
      else if (event.key === 'ArrowLeft' && level > 0) mark(level - 1, open[level - 1]?.current ?? 0)
      else if (event.key === 'Escape' || event.key === 'Tab') cancel()
    }

    // Seen from the host, every event of a closed tree has the host as its target: only the tree can tell them apart.
    tree.addEventListener('mousedown', (event) => {
      event.preventDefault() // the focus and the selection stay where they are
      event.stopPropagation()
    })
    // The host covers the whole window, so a press that gets this far was outside the lists.
    host.addEventListener('mousedown', (event) => {
      event.preventDefault()
      cancel()
    })
    host.addEventListener('contextmenu', (event) => event.preventDefault())
    addEventListener('keydown', onKey, true)
    frame?.addEventListener('keydown', onKey, true)
    addEventListener('blur', cancel)
    addEventListener('resize', cancel)
    addEventListener('shell-close-menu', closeForCommand)
    // The order matters: showPopover throws for an element outside the document, and show has to
    // measure its list.
    document.documentElement.append(host)
    host.popover = 'manual' // above a dialog that is open
    host.showPopover()
    show(items, at)
  })
}
