import { copyFileSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { TextFiles } from '../note_resources.ts'
import { complex2Html } from './complex_page.ts'
import { recordJson2Html, recordPicture } from './record_page.ts'
import { picturedHtml, printedHtml } from './rich_page.ts'
import { summaryHtml } from './summary_page.ts'
import { removeFolder } from '../../../../../../dev/testing/remove_folder.ts'

const resPath = mkdtempSync(join(tmpdir(), 'printed-'))
const ctxPath = resolve(import.meta.dirname, '../../../../../..')
const address = (name: string) => pathToFileURL(join(resPath, name)).href
const plain = (html: string) =>
  html
    .replaceAll(`${address('')}/`, '')
    .replace(/<img[^>]*src="([^":]*)[^"]*"[^>]*>/g, '[$1]')
    .replace(/<[^>]+>/g, '|')
    .replace(/\|+/g, '|')

const said = (content: string, more: object = {}) => ({ content, endTimeMills: 1000, ...more })
const SPEAKER = { type: (1 << 30) | (1 << 29) }

beforeAll(async () => {
  const ink = await sharp({ create: { width: 4, height: 4, channels: 4, background: '#000' } })
    .png()
    .toBuffer()
  for (const name of ['a.png', 'b.png']) writeFileSync(join(resPath, name), ink)
  writeFileSync(
    join(resPath, 'said.txt'),
    JSON.stringify([
      said('王<敏>', SPEAKER),
      said('先看桥。', { translate: 'Not shown' }),
      said('再看水。', { endTimeMills: 9000 }),
    ]),
  )
  writeFileSync(join(resPath, 'tab.txt'), '<h1>结论</h1>')
})
afterAll(() => removeFolder(resPath))

test.each([
  ['an empty line keeps its height', '<p></p><h2 class="a"></h2>', '<p>&nbsp;</p><h2 class="a">&nbsp;</h2>'],
  ['a path keeps its backslash', '<p>C:\\notes</p>', '<p>C:\\notes</p>'],
  ['a picture from the internet stays', '<img src="https://a.cn/1.png">', '<img src="https://a.cn/1.png">'],
])('%s', (_case, html, printed) => {
  expect(printedHtml(html, { resPath })).toBe(printed)
})

test('pictures are found under their name, or under an earlier one', () => {
  const attachments = [{ oldId: 'old.png', objectName: 'b.png' }] as never
  const html =
    '<img src="x" data-mce-jmq-id="a.png" style="transform: rotate(90deg); max-height: 9px"><img src="y" data-mce-jmq-id="old.png">'
  expect(printedHtml(html, { resPath, attachments })).toBe(
    `<img src="${address('a.png')}" style="transform: rotate(90deg); max-height: 800px" data-mce-jmq-id="a.png">` +
      `<img src="${address('b.png')}" style="max-height: 800px" data-mce-jmq-id="old.png">`,
  )
  const missing = '/none.png'
  expect(picturedHtml('<img src="x" data-mce-jmq-id="../a.png"><img src="https://a.cn">', { resPath, missing })).toBe(
    '<img src="file:///none.png#missing" data-mce-jmq-id="../a.png"><img src="https://a.cn">',
  )
})

const recording = (more: object = {}) => ({
  text: { onlineTransferTextPath: 'said.txt' },
  record: {
    pageList: [
      { pngPath: 'a.png', paragraphList: [{ beginTimeSecond: 5 }] },
      { imageList: [{ imagePath: 'b.png' }, { imagePath: '' }, { imagePath: '../b.png' }] },
    ],
  },
  summaryContent: {
    aiMapData: [
      { tabId: 3, content: 'tab.txt' },
      { tabId: 5, content: '<p> </p>' },
      { tabId: 6, title: '要点', content: '计划 v1.2' },
      { tabId: 7, content: 'gone.txt' },
    ],
  },
  ...more,
})
const source = (content: unknown, params = {}) => ({
  content,
  resPath,
  texts: new TextFiles(resPath),
  ctxPath,
  tempDirectory: resPath,
  params,
})

test('a recording shows all that it has, or what was chosen in the order chosen', async () => {
  const all = source(recording())
  const whole = await recordJson2Html(all, '')
  expect([...all.texts.missing]).toEqual(['gone.txt'])
  expect(whole.modules).toEqual(['trans', 'handwrite', 'ai_tab_3', 'ai_tab_6'])
  expect(plain(whole.outline)).toBe('|1.转写|2.手写笔记|3.纪要|4.要点|')
  expect(plain(whole.content)).toBe(
    '|1.转写|00:00|王&lt;敏&gt;|先看桥。再看水。|2.手写笔记|[data]|[b.png]|[missing]|3.纪要|内容由AI生成|结论|4.要点|内容由AI生成|计划 v1.2|',
  )
  const params = { pages: '1', showTime: false, summaryTabLabels: { 6: '我的' } }
  const chosen = await recordJson2Html(source(recording(), params), '["ai_tab_6","audio","ai_tab_5","handwrite"]')
  expect(plain(chosen.content)).toBe('|1.我的|内容由AI生成|计划 v1.2|2.手写笔记|[b.png]|[missing]|')
  await expect(recordJson2Html(source(recording()), 'audio')).rejects.toThrow('没有可导出内容')
  const broken = recording({ record: { pageList: [{ pngPath: 'gone.png' }] } })
  await expect(recordJson2Html(source(broken), 'handwrite')).rejects.toThrow('记录笔记手写图片缺失：gone.png')
})

test('the picture of a recording has its pages where they were written', async () => {
  expect(plain(await recordPicture(source(recording())))).toBe(
    '|王&lt;敏&gt;|先看桥。|[a.png]|再看水。|[b.png]|[missing]|',
  )
})

test('handwriting lies over the picture that it was written on, or is merged with it already', async () => {
  const blocks = [
    { type: 3, src: { 'background_image.png': 'a.png', 'image.png': 'b.png' } },
    { type: 0, src: { 'image.png': 'gone.png' } },
  ]
  const html = await complex2Html({ pages: [{ blocks }] }, resPath, new TextFiles(resPath))
  expect(html.match(/<div class="transfer-box">(<img[^>]*>){2}<\/div>/)).not.toBeNull()
  blocks[0]!.src['image.png'] = 'a.png'
  copyFileSync(join(resPath, 'b.png'), join(resPath, 'a.pngmerge.png'))
  expect(plain(await complex2Html({ pages: [{ blocks }] }, resPath, new TextFiles(resPath)))).toBe(
    '|[a.pngmerge.png]|[missing]|',
  )
})

test('a summary shows its parts in the order in which they are stored', () => {
  const content = { keywords: '桥,<b>', unknown: 'x', attention: [{ keyword: '水', summary: '急' }], commission: '' }
  expect(plain(summaryHtml(content))).toBe('|关键词|桥|&lt;b&gt;|重点关注|水|急|')
})
