interface LayoutWidths {
  readonly widthData: number
  readonly noteListWidth: number
  readonly isSidebarShown: boolean
  /** The list stands beside the note, not in its place. */
  readonly isListLayout: boolean
  readonly isListColumnShown: boolean
}

export interface Rect {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

const CALENDAR_LIST_PX = 280

/** Where the editor begins, so that it covers just what the view leaves free. */
export function editorLeft(widths: LayoutWidths, path: string, isDoubleView: boolean): string {
  const { widthData, noteListWidth, isSidebarShown, isListLayout, isListColumnShown } = widths
  const sidebar = isSidebarShown ? widthData : 0
  if (isDoubleView) return `calc((100% + ${sidebar}px) / 2)`
  if (path.includes('/calendar')) return `${sidebar + CALENDAR_LIST_PX}px`
  const list = isListLayout && isListColumnShown ? noteListWidth : 0
  const separator = !isSidebarShown && list ? 1 : 0
  return `${sidebar + list + separator}px`
}

export function mindMapLeft({ widthData, noteListWidth, isSidebarShown, isListLayout }: LayoutWidths): string {
  const list = isListLayout ? (isSidebarShown ? noteListWidth : noteListWidth - widthData) : 0
  return `${widthData + list}px`
}

/** The rectangle in which another view borrows the editor; nothing for one without a size. */
export function workspaceRect(request: unknown): Rect | undefined {
  const { source, rect } = (request ?? {}) as { source?: unknown; rect?: Partial<Rect> }
  if (source !== WORKSPACE || !rect) return undefined
  const [left = 0, top = 0, width = 0, height = 0] = [rect.left, rect.top, rect.width, rect.height].map((value) =>
    Math.max(0, Number(value) || 0),
  )
  return width > 0 && height > 0 ? { left, top, width, height } : undefined
}

/** The assistant's note workspace, which borrows the editor inside its own pane. */
export const WORKSPACE = 'mentra-note-workspace'
