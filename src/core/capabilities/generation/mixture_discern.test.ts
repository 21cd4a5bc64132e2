import { expect, test } from 'vitest'
import type { MixtureNoteContent } from '../../../base/model/mixture_note_model.ts'
import { convertRegularParagraph, organizeContent } from './mixture_discern.ts'
import { calculateParagraphRects } from './mixture_text_layer.ts'

const heightsOf = (text: string) =>
  calculateParagraphRects(text).map(({ content, bounds }) => [content, Number((bounds.bottom - bounds.top).toFixed(2))])
const [LINE, GAP, TOP] = [49.23, 32.82, 164.1]

test.each([
  ['33 Chinese characters fill a line', '字'.repeat(33), [['字'.repeat(33), LINE]]],
  ['one more breaks it', '字'.repeat(34), [['字'.repeat(34), 98.46]]],
  ['Latin letters are half as wide', 'a'.repeat(66), [['a'.repeat(66), LINE]]],
  ['headings are larger', `# ${'字'.repeat(23)}`, [['字'.repeat(23), 147.69]]],
  ['a front matter takes no place', '---\nid: 1\n---', []],
  [
    'a to-do table',
    '| 序号 | 待办事项 | 负责人 |\n| --- | --- | --- |\n| 1 | 写报告 | |',
    [['第1项：写报告；负责人：无', LINE]],
  ],
  [
    'any other table',
    '| 名称 | |\n| - | - |\n|---|---|\n| 苹果 | 3 |',
    [
      ['表格第1行：名称：-；列2：-', LINE],
      ['表格第2行：名称：苹果；列2：3', LINE],
    ],
  ],
])('%s', (_case, text, heights) => expect(heightsOf(text)).toEqual(heights))

test.each([
  ['---', 20],
  ['![image]({"name":"a.png","height":"300"})', 300],
  ['![image]({"name":"a.png","height":0})', 200],
])('%s keeps its room free', (block, height) => {
  const [below] = calculateParagraphRects(`一\n${block}\n二`).slice(1)
  expect(below?.bounds.top).toBeCloseTo(TOP + LINE + GAP + height + GAP)
})

test('a recognised word with a line feed belongs to two lines', () => {
  const word = (content: string, left: number) => ({ content, rectF: { left, top: 0, right: left + 10, bottom: 10 } })
  expect(convertRegularParagraph({ words: [word('早', 0), word('安\n世', 10), word('界', 20)] })).toEqual([
    { content: '早安', bounds: { left: 0, top: 0, right: 20, bottom: 10 } },
    { content: '世界', bounds: { left: 10, top: 0, right: 30, bottom: 10 } },
  ])
})

test('handwriting and text are read from top to bottom, and only pages with either are counted', async () => {
  const written = (top: number, bottom = top) =>
    JSON.stringify({ words: [{ content: '手写', rectF: { left: 0, top, right: 9, bottom } }] })
  const files = new Map([
    ['above', written(100)],
    ['level', written(TOP, TOP + LINE)],
    ['text', '**正**文'],
    ['damaged', '{'],
  ])
  const page = (hw: string, text = 'text', pageState = 0) => ({
    pageState,
    hwSrc: { 'hw_total_trans.json': hw },
    src: { 'page.bin': text },
  })
  const pages = [page('damaged', ''), page('above', 'text', 1), page('above'), page('level')]
  const read = async (_noteId: string, name: unknown) => files.get(String(name as string))
  const organised = await organizeContent({ pages } as unknown as MixtureNoteContent, 'n1', read)
  const sentences = organised.success ? organised.aiDiscernBean.sentenceList.map(({ content }) => content) : []
  expect(sentences).toEqual(['第1页', '手写', '正文', '第2页', '手写', '正文'])
  const hidden = { pages: [page('above', 'text', 1)] } as unknown as MixtureNoteContent
  expect(await organizeContent(hidden, 'n1', read)).toEqual({ success: false, error: '无有效内容' })
})
