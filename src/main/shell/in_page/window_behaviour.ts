import type { PageHost } from '../../../base/page_host.ts'

interface WindowBehaviourSettings {
  readonly isFrameless: boolean
  readonly isResizable: boolean
  /** Address of the picture that stands for the window in the taskbar; "" for none. */
  readonly icon: string
  /** Where no window system tells what the user does with the title bar and in the taskbar, the page does. */
  readonly tellsChanges: boolean
}

/**
 * Makes a browser page behave like a program's window: title bars that drag it, edges that resize it, no shortcuts
 * and no menu of the browser, links that go to the main process, and a question before it closes.
 */
export function installWindowBehaviour(
  host: PageHost,
  { isFrameless, isResizable: isResizableAtFirst, icon, tellsChanges }: WindowBehaviourSettings,
): void {
  const EDGE = 5
  const BROWSER_KEYS = /^(f(1|3|5|6|7|10|11|12)|browser.+)$/
  // Not 0: it leads back when the browser has enlarged the window. Right at the edge of a frame no page hears of the wheel.
  const BROWSER_CONTROL_KEYS = /^[tnwrpsofghjdklq1-9+=_-]$|^(tab|f4|pageup|pagedown)$/
  let isResizable = isResizableAtFirst
  let grip: { readonly x: number; readonly y: number; readonly edge: string } | undefined
  let latest: MouseEvent | undefined

  host.on('shell:resizable', (isNow) => (isResizable = isNow === true))
  installDragging()
  installKeys(window)
  document.addEventListener('load', installFrameKeys, true)
  installLinks()
  addEventListener('DOMContentLoaded', followTitle)
  if (icon) addEventListener('DOMContentLoaded', showIcon)
  if (tellsChanges) followUser()
  // menus pop up there
  for (const type of ['pointerdown', 'pointerup', 'contextmenu'] as const) {
    addEventListener(type, ({ clientX, clientY }) => host.send('shell:pointer', clientX, clientY), true)
  }
  addEventListener('contextmenu', (event) => event.preventDefault())
  returnFocusOfMenus()
  // the main process answers this question before the browser shows it
  addEventListener('beforeunload', (event) => event.preventDefault())

  /** A right press takes the focus with it. When its menu is closed unused, the focus goes back to where it was. */
  function returnFocusOfMenus(): void {
    let before: HTMLElement | null | undefined
    let taken: Element | null
    const isForWriting = (element: Element | null) =>
      element instanceof HTMLElement && (element.isContentEditable || element.matches('input, textarea'))
    addEventListener(
      'mousedown',
      ({ button }) => {
        if (button !== 2) return
        const { activeElement: active } = document
        const inFrame = active instanceof HTMLIFrameElement ? active.contentDocument?.activeElement : undefined
        before = (inFrame ?? active)?.closest<HTMLElement>('*')
      },
      true,
    )
    addEventListener('contextmenu', () => (taken = document.activeElement), true)
    addEventListener('shell-menu-cancelled', () => {
      if (!before || document.activeElement !== taken || isForWriting(taken)) return
      if (before === document.body) (taken as HTMLElement | null)?.blur()
      else before.focus({ preventScroll: true })
    })
  }

  /** The browser itself tells of a title only with the next navigation. */
  function followTitle(): void {
    const tell = () => host.send('shell:title', document.title)
    tell()
    new MutationObserver(tell).observe(document.head, { childList: true, subtree: true, characterData: true })
  }

  function followUser(): void {
    const SETTLED_MS = 100
    let timer = 0
    let isActive: boolean | undefined
    const tell = (isActiveNow = isActive) => {
      isActive = isActiveNow
      clearTimeout(timer)
      timer = setTimeout(() => host.send('shell:changed', isActive), SETTLED_MS)
    }
    addEventListener('resize', () => tell())
    addEventListener('focus', () => tell(true))
    // one of its frames may have the focus now
    addEventListener('blur', () => tell(document.hasFocus()))
    // a window that comes back from the taskbar is active before its page has the focus
    document.addEventListener('visibilitychange', () => tell(!document.hidden))
  }

  function showIcon(): void {
    document.head.append(Object.assign(document.createElement('link'), { rel: 'icon', href: icon }))
  }

  function installDragging(): void {
    addEventListener(
      'mousedown',
      (event) => {
        // pages make up presses to close their menus: without a place, and never released
        if (event.button !== 0 || !event.isTrusted) return
        const edge = edgeAt(event)
        if (!edge && !isTitleBar(event.target)) return
        grip = { x: event.screenX, y: event.screenY, edge }
        event.preventDefault() // whoever writes goes on
      },
      true,
    )
    addEventListener(
      'mousemove',
      (event) => {
        if (!grip) {
          const edge = edgeAt(event)
          const cursor = edge ? `${edge}-resize` : ''
          if (document.documentElement.style.cursor !== cursor) document.documentElement.style.cursor = cursor
          return
        }
        if (!latest) requestAnimationFrame(reportDrag)
        latest = event
      },
      true,
    )
    addEventListener(
      'mouseup',
      () => {
        if (!grip) return
        reportDrag()
        grip = undefined
        host.send('shell:drag-end')
      },
      true,
    )
    addEventListener(
      'dblclick',
      (event) => {
        if (isTitleBar(event.target)) host.send('shell:toggle-maximize')
      },
      true,
    )
  }

  function reportDrag(): void {
    if (grip && latest) host.send('shell:drag', grip.edge, latest.screenX - grip.x, latest.screenY - grip.y)
    latest = undefined
  }

  function edgeAt({ clientX, clientY }: MouseEvent): string {
    if (!isFrameless || !isResizable) return ''
    const vertical = clientY < EDGE ? 'n' : clientY >= innerHeight - EDGE ? 's' : ''
    const horizontal = clientX < EDGE ? 'w' : clientX >= innerWidth - EDGE ? 'e' : ''
    return vertical + horizontal
  }

  function isTitleBar(target: EventTarget | null): boolean {
    for (let element = target instanceof Element ? target : null; element; element = element.parentElement) {
      const style = getComputedStyle(element)
      const region = style.getPropertyValue('-webkit-app-region') || style.getPropertyValue('app-region')
      if (region === 'drag') return true
      if (region === 'no-drag') return false
    }
    return false
  }

  function installKeys(view: Window): void {
    view.addEventListener('keydown', followKey, true)
    view.addEventListener('mouseup', stayOnPage)
  }

  /** Keys that are pressed in a frame of the page, such as an editor's, never reach the page's own window. */
  function installFrameKeys({ target }: Event): void {
    const view = target instanceof HTMLIFrameElement && target.contentDocument?.defaultView
    if (view) installKeys(view)
  }

  /** The page's own handlers come first and see every key; wherever they stop it, the browser would still act on it. */
  function followKey(event: KeyboardEvent): void {
    const view = event.currentTarget
    const done = new AbortController()
    const atEnd = (passing: Event) => {
      if (passing !== event || (!event.cancelBubble && event.currentTarget !== view)) return
      done.abort()
      onKey(event)
    }
    for (const target of event.composedPath()) target.addEventListener('keydown', atEnd, { signal: done.signal })
    setTimeout(() => done.abort())
  }

  function onKey(event: KeyboardEvent): void {
    const { key, ctrlKey: control, shiftKey: shift, altKey: alt, metaKey: meta } = event
    // a key that the page has kept for itself is no shortcut of the window
    if (!event.cancelBubble) host.send('shell:key', { key, control, shift, alt, meta })
    if (isBrowserShortcut(event)) event.preventDefault()
  }

  /** Two buttons of the mouse would go back and forward. */
  function stayOnPage(event: MouseEvent): void {
    if (event.button > 2) event.preventDefault()
  }

  function isBrowserShortcut(event: KeyboardEvent): boolean {
    const key = event.key.toLowerCase()
    if (BROWSER_KEYS.test(key) || (event.shiftKey && key === 'escape')) return true
    if (event.altKey && /^(arrowleft|arrowright|home)$/.test(key)) return true
    if (!event.ctrlKey && !event.metaKey) return false
    if (BROWSER_CONTROL_KEYS.test(key) || (event.shiftKey && /^([ijc]|delete)$/.test(key))) return true
    // an element of a frame is no instance of this window's classes
    const isEditing = (event.composedPath()[0] as HTMLElement | undefined)?.isContentEditable
    return !isEditing && /^[ue]$/.test(key)
  }

  function installLinks(): void {
    for (const type of ['click', 'auxclick'] as const) listenLast(type, followLink)
    window.open = (url) => {
      host.send('shell:open', new URL(String(url ?? ''), location.href).href)
      return null
    }
    // a file dropped beside every drop target would replace the page
    for (const type of ['dragover', 'drop'] as const) {
      listenLast(type, (event) => {
        if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files')) return
        event.preventDefault()
        event.dataTransfer.dropEffect = 'none'
      })
    }
  }

  /** After all handlers of the page, also those at its window: moves to the end at the beginning of each event. */
  function listenLast<K extends 'click' | 'auxclick' | 'dragover' | 'drop'>(
    type: K,
    listener: (event: WindowEventMap[K]) => void,
  ): void {
    addEventListener(
      type,
      () => {
        removeEventListener(type, listener)
        addEventListener(type, listener)
      },
      true,
    )
  }

  function followLink(event: MouseEvent): void {
    if (event.defaultPrevented || event.button === 2) return
    const link = event.composedPath().find((one) => one instanceof HTMLAnchorElement && one.href)
    if (!(link instanceof HTMLAnchorElement) || link.hasAttribute('download')) return
    if (/^(javascript|blob|data):/.test(link.href)) return
    if (link.href.split('#')[0] === location.href.split('#')[0]) return
    event.preventDefault()
    const isNewWindow = link.target === '_blank' || event.type === 'auxclick' || event.ctrlKey
    host.send(isNewWindow ? 'shell:open' : 'shell:navigate', link.href)
  }
}
