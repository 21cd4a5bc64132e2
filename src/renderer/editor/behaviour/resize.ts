import { zoomOf } from '../menus/places.ts'
import type { Handle, Size } from '../model/resize.ts'
import { HANDLES, resized } from '../model/resize.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'

const MEDIA = 'video,audio,object,embed,.mce-preview-object'
const LABEL_EDGE = 8

interface ImagePlugin {
  getProportional?: () => boolean
}

/** The core's handles around what is selected. */
interface ControlSelection {
  isResizable: (element: HTMLElement) => boolean
  hideResizeRect(): void
}

/** Objects change their size while they are dragged, within their column. */
export function setupResize(editor: NoteEditor, profile: EditorProfile): void {
  editor.on(
    'ObjectSelected',
    (event) => {
      if (!editor.disableModule.tableSelection) return
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    true,
  )
  const state = { isDragging: false }
  editor.on('init', () => {
    // Runs behind every other listener: what nobody refused gets our handles in place of the core's.
    editor.on('ObjectSelected', (event) => {
      if (event.isDefaultPrevented()) return
      // The core reports a moment late; by then the object may have been replaced.
      const reported = event.target as HTMLElement
      const target = reported.isConnected ? reported : (editor.selection.getNode() as HTMLElement)
      event.preventDefault()
      if (state.isDragging || !isResizable(editor, target)) return
      queueMicrotask(() => {
        if (!editor.removed && target.isConnected) drawHandles(editor, target, profile, state)
      })
    })
    // The core takes away the handles that it knows, those at the corners.
    const observer = new MutationObserver(() => {
      if (!editor.dom.get('mceResizeHandlese'))
        for (const name of Object.keys(HANDLES)) editor.dom.remove(`mceResizeHandle${name}`)
    })
    observer.observe(editor.getBody(), { childList: true })
    editor.on('remove', () => observer.disconnect())
    const plugin = editor.plugins['image'] as ImagePlugin | undefined
    if (plugin) plugin.getProportional ??= () => true
    const { controlSelection } = editor.selection as unknown as { controlSelection?: ControlSelection }
    if (controlSelection) controlSelection.isResizable = (element) => isResizable(editor, element)
    // The first letter takes the picture's place, and the core would keep the handles until the word ends.
    editor.on('compositionstart', () => {
      if (editor.selection.getNode().nodeName === 'IMG') controlSelection?.hideResizeRect()
    })
  })
  if (window.deviceType === 'eink') reportLongPress(editor, profile)
}

export function isResizable(editor: NoteEditor, element: HTMLElement): boolean {
  const setting: unknown = editor.options.get('object_resizing')
  if (!setting || element === editor.getBody()) return false
  if (element.getAttribute('data-mce-resize') === 'false') return false
  // pictures of a group share the width of their line
  if (element.closest('picture')) return false
  const judged = element.classList.contains('mce-preview-object') ? element.firstElementChild : element
  return judged?.matches(typeof setting === 'string' ? setting : 'table,img,figure.image,div,video,iframe') ?? false
}

/** The elements that take the new size; the first is measured. */
function resizeTargets(element: HTMLElement): HTMLElement[] {
  if (element.matches('figure.image')) return [element.querySelector('img') ?? element]
  const first = element.firstElementChild as HTMLElement | null
  if (element.classList.contains('mce-preview-object') && first) return [element, first]
  return [cropFrame(element) ?? element]
}

/** A cropped picture is shifted inside a frame of fixed size, which is what the user sees and resizes. */
function cropFrame(element: HTMLElement): HTMLElement | undefined {
  const frame = element.parentElement
  const isCropped = element.tagName === 'IMG' && element.style.transform.includes('translate')
  return isCropped && frame?.style.width && frame.style.height ? frame : undefined
}

function drawHandles(editor: NoteEditor, element: HTMLElement, profile: EditorProfile, state: { isDragging: boolean }) {
  const { dom } = editor
  const body = editor.getBody()
  for (const [name, handle] of Object.entries(HANDLES)) {
    dom.remove(`mceResizeHandle${name}`)
    const mark = dom.add(body, 'div', {
      id: `mceResizeHandle${name}`,
      class: 'mce-resizehandle',
      'data-mce-bogus': 'all',
      unselectable: 'true',
      style: `cursor:${name}-resize; margin:0; padding:0`,
    })
    mark.addEventListener('mousedown', (event) => {
      event.stopImmediatePropagation()
      event.preventDefault()
      startDrag({ editor, element, profile, name, handle, state }, event)
    })
  }
  placeHandles(editor, element)
}

function placeHandles(editor: NoteEditor, element: HTMLElement) {
  const target = resizeTargets(element)[0] ?? element
  const position = editor.dom.getPos(target, editor.getBody())
  const { width, height } = outerSize(editor, target)
  for (const [name, { across, down }] of Object.entries(HANDLES)) {
    const mark = editor.dom.get(`mceResizeHandle${name}`)
    if (!mark) continue
    mark.style.left = `${position.x + width * across - mark.offsetWidth / 2}px`
    mark.style.top = `${position.y + height * down - mark.offsetHeight / 2}px`
  }
}

function outerSize(editor: NoteEditor, element: HTMLElement): Size {
  const { width, height } = element.getBoundingClientRect()
  return { width: width / zoomOf(editor), height: height / zoomOf(editor) }
}

interface DragContext {
  readonly editor: NoteEditor
  readonly element: HTMLElement
  readonly profile: EditorProfile
  readonly name: string
  readonly handle: Handle
  readonly state: { isDragging: boolean }
}

function startDrag(context: DragContext, down: MouseEvent) {
  const { editor, element, profile, name, handle, state } = context
  const { dom } = editor
  const body = editor.getBody()
  const measured = resizeTargets(element)[0] ?? element
  const isTable = element.tagName === 'TABLE'
  const start = isTable ? wholePixels(outerSize(editor, element)) : innerSize(measured)
  const origin = `corner-${name}`
  const limitNow = () => innerSize(measured.parentElement ?? body).width
  let full: Size | undefined = start.width >= limitNow() ? start : undefined
  let size: Size = start
  let hasMoved = false
  const zoom = zoomOf(editor)

  const backdrop = dom.add(body, 'div', { class: 'mce-resize-backdrop', 'data-mce-bogus': 'all' })
  backdrop.style.cssText = `position:fixed; inset:0; cursor:${name}-resize`
  const label = dom.add(body, 'div', { class: 'mce-resize-helper', 'data-mce-bogus': 'all' })
  label.textContent = `${start.width} × ${start.height}`
  const pageCursor = document.body.style.cursor
  document.body.style.cursor = `${name}-resize`
  state.isDragging = true

  const move = (event: MouseEvent) => {
    // The button was let go where nobody could tell us.
    if (!event.buttons) return end()
    const dx = (event.screenX - down.screenX) / zoom
    const dy = (event.screenY - down.screenY) / zoom
    const next = resized({
      handle,
      start,
      dx,
      dy,
      full,
      limit: limitNow(),
      isProportional: isProportional(editor, element, event),
    })
    full = next.full
    size = { width: next.width, height: next.height }
    if (!hasMoved) {
      // the core forgets the new height of a table without a width
      if (isTable && !element.style.width && !element.hasAttribute('width'))
        dom.setStyle(element, 'width', `${start.width}px`)
      editor.dispatch('ObjectResizeStart', { target: element, ...start, origin })
    }
    hasMoved = true
    applySize(editor, element, size)
    placeHandles(editor, element)
    editor.dispatch('ResizeContent')
    label.style.display = 'block'
    label.textContent = `${Math.round(size.width)} × ${Math.round(size.height)}`
    // at the corner that is dragged, which a picture of fixed shape does not leave to the pointer
    const place = dom.getPos(measured, body)
    const box = outerSize(editor, measured)
    const at = { x: place.x + box.width * handle.across, y: place.y + box.height * handle.down }
    const seen = keepInView(body, label, at)
    label.style.left = `${seen.x}px`
    label.style.top = `${seen.y}px`
  }
  const documents = new Set([editor.getDoc(), document])
  const end = () => {
    for (const page of documents) {
      page.removeEventListener('mousemove', move)
      page.removeEventListener('mouseup', end)
    }
    label.remove()
    backdrop.remove()
    document.body.style.cursor = pageCursor
    state.isDragging = false
    if (editor.removed) return
    drawHandles(editor, element, profile, state)
    if (hasMoved) {
      editor.dispatch('ObjectResized', { target: element, ...size, origin })
      if (!cropFrame(element)) dom.setAttrib(element, 'style', dom.getAttrib(element, 'style'))
      if (profile.kind === 'pageText') updateRecord(element, size)
    }
    editor.nodeChanged()
  }
  for (const page of documents) {
    page.addEventListener('mousemove', move)
    page.addEventListener('mouseup', end)
  }
}

function isProportional(editor: NoteEditor, element: HTMLElement, event: MouseEvent): boolean {
  const hasModifier = event.shiftKey || event.ctrlKey || event.altKey || event.metaKey
  const keeps = element.matches(MEDIA) && editor.options.get('resize_img_proportional') !== false
  if (keeps ? !hasModifier : hasModifier) return true
  if (element.tagName === 'TABLE') return false
  return (editor.plugins['image'] as ImagePlugin | undefined)?.getProportional?.() ?? false
}

/** Rounded up, since a narrower table breaks its words. */
const wholePixels = ({ width, height }: Size): Size => ({ width: Math.ceil(width), height: Math.ceil(height) })

function innerSize(element: HTMLElement): Size {
  const style = getComputedStyle(element)
  const px = (value: string) => Number.parseFloat(value) || 0
  return {
    width: element.clientWidth - px(style.paddingLeft) - px(style.paddingRight),
    height: element.clientHeight - px(style.paddingTop) - px(style.paddingBottom),
  }
}

function applySize(editor: NoteEditor, element: HTMLElement, size: Size) {
  const frame = cropFrame(element)
  for (const target of frame ? [frame] : resizeTargets(element)) {
    for (const name of ['width', 'height'] as const) {
      const isStyled = frame || target.style[name] || !editor.schema.isValid(target.tagName.toLowerCase(), name)
      if (isStyled) editor.dom.setStyle(target, name, `${size[name]}px`)
      else editor.dom.setAttrib(target, name, String(size[name]))
    }
  }
}

function keepInView(body: HTMLElement, label: HTMLElement, at: { x: number; y: number }) {
  const zoom = Number(getComputedStyle(body).getPropertyValue('--zoom-scale'))
  const scale = zoom > 0 ? zoom : 1
  const clamp = (value: number, scroll: number, client: number, extent: number) => {
    const smallest = scroll + LABEL_EDGE
    const largest = Math.max(smallest, scroll + client - extent / scale - LABEL_EDGE - 4)
    return Math.min(Math.max(value, smallest), largest)
  }
  return {
    x: clamp(at.x, body.scrollLeft, body.clientWidth, label.offsetWidth),
    y: clamp(at.y, body.scrollTop, body.clientHeight, label.offsetHeight),
  }
}

/** Pictures of page texts carry their size in a record of their own. */
function updateRecord(element: HTMLElement, size: Size) {
  const image = element.tagName === 'IMG' ? element : element.querySelector('img')
  const record = image?.getAttribute('data-data')
  if (!image || !record) return
  try {
    const data: unknown = JSON.parse(decodeURIComponent(record))
    if (typeof data !== 'object' || data === null) return
    const changed = { ...data, width: Math.round(size.width), height: Math.round(size.height) }
    image.setAttribute('data-data', encodeURIComponent(JSON.stringify(changed)))
  } catch {
    // A record that cannot be read belongs to someone else; the picture has its size all the same.
  }
}

function reportLongPress(editor: NoteEditor, profile: EditorProfile) {
  editor.on('longpress', ({ target }) => {
    const image = (target as Element).nodeName === 'IMG' ? (target as Element) : undefined
    window[profile.hookName]?.setSelectImageDom?.(image)
    if (image) window[profile.hostName]?.showDeleteToast?.()
  })
}
