import { onScopeDispose, type Ref, ref } from 'vue'

interface SidebarResizeOptions {
  readonly initialWidth?: number
  readonly minWidth?: number
  readonly maxWidth?: number
  /** The entry of page storage that keeps the width. */
  readonly storageKey?: string
  readonly onResizeStart?: (width: number) => void
  readonly onResize?: (width: number) => void
  readonly onResizeEnd?: (width: number) => void
}

interface SidebarResize {
  readonly sidebarWidth: Ref<number>
  readonly isResizing: Ref<boolean>
  readonly handleMouseDown: (event: MouseEvent) => void
  /** The arrow keys move the edge as a short drag does. */
  readonly handleKeyDown: (event: KeyboardEvent) => void
}

const KEY_STEP_PX = 16

/** The width of a panel that the user drags: one new width a display frame, kept when the drag ends. */
export function useSidebarResize({
  initialWidth = 280,
  minWidth = 200,
  maxWidth = 600,
  storageKey = 'sidebar-width',
  onResizeStart,
  onResize,
  onResizeEnd,
}: SidebarResizeOptions = {}): SidebarResize {
  const sidebarWidth = ref(storedWidth(storageKey) ?? initialWidth)
  const isResizing = ref(false)
  let startX = 0
  let lastX = 0
  let startWidth = 0
  let frame = 0
  let overlay: HTMLElement | undefined

  function handleMouseDown(event: MouseEvent): void {
    event.preventDefault()
    leavePage()
    isResizing.value = true
    startX = lastX = event.clientX
    startWidth = sidebarWidth.value
    overlay = coverPage()
    onResizeStart?.(startWidth)
    document.addEventListener('mousemove', follow)
    document.addEventListener('mouseup', finish)
  }

  function follow(event: MouseEvent): void {
    lastX = event.clientX
    frame ||= requestAnimationFrame(measure)
  }

  function measure(): void {
    frame = 0
    moveTo(startWidth + lastX - startX)
  }

  function moveTo(wanted: number): void {
    const width = Math.min(maxWidth, Math.max(minWidth, wanted))
    if (width === sidebarWidth.value) return
    sidebarWidth.value = width
    onResize?.(width)
  }

  function finish(): void {
    isResizing.value = false
    if (frame) measure()
    leavePage()
    keep()
  }

  function handleKeyDown(event: KeyboardEvent): void {
    const direction = { ArrowLeft: -1, ArrowRight: 1 }[event.key]
    if (!direction) return
    event.preventDefault()
    onResizeStart?.(sidebarWidth.value)
    moveTo(sidebarWidth.value + direction * KEY_STEP_PX)
    keep()
  }

  function keep(): void {
    localStorage.setItem(storageKey, String(sidebarWidth.value))
    onResizeEnd?.(sidebarWidth.value)
  }

  function leavePage(): void {
    cancelAnimationFrame(frame)
    frame = 0
    document.removeEventListener('mousemove', follow)
    document.removeEventListener('mouseup', finish)
    if (!overlay) return
    overlay.remove()
    overlay = undefined
    document.body.style.cursor = ''
    document.body.style.userSelect = ''
  }

  onScopeDispose(leavePage)
  return { sidebarWidth, isResizing, handleMouseDown, handleKeyDown }
}

/** Covers the page during a drag, since frames would take the pointer's events. */
function coverPage(): HTMLElement {
  const overlay = document.createElement('div')
  overlay.style.cssText = 'position:fixed;inset:0;z-index:var(--layer-drag);cursor:col-resize;user-select:none'
  document.body.append(overlay)
  document.body.style.cursor = 'col-resize'
  document.body.style.userSelect = 'none'
  return overlay
}

function storedWidth(key: string): number | undefined {
  const width = Number(localStorage.getItem(key) || Number.NaN)
  return Number.isFinite(width) ? width : undefined
}
