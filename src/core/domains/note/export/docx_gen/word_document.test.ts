import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import sharp from 'sharp'
import { afterAll, expect, test } from 'vitest'
import { NOTE_TYPE } from '../../../../../base/constants.ts'
import type { NoteJson } from '../../../../../base/model/note_model.ts'
import { readDocx } from '../../../../testing/read_docx.ts'
import { wordDocument, type WordJob } from './word_document.ts'
import { WordJsonDocx } from './word_json_docx.ts'
import { removeFolder } from '../../../../../../dev/testing/remove_folder.ts'

const resPath = await mkdtemp(join(tmpdir(), 'docx-'))
afterAll(() => removeFolder(resPath))

const store = (name: string, content: unknown) =>
  writeFile(join(resPath, name), typeof content === 'string' ? content : JSON.stringify(content))
const draw = (name: string, width: number, height: number) =>
  sharp({ create: { width, height, channels: 3, background: 'red' } }).toFile(join(resPath, name))

async function exported(note: NoteJson, more: Partial<WordJob> = {}) {
  const filepath = join(resPath, 'note.docx')
  const job = { prop: { noteId: 'n', noteName: '名字' }, note, filepath, modules: '', params: {}, resPath, ...more }
  const { nodes, options, missingPictures, missingTexts } = await wordDocument({
    ctxPath: resolve('.'),
    tempDirectory: resPath,
    ...job,
  })
  const writer = new WordJsonDocx()
  await writer.wirte(filepath, writer.converWordJson2Document(nodes, '名字', options))
  return { ...(await readDocx(filepath)), missingPictures, missingTexts }
}
const rich = (html: string) => exported({ type: NOTE_TYPE.RICH, html })

test('lists keep the numbers, levels and boxes that the note shows, wherever text stands between them', async () => {
  const { lines } = await rich(
    `<ol start="1"><li>一</li></ol><ol start="2"><li>二<br>行</li></ol>
     <ol><li style="list-style-type: none"><ol start="3"><li>甲</li><li>乙</li></ol></li></ol>
     <ol start="3"><li><p>三</p></li></ol><p>话</p><ol start="4"><li>四</li></ol><ol><li>新</li></ol>
     <ul><li>点<ul><li>下</li></ul></li></ul>
     <ul class="vizevid-task-container"><li class="vizevid-task-item active">做了</li><li class="vizevid-task-item">没做</li></ul>`,
  )
  expect(lines).toEqual([
    '1. 一',
    '2. 二⏎行',
    '  3. 甲',
    '  4. 乙',
    '3. 三',
    '话',
    '4. 四',
    '1. 新',
    '● 点',
    '  ○ 下',
    '▣ 做了',
    '▢ 没做',
  ])
})

test('headings, tables, links and characters arrive, and no colour or character stops the document', async () => {
  const { lines, parts } = await rich(
    `<h1>头</h1><p>D:\\notes &amp;lt; \u0001<span style="color:#fff;background:yellow">白</span></p>
     <p><span style="color: rgb(1, 2, 3); background-color: transparent">色</span><span style="color:nonsense">x</span></p>
     <div>块</div><div>块</div><table><caption>表</caption><thead><tr><th>头</th></tr></thead><tr><td><p>格</p><ol><li>一</li></ol></td></tr></table>
     <p><a href="https://a.example/?q=中 文&amp;b">去</a><a href="java\nscript:alert(1)">不</a></p><hr>
     <pre><code>if (a)\n  <span>b</span>\n</code></pre>`,
  )
  expect(lines).toEqual([
    '# 头',
    'D:\\notes &lt; 白',
    '色x',
    '块',
    '块',
    '表',
    '| 头',
    '| 格',
    '| 1. 一',
    '去不',
    '',
    'if (a)⏎  b',
  ])
  const xml = parts.get('word/document.xml') ?? ''
  for (const part of ['w:color w:val="FFFFFF"', 'w:fill="FFFF00"', 'w:color w:val="010203"', '<w:tblHeader/>'])
    expect(xml).toContain(part)
  const links = parts.get('word/_rels/document.xml.rels') ?? ''
  expect(links).toContain('https://a.example/?q=%E4%B8%AD%20%E6%96%87&amp;b')
  expect(links).not.toContain('alert')
})

test('a table keeps its bold heads and the alignment of its columns, words their strike, minutes their place', async () => {
  const { parts } = await rich(
    `<table><thead><tr><th style="text-align: right">头</th></tr></thead><tr><td style="text-align: right"><p>格</p></td></tr></table>
     <p><del>删</del><a href="#minutes1">纪要</a></p><h3 id="minutes1">会</h3>`,
  )
  const [head = '', cell = '', words = '', title = ''] =
    (parts.get('word/document.xml') ?? '').match(/<w:p>.*?<\/w:p>/gs) ?? []
  for (const one of [head, cell]) expect(one).toContain('<w:jc w:val="right"/>')
  expect([head, cell].map((one) => one.includes('<w:b/>'))).toEqual([true, false])
  expect(words).toContain('<w:strike/>')
  expect(words).toContain('w:anchor="minutes1"')
  expect(title).toContain('w:name="minutes1"')
})

test('quotations and code look like the ones of the note', async () => {
  const { lines, parts } = await rich(
    `<p data-mce-type="quoteList">引</p><blockquote><p>引</p></blockquote><p data-mce-type="codeList">\u00A0 码</p><p>文</p>`,
  )
  expect(lines).toEqual(['引', '引', '  码', '文'])
  const paragraphs = (parts.get('word/document.xml') ?? '').split('</w:p>').slice(0, 4)
  const isQuote = paragraphs.map((one) => /<w:pBdr>.*<w:ind w:left="300"/.test(one))
  const isCode = paragraphs.map((one) => /<w:shd [^>]*w:fill="F2F3F5".*Consolas/.test(one))
  expect([isQuote, isCode]).toEqual([
    [true, true, false, false],
    [false, false, true, false],
  ])
})

test('pictures side by side share a row and a height; a turned and a strange one do no harm, missing ones are counted', async () => {
  await Promise.all([draw('a.png', 100, 50), draw('b.png', 100, 200), draw('c.webp', 2000, 1000)])
  await sharp(join(resPath, 'b.png')).withMetadata({ orientation: 6 }).jpeg().toFile(join(resPath, 'turned.jpg'))
  const picture = (name: string) => `<img data-mce-jmq-id="${name}">`
  const { lines, parts, missingPictures } = await rich(
    `<p>前${picture('a.png')} ${picture('b.png')}后</p><p>${picture('c.webp')}</p><p>${picture('gone.png')}</p>
     <p>${picture('turned.jpg')}</p><p>${picture('../a.png')}</p>
     <table><tr><td>${picture('c.webp')}</td><td>x</td></tr></table>`,
  )
  expect(lines).toEqual(['前', '| [picture]', '| [picture]', '后', '[picture]', '[picture]', '| [picture]', '| x'])
  expect(missingPictures).toBe(2)
  const sizes = [...(parts.get('word/document.xml') ?? '').matchAll(/<wp:extent cx="(\d+)" cy="(\d+)"/g)]
  const pixels = sizes.map(([, cx, cy]) => [Number(cx) / 9525, Number(cy) / 9525])
  expect(pixels[0]?.[1]).toBe(pixels[1]?.[1])
  expect(pixels.slice(2, 4)).toEqual([
    [540, 270],
    [200, 100],
  ])
  expect(pixels[4]?.[0]).toBeLessThan(300)
  const stored = [...parts].filter(([name]) => name.startsWith('word/media/'))
  // a photo stays one: as a PNG it would take ten times the room
  const kinds = stored.map(([name, bytes]) => `${name.slice(-4)} ${bytes.slice(1, 4) === 'PNG'}`)
  expect(kinds.toSorted()).toEqual(['.jpg false', '.png true', '.png true', '.png true'])
})

const SPEAKER = 1073741824 | 536870912
const said = (content: string, begin = 0, type = 1) => ({ content, beginTimeMills: begin, bg: begin, type })

const recording = (more: object = {}) => ({
  type: NOTE_TYPE.RECORD,
  content: {
    text: { onlineTransferTextPath: 'trans.txt' },
    record: { pageList: [{ pngPath: 'page1.png' }, { pngPath: 'page2.png' }] },
    summaryContent: {
      aiMapData: [
        { tabId: '3', content: 'minutes.txt' },
        { tabId: '7', content: '<p> </p>' },
      ],
    },
    ...more,
  },
})

test('a recording has its outline, its parts in their order, and the notice only with a summary', async () => {
  await store('trans.txt', [said('小满', 3_700_000, SPEAKER), said('好。'), said('走吧。')])
  await store('minutes.txt', '<h2>结论</h2><p>推后。</p>')
  await Promise.all([draw('page1.png', 70, 90), draw('page2.png', 70, 90)])
  const { lines, parts } = await exported(recording(), { prop: { noteId: 'n', noteName: '会' } })
  const whole = ['会', '日期：', '大纲', '1、转写', '2、手写笔记', '3、会议纪要', '### 1、转写']
  whole.push('    01:01:40「小满」：', '    好。走吧。', '### 2、手写笔记', '[picture]', '[picture]', '### 3、会议纪要')
  expect(lines).toEqual([...whole, '内容由AI生成', '## 结论', '推后。', '本文档中部分内容由AI生成'])
  expect(parts.get('docProps/custom.xml')).toMatch(/name="AIGC".*ProduceID&quot;:&quot;AIGC-[\dA-F]{32}&quot;/s)
  expect([...parts.values()].join('')).toMatch(/<w:instrText[^>]*>\s*PAGE/)

  const chosen = { modules: '["handwrite", "trans"]', params: { pages: '1', showTime: false, textIndent: false } }
  const part = await exported(recording(), chosen)
  expect(part.lines.slice(5)).toEqual(['### 1、转写', '「小满」：', '好。走吧。', '### 2、手写笔记', '[picture]'])
  expect(part.parts.get('docProps/custom.xml') ?? '').not.toContain('AIGC')
})

test('live key points keep their times, and lose the names of the tasks that found them', async () => {
  const point = (part: string, text: string) => `<div class="ai_realtime_keypoint-item-${part}">${text}</div>`
  const title = '<span class="ai_realtime_keypoint-item-title-time">00:10</span>'
  const heading = `${title}<span class="ai_realtime_keypoint-item-title-text">Mentra-会议</span>`
  const html = point('container', heading + point('content', '<p>封面推后。</p>'))
  const content = { summaryContent: { aiMapData: [{ tabId: '2', content: JSON.stringify({ content: html }) }] } }
  const { lines, parts } = await exported({ type: NOTE_TYPE.RECORD, content })
  expect(lines.slice(4)).toEqual(['### 1、实时要点', '内容由AI生成', '00:10', '封面推后。', '本文档中部分内容由AI生成'])
  expect(parts.get('word/document.xml')).toMatch(/<w:b\/>(?:(?!<\/w:r>).)*00:10/)
})

test.each([
  ['a transcript that is cut off', { text: { onlineTransferTextPath: 'cut.txt' } }, '内容解析异常，请重新编辑'],
  ['a page without its picture', { record: { pageList: [{ pngPath: 'x.png' }] } }, '记录笔记手写图片缺失：x.png'],
  ['a page outside the note', { record: { pageList: [{ pngPath: '../n' }] } }, '记录笔记手写图片缺失：../n'],
])('%s ends the export: half a document is none', async (_case, content, message) => {
  await store('cut.txt', '[{"content":')
  await rm(join(resPath, 'note.docx'), { force: true })
  await expect(exported(recording(content))).rejects.toThrow(message)
  expect((await readdir(resPath)).filter((name) => name.startsWith('note.docx'))).toEqual([])
})

test('a page note has the text and pictures of its shown pages, then what was said, and always the notice', async () => {
  await draw('stored.png', 30, 20)
  await store('p1', '---\nversion:0\n---\n# 题\n\n\n![image]({"name":"pic.png"})\n- [x] 做了\n* 5*3*2\n|x| = |y|')
  await store('p2', '藏')
  await store('audio', { recordFragmentList: [said('甲', 5000, SPEAKER), said('嗯')] })
  const page = (name: string, pageState: number) => ({
    pageState,
    src: { 'page.bin': name },
    attachmentSrc: { 'pic.png': 'stored.png' },
  })
  const content = { pages: [page('p1', 0), page('p2', 1)], audioSrc: { 'audio.json': 'audio' } }
  const note = { type: NOTE_TYPE.MIXTURE, content }
  const { lines, parts } = await exported(note, { modules: '["audio","page"]' })
  expect(lines).toEqual([
    '名字',
    '# 题',
    '',
    '',
    '[picture]',
    '▣ 做了',
    '* 5*3*2',
    '|x| = |y|',
    '    00:05 甲',
    '    嗯',
  ])
  expect(parts.get('word/document.xml')).not.toContain('Infinity') // the height of an empty line
  expect(parts.get('docProps/custom.xml')).toContain('AIGC')
})

test('a page on which somebody has written is there as a picture too, cut between its lines', async () => {
  const strokes = (tops: readonly number[]) =>
    tops.map((top) => `<rect x="10" y="${top}" width="60" height="30"/>`).join('')
  const svg = (height: number, tops: readonly number[]) =>
    Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="100" height="${height}">${strokes(tops)}</svg>`)
  const drawn = join(resPath, 'drawn.png')
  await sharp(svg(400, [10, 150, 220])).toFile(drawn)
  await sharp(svg(100, [10, 50])).toFile(join(resPath, 'tile0.png'))
  await sharp(svg(100, [20])).toFile(join(resPath, 'tile2.png'))
  await sharp(svg(100, [])).toFile(join(resPath, 'tile3.png'))
  const hwSrc = { '0_hw.png': 'tile0.png', '2_hw.png': 'tile2.png', '3_hw.png': 'tile3.png' }
  const note = { type: NOTE_TYPE.MIXTURE, content: { pages: [{ src: {}, hwSrc }] } }
  const { lines, parts } = await exported(note, {
    modules: 'page',
    drawnPages: { files: { 0: drawn }, missingPictures: 0 },
  })
  expect(lines).toEqual(['名字', '[picture]', '[picture]'])
  const sizes = [...(parts.get('word/document.xml') ?? '').matchAll(/<wp:extent cx="(\d+)" cy="(\d+)"/g)]
  const heights = sizes.map(([, , cy]) => Number(cy) / 9525)
  // the sheet ends before the line that does not fit, and the page below its last stroke
  expect(heights[0]).toBeLessThanOrEqual(150)
  expect((heights[0] ?? 0) + (heights[1] ?? 0)).toBe(252)
})

test('a handwritten note keeps its blocks in their order, ink drawn over its picture', async () => {
  await Promise.all([draw('title.png', 40, 10), draw('back.jpg', 60, 40), draw('line.png', 30, 10)])
  await sharp({ create: { width: 60, height: 40, channels: 4, background: '#0000' } }).toFile(join(resPath, 'ink.png'))
  await store('text', '<font style="font-size:32px">认<i>出</i></font><ul><li>点</li></ul>')
  const blocks = [
    { type: 4, src: { 'image.png': 'title.png' } },
    { type: 3, src: { 'background_image.jpg': 'back.jpg', 'image.png': 'ink.png' } },
    { type: 2, src: { 'transfer.txt': 'text' } },
    { type: 0, src: { 'image.png': 'line.png' } },
  ]
  const { lines, parts } = await exported({ type: NOTE_TYPE.COMPLEX, content: { version: 2, pages: [{ blocks }] } })
  expect(lines).toEqual(['名字', '[picture]', '[picture]', '认出', '● 点', '[picture]'])
  expect(parts.get('word/document.xml')).toContain('w:sz w:val="48"')
})

test.each<[string, NoteJson, missingTexts: number]>([
  [
    'a recording',
    recording({
      text: { onlineTransferTextPath: 'gone.txt' },
      record: {},
      summaryContent: { aiMapData: [{ tabId: '3', content: 'gone too.txt' }] },
    }),
    2,
  ],
  [
    'a page note',
    {
      type: NOTE_TYPE.MIXTURE,
      content: { pages: [{ src: { 'page.bin': 'gone' } }], audioSrc: { 'audio.json': 'gone.json' } },
    },
    2,
  ],
  [
    'a handwritten note',
    {
      type: NOTE_TYPE.COMPLEX,
      content: { version: 2, pages: [{ blocks: [{ type: 2, src: { 'transfer.txt': 'gone' } }] }] },
    },
    1,
  ],
  [
    'an empty page',
    { type: NOTE_TYPE.MIXTURE, content: { pages: [{ src: { 'page.bin': 'empty' } }, { src: {} }] } },
    0,
  ],
])('texts that are missing are counted: %s', async (_case, note, missingTexts) => {
  await store('empty', '')
  expect(await exported(note, { modules: note.type === NOTE_TYPE.MIXTURE ? '["page","audio"]' : '' })).toMatchObject({
    missingTexts,
  })
})

test('a short transcript that stands in the content itself is there', async () => {
  const inline = (text: string) =>
    exported(recording({ text: { onlineTransferTextPath: text }, record: {}, summaryContent: {} }))
  expect((await inline(JSON.stringify([said('好。')]))).lines.at(-1)).toBe('    好。')
  expect((await inline('走吧。')).lines.at(-1)).toBe('    走吧。')
})

test('an AI summary has its parts in the order in which they are stored', async () => {
  const content = { commission: [{ content: '打电话' }], other: 'x', quickLook: [], keywords: '桥,木头' }
  const { lines } = await exported({ type: NOTE_TYPE.AIGC, content })
  expect(lines).toEqual(['名字', '会议待办：', '    打电话', '关键词：', '    桥    木头'])
})
