import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { PDFDict, PDFDocument, PDFHexString, PDFName } from '@cantoo/pdf-lib'
import sharp from 'sharp'
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test } from 'vitest'
import { ATTEMPT_MS } from '../../../dev/time_limits.ts'
import { Shell } from '../shell/shell.ts'
import type { ExportTaskOptions } from './export_task_queue.ts'
import { HtmlExporter } from './html_exporter.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'exporter-'))
const at = (name: string) => join(folder, name)
const tempPath = at('made')
let shell: Shell
let exporter: HtmlExporter

beforeAll(async () => {
  // a page of the program that becomes ready, fails or hangs, as its query says
  writeFileSync(
    at('page.js'),
    `addEventListener('queryParamsReady', ({ detail }) => {
       document.body.append(detail.text + bridge)
       if (detail.error) window.exportError = detail.error
       else if (!detail.hangs) setTimeout(() => (window.ready = true), 200)
     })`,
  )
  writeFileSync(at('page.html'), '<!doctype html><meta charset=utf-8><script src=page.js></script><body>')
  shell = await Shell.start({ profile: at('profile'), pages: folder, headless: true })
  await shell.open({ page: 'page.html' }) // the program's own window
})
beforeEach(() => startExporter())
afterAll(async () => {
  await shell?.quit()
  await removeFolder(folder)
})

function startExporter(readyLimitMs?: number): void {
  const bridge = () => `host.publish('bridge', 'bridged')`
  exporter = new HtmlExporter({ shell, bridge, ...(readyLimitMs && { readyLimitMs }) })
}

function written(name: string, body: string): string {
  writeFileSync(at(name), `<!doctype html><meta charset="utf-8"><style>@page { margin: 40px }</style><body>${body}`)
  return at(name)
}

/** What became of each task, in their order. */
async function run(...tasks: Omit<ExportTaskOptions, 'tempPath'>[]): Promise<string[]> {
  const outcomes: string[] = []
  const { promise, resolve } = Promise.withResolvers<void>()
  exporter
    .on('taskCompleted', ({ result }) => outcomes.push(result.merged))
    .on('taskFailed', ({ error }) => outcomes.push(String(error)))
    .on('queueEmpty', () => resolve())
  for (const task of tasks) exporter.addTask({ ...task, tempPath })
  await promise
  expect(readdirSync(tempPath)).toEqual([])
  return outcomes
}

const textOf = (file: string) => execFileSync('pdftotext', ['-layout', at(file), '-'], { encoding: 'utf8' })
const sizesOf = async (file: string) =>
  (await PDFDocument.load(readFileSync(at(file)))).getPages().map((page) => {
    const { width, height } = page.getSize()
    return `${Math.round(width)}x${Math.round(height)}`
  })

test('a written page becomes a PDF with its words, and nothing in it runs', async () => {
  const items = ['a1', 'a2'].map(
    (anchor) =>
      `<li data-record-outline-anchor="${anchor}"><a href="#${anchor}">${anchor}</a> <b data-record-outline-page></b></li>`,
  )
  const parts = '<h2 id="a1" style="break-before: page">一</h2><h2 id="a2" style="margin-top: 2000px">二</h2>'
  const attack = `<img src="x:" onerror="document.body.append('ran')"><script>document.body.append('ran')</script>`
  const template = written('outline.html', `<p>桥不怕老，怕没人走。</p>${items.join('')}${parts}${attack}`)
  expect(await run({ savePath: at('outline.pdf'), htmls: [{ template }] })).toEqual([at('outline.pdf')])
  const pages = textOf('outline.pdf').split('\f')
  expect(pages[0]).toContain('桥不怕老，怕没人走。')
  expect(pages.join()).not.toContain('ran')
  // the outline names the sheets on which its parts are found
  const sheetOf = (word: string) => pages.findIndex((page, place) => place > 0 && page.includes(word)) + 1
  expect(pages[0]).toMatch(new RegExp(`a1\\s+${sheetOf('一')}\\s+\\S*\\s*a2\\s+${sheetOf('二')}`))
  expect(sheetOf('二')).toBeGreaterThan(sheetOf('一'))
})

test('pages of the program and written ones are joined, each with its own size and only the first with a bridge', async () => {
  const htmls = [
    { template: 'page.html?text=%E7%94%B2&more=1', pageSize: { width: 800, height: 400 }, waitForReady: 'ready' },
    { template: written('end.html', '<p>乙</p>'), pageSize: { width: 400, height: 800 } },
  ]
  expect(await run({ savePath: at('joined.pdf'), htmls })).toEqual([at('joined.pdf')])
  expect(textOf('joined.pdf').split('\f')).toMatchObject([
    expect.stringContaining('甲bridged'),
    expect.stringContaining('乙'),
    '',
  ])
  expect(await sizesOf('joined.pdf')).toEqual(['600x300', '300x600'])
})

test('a picture on several pages is stored once', async () => {
  const noise = { type: 'gaussian', mean: 128, sigma: 60 } as const
  await sharp({ create: { width: 400, height: 400, channels: 3, background: '#fff', noise } }).toFile(at('noise.png'))
  const htmls = ['甲', '乙'].map((name) => ({ template: written(`${name}.html`, `<p>${name}<img src="noise.png">`) }))
  await run({ savePath: at('alone.pdf'), htmls: htmls.slice(1) }, { savePath: at('twice.pdf'), htmls })
  expect(statSync(at('twice.pdf')).size).toBeLessThan(1.5 * statSync(at('alone.pdf')).size)
  const pictures = execFileSync('pdfimages', ['-list', at('twice.pdf')], { encoding: 'utf8' }).match(
    /^ +[12] .* image /gm,
  )
  expect(pictures).toHaveLength(2)
})

test('a page that fails, dies or hangs ends its own task, keeps the old file, and the next one runs', async () => {
  writeFileSync(at('old.pdf'), 'old')
  const page = (query: string) => ({ template: `page.html?text=x&${query}`, waitForReady: 'ready' })
  const good = { template: written('good.html', '<p>好</p>') }
  const outcomes = await run(
    { savePath: at('old.pdf'), htmls: [good, page('error=%E5%9D%8F')] },
    { savePath: at('new.pdf'), htmls: [good] },
  )
  expect(outcomes).toEqual(['Error: 坏', at('new.pdf')])

  const dying = run({ savePath: at('old.pdf'), htmls: [page('hangs=1')] }, { savePath: at('new.pdf'), htmls: [good] })
  const [window] = (await once(shell, 'window-opened')) as [Awaited<ReturnType<Shell['open']>>]
  window.session.tell('Page.crash')
  expect(await dying).toEqual(['Error: 导出页面意外关闭', at('new.pdf')])

  startExporter(ATTEMPT_MS)
  expect(await run({ savePath: at('old.pdf'), htmls: [page('hangs=1')] })).toEqual(['Error: 导出页面加载超时'])
  expect(readFileSync(at('old.pdf'), 'utf8')).toBe('old')
  await expect.poll(() => shell.windows.size).toBe(1)
})

test('pictures that could not be had are counted over all pages', async () => {
  const picture = (source: string) => `<img src="${source}" alt="">`
  const found = picture('data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7')
  const htmls = [found + picture('gone.png'), picture('missing:')].map((body, place) => ({
    template: written(`lacks${place}.html`, body),
  }))
  const counts: number[] = []
  exporter.on('taskCompleted', ({ result }) => counts.push(result.missingPictures))
  await run({ savePath: at('lacks.pdf'), htmls })
  expect(counts).toEqual([2])
})

test('a picture from the web is not asked for until the reader lets it load, and is missing till then', async () => {
  const asked: string[] = []
  const web = createServer((request, response) => {
    asked.push(request.url ?? '')
    response
      .setHeader('content-type', 'image/svg+xml')
      .end('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>')
  }).listen(0, '127.0.0.1')
  onTestFinished(() => void web.close())
  await once(web, 'listening')
  const { port } = web.address() as AddressInfo
  const template = written(
    'web.html',
    `<img src="http://127.0.0.1:${port}/a"><p style="background: url(http://127.0.0.1:${port}/b)">x`,
  )
  const counts: number[] = []
  exporter.on('taskCompleted', ({ result }) => counts.push(result.missingPictures))
  await run({ savePath: at('web.pdf'), htmls: [{ template }] })
  expect(asked).toEqual([])
  await run({ savePath: at('web.pdf'), htmls: [{ template, loadsWebPictures: true }] })
  expect(asked.toSorted()).toEqual(['/a', '/b'])
  expect(counts).toEqual([1, 0])
})

test('a page full of photos is printed in parts, and has each sheet once', async () => {
  writeFileSync(at('photo.svg'), '<svg xmlns="http://www.w3.org/2000/svg" width="2000" height="1000"/>')
  const sheets = Array.from(
    { length: 12 },
    (_none, place) => `<p style="break-after: page">第${place}张<img src="photo.svg" width="9">`,
  )
  await run({ savePath: at('photos.pdf'), htmls: [{ template: written('photos.html', sheets.join('')) }] })
  const texts = textOf('photos.pdf')
    .split('\f')
    .map((text) => text.replace(/\s/g, ''))
    .filter(Boolean)
  expect(texts).toEqual(sheets.map((_sheet, place) => `第${place}张`))
})

test('a capture is as large as asked, or as the page', async () => {
  const template = written('tall.html', '<div style="height: 1500px">高</div>')
  const task = { type: 'capture', htmls: [{ template, pageSize: { width: 300, height: 400 } }] } as const
  await run({ ...task, savePath: at('fixed.png'), captureMode: 'fixed' }, { ...task, savePath: at('whole.png') })
  const sizes = ['fixed.png', 'whole.png'].map((name) => {
    const png = readFileSync(at(name))
    return [png.readUInt32BE(16), png.readUInt32BE(20) > 1500]
  })
  expect(sizes).toEqual([
    [300, false],
    [300, true],
  ])
})

test('a PDF of captures is cut between the lines', async () => {
  const lines = Array.from({ length: 40 }, () => '<p style="margin: 0; height: 100px">行</p>').join('')
  const htmls = [{ template: written('lines.html', lines), pageSize: { width: 400, height: 1000 } }]
  expect(await run({ savePath: at('captured.pdf'), pdfMethod: 'screenshot', htmls })).toEqual([at('captured.pdf')])
  expect(await sizesOf('captured.pdf')).toEqual(Array.from({ length: 5 }, () => '400x1000'))
  await run({ savePath: at('joined.pdf'), pdfMethod: 'screenshot', htmls: [...htmls, ...htmls] })
  expect(await sizesOf('joined.pdf')).toHaveLength(10)
})

test('a PDF names its note, the program and AI content, and is whole for other programs', async () => {
  const label = { AIGC: { Label: '1', ContentProducer: '墨' } }
  const properties = { title: '桥 (1) <老>', label }
  const htmls = ['甲', '乙'].map((text) => ({ template: written(`${text}.html`, `<p>${text}</p>`) }))
  await run(
    { savePath: at('one.pdf'), properties, htmls: htmls.slice(1) },
    { savePath: at('both.pdf'), properties, htmls },
  )
  for (const name of ['one.pdf', 'both.pdf']) {
    const document = await PDFDocument.load(readFileSync(at(name)), {
      updateMetadata: false,
      throwOnInvalidObject: true,
    })
    expect([document.getTitle(), document.getCreator()]).toEqual([properties.title, '墨笺笔记'])
    const information = document.context.lookup(document.context.trailerInfo.Info, PDFDict)
    expect(information.lookup(PDFName.of('AIGC'), PDFHexString).decodeText()).toBe(JSON.stringify(label))
    expect(textOf(name)).toContain('乙')
  }
})
