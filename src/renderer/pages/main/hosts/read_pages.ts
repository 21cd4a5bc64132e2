import { fieldsOf } from '../../../../base/is_record.ts'

/** A page of what was written by hand over a text note; without `path` nothing was written there. */
interface ReadPage {
  readonly path?: string
  readonly scale?: number
}

export const READ_PAGE_PX = 774

/** The note's pages in their places: those that it does not name are blank. */
export function readPages(stored: unknown): ReadPage[] {
  const pages = (Array.isArray(stored) ? stored : []).map(fieldsOf)
  const scale = Number(pages.find((page) => page['scale'])?.['scale'])
  const blank: ReadPage = scale ? { scale } : {}
  const entries: ReadPage[] = []
  for (const page of pages) {
    const number = Number.parseInt(String(page['number'] as string), 10)
    while (entries.length < Math.min(number, MOST_PAGES)) entries.push(blank)
    entries.push({
      ...(typeof page['path'] === 'string' && page['path'] && { path: page['path'] }),
      ...(page['scale'] !== undefined && { scale: Number(page['scale']) }),
    })
  }
  return entries
}

/** A damaged number must not fill the window's memory. */
const MOST_PAGES = 1000
