import { expect, test } from 'vitest'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { KeywordPattern } from '../keyword_pattern.ts'
import { findInNote } from './find_in_note.ts'

const LONG = `${'x'.repeat(30)}桥${'y'.repeat(60)}`
const FILES: Record<string, string> = {
  LONG,
  bridge: '廊桥',
  road: '山路',
  map: JSON.stringify({ root: { data: { text: LONG } } }),
  words: JSON.stringify(['我们', '去', '看', '廊桥', '再', '吃饭'].map((content) => ({ type: 1, content }))),
  said: JSON.stringify(['周三开会。', '看桥。', '走山路。', '散会。'].map((content) => ({ type: 1, content }))),
}
const page = (name: string, more = {}) => ({ src: { 'page.bin': name }, ...more })
const block = (name: string) => ({ type: 2, src: { 'transfer.txt': name } })

test.each<[string, string, object, string, string | undefined]>([
  ['text', NOTE_TYPE.RICH, { html: `<p>${LONG}</p>` }, '桥', `${'x'.repeat(10)}桥${'y'.repeat(19)}`],
  ['text, early', NOTE_TYPE.RICH, { html: `<p>廊桥</p><p>${LONG}</p>` }, '桥', `廊桥 ${'x'.repeat(18)}`],
  ['text, cut within an emoji', NOTE_TYPE.RICH, { html: `<p>xx😀${'x'.repeat(9)}桥</p>` }, '桥', `${'x'.repeat(9)}桥`],
  [
    'a block',
    NOTE_TYPE.COMPLEX,
    { pages: [{ blocks: [block('bridge'), block('LONG')] }] },
    'y',
    `...${LONG.slice(26)}`,
  ],
  ['two blocks', NOTE_TYPE.COMPLEX, { pages: [{ blocks: [block('bridge'), block('road')] }] }, '桥 路', undefined],
  ['a map', NOTE_TYPE.MIND, { src: { 'mind_map.json': 'map' } }, '桥', `...${LONG.slice(25)}`],
  ['a page', NOTE_TYPE.MIXTURE, { pages: [page('LONG')] }, '桥', `...${LONG.slice(20, 60)}...`],
  ['a page, early', NOTE_TYPE.MIXTURE, { pages: [page('LONG')] }, 'x', `${LONG.slice(0, 50)}...`],
  ['a hidden page', NOTE_TYPE.MIXTURE, { pages: [page('road'), page('bridge', { pageState: 1 })] }, '桥', '廊桥'],
  ['two pages', NOTE_TYPE.MIXTURE, { pages: [page('bridge'), page('road')] }, '桥 路', undefined],
  ['the name and a page', NOTE_TYPE.MIXTURE, { pages: [page('road')] }, '名 路', undefined],
  [
    'the name and what was said',
    NOTE_TYPE.RECORD,
    { text: { onlineTransferTextPath: 'said' } },
    '名 路',
    '看桥。走山路。',
  ],
  ['two sentences', NOTE_TYPE.RECORD, { text: { onlineTransferTextPath: 'said' } }, '开会。看桥', '周三开会。看桥。'],
  ['words without a full stop', NOTE_TYPE.RECORD, { text: { onlineTransferTextPath: 'words' } }, '看廊', '去看廊桥'],
  ['the first sentence', NOTE_TYPE.RECORD, { text: { onlineTransferTextPath: 'said' } }, '周三', '周三开会。'],
])('finds in %s', async (_case, type, content, keyword, shown) => {
  const note = 'html' in content ? { type, ...content } : { type, content }
  const read = (name: unknown) => Promise.resolve(FILES[String(name)] ?? '')
  const pattern = new KeywordPattern(keyword.split(' '))
  expect(await findInNote({ noteId: 'n1', noteName: '名', type }, note, pattern, read)).toBe(shown)
})
