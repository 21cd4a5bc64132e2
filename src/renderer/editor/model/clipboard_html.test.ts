import { expect, test } from 'vitest'
import { decodeCopiedHtml, encodeCopiedHtml, htmlToPlainText } from './clipboard_html.ts'
import { flattenListHtml } from './flatten.ts'
import { listLevelNumber, toRomanNumeral } from './list_labels.ts'
import { listFragmentWrappers } from './list_fragments.ts'

test.each([
  [1, 12, '12'],
  [2, 26, 'Z'],
  [2, 27, 'AA'],
  [2, 52, 'AZ'],
  [3, 14, 'xiv'],
  [4, 3, '3'],
  [6, 4, 'iv'],
])('item number of level %i, item %i: %s', (level, index, text) => {
  expect(listLevelNumber(level, index)).toBe(text)
})

test('roman numerals at their ends', () => {
  expect([0, 3999, 4000].map(toRomanNumeral)).toEqual(['', 'mmmcmxcix', 'mmmm'])
})

const TASKS =
  '<ul class="vizevid-task-container"><li class="vizevid-task-item active">a</li><li class="vizevid-task-item">b</li></ul>'

test.each([
  ['numbers from the start', '<ol start="3"><li>a</li><li>b</li></ol>', '<p>3. a</p><p>4. b</p>'],
  ['check boxes', TASKS, '<p>▣ a</p><p>◻ b</p>'],
  [
    'a nested list between two items',
    '<ol><li>a</li><li style="list-style-type: none;"><ul><li>b</li></ul></li><li>c</li></ol>',
    '<p>1. a</p><p>&nbsp;&nbsp;&nbsp;&nbsp;- b</p><p>3. c</p>',
  ],
  [
    'a list behind the text of its item',
    '<ul><li>a<ol><li>b</li></ol></li></ul>',
    '<p>- a</p><p>&nbsp;&nbsp;&nbsp;&nbsp;a. b</p>',
  ],
  [
    'a nested list with its tags on lines of their own',
    '<ul><li>a\n<ol>\n<li>b</li>\n</ol>\n</li>\n<li>c</li></ul>',
    '<p>- a\n\n</p><p>&nbsp;&nbsp;&nbsp;&nbsp;a. b</p>\n<p>- c</p>',
  ],
  ['words of two lines stay apart', '<p>ab<br>cd<br></p>', '<p>ab cd</p>'],
])('other programs see %s', (_case, html, flat) => {
  expect(flattenListHtml(html, undefined, false)).toBe(flat)
  expect(decodeCopiedHtml(encodeCopiedHtml(html))).toBe(html)
})

test('other programs see neither the place of the caret behind code nor a blank before quoted lines', () => {
  const quoted = (text: string) => `<p data-mce-type="quoteList">${text}</p>`
  const copied = encodeCopiedHtml(`${quoted('<span data-mce-type="code">a</span>\u200B b')}\n${quoted('c')}`)
  expect(copied).not.toContain('\u200B')
  expect(htmlToPlainText(copied)).toBe('a b\nc')
})

test('other programs see which way a paragraph runs, and what is quoted', () => {
  const seen = (html: string) => encodeCopiedHtml(html).replace(/<!--.*?-->/gs, '')
  expect(seen('<p></p><p style="x">1. <b>مرحبا</b> a</p><td>שלום</td><p>a مرحبا</p>')).toBe(
    '<p></p><p dir="rtl" style="x">1. <b>مرحبا</b> a</p><td dir="rtl">שלום</td><p>a مرحبا</p>',
  )
  const quoted = '<p data-mce-type="quoteList">桥</p>'
  expect(seen(`${quoted}<p>水</p>`)).toBe(`<blockquote>${quoted}</blockquote><p>水</p>`)
})

test('a copy that starts inside a list keeps its number', () => {
  const info = { position: 4, totalCount: 6, startNumber: 1, actualNumber: 5 }
  expect(flattenListHtml('<ol start="1"><li>a</li></ol>', info, false)).toBe('<p>5. a</p>')
})

test.each([
  ['two paragraphs', '<p>a</p>\n<p>b</p>', 'a\nb'],
  ['marked words stay apart', '<p><strong>a</strong> <em>b</em></p>', 'a b'],
  ['code and paths stay whole', '<p>x /* y */ \\\\nas\\docs &lt;b&gt;</p>', 'x /* y */ \\\\nas\\docs <b>'],
  ['what stands alone on a line goes', '<p>a</p><p>\\\\n</p><p>b</p>', 'a\n\nb'],
  [
    'code keeps its indentation, and the pipe at the end of a line',
    '<p>\u00A0 if a |</p>\n<p>&nbsp;&nbsp;&nbsp; b</p>',
    '  if a |\n    b',
  ],
  [
    'lines of a cell stay apart in its row',
    '<table><tbody>\n<tr>\n<td>Sum of<p>all</p></td>\n<td><p>a</p>\n<p>b</p></td>\n</tr>\n<tr><td>c</td><td>d</td></tr></tbody></table>',
    'Sum of all\ta b\nc\td',
  ],
  ['nothing', undefined, ''],
])('plain text: %s', (_case, html, text) => {
  expect(htmlToPlainText(html)).toBe(text)
})

test('broken encodings and half letters do no harm', () => {
  expect(decodeCopiedHtml('<!-- x-hugerte/encode-html --><!-- %E4%A -->a')).toContain('%E4%A')
  expect(decodeCopiedHtml(encodeCopiedHtml('<p>\uD83D</p>'))).toBe('<p>\uFFFD</p>')
})

test('the whole text of a done task copies as an open task, a part of it as words', () => {
  const body = document.createElement('div')
  body.innerHTML = TASKS
  const text = body.querySelector('li')!.firstChild!
  text.nodeValue = 'abc'
  const range = document.createRange()
  range.selectNodeContents(text)
  const ancestors = [text, text.parentNode!, text.parentNode!.parentNode!]
  const [item, list] = listFragmentWrappers(ancestors, range)
  expect([item?.className, list?.className]).toEqual(['vizevid-task-item', 'vizevid-task-container'])
  range.setEnd(text, 2)
  expect(listFragmentWrappers(ancestors, range)).toEqual([])
})
