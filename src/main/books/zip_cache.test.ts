import { existsSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { ZipFile } from 'yazl'
import { ZipCache } from './zip_cache.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

let folder: string
let caches: ZipCache[]

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'zip-cache-'))
  caches = []
})
afterEach(async () => {
  for (const cache of caches) cache.stop()
  await removeFolder(folder)
})

function open(maxSize?: number, isOpen?: (folder: string) => boolean): ZipCache {
  const cache = new ZipCache(join(folder, 'cache'), maxSize, undefined, isOpen)
  caches.push(cache)
  return cache
}

async function writeBook(name: string, files: Record<string, string>): Promise<string> {
  const zip = new ZipFile()
  for (const [path, text] of Object.entries(files)) zip.addBuffer(Buffer.from(text), path)
  zip.end()
  const path = join(folder, name)
  writeFileSync(path, await buffer(zip.outputStream))
  return path
}

test('a book is unpacked once, also for the next start, and anew when its file has changed', async () => {
  const book = await writeBook('a.epub', { mimetype: 'one' })
  const unpacked = (await open().get(book)) ?? ''
  writeFileSync(join(unpacked, 'mark'), '')
  expect(await open().get(book)).toBe(unpacked)
  expect(existsSync(join(unpacked, 'mark'))).toBe(true)

  await writeBook('a.epub', { mimetype: 'another' })
  expect(readFileSync(join((await open().get(book)) ?? '', 'mimetype'), 'utf8')).toBe('another')
})

test('a Kindle book is read from the EPUB beside it; what is no book is refused', async () => {
  await writeBook('b.epub', { mimetype: 'x' })
  expect(await open().get(join(folder, 'b.azw3'))).toMatch(/b-\w+$/)
  writeFileSync(join(folder, 'c.epub'), 'no archive')
  expect(await open().get(join(folder, 'c.epub'))).toBeUndefined()
  expect(readdirSync(join(folder, 'cache', 'unzip'))).toHaveLength(1)
})

test('an archive writes nothing outside its folder', async () => {
  const book = await writeBook('d.epub', { 'aa/aa/aa/escape': 'x' })
  writeFileSync(book, readFileSync(book).toString('latin1').replaceAll('aa/aa/aa/', '../../../'), 'latin1')
  expect(await open().get(book)).toBeUndefined()
  expect(existsSync(join(folder, 'escape'))).toBe(false)
})

test('the clean-up keeps the books used last and those that are open', async () => {
  let shown: string | undefined
  const cache = open(1, (one) => one === shown)
  const folders: (string | undefined)[] = []
  for (const name of ['1.epub', '2.epub', '3.epub'])
    folders.push(await cache.get(await writeBook(name, { mimetype: name })))
  shown = folders[0]
  await cache.cleanUp()
  expect(folders.map((one) => existsSync(one ?? ''))).toEqual([true, false, true])
})

test('the part files of a Kindle book are cut at their page breaks', async () => {
  const part = `<html><head><title>T</title></head><body><div class="x"><p id="a">一</p><mbp:pagebreak/><p id="b">二&nbsp;</p></div><mbp:pagebreak/><p id="c">三</p><mbp:pagebreak/><p id="d">末</p></body></html>`
  const book = await writeBook('k.epub', {
    'OEBPS/part00000.html': part,
    'OEBPS/part00001.html': '<html><body><a href="part00000.html#c">c</a><a href="#b">b</a></body></html>',
    'OEBPS/toc.ncx': '<?xml version="1.0"?><ncx><navPoint><content src="part00000.html#b"/></navPoint></ncx>',
    'OEBPS/content.opf':
      '<?xml version="1.0"?><package><manifest><item id="part00000" href="part00000.html"/><item id="part00001" href="part00001.html"/></manifest><spine toc="ncx"><itemref idref="part00000"/><itemref idref="part00001"/></spine></package>',
  })
  const root = join((await open().get(book)) ?? '', 'OEBPS')
  const read = (name: string) => readFileSync(join(root, name), 'utf8')
  expect(readdirSync(root).filter((name) => name.includes('part00000'))).toEqual(
    [1, 2, 3].map((page) => `part00000_page_${page}.html`),
  )
  expect(read('part00000_page_2.html')).toContain('<body><div class="x"><p id="b">二&nbsp;</p></div></body>')
  expect(read('part00000_page_3.html')).toContain('末')
  expect(read('part00001.html')).toContain('<a href="part00000_page_3.html#c">c</a><a href="part00000_page_2.html#b">')
  expect(read('toc.ncx')).toContain('<?xml version="1.0"?><ncx><navPoint><content src="part00000_page_2.html#b"/>')
  const order = [...read('content.opf').matchAll(/idref="([^"]+)"/g)].map(([, id]) => id)
  expect(order).toEqual(['part00000_page_1', 'part00000_page_2', 'part00000_page_3', 'part00001'])
})
