import { expect, test } from 'vitest'
import { createSentence, wordsToHtml } from './format_words.ts'
import { type OcrResult, reorganizeText } from './reorganize_text.ts'

const WIDTH = 1000
const box = (left: number, top: number, right: number, bottom: number) => [
  { x: left, y: top },
  { x: right, y: bottom },
]

/** Each character takes 30 points; a line is 40 high. */
function line(text: string, left: number, top: number, end = left + text.length * 30) {
  const at = (place: number, length: number) => box(left + place * 30, top, left + (place + length) * 30, top + 40)
  const words = [...text.matchAll(/\S+/g)].map(({ 0: content, index }) => ({
    content,
    coord: at(index, content.length),
  }))
  const units = Array.from(text, (content, place) => ({ content, coord: at(place, 1) })).filter(
    ({ content }) => content !== ' ',
  )
  const last = words.at(-1)
  if (last) last.coord = box(last.coord[0]?.x ?? 0, top, end, top + 40)
  return { coord: box(left, top, end, top + 40), words, word_units: units }
}
const read = (...lines: object[]) => ({ pages: [{ width: WIDTH, lines }] }) as OcrResult

test.each([
  ['words of a line that fills the page', [line('你好 世界', 20, 0, 990)], '你好 世界'],
  ['a short line ends its paragraph', [line('你好', 20, 0)], '你好\n'],
  ['an indented line begins one', [line('你好', 20, 0, 990), line('世界', 120, 50, 990)], '你好\n\t\t世界'],
  ['so does one after a gap', [line('你好', 20, 0, 990), line('世界', 20, 200, 990)], '你好\n世界'],
  ['lines that go on, in any order', [line('世界', 20, 50, 990), line('你好', 20, 0, 990)], '你好世界'],
  ['a comma follows its language', [line('好,a,', 20, 0, 990)], '好，a,'],
  ['Latin words of two lines stay apart', [line('one', 20, 0, 990), line('two', 20, 50, 990)], ' one two'],
])('%s', (_case, lines, text) => {
  const { bean } = reorganizeText(read(...lines), [])
  expect(bean.words.map((word) => word.content).join('')).toBe(text)
})

test('each block gets its words with places that count from its own top', () => {
  const blocks = [
    { index: 0, top: 0, height: 0.1 },
    { index: 2, top: 0.1, height: 0.1 },
  ]
  const { ofBlocks } = reorganizeText(read(line('上', 20, 10, 990), line('下', 20, 110, 990)), blocks)
  expect(ofBlocks.map(({ words }) => words)).toEqual([
    ['上', ' '],
    // Something else stands between the two blocks.
    ['\n', '下', ' '],
  ])
  expect(ofBlocks[1]?.regions[1]?.top).toBeCloseTo(10 / 9.2)
})

const words = (text: string) => Array.from(text, (content) => ({ content }))

test.each([
  ['', '', 0],
  ['好的。a', '<span data-ocr-id="ocr_sentence_0">好的。</span><span data-ocr-id="ocr_sentence_1">a</span>', 2],
  ['a\n', '<span data-ocr-id="ocr_sentence_0">a</span></p><p>', 1],
  ['\ta<b', '&#12288;<span data-ocr-id="ocr_sentence_0">a&lt;b</span>', 1],
])('%j becomes sentences', (text, html, sentences) => {
  const result = wordsToHtml(words(text))
  expect(result.html).toBe(`<p><p>${html}</p></p>`)
  expect(result.contentText).toBe(text.trim())
  expect(Object.keys(result.ocrInfo)).toHaveLength(sentences + 1)
})

test('two blanks in a row end a sentence, as does every one after them', () => {
  expect(Object.keys(wordsToHtml(words('a   b')).ocrInfo)).toHaveLength(4)
})

test('the lines of a sentence are found by the places of its words', () => {
  const word = (left: number, top: number, blockName = 'a') => ({
    content: '字',
    blockName,
    rectF: { left, top, right: left + 10, bottom: top + 10 },
  })
  const { lineRectFList } = createSentence(
    [word(10, 10), { content: ' ' }, word(30, 10), word(5, 30), word(20, 30, 'b')],
    3,
  )
  expect(lineRectFList.map(({ rectF, blockName }) => [blockName, ...Object.values(rectF)])).toEqual([
    ['a', 10, 10, 40, 20],
    ['a', 5, 30, 15, 40],
    ['b', 20, 30, 30, 40],
  ])
})
