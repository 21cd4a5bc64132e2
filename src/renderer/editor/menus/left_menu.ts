/*
 * Shows a grip beside the top-level block at the pointer's height, to open that block's menu or
 * drag the block elsewhere. Mouse moves over the text pick the block and place the grip; after a
 * press on it, the distance travelled decides between click and drag. `block` and `menu` are
 * shared by the handlers: while a menu is open the grip stays with its block, and closing the menu
 * clears both. Keys, new content, scrolling and resizing hide the grip and close the menu.
 */
import { selectedBlocks } from '../behaviour/selection.ts'
import type { NoteEditor } from '../types.ts'
import type { FloatingMenu } from './floating_menu.ts'
import { openFloatingMenu } from './floating_menu.ts'
import { menuIcon } from './icons.ts'
import { mayEdit, onPage, zoomOf } from './places.ts'
import { menuRegistry } from './ui_registry.ts'

const HANDLE_PX = 24
const DRAG_PX = 5

/** A handle beside the block under the pointer: a click opens its menu, pulling it moves the block. */
export function setupLeftMenu(editor: NoteEditor): void {
  editor.options.register('leftquickmenu', { processor: 'string', default: '' })
  editor.options.register('enable_drag_leftquickmenu', { processor: 'boolean', default: false })
  editor.on('init', () => {
    const handle = document.createElement('button')
    handle.type = 'button'
    handle.className = 'note-handle'
    handle.tabIndex = -1
    handle.ariaLabel = editor.translate('Block setting')
    handle.title = handle.ariaLabel
    handle.hidden = true
    handle.append(menuIcon('grip'))
    editor.getContainer().append(handle)

    let block: HTMLElement | undefined
    let menu: FloatingMenu | undefined
    // Closing the menu runs its `onClose`, which clears `menu` and calls `hide` again; that inner
    // call finds no menu and goes no deeper.
    const hide = () => {
      menu?.close()
      handle.hidden = true
      block = undefined
    }
    const showAt = (found: HTMLElement | undefined) => {
      if (menu) return
      block = found
      handle.hidden = !found
      if (!found) return
      const box = onPage(editor, found.getBoundingClientRect())
      const frame = editor.getContainer().getBoundingClientRect()
      const { lineHeight, paddingTop } = editor.getWin().getComputedStyle(found)
      // The height of the first line, on which the handle is centred: a line of 36 puts it (36 -
      // 24) / 2 = 6 px lower. A line height of `normal` parses to NaN, and then the block's whole
      // height stands in.
      const line = Math.min(Number.parseFloat(lineHeight) * zoomOf(editor) || box.height, box.height)
      const left = editor.getBody().getBoundingClientRect().x + onPage(editor, new DOMRect()).x - frame.x
      // a notebook page's text begins at the frame's edge, so the handle stands outside
      const least = editor.getBody().classList.contains('fusion') ? -HANDLE_PX : 0
      // Lists get 12 px of distance instead of 6.
      handle.style.left = `${Math.max(least, left - HANDLE_PX - (/^[OU]L$/.test(found.tagName) ? 12 : 6))}px`
      handle.style.top = `${box.y - frame.y + Number.parseFloat(paddingTop) + (line - HANDLE_PX) / 2}px`
    }
    const isOff = () =>
      !mayEdit(editor) || editor.disableModule.jmqLeftQuickMenu || !editor.options.get('leftquickmenu')

    editor.on('mousemove', (event) => {
      // With a mouse button held, a selection or drag is under way, and the handle stays as it is.
      if (event.buttons || menu) return
      showAt(isOff() ? undefined : blockAt(editor, event.clientY))
    })
    editor.on('keydown SetContent ResizeWindow', hide)
    editor.getDoc().addEventListener('scroll', hide, { passive: true })
    // The menu lies in the page's body, so the way into it leaves the container; an open menu
    // therefore keeps the handle.
    editor.getContainer().addEventListener('mouseleave', () => menu ?? hide())

    const open = () => {
      if (!block || isOff()) return
      const target = block
      const { leftQuickMenus } = menuRegistry(editor).getAll()
      const source = leftQuickMenus[String(editor.options.get('leftquickmenu')).toLowerCase()]
      if (!source) return
      editor.focus()
      // The commands act on the selection, which stays when it holds something of this block.
      if (!selectedBlocks(editor, editor.getBody()).includes(target)) caretInto(editor, target)
      const { left: x, top, bottom } = handle.getBoundingClientRect()
      menu = openFloatingMenu(
        editor,
        { x, top, bottom },
        (entry) => entry.onAction?.(),
        () => {
          menu = undefined
          hide()
        },
      )
      menu.show(source.fetch(target))
    }
    handle.addEventListener('mousedown', (event) => event.preventDefault())
    handle.addEventListener('pointerdown', (event) => {
      // Kept for the whole press, because `hide` may clear `block` before the pointer is released.
      const dragged = block
      if (!dragged || event.button !== 0) return
      // From here on the pointer's events come to the handle, even over the iframe, which would
      // otherwise take them.
      handle.setPointerCapture(event.pointerId)
      const mayMove = editor.options.get('enable_drag_leftquickmenu') === true && !isOff()
      const stop = new AbortController()
      const { signal } = stop
      let line: HTMLElement | undefined
      let place: { at: HTMLElement; before: boolean } | undefined
      const move = ({ clientX, clientY }: PointerEvent) => {
        // A move of 3 across and 3 down is about 4.2 px and still counts as a click; 3 and 4 make
        // 5 and start the drag. Once the line exists the distance no longer matters, so the
        // pointer may come back to where it began.
        if (!mayMove || (!line && Math.hypot(clientX - event.clientX, clientY - event.clientY) < DRAG_PX)) return
        editor.inDrag = true
        line ??= startLine(editor)
        place = placeAt(editor, clientY - onPage(editor, new DOMRect()).y)
        if (place) putLine(editor, line, place)
      }
      // A released drag moves the block, one broken off by Escape or a cancelled pointer only
      // hides the handle, and a release without a drag opens the menu. Where moving is not allowed
      // `line` is never made, so a release opens the menu however far the pointer went.
      const end = (isDone: boolean) => {
        stop.abort()
        const wasDragged = line !== undefined
        line?.remove()
        editor.inDrag = false
        if (wasDragged && isDone && place) moveBlock(editor, dragged, place.at, place.before)
        if (wasDragged) hide()
        else if (isDone) open()
      }
      handle.addEventListener('pointermove', move, { signal })
      handle.addEventListener('pointerup', () => end(true), { signal })
      handle.addEventListener('pointercancel', () => end(false), { signal })
      window.addEventListener('keydown', ({ key }) => key === 'Escape' && end(false), { signal, capture: true })
    })
    editor.addCommand('hide-jmq-leftquick-menu', hide)
    editor.on('remove', () => handle.remove())
  })
}

/** Moves a line or paragraph before or behind another one, as one undo step. */
function moveBlock(editor: NoteEditor, block: Element, target: Element, isBefore: boolean): void {
  const neighbour = isBefore ? target.previousElementSibling : target.nextElementSibling
  // A block that is already in place stays untouched and leaves no undo step: in A, B, C, dropping
  // B before C finds B itself as the neighbour. Either element may also have left the document
  // during the drag.
  if (block === target || block === neighbour || !block.isConnected || !target.isConnected) return
  editor.undoManager.transact(() => {
    if (isBefore) target.before(block)
    else target.after(block)
    editor.execCommand('UpdateListStore')
    caretInto(editor, block)
  })
  // Changes made by script send no input event of their own; listeners such as the outline learn
  // of the move from this one.
  editor.dispatch('input', new InputEvent('input', { inputType: 'insertFromDrop' }))
}

function caretInto(editor: NoteEditor, block: Element) {
  const range = editor.dom.createRng()
  // In a list the caret goes to the end of the first item without `data-lw`, elsewhere to the end
  // of the block.
  const inner = block.querySelector('li:not([data-lw])') ?? block
  range.selectNodeContents(inner)
  range.collapse(false)
  editor.selection.setRng(range)
  editor.nodeChanged()
}

function blocksOf(editor: NoteEditor): HTMLElement[] {
  // TinyMCE marks its own helper elements with `data-mce-bogus`; they are not part of the note.
  return [...editor.getBody().children].filter((child) => !child.hasAttribute('data-mce-bogus')) as HTMLElement[]
}

/** The blocks stand in order, so the one at a height is found in a few looks. */
function blockAt(editor: NoteEditor, y: number): HTMLElement | undefined {
  const blocks = blocksOf(editor)
  let low = 0
  let high = blocks.length - 1
  while (low < high) {
    const middle = (low + high) >> 1
    // Looks for the first block whose bottom is not above `y`. With bottoms at 40, 80 and 120 and
    // a `y` of 90, the middle one ends too early, so `low` becomes 2 and the third is taken.
    if ((blocks[middle]?.getBoundingClientRect().bottom ?? 0) < y) low = middle + 1
    else high = middle
  }
  const found = blocks[low]
  const box = found?.getBoundingClientRect()
  // The search also ends on a block when `y` lies in a gap or below the last one, so the hit is
  // checked here. The 8 px above a block still belong to it.
  return box && box.height > 0 && y >= box.top - 8 && y <= box.bottom ? found : undefined
}

function placeAt(editor: NoteEditor, y: number): { at: HTMLElement; before: boolean } | undefined {
  const blocks = blocksOf(editor)
  // Unlike `blockAt`, this gives a place for every height as long as there is a block: below the
  // last one it is that block, with `before` false.
  const at = blocks.find((one) => one.getBoundingClientRect().bottom >= y) ?? blocks.at(-1)
  if (!at) return undefined
  const { top, height } = at.getBoundingClientRect()
  return { at, before: y < top + height / 2 }
}

function startLine(editor: NoteEditor): HTMLElement {
  const line = document.createElement('div')
  line.className = 'note-drop-line'
  editor.getContainer().append(line)
  return line
}

function putLine(editor: NoteEditor, line: HTMLElement, { at, before }: { at: HTMLElement; before: boolean }) {
  const box = onPage(editor, at.getBoundingClientRect())
  const body = onPage(editor, editor.getBody().getBoundingClientRect())
  const frame = editor.getContainer().getBoundingClientRect()
  line.style.left = `${body.x - frame.x}px`
  line.style.width = `${body.width}px`
  line.style.top = `${(before ? box.top : box.bottom) - frame.y}px`
}
