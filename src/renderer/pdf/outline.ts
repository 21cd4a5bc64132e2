import type { PDFDocumentProxy } from 'pdfjs-dist'
import { isRecord } from '../../base/is_record.ts'

export interface OutlineEntry {
  readonly title: string
  readonly level: number
  /** As the document names the place, for the link service. */
  readonly dest: string | readonly unknown[] | null
  /** 0 when the entry leads to no page. */
  readonly page: number
  /** How far above the page's lower edge, in the document's units; the upper edge when it is not said. */
  readonly top: number
}

type Node = Awaited<ReturnType<PDFDocumentProxy['getOutline']>>[number]

/** The catalogue as a flat list, in reading order. */
export async function readOutline(pdf: PDFDocumentProxy): Promise<OutlineEntry[]> {
  const flat: { node: Node; level: number }[] = []
  const add = (nodes: readonly Node[], level: number) => {
    for (const node of nodes) {
      flat.push({ node, level })
      add(node.items as Node[], level + 1)
    }
  }
  add((await pdf.getOutline()) ?? [], 0)
  return Promise.all(
    flat.map(async ({ node: { title, dest }, level }) => ({ title, level, dest, ...(await placeOf(pdf, dest)) })),
  )
}

async function placeOf(pdf: PDFDocumentProxy, dest: Node['dest']): Promise<{ page: number; top: number }> {
  try {
    const [target, kind, ...place]: unknown[] = (typeof dest === 'string' ? await pdf.getDestination(dest) : dest) ?? []
    const index = isRecord(target) ? await pdf.getPageIndex(target as { num: number; gen: number }) : target
    const top = isRecord(kind) && place[kind['name'] === 'XYZ' ? 1 : 0]
    return { page: typeof index === 'number' ? index + 1 : 0, top: typeof top === 'number' ? top : Infinity }
  } catch {
    return { page: 0, top: 0 } // the entry stays, and leads nowhere
  }
}

/** A heading this little below the upper edge of the window has been reached. */
const REACHED = 20
/** Above the first heading of a page there is its margin. */
const MARGIN = 120

/**
 * The entry whose part of the book stands at the upper edge of the window; -1 before the first one. It is the furthest one
 * that has been reached, since in some books an entry leads back to an earlier page.
 */
export function currentEntry(entries: readonly OutlineEntry[], page: number, top: number): number {
  let current = -1
  for (const [index, entry] of entries.entries()) {
    const isFirst = entries[index - 1]?.page !== page
    const isReached = entry.page === page && entry.top >= top - (isFirst ? MARGIN : REACHED)
    if ((isReached || (entry.page > 0 && entry.page < page)) && entry.page >= (entries[current]?.page ?? 0))
      current = index
  }
  return current
}

export interface PageBookmark {
  readonly title: string
  readonly page: number
}

/** The notebook's bookmarks. What names no page is left out. */
export function readBookmarks(list: readonly unknown[]): PageBookmark[] {
  return list
    .filter(isRecord)
    .map(({ readPage, marker }) => ({ page: Number(readPage), title: typeof marker === 'string' ? marker.trim() : '' }))
    .filter(({ page }) => page > 0)
    .toSorted((a, b) => a.page - b.page)
}
