/** What an unpacked EPUB says about itself. Paths are those of its files within the book. */
import type { BookFiles } from '../types.ts'
import { decodeXml, parseHtml, parseXml } from './book_markup.ts'

interface CatalogueEntry {
  readonly title: string
  /** Path and fragment. */
  readonly href: string
  readonly level: number
}

interface EpubPackage {
  /** The chapter documents in reading order. */
  readonly documents: readonly string[]
  readonly catalogue: readonly CatalogueEntry[]
  readonly cover: string
}

interface Item {
  readonly path: string
  readonly type: string
  readonly properties: string
}

export async function readPackage(files: BookFiles): Promise<EpubPackage> {
  const container = parseXml(decodeXml(await files.read('META-INF/container.xml')))
  const packagePath = resolvePath('', elements(container, 'rootfile')[0]?.getAttribute('full-path') ?? '')
  if (!packagePath) throw new Error('the book names no package file')
  const packageFile = parseXml(decodeXml(await files.read(packagePath)))

  const items = new Map<string, Item>()
  for (const item of elements(packageFile, 'item')) {
    const path = resolvePath(packagePath, item.getAttribute('href') ?? '')
    const [type = '', properties = ''] = ['media-type', 'properties'].map((name) => item.getAttribute(name) ?? '')
    if (path) items.set(item.getAttribute('id') ?? '', { path, type, properties })
  }
  const spine = elements(packageFile, 'spine')[0]
  const documents = elements(packageFile, 'itemref')
    .map((one) => items.get(one.getAttribute('idref') ?? '')?.path)
    .filter((path) => path !== undefined)
  return {
    documents: [...new Set(documents)],
    catalogue: await readCatalogue(files, items, spine?.getAttribute('toc') ?? ''),
    cover: coverOf(packageFile, items),
  }
}

const elements = (parent: Document | Element, name: string): Element[] => [...parent.getElementsByTagNameNS('*', name)]

function coverOf(packageFile: Document, items: ReadonlyMap<string, Item>): string {
  const named = elements(packageFile, 'meta').find((one) => one.getAttribute('name') === 'cover')
  const byName = items.get(named?.getAttribute('content') ?? '')
  const all = [...items.values()]
  const cover =
    all.find(({ properties }) => /(?:^|\s)cover-image(?:\s|$)/.test(properties)) ??
    (byName?.type.startsWith('image/') ? byName : undefined)
  return cover?.path ?? ''
}

/** EPUB 3 has a document of links, EPUB 2 a table of its own; many books have both. */
async function readCatalogue(
  files: BookFiles,
  items: ReadonlyMap<string, Item>,
  tableId: string,
): Promise<CatalogueEntry[]> {
  const all = [...items.values()]
  const navigation = all.find(({ properties }) => /(?:^|\s)nav(?:\s|$)/.test(properties))
  const table = items.get(tableId) ?? all.find(({ type }) => type === 'application/x-dtbncx+xml')
  for (const [item, read] of [
    [navigation, readNavigation],
    [table, readTable],
  ] as const) {
    if (!item) continue
    try {
      const entries = read(item.path, decodeXml(await files.read(item.path)))
      if (entries.length) return entries
    } catch (error) {
      console.warn('[reader] a table of contents cannot be read', item.path, error)
    }
  }
  return []
}

function readNavigation(path: string, text: string): CatalogueEntry[] {
  const lists = [...parseHtml(text).querySelectorAll('nav')]
  const nav = lists.find((one) => one.getAttribute('epub:type') === 'toc') ?? lists[0]
  return [...(nav?.querySelectorAll('a[href]') ?? [])].flatMap((link) => {
    let level = -1
    for (let list = link.closest('ol'); list && nav?.contains(list); list = list.parentElement?.closest('ol') ?? null)
      level++
    return entryOf(path, link.textContent, link.getAttribute('href'), level)
  })
}

function readTable(path: string, text: string): CatalogueEntry[] {
  return elements(parseXml(text), 'navPoint').flatMap((point) => {
    let level = 0
    for (let up = point.parentElement; up?.localName === 'navPoint'; up = up.parentElement) level++
    const [label, content] = ['navLabel', 'content'].map((name) =>
      [...point.children].find((one) => one.localName === name),
    )
    return entryOf(path, label?.textContent, content?.getAttribute('src'), level)
  })
}

function entryOf(path: string, title: string | null | undefined, href: string | null | undefined, level: number) {
  const target = href && resolveHref(path, href)
  const name = title?.replaceAll(/\s+/g, ' ').trim()
  return target && name ? [{ title: name, href: target, level: Math.max(0, level) }] : []
}

/** A link's path within the book and its fragment, see `pathIn`; undefined when it leads out of the book. */
export function resolveHref(from: string, href: string): string | undefined {
  const url = URL.parse(href.trim(), `${BOOK}/${from.split('/').map(encodeURIComponent).join('/')}`)
  if (!url || url.protocol !== 'book:' || url.host !== 'b') return undefined
  return hrefOf(decoded(url.pathname.slice(1))) + url.hash
}

/** Names of files may hold the sign that begins a fragment. */
export const hrefOf = (path: string): string => path.replaceAll('%23', '%2523').replaceAll('#', '%23')

/** The file of a link that `resolveHref` gave. */
export const pathIn = (href: string): string =>
  href.replace(/#.*/s, '').replaceAll(/%(25)?23/g, (_all, isEscaped) => (isEscaped ? '%23' : '#'))

/** The same without its fragment; the empty text when it leads out of the book. */
export const resolvePath = (from: string, href: string): string => pathIn(resolveHref(from, href) ?? '')

/** Addresses are resolved below this one, above which no ".." leads. */
const BOOK = 'book://b'

function decoded(path: string): string {
  try {
    const text = decodeURIComponent(path)
    // an escaped separator would be read as one by the file system
    return text.split('/').length === path.split('/').length && !text.includes('\0') ? text : path
  } catch {
    return path // a stray per cent sign
  }
}
