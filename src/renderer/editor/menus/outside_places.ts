/*
 * Lets an editor use elements of the host's page, found by selectors from its options, for its
 * sidebars, its status bar and its scrolling. On `init` each selector that finds an element
 * switches on its own part, whatever the others do. What these parts add to the page or listen to
 * there is taken back when the editor is removed.
 */
import type { NoteEditor } from '../types.ts'

const SELECTORS = ['siderbar_selector', 'statusbar_selector', 'scroll_ele_selector'] as const

/** Where the host wants the side column, and the search bar with it; nothing when they belong in the editor's box. */
export const sidePlace = (editor: NoteEditor): Element | undefined => placeOf(editor, 'siderbar_selector')

/** An editor that lies on a scrolling page keeps its side column and status bar outside, where they stay in view. */
export function setupOutsidePlaces(editor: NoteEditor): void {
  for (const name of SELECTORS) editor.options.register(name, { processor: 'string', default: '' })
  editor.on('init', () => {
    const [side, status, scroller] = SELECTORS.map((name) => placeOf(editor, name))
    if (side) showSidebarsIn(editor, side)
    if (status) moveStatusBar(editor, status)
    if (scroller) followScroller(editor, scroller)
  })
}

function placeOf(editor: NoteEditor, option: (typeof SELECTORS)[number]): Element | undefined {
  const selector: string = editor.options.get(option)
  // An option that is not set and a selector without a match both give undefined, and that part is
  // then left as it is.
  return (selector && document.querySelector(selector)) || undefined
}

function showSidebarsIn(editor: NoteEditor, place: Element): void {
  let open: { readonly name: string; readonly close: () => void } | undefined
  editor.addQueryValueHandler('ToggleSidebar', () => open?.name ?? '')
  editor.addCommand('ToggleSidebar', (_ui, name: string) => {
    const closed = open
    // The open sidebar is closed before the wanted one is looked up. Asking for the one that was
    // open therefore just closes it, and so does an unknown name.
    open = undefined
    closed?.close()
    const sidebar = editor.ui.registry.getAll().sidebars[name]
    if (!sidebar || closed?.name === name) return
    const column = place.appendChild(document.createElement('aside'))
    column.className = 'note-side-column'
    const api = { element: () => column }
    const undo = sidebar.onSetup?.(api)
    sidebar.onShow?.(api)
    // `onHide` and the function that `onSetup` returned still find the column in the page; it is
    // removed last.
    const close = () => {
      sidebar.onHide?.(api)
      undo?.(api)
      column.remove()
    }
    open = { name, close }
  })
  editor.on('remove', () => open?.close())
}

function moveStatusBar(editor: NoteEditor, place: Element): void {
  const holder = place.appendChild(document.createElement('div'))
  // TinyMCE's skin styles its parts beneath `tox`, so the bar needs this class around it outside
  // the container.
  holder.className = 'tox'
  holder.append(...editor.getContainer().querySelectorAll('.tox-statusbar'))
  editor.on('remove', () => holder.remove())
}

function followScroller(editor: NoteEditor, scroller: Element): void {
  const onScroll = () => void editor.dispatch('ScrollWindow')
  scroller.addEventListener('scroll', onScroll, { passive: true })
  editor.on('remove', () => scroller.removeEventListener('scroll', onScroll))
  editor.on('ScrollIntoView', (event) => {
    event.preventDefault()
    // The browser's own method also moves scrolling ancestors outside the iframe; `nearest` leaves
    // an element that is already in view where it is.
    event.elm.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  })
}
