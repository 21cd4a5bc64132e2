import type { ContextMenuMember, MenuItem } from '../base/bridge_types.ts'
import type { ShownMenuItem } from '../base/context_menu.ts'
import type { MainProcess } from './main_process.ts'

/** The names of the standard editing roles, for items without a label of their own. */
const ROLE_LABELS: Readonly<Record<string, string>> = {
  undo: '撤销',
  redo: '还原',
  cut: '剪切',
  copy: '复制',
  paste: '粘贴',
  pasteAndMatchStyle: '粘贴并匹配格式',
  delete: '删除',
  selectAll: '全选',
}

const STYLE = `
  :host { all: initial; position: fixed; inset: 0; z-index: 2147483647; color-scheme: inherit; }
  .menu {
    position: fixed; min-width: 148px; max-width: 320px; max-height: calc(100vh - 8px); overflow: auto;
    box-sizing: border-box; padding: 4px; border-radius: 6px; outline: none; user-select: none;
    background: var(--float, light-dark(#fff, #2b323a)); color: var(--ink-1, light-dark(#1f232a, #e7ecf5));
    box-shadow: var(--shadow, 0 4px 16px #0003); font: var(--font-body, 14px/22px sans-serif);
  }
  .item { display: flex; align-items: center; gap: 8px; height: 30px; padding: 0 10px; border-radius: 3px; }
  .item[data-active] { background: var(--hover, #8882); }
  .item[aria-disabled='true'] { color: var(--ink-4, #969aa1); }
  .label { flex: 1; overflow: hidden; white-space: nowrap; text-overflow: ellipsis; }
  .mark { width: 12px; text-align: center; }
  hr { margin: 4px 8px; border: 0; border-top: 1px solid var(--line, #8884); }
`

interface OpenMenu {
  readonly items: readonly MenuItem[]
  readonly element: HTMLElement
  readonly rows: readonly HTMLElement[]
  active: number
}

/**
 * Context menus, drawn in the page because the browser offers no native ones, out of reach of the page's styles and
 * scripts. The main process is told what is shown, so that the automation bridge can read it and choose.
 */
export function contextMenuMember(main: MainProcess): ContextMenuMember {
  const pointer = { x: 0, y: 0 }
  let close: (() => void) | undefined
  let shown: readonly MenuItem[] = []

  const follow = ({ clientX: x, clientY: y }: MouseEvent) => Object.assign(pointer, { x, y })
  for (const event of ['pointerdown', 'contextmenu'] as const) addEventListener(event, follow, true)

  main.on('bridge:context-menu-choose', ({ path }) => {
    const list = path.slice(0, -1).reduce((items, index) => items[index]?.submenu ?? [], shown)
    const item = list[path.at(-1) ?? -1]
    if (item && isChoosable(item)) choose(item)
  })

  function choose(item: MenuItem): void {
    close?.()
    if (item.role) void runRole(item.role)
    item.click?.()
  }

  return {
    contextMenu(template, options = {}) {
      close?.()
      if (!template.length) return
      shown = template
      const place = { x: options.x ?? pointer.x, y: options.y ?? pointer.y }
      const remove = draw(template, place, choose, () => close?.())
      close = () => {
        close = undefined
        remove()
        main.send('bridge:context-menu', null)
      }
      main.send('bridge:context-menu', template.map(describe))
    },
  }
}

const isVisible = (item: MenuItem): boolean => item.visible !== false
const isChoosable = (item: MenuItem): boolean =>
  isVisible(item) && item.enabled !== false && item.type !== 'separator' && !item.submenu
const labelOf = (item: MenuItem): string => item.label ?? ROLE_LABELS[item.role ?? ''] ?? ''

const describe = (item: MenuItem): ShownMenuItem => ({
  label: labelOf(item),
  type: item.type ?? (item.submenu ? 'submenu' : 'normal'),
  role: item.role ?? '',
  enabled: item.enabled !== false,
  visible: isVisible(item),
  checked: item.checked === true,
  submenu: (item.submenu ?? []).map(describe),
})

/** Shows the menu and returns what takes it away, with the focus back where it was. */
function draw(
  template: readonly MenuItem[],
  place: { x: number; y: number },
  choose: (item: MenuItem) => void,
  close: () => void,
): () => void {
  const host = document.createElement('div')
  const root = host.attachShadow({ mode: 'closed' })
  const style = document.createElement('style')
  style.textContent = STYLE
  root.append(style)
  const focused = document.activeElement
  const open: OpenMenu[] = []

  function show(items: readonly MenuItem[], x: number, y: number, otherSide = x): void {
    const visible = items.filter(isVisible)
    const element = document.createElement('div')
    element.className = 'menu'
    element.role = 'menu'
    element.tabIndex = -1
    const rows = visible.map(row)
    element.append(...rows)
    root.append(element)
    const menu: OpenMenu = { items: visible, element, rows, active: -1 }
    open.push(menu)
    rows.forEach((one, index) => {
      one.addEventListener('pointermove', () => activate(menu, index, true))
      one.addEventListener('click', () => enter(menu, index))
    })
    const { width, height } = element.getBoundingClientRect()
    element.style.left = `${x + width <= innerWidth ? x : Math.max(0, otherSide - width)}px`
    element.style.top = `${Math.max(0, Math.min(y, innerHeight - height - 4))}px`
    element.focus({ preventScroll: true })
  }

  /** The marked row; a submenu of another row closes, and with `opensSubmenu` the row's own one opens. */
  function activate(menu: OpenMenu, index: number, opensSubmenu: boolean): void {
    if (menu.active === index) return
    const level = open.indexOf(menu)
    for (const inner of open.splice(level + 1)) inner.element.remove()
    menu.rows[menu.active]?.removeAttribute('data-active')
    menu.active = index
    menu.rows[index]?.setAttribute('data-active', '')
    if (opensSubmenu) openSubmenu(menu)
  }

  function openSubmenu(menu: OpenMenu): void {
    const item = menu.items[menu.active]
    const row = menu.rows[menu.active]
    if (!item?.submenu || item.enabled === false || !row || open.at(-1) !== menu) return
    const { left, right, top } = row.getBoundingClientRect()
    show(item.submenu, right, top - 4, left)
  }

  function enter(menu: OpenMenu, index: number): void {
    const item = menu.items[index]
    if (item && isChoosable(item)) choose(item)
    else openSubmenu(menu)
  }

  function onKey(event: KeyboardEvent): void {
    const menu = open.at(-1)
    if (!menu) return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (event.key === 'Escape' || event.key === 'Tab') close()
    else if (event.key === 'ArrowDown') activate(menu, next(menu, 1), false)
    else if (event.key === 'ArrowUp') activate(menu, next(menu, -1), false)
    else if (event.key === 'ArrowRight') {
      openSubmenu(menu)
      const inner = open.at(-1)
      if (inner && inner !== menu) activate(inner, next(inner, 1), false)
    } else if (event.key === 'ArrowLeft' && open.length > 1) {
      open.pop()?.element.remove()
      open.at(-1)?.element.focus()
    } else if (event.key === 'Enter' || event.key === ' ') enter(menu, menu.active)
  }

  const onPointer = (event: PointerEvent) => {
    if (event.composedPath()[0] === host) close()
  }
  addEventListener('keydown', onKey, true)
  addEventListener('blur', close)
  addEventListener('resize', close)
  host.addEventListener('pointerdown', onPointer)
  host.addEventListener('contextmenu', (event) => event.preventDefault())
  document.documentElement.append(host)
  show(template, place.x, place.y)

  return () => {
    removeEventListener('keydown', onKey, true)
    removeEventListener('blur', close)
    removeEventListener('resize', close)
    host.remove()
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  }
}

function next(menu: OpenMenu, step: 1 | -1): number {
  const count = menu.items.length
  for (let tried = 1; tried <= count; tried++) {
    const start = menu.active < 0 && step < 0 ? 0 : menu.active
    const index = (((start + step * tried) % count) + count) % count
    const item = menu.items[index]
    if (item && item.type !== 'separator' && item.enabled !== false) return index
  }
  return -1
}

function row(item: MenuItem): HTMLElement {
  if (item.type === 'separator') return document.createElement('hr')
  const element = document.createElement('div')
  element.className = 'item'
  element.role = 'menuitem'
  element.ariaDisabled = String(item.enabled === false)
  const label = document.createElement('span')
  label.className = 'label'
  label.textContent = labelOf(item)
  const mark = document.createElement('span')
  mark.className = 'mark'
  mark.textContent = item.submenu ? '›' : item.checked ? '✓' : ''
  element.append(label, mark)
  return element
}

/** The editing roles work on whatever had the focus before the menu. */
async function runRole(role: string): Promise<void> {
  if (role === 'paste' || role === 'pasteAndMatchStyle') {
    document.execCommand('insertText', false, await navigator.clipboard.readText())
  } else if (role in ROLE_LABELS) document.execCommand(role)
}
