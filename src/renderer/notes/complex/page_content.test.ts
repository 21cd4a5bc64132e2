import { expect, test } from 'vitest'
import { formatComplexNote } from '../../../base/format-complex-note.ts'
import { blockHtml, blockNodes, findWords } from './block_text.ts'
import { regionsOf, tocSections, transcriptText } from './page_content.ts'

test('each title with a text opens a section; other pages join the last one', () => {
  const title = (name: string) => ({ type: 4, src: { 'transfer.txt': name } })
  const pages = [[], [title('a'), title('b')], [title('unread')], []].map((blocks) => ({ blocks }))
  const sections = tocSections(formatComplexNote({ pages }).pages, new Map(Object.entries({ a: '甲', b: '乙' })))
  expect(sections.map((one) => `${one.title}:${one.pages.map(({ index }) => index).join()}`)).toEqual([
    ':0',
    '甲:1',
    '乙:1,2,3',
  ])
})

test.each([
  ['[{"content":"a"},null,{"content":"b"}]', 'ab'],
  ['[]', ''],
  ['{"content":"a"}', ''],
  ['[{"content":"a"},{"con', ''],
  ['12', '12'],
  ['[笑] 好', '[笑] 好'],
])('the transcript %s reads "%s"', (file, text) => {
  expect(transcriptText(file)).toBe(text)
})

test('a region lies in the joined picture, below the handwriting before it', () => {
  const block = (id: number, type: number) => ({ id, name: `b${id}`, type, height: id * 100 })
  const content = {
    pages: [{ name: 'p' }, { name: 'q', blocks: [block(1, 4), block(2, 0), block(3, 0), block(4, 0)] }],
  }
  const rectF = { left: 0.1, top: 0.2, right: 0.3, bottom: 0.4 }
  const asked = ['b3', 'gone'].map((blockName) => ({ pageName: 'q', blockName, rectF }))
  expect(regionsOf(content, asked)).toEqual([{ pageIndex: 1, blockId: 4, offset: 200, ...rectF }])
})

test.each([
  ['<font color="#f00">a<br>b\nc</font>', '<font color="#f00">a<br/>b<br/>c</font>'],
  ['<span style="font-weight: bold">a</span><span >b</span>', '<font style="font-weight: bold">a</font>b'],
  [
    '<font onclick="x()" class="c">a<img src="file:///x"><b>&lt;b</b></font><script>x()</script>',
    '<font>a&lt;b</font>',
  ],
  ['<br>', ''],
])('the text %s is stored as %s', (file, stored) => {
  expect(blockHtml(blockNodes(file))).toBe(stored)
})

test('a keyword is found in any case, across elements, and never in the markup', () => {
  const text = blockNodes('<font>of a (Br</font><font>idge</font>')
  const found = (word: string) => findWords(text, [word]).map(String)
  expect(['(bridge', 'font', ''].map(found)).toEqual([['(Bridge'], [], []])
})
