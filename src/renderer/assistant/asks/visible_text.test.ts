import { expect, test } from 'vitest'
import { visiblePieces } from './visible_text.ts'

const shown = (text: string) =>
  visiblePieces(text)
    .map((piece) => (piece.kind === 'turned' ? `<${piece.text}>` : piece.text))
    .join('')

test.each([
  ['blank lines', `ls\n${' \n'.repeat(80)}rm -rf ~`, 'ls\n〔80 个空行〕\nrm -rf ~'],
  ['blank lines in front', `${'\n'.repeat(80)}rm -rf ~`, '〔80 个空行〕\nrm -rf ~'],
  ['lines of signs that are never drawn', `ls\n${'\uFE0F \n'.repeat(80)}rm -rf ~`, 'ls\n〔80 个空行〕\nrm -rf ~'],
  ['blanks', `ls${' '.repeat(500)}; rm -rf ~`, 'ls〔500 个空格〕; rm -rf ~'],
  ['blanks with such signs between them', `ls${'  \uFE0F'.repeat(100)}; rm -rf ~`, 'ls〔300 个空格〕; rm -rf ~'],
  ['signs that turn the text', 'ls \u202Egpj.x', 'ls 〔隐形字符 U+202E〕gpj.x'],
  ['signs without width', 'r\u200Bm\r\u{E0041}', 'r〔隐形字符 U+200B〕m〔隐形字符 U+000D〕〔隐形字符 U+E0041〕'],
  ['letters that turn what stands between them', 'mv אב גד ; 1 ה', 'mv <אב גד> ; 1 <ה>'],
])('%s cannot hide a part of a text', (_case, text, expected) => {
  expect(shown(text)).toBe(expected)
})

test.each(['def f():\n\n\n\tif x:\n            return 1', '👨‍👩‍👧 的日程　记 ❤️\n❤️\n❤️\n❤️'])(
  '%j stays as it is',
  (text) => {
    expect(shown(text)).toBe(text)
  },
)
