import type { WindowRect } from '../../../../base/event/tables/editor_events.ts'

interface LayoutWidths {
  readonly widthData: number
  readonly noteListWidth: number
  readonly isSidebarShown: boolean
  /** The list stands beside the note, not in its place. */
  readonly isListLayout: boolean
  readonly isListColumnShown: boolean
}

const CALENDAR_LIST_PX = 280

/** Where the editor begins, so that it covers just what the view leaves free. */
export function editorLeft(widths: LayoutWidths, path: string, isDoubleView: boolean): string {
  const { sidebar, list } = shownWidths(widths)
  if (isDoubleView) return `calc((100% + ${sidebar}px) / 2)`
  if (path.includes('/calendar')) return `${sidebar + CALENDAR_LIST_PX}px`
  const separator = !sidebar && list ? 1 : 0
  return `${sidebar + list + separator}px`
}

export function mindMapLeft(widths: LayoutWidths): string {
  const { sidebar, list } = shownWidths(widths)
  return `${sidebar + list}px`
}

const shownWidths = (widths: LayoutWidths) => ({
  sidebar: widths.isSidebarShown ? widths.widthData : 0,
  list: widths.isListLayout && widths.isListColumnShown ? widths.noteListWidth : 0,
})

/** The rectangle in which another view borrows the editor; nothing for one without a size. */
export const workspaceRect = ({ left, top, width, height }: WindowRect): WindowRect | undefined =>
  width > 0 && height > 0 ? { left: Math.max(0, left), top: Math.max(0, top), width, height } : undefined
