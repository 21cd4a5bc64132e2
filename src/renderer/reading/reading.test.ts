import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import '../shared/theme/tokens.css'
import { ChapterRenderer } from './chapter_renderer.ts'
import { CatalogPanel } from './overlays/catalog_panel.ts'
import { Pagination } from './overlays/pagination.ts'
import './reading.css'
import { ReaderPageMode, type ReaderPosition, type RendererOptions } from './types.ts'

const PIXEL = Uint8Array.from(
  atob('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNgAAAAAgABSK+kcQAAAABJRU5ErkJggg=='),
  (one) => one.charCodeAt(0),
)
const COUNT = 40
const text = (name: string) =>
  Array.from(
    { length: COUNT },
    (_, i) => `<p id="${name}${i}">${name}${i} ${'桥上有屋，雨天也走得。'.repeat(8)}</p>`,
  ).join('')
const document_ = (body: string) =>
  `<?xml version="1.0"?><html xmlns="http://www.w3.org/1999/xhtml"><head><title/><link rel="stylesheet" href="../s.css"/></head><body>${body}</body></html>`

const EPUB: Record<string, string | Uint8Array> = {
  'META-INF/container.xml': '<container><rootfiles><rootfile full-path="O/p.opf"/></rootfiles></container>',
  'O/p.opf': `<package><manifest><item id="n" href="toc.ncx" media-type="application/x-dtbncx+xml"/>${[1, 2, 3]
    .map((i) => `<item id="c${i}" href="t/${i === 2 ? '2%23' : i}.xhtml"/>`)
    .join(
      '',
    )}</manifest><spine toc="n"><itemref idref="c1"/><itemref idref="c2"/><itemref idref="c3"/></spine></package>`,
  'O/toc.ncx': `<ncx><navMap>${['1.xhtml', '1.xhtml#a9', '2%23.xhtml', 'bought.xhtml']
    .map((src, i) => `<navPoint><navLabel><text>条目${i}</text></navLabel><content src="t/${src}"/></navPoint>`)
    .join('')}</navMap></ncx>`,
  'O/s.css': 'body { color: rgb(1, 2, 3) } p { background: url("https://outside.example/x.png") }',
  'O/t/1.xhtml': document_(`<a id="start"/><img src="../pic.png" onerror="window.broken = 1"/>${text('a')}`),
  // not every sign that names a file may stand in a link
  'O/t/2#.xhtml': document_(
    `<script>window.broken = 1</script><img src="x" onerror="window.broken = 1"/><a id="link" href="1.xhtml#a9">回去</a>${text('b')}`,
  ),
  'O/t/3.xhtml': document_(`${text('c')}<div style="height: 1200px"/>`),
  'O/pic.png': PIXEL,
}

const addresses = new Map<string, string>()
const files = {
  async read(path: string): Promise<ArrayBuffer> {
    const file = EPUB[path]
    if (file === undefined) throw new Error(`no file ${path}`)
    return (typeof file === 'string' ? new TextEncoder().encode(file) : file).slice().buffer as ArrayBuffer
  },
  address(path: string): string {
    if (path === '') return 'blob:'
    const known = addresses.get(path) ?? URL.createObjectURL(new Blob([EPUB[path] as BlobPart]))
    addresses.set(path, known)
    return known
  },
}

let renderer: ChapterRenderer | undefined

beforeEach(async () => {
  await page.viewport(900, 600)
  const root = document.createElement('div')
  root.id = 'container'
  root.style.cssText = 'position: relative; height: 600px'
  document.body.append(root)
})
afterEach(() => {
  renderer?.resetRenderer()
  document.body.replaceChildren()
})

/** Opens the book, and waits until it is shown. */
async function open(pageMode: number, fields: Partial<RendererOptions> = {}): Promise<ChapterRenderer> {
  renderer?.resetRenderer()
  const opened = (renderer = new ChapterRenderer())
  const shown = new Promise<void>((resolve) => {
    // a window that changes its size on the way takes the chapter away, and lays it out once more
    opened.on('loadingfinish', () => document.querySelector('.chapter-renderer-chapter') && resolve())
  })
  const container = document.getElementById('container') ?? undefined
  opened.init('container', {
    plugins: ['epub'],
    obj: { root_path: '/book', files },
    progress_by_word_count: true,
    readerStyle: { pageMode, footer: '1', pagination: '1' },
    ...(container && { scroll_container: container }),
    ...fields,
  })
  new Pagination(opened)
  new CatalogPanel(opened)
  await shown
  return opened
}

const shownText = () => renderer?.getVisibleText() ?? ''
const tree = () => document.querySelector('.chapter-renderer-chapter:not(.hidden) > section')?.shadowRoot

test('arrow keys turn the pages through the whole book, and back', async () => {
  const opened = await open(ReaderPageMode.HTML_DOUBLE)
  const pages = [shownText()]
  let isAtEnd = false
  opened.on('pageend', () => (isAtEnd = true))
  while (!isAtEnd && pages.length < 50) {
    await userEvent.keyboard('{ArrowRight}')
    await expect.poll(() => isAtEnd || shownText() !== pages.at(-1)).toBe(true)
    if (!isAtEnd) pages.push(shownText())
  }
  const all = pages.join('')
  const names = ['a', 'b', 'c'].flatMap((name) => Array.from({ length: COUNT }, (_, i) => `${name}${i} `))
  expect(names.filter((name) => !all.includes(name))).toEqual([])
  expect(pages.filter((shown) => !shown)).toEqual([])
  await userEvent.keyboard('{ArrowLeft}')
  await expect.poll(shownText).toBe(pages.at(-2))
})

test.each([
  ['two pages', ReaderPageMode.HTML_DOUBLE],
  ['one page', ReaderPageMode.HTML_SINGLE],
  ['scrolling', ReaderPageMode.HTML_SCROLL],
])('a book opens again where it was closed: %s', async (_name, mode) => {
  const first = await open(mode)
  const places: [ReaderPosition, string][] = []
  for (const percent of [3, 20, 45, 70, 97]) {
    await first.gotoProgress(percent)
    places.push([first.getReaderChapter(), firstWords()])
  }
  expect(new Set(places.map(([, words]) => words)).size).toBe(places.length)
  for (const [{ index, percent, unlisted }, words] of places) {
    const opened = await open(mode, { index, percent, unlisted })
    expect(firstWords()).toBe(words)
    expect(opened.getReaderChapter().index).toBe(index)
  }
})

/** The paragraph at the beginning of what is shown. */
function firstWords(): string {
  const { left, top } = document.getElementById('container')?.getBoundingClientRect() ?? { left: 0, top: 0 }
  for (let y = top + 30; y < top + 300; y += 10) {
    const chapter = document.elementFromPoint(left + 200, y)
    const line = chapter?.shadowRoot?.elementFromPoint(left + 200, y)?.closest('p')
    if (line) return line.id
  }
  return ''
}

test('the catalogue opens at the current entry, and cuts none at its top', async () => {
  const opened = await open(ReaderPageMode.HTML_DOUBLE, { index: 1 })
  const style = document.body.appendChild(document.createElement('style'))
  style.textContent = '.catalog-container { bottom: auto; height: 138px }'
  opened.emit('showcatalog')
  const list = document.querySelector('.catalog-title')!
  const tops = [...list.children].map((one) => Math.round(one.getBoundingClientRect().top))
  expect(tops).toContain(Math.round(list.getBoundingClientRect().top))
})

test('a chapter that only the notebook has says so', async () => {
  const opened = await open(ReaderPageMode.HTML_DOUBLE)
  let isMissing = false
  opened.on('overChapter', () => (isMissing = true))
  opened.emit('showcatalog')
  await userEvent.click(page.getByText('条目3'))
  expect(isMissing).toBe(true)
})

test.each<[string, number, (opened: ChapterRenderer) => Promise<void>]>([
  ['a turned page', ReaderPageMode.HTML_DOUBLE, () => userEvent.keyboard('{ArrowRight}')],
  ['the catalogue', ReaderPageMode.HTML_DOUBLE, (opened) => opened.gotoCatalog(2, 'O/t/2%23.xhtml')],
  ['the progress', ReaderPageMode.HTML_SCROLL, (opened) => opened.gotoProgress(50)],
])('words cannot be copied any more after %s has led away from them', async (_case, mode, leave) => {
  const opened = await open(mode)
  const copy = page.getByText('复制', { exact: true })
  const { left, top } = document.getElementById('container')!.getBoundingClientRect()
  const chapter = document.elementFromPoint(left + 200, top + 200)
  await userEvent.tripleClick(chapter?.shadowRoot?.elementFromPoint(left + 200, top + 200) as HTMLElement)
  await expect.element(copy).toBeVisible()
  const place = () => copy.element().getBoundingClientRect().toJSON() as unknown
  const marked = place()
  const button = document.body.appendChild(document.createElement('button'))
  Object.assign(button, { textContent: 'Aa', style: 'position: fixed; top: 0' })
  onTestFinished(() => button.remove())
  await userEvent.click(button)
  expect(place()).toEqual(marked)
  await leave(opened)
  await expect.element(copy).not.toBeInTheDocument()
})

test('links lead within the book, pictures show, and nothing of it runs or is fetched from outside', async () => {
  const opened = await open(ReaderPageMode.HTML_DOUBLE)
  const picture = tree()?.querySelector('img')
  expect(picture?.naturalWidth).toBe(1)
  await opened.gotoCatalog(2, 'O/t/2%23.xhtml')
  await userEvent.click(tree()?.querySelector('#link') as Element)
  await expect.poll(shownText).toContain('a9 ')
  expect(opened.getReaderChapter().index).toBe(1)
  expect('broken' in window).toBe(false)
  const styles = tree()?.adoptedStyleSheets.flatMap((sheet) => [...sheet.cssRules].map(({ cssText }) => cssText))
  expect(styles?.join('')).not.toContain('outside.example')
  expect(styles?.join('')).toContain('.book-body { color: rgb(1, 2, 3)')
})

/** The same book with other files in some places. */
const bookWith = (changed: Record<string, string>) => ({
  root_path: '',
  files: {
    ...files,
    read: async (path: string) =>
      path in changed ? (new TextEncoder().encode(changed[path]).buffer as ArrayBuffer) : files.read(path),
  },
})

test('the catalogue leads to the heading of a section that begins at the foot of the page before', async () => {
  const sections = Array.from(
    { length: 30 },
    (_, i) => `<div id="s${i}"><span id="t${i}"/><h2>第${i}节</h2><p>${'字'.repeat(200 + i * 17)}</p></div>`,
  )
  const obj = bookWith({ 'O/t/3.xhtml': document_(sections.join('')) })
  const opened = await open(ReaderPageMode.HTML_DOUBLE, { obj })
  for (let i = 0; i < 30; i++)
    for (const id of [`s${i}`, `t${i}`]) {
      await opened.gotoCatalog(3, `O/t/3.xhtml#${id}`)
      await expect.poll(shownText).toContain(`第${i}节`)
    }
})

test('by night a link can be read, whatever colours the book gives it', async () => {
  const obj = bookWith({
    'O/s.css': 'a { color: black !important } a em { color: black }',
    'O/t/1.xhtml': document_('<p>序<a href="3.xhtml">目录<em>一</em></a></p>'),
  })
  await open(ReaderPageMode.HTML_DOUBLE, { obj, readerStyle: { pageMode: ReaderPageMode.HTML_DOUBLE, theme: 'dark' } })
  const colours = [...tree()!.querySelectorAll('a, em')].map((element) => getComputedStyle(element).color)
  expect(new Set(colours).size).toBe(1)
  expect(colours).not.toContain('rgb(0, 0, 0)')
})

test('what the next chapter makes visible by itself does not lie over the chapter that is shown', async () => {
  const cover = '<div style="visibility: visible; position: absolute; inset: 0">'
  const obj = bookWith({ 'O/t/2#.xhtml': document_(`${cover}乙</div>`) })
  const opened = await open(ReaderPageMode.HTML_DOUBLE, { obj })
  for (const index of [1, 0]) await opened.gotoChapterByIndex(index)
  expect(document.elementFromPoint(200, 200)?.closest('article')?.id).toBe('chapter-0')
})

test.each([
  ['placed', 'width: 300px; height: 400px', '.a { position: absolute; width: 300px; height: 400px }'],
  ['wider than the column', '', 'body.wide { width: 1600px; height: 900px } .a { position: absolute; height: 900px }'],
  ['as high as the window', '', 'body { height: 100vh } .a { position: absolute; height: 100vh }'],
  ['in a novel', '', '@namespace e "e"; p[e|type] { height: 9px } body { height: 100% } .a { display: block }'],
])('while scrolling, pictures neither overlap nor leave gaps: %s', async (_case, style, sheet) => {
  const picture = document_('<img class="a" src="../pic.png"/>').replace('<body', `<body class="wide" style="${style}"`)
  const pages = ['O/t/1.xhtml', 'O/t/2#.xhtml', 'O/t/3.xhtml'].map((path) => [path, picture])
  await open(ReaderPageMode.HTML_SCROLL, { obj: bookWith({ 'O/s.css': sheet, ...Object.fromEntries(pages) }) })
  const gaps = () => {
    const boxes = [...document.querySelectorAll('.chapter-renderer-content')].map((content) =>
      content.shadowRoot!.querySelector('img')!.getBoundingClientRect(),
    )
    return boxes.slice(1).map(({ top }, i) => Math.round(top - boxes[i]!.bottom))
  }
  await expect.poll(gaps).toEqual([56, 56])
})

test('a heading stays in one column', async () => {
  const sections = Array.from({ length: 30 }, (_, i) => `<p>${'字'.repeat(i * 30)}</p><h2>${'节'.repeat(40)}</h2>`)
  await open(ReaderPageMode.HTML_DOUBLE, { obj: bookWith({ 'O/t/1.xhtml': document_(sections.join('')) }) })
  const parts = [...tree()!.querySelectorAll('h2')].map((heading) => heading.getClientRects().length)
  expect(new Set(parts)).toEqual(new Set([1]))
})

test.each([ReaderPageMode.HTML_DOUBLE, ReaderPageMode.HTML_SCROLL])(
  'words in tables stay whole, but no table is wider than its column (page mode %i)',
  async (pageMode) => {
    const table = (rows: number, ...cells: string[]) =>
      `<table>${`<tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>`.repeat(rows)}</table>`
    const long = table(30, '<b>Option</b>', '桥上有屋，雨天也走得。'.repeat(30))
    const wide = table(1, ...Array.from({ length: 20 }, () => '17011702'))
    const block = wide.replace('<table', '<table style="display: block"')
    const obj = bookWith({ 'O/t/1.xhtml': document_(long + wide + block + table(1, wide)) })
    await open(pageMode, { obj, readerStyle: { pageMode } })
    const words = [...tree()!.querySelectorAll('b')].map((word) => word.getClientRects().length)
    expect(new Set(words)).toEqual(new Set([1]))
    const widths = [...tree()!.querySelectorAll('tbody')].map((one) => Math.round(one.getClientRects()[0]!.width))
    expect(Math.max(...widths)).toBe(widths[0])
  },
)

test('the reader moves the book, a new layout does not', async () => {
  const opened = await open(ReaderPageMode.HTML_DOUBLE, { index: 2, percent: 50 })
  opened.setFontSize('20px')
  opened.resize()
  await new Promise<void>((resolve) => opened.on('loadingfinish', () => resolve()))
  expect(opened.hasMoved).toBe(false)
  await userEvent.click(document.querySelector('.pagination-next') as Element)
  await expect.poll(() => opened.hasMoved).toBe(true)
})

test('an empty text is told as a book that cannot be opened', async () => {
  const opened = (renderer = new ChapterRenderer())
  const failed = new Promise((resolve) => opened.on('bookfailed', resolve))
  const obj = { root_path: '/a.txt', files: { read: async () => new ArrayBuffer(0), address: () => '' } }
  opened.init('container', { plugins: ['txt'], obj })
  expect(await failed).toBeInstanceOf(Error)
})

/** A text of ten chapters. */
function openText(): Promise<ChapterRenderer> {
  const lines = Array.from({ length: 400 }, (_, i) =>
    i % 40 ? `  第${i}行  <b> & ${'字'.repeat(60)}` : `第${i / 40 + 1}章 起`,
  )
  const bytes = new TextEncoder().encode(lines.join('\r\n'))
  return open(ReaderPageMode.SCROLL, {
    plugins: ['txt'],
    obj: { root_path: '/a.txt', files: { read: async () => bytes.buffer, address: () => '' } },
  })
}

test('a text is shown as it is written, and goes on while the reader scrolls', async () => {
  const opened = await openText()
  expect(opened.getCatalog().map(({ title }) => title)).toHaveLength(10)
  expect(document.querySelector<HTMLElement>('.chapter-renderer-p')?.innerText).toMatch(/^  第1行  <b> & 字/)
  const container = document.getElementById('container') as HTMLElement
  await userEvent.hover(container)
  for (let i = 0; i < 200 && opened.getReaderChapter().progress < 99; i++) {
    container.scrollTop += 500
    await new Promise((resolve) => requestAnimationFrame(resolve))
  }
  await expect.poll(() => opened.getReaderChapter()).toMatchObject({ index: 9, progress: 100 })
})

test('a chapter far ahead opens at its beginning, and stays while the one before it is loaded', async () => {
  const opened = await openText()
  await opened.gotoCatalog(7)
  await expect.poll(() => document.querySelector('#chapter-6')).not.toBeNull()
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))
  expect(opened.getReaderChapter()).toMatchObject({ index: 7, percent: 0 })
})

test.each([
  ['English', 'the definition of “free software” in it', 0.3, 0.6],
  ['Chinese', '其中“自由软件”的定义', 0.9, 1.1],
])('quotes are as wide as their text has them: %s', async (_language, line, least, most) => {
  const bytes = new TextEncoder().encode(line)
  await open(ReaderPageMode.SCROLL, {
    plugins: ['txt'],
    obj: { root_path: '/a.txt', files: { read: async () => bytes.buffer, address: () => '' } },
  })
  const text = document.querySelector('.chapter-renderer-p')?.firstChild as Text
  const quote = new Range()
  quote.setStart(text, line.indexOf('“'))
  quote.setEnd(text, line.indexOf('“') + 1)
  const width = quote.getBoundingClientRect().width / 16
  expect(width).toBeGreaterThan(least)
  expect(width).toBeLessThan(most)
})
