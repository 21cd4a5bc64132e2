import { expect, test } from 'vitest'
import { joinLines, type PrintedLine } from './copied_text.ts'

const EDGE = 400

/** A letter is 10 wide, a Chinese one 20, and so is a line high. */
const line = (row: number, text: string, left = 0): PrintedLine => {
  const right = left + text.split('').reduce((sum, letter) => sum + (letter > '\u2E80' ? 20 : 10), 0)
  return { text, whole: text, left, right, top: row * 25, bottom: row * 25 + 20, starts: [left], edge: EDGE }
}

test.each<[string, PrintedLine[], string]>([
  [
    'a Chinese paragraph, with the next one after a short line',
    [
      line(0, '能量既不会凭空产生，也不会凭空消失，只会'),
      line(1, '从一种形式转化为另一种形式。对于一个系统'),
      line(2, '也是如此。'),
      line(3, '克劳修斯的表述是：热量不能自发地从低温物'),
    ],
    '能量既不会凭空产生，也不会凭空消失，只会从一种形式转化为另一种形式。对于一个系统也是如此。\n克劳修斯的表述是：热量不能自发地从低温物',
  ],
  [
    'ragged lines of English words',
    [
      line(0, 'Many programs use it to find the app'),
      line(1, 'that can view files, and all the apps'),
      line(2, 'for one.'),
    ],
    'Many programs use it to find the app that can view files, and all the apps for one.',
  ],
  [
    'a heading above its text, and a paragraph that begins further in',
    [
      line(0, '第三章　热力学第一定律的两种说法'),
      line(2, '能量既不会凭空产生，也不会凭空消失，只会'),
      line(3, '对于一个封闭系统，内能的增加等于功', 40),
    ],
    '第三章　热力学第一定律的两种说法\n能量既不会凭空产生，也不会凭空消失，只会\n对于一个封闭系统，内能的增加等于功',
  ],
  [
    'verse that is as wide as its column',
    ['白日依山尽，', '黄河入海流。'].map((text, row) => ({ ...line(row, text), edge: 120 })),
    '白日依山尽，\n黄河入海流。',
  ],
  [
    'a list in two columns, where a word is divided',
    [
      { ...line(0, 'loadings the columns hold the eigen-'), starts: [0, 90] },
      line(1, 'vectors, in the state-of-the-', 90),
      line(2, 'art form, with its print method', 90),
      { ...line(3, 'center   the means that were taken away'), starts: [0, 90] },
      { ...line(4, 'na.action what happens'), starts: [0, 90] },
    ],
    'loadings the columns hold the eigenvectors, in the state-of-the-art form, with its print method\ncenter   the means that were taken away\nna.action what happens',
  ],
])('copied out of a PDF: %s', (_case, lines, text) => {
  expect(joinLines(lines)).toBe(text)
})
