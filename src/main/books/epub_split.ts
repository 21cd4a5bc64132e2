/**
 * An EPUB made of a Kindle book has few files, each with a large part of the text. Cut at its page breaks, it opens
 * faster. All that points into the old files is changed.
 */
import { existsSync } from 'node:fs'
import { readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { DomUtils, parseDocument } from 'htmlparser2'

type Document = ReturnType<typeof parseDocument>
type Node = Document['children'][number]
type Element = Extract<Node, { attribs: unknown }>

/** Entities stay as they are written. */
const AS_HTML = { recognizeSelfClosing: true, decodeEntities: false }
const AS_XML = { xmlMode: true, decodeEntities: false }
const PAGE_BREAK = 'mbp:pagebreak'

interface Split {
  /** The page files of each file that was cut, in reading order. */
  readonly pages: Map<string, readonly string[]>
  /** By the id of an element, the new file in which it stands. */
  readonly pageOfId: Map<string, string>
}

export async function epub_split(folder: string): Promise<void> {
  const root = join(folder, 'OEBPS')
  if (!existsSync(join(root, 'part00000.html'))) return
  const split: Split = { pages: new Map(), pageOfId: new Map() }
  for (const name of await htmlFiles(root)) await cutFile(root, name, split)
  for (const name of await htmlFiles(root)) await rewrite(join(root, name), AS_HTML, 'a', 'href', split)
  const others = (await readdir(root)).filter((name) => !name.endsWith('.html'))
  const [contents, packageFile] = ['ncx', 'opf'].map((end) => others.findLast((name) => name.endsWith(end)))
  if (contents) await rewrite(join(root, contents), AS_XML, 'content', 'src', split)
  if (packageFile) await rewritePackage(join(root, packageFile), split)
}

const htmlFiles = async (root: string): Promise<string[]> =>
  (await readdir(root)).filter((name) => name.endsWith('.html')).toSorted()

async function cutFile(root: string, name: string, { pages, pageOfId }: Split): Promise<void> {
  const document = parseDocument(await readFile(join(root, name), 'utf8'), AS_HTML)
  const [head] = DomUtils.getElementsByTagName('head', document)
  const [body] = DomUtils.getElementsByTagName('body', document)
  const [...parts] = cutAtBreaks(body?.children ?? document.children)
  if (parts.length < 2) return
  // what follows the last break belongs to the last page
  const rest = parts.pop() ?? ''
  const texts = parts.map((part, i) => (i === parts.length - 1 ? part + rest : part))
  const stem = name.slice(0, -'.html'.length)
  const files = texts.map((_text, i) => `${stem}_page_${i + 1}.html`)
  const frame = `<html>${head ? DomUtils.getInnerHTML(head, AS_HTML) : ''}<body>`
  for (const [i, text] of texts.entries()) {
    const file = files[i] ?? ''
    await writeFile(join(root, file), `${frame}${text}</body></html>`)
    for (const [, , id = ''] of text.matchAll(/<[^<>]*\sid\s*=\s*(["'])(.*?)\1/g))
      if (!pageOfId.has(id)) pageOfId.set(id, file)
  }
  await rm(join(root, name))
  pages.set(name, files)
}

/** The markup between the breaks. An element that spans a break goes on behind it. */
function cutAtBreaks(nodes: readonly Node[]): string[] {
  const parts = ['']
  const append = (text: string) => parts.push((parts.pop() ?? '') + text)
  for (const node of nodes) {
    if (isElement(node) && node.name === PAGE_BREAK) parts.push('')
    else if (isElement(node) && DomUtils.getElementsByTagName(PAGE_BREAK, node.children).length) {
      const [open, close] = [openingTag(node), `</${node.name}>`]
      for (const [i, part] of cutAtBreaks(node.children).entries())
        if (i) parts.push(open + part + close)
        else append(open + part + close)
    } else append(DomUtils.getOuterHTML(node, AS_HTML))
  }
  return parts
}

const isElement = (node: Node): node is Element => 'attribs' in node

const openingTag = ({ name, attribs }: Element): string =>
  `<${name}${Object.entries(attribs)
    .map(([key, value]) => ` ${key}="${value.replaceAll('"', '&quot;')}"`)
    .join('')}>`

/** Leads every link of a file to the page that now holds its target. */
async function rewrite(
  path: string,
  rules: typeof AS_HTML | typeof AS_XML,
  tag: string,
  attribute: string,
  { pages, pageOfId }: Split,
): Promise<void> {
  const document = parseDocument(await readFile(path, 'utf8'), rules)
  for (const element of DomUtils.getElementsByTagName(tag, document)) {
    const target = element.attribs[attribute]
    const [file = '', id] = target?.split('#') ?? []
    if (target && id !== undefined) element.attribs[attribute] = `${pageOfId.get(id) ?? ''}#${id}`
    else if (pages.has(file)) element.attribs[attribute] = pages.get(file)?.[0] ?? ''
  }
  await writeFile(path, DomUtils.getOuterHTML(document, rules))
}

async function rewritePackage(path: string, { pages }: Split): Promise<void> {
  let text = await readFile(path, 'utf8')
  const items = DomUtils.getElementsByTagName('item', parseDocument(text, AS_XML))
  for (const [name, files] of pages) {
    const id = items.find(({ attribs }) => attribs['href'] === name)?.attribs['id'] ?? name.slice(0, -'.html'.length)
    const ids = files.map((file) => file.slice(0, -'.html'.length))
    const entries = files.map((file, i) => `<item id="${ids[i]}" href="${file}" media-type="application/xhtml+xml"/>`)
    const places = ids.map((one) => `<itemref idref="${one}"/>`).join('')
    text = replaceTag(text, 'item', 'href', name, entries.join(''), 'manifest')
    text = replaceTag(text, 'itemref', 'idref', id, places, 'spine')
  }
  await writeFile(path, text)
}

/** In the place of the element, or at the end of its list when it is not there. */
function replaceTag(text: string, tag: string, attribute: string, value: string, by: string, list: string): string {
  const found = [...text.matchAll(new RegExp(`<${tag}\\s[^<>]*?(?:/>|>\\s*</${tag}>)`, 'g'))].find(([element]) =>
    [`${attribute}="${value}"`, `${attribute}='${value}'`].some((pair) => element.includes(pair)),
  )
  if (!found) return text.replace(`</${list}>`, () => `${by}</${list}>`)
  return text.slice(0, found.index) + by + text.slice(found.index + found[0].length)
}
