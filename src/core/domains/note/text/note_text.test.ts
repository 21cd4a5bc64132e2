import { expect, test } from 'vitest'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { roleSeparation } from '../../../../base/role_separation.ts'
import { escapeHtmlEntities } from '../../../../base/utils/string_utils.ts'
import { noteText } from './note_text.ts'

const SPEAKER = roleSeparation.ROLE_TYPE | roleSeparation.ROLE_NAME_TYPE
const FILES: Record<string, unknown> = {
  said: [
    { type: 1, content: '开场' },
    { type: SPEAKER, content: ' 老周 ' },
    { type: 1, content: '预算' },
    { type: 1, content: '通过了。' },
    { type: 3, content: '散会', translate: 'Adjourned' },
  ],
  sentences: ['好。', '走吧。', ' 老周 ', 'OK.', 'Let us go.'].map((content) => ({
    type: content.startsWith(' ') ? SPEAKER : 1,
    content,
  })),
  fragments: { recordFragmentList: [{ content: '一句。' }] },
  other: { a: 1 },
  words: { words: ['手', '写'] },
  converted: { pages: [{ lines: [{ words: [{ content: '整' }, '页'] }, { text: '12' }] }] },
  typed: '<p>键入</p>',
  title: '标题',
  map: { root: { data: { text: 'A' }, children: [{ data: { _oldText: 'B' } }, { data: { text: 'C' } }] } },
  regular: { content: '整篇' },
  broken: '{"words": [',
  page: '---\nversion:0\n---\n# 题\n**重点** a_b\n-[x] 做完',
}
const read = (name: unknown) => {
  const file = FILES[String(name)] ?? ''
  return Promise.resolve(typeof file === 'string' ? file : JSON.stringify(file))
}
const block = (type: number, src: object, more = {}) => ({ type, src, ...more })
const writing = block(0, { 'words.json': 'words' })
const said = (name: string) => ({ text: { onlineTransferTextPath: name } })

test.each<[string, string, unknown, string]>([
  ['speakers, sentences, translations', NOTE_TYPE.RECORD, said('said'), '开场\n老周\n预算通过了。\nAdjourned'],
  ['a transcript of another shape', NOTE_TYPE.RECORD, said('other'), '{"a":1}'],
  [
    'handwriting beside a recording',
    NOTE_TYPE.RECORD,
    { ...said('fragments'), record: { pageList: [{}, { content: '7', ocrText: '"7"', imageList: [{ text: '图' }] }] } },
    '一句。\n\n# 手写OCR\n\n## 第2页\n\n7\n图',
  ],
  ['one handwritten page', NOTE_TYPE.COMPLEX, { pages: [{ blocks: [writing] }] }, '手写'],
  [
    'a recognised page in place of its words',
    NOTE_TYPE.COMPLEX,
    {
      pages: [
        { blocks: [block(0, { 'words.json': 'broken' })] },
        {
          src: { 'convertText.json': 'gone', 'convertText_v1.json': 'converted' },
          blocks: [
            block(4, { 'transfer.txt': 'title' }),
            writing,
            block(3, { 'mind_map.json': 'map' }, { specialType: 2 }),
            block(2, { 'transfer.txt': 'typed' }),
          ],
        },
      ],
    },
    '# 第2页\n\n整页\n12\n标题\n- A\n  - B\n  - C\n键入',
  ],
  [
    'shown pages in their order',
    NOTE_TYPE.MIXTURE,
    {
      audioSrc: { 'audio.json': 'fragments' },
      pages: [
        { index: 2, src: { 'page.bin': 'title' }, hwSrc: { 'hw_total_trans_1.json': 'words', 'hw.json': 'regular' } },
        { index: 1, pageState: 1, src: { 'page.bin': 'typed' } },
        { index: 0 },
      ],
    },
    '一句。\n\n# 第2页\n\n手写\n标题',
  ],
  ['pages without text', NOTE_TYPE.MIXTURE, { pages: [{}], noteSrc: { 'note_ocr_regular.json': 'regular' } }, '整篇'],
  ['a broken mind map', NOTE_TYPE.MIND, { src: { 'mind_map.json': 'broken' } }, ''],
])('%s', async (_case, type, content, text) => {
  expect(await noteText(type, { type, content }, read)).toBe(text)
})

test.each<[string, string, unknown, string]>([
  [
    'what was said, and its translation',
    NOTE_TYPE.RECORD,
    said('said'),
    '开场\n老周\n预算通过了。散会\n开场\n老周\n预算通过了。Adjourned',
  ],
  ['sentences', NOTE_TYPE.RECORD, said('sentences'), '好。走吧。\n老周\nOK. Let us go.'],
  ['a mind map', NOTE_TYPE.MIND, { src: { 'mind_map.json': 'map' } }, 'A\nB\nC'],
  ['a page', NOTE_TYPE.MIXTURE, { pages: [{ src: { 'page.bin': 'page' } }] }, '题\n重点 a_b\n做完'],
])('searches read only words: %s', async (_case, type, content, text) => {
  expect(await noteText(type, { type, content }, read, 'plain')).toBe(text)
})

test('the words of a text note are those of its HTML, whatever an older version stored beside it', async () => {
  const note = { type: NOTE_TYPE.RICH, html: '<h2>8 月 3 日</h2><p>进山</p>', contentText: '月 日进山' }
  expect(await noteText(NOTE_TYPE.RICH, note, read, 'plain')).toBe('8 月 3 日\n进山')
})

test('what was written reads the same in every kind of note', async () => {
  const written =
    '5*3*2 /* x */ a * b `c` C:\\new\\n <{d}e> ~~f~~ &amp; <b> "引" & 😀👨‍👩‍👧 Good morning مرحبا #标签 **重点**'
  const html = `<p>${escapeHtmlEntities(written)}</p>`
  const files: Record<string, string> = {
    html,
    said: JSON.stringify(written.split(/(?<= )/).map((content) => ({ type: 1, content }))),
    map: JSON.stringify({ root: { data: { text: written } } }),
    // typed signs that would be marks have a style that says nothing
    page: written.replace(/[*~]/g, (sign) => `<{\u2028}${sign}>`).replace('<{d}', '<{\u2028}<>{d}'),
  }
  const notes: Record<string, object> = {
    [NOTE_TYPE.RICH]: { html },
    [NOTE_TYPE.RECORD]: { content: said('said') },
    [NOTE_TYPE.COMPLEX]: { content: { pages: [{ blocks: [block(2, { 'transfer.txt': 'html' })] }] } },
    [NOTE_TYPE.MIND]: { content: { src: { 'mind_map.json': 'map' } } },
    [NOTE_TYPE.MIXTURE]: { content: { pages: [{ src: { 'page.bin': 'page' } }] } },
  }
  for (const [type, note] of Object.entries(notes)) {
    const textIn = (form: 'plain' | 'markdown') =>
      noteText(type, { type, ...note }, (name) => Promise.resolve(files[String(name)] ?? ''), form)
    expect([type, await textIn('plain')]).toEqual([type, written])
    expect(await textIn('markdown')).toContain(written)
  }
})
