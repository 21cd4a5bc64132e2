import { expect, test } from 'vitest'
import { dropEscapedLineBreaks } from './stored_html.ts'

test.each([
  '<p>\\n</p>',
  '<table><tbody><tr><td>\\n</td></tr></tbody></table>',
  '<p>换行符是<strong>\\n</strong></p>',
  '<p><strong>a</strong>\\n<em>b</em>\\n</p>',
  '<p>C:\\notes</p>',
])('a backslash and n that the user wrote stay: %s', (html) => {
  expect(dropEscapedLineBreaks(html)).toBe(html)
})

test('escaped line breaks between blocks go', () => {
  const html = '\\n<p>a</p>\\n\\n<ul>\\n<li>\\n<ul>\\n<li>b</li>\\n</ul>\\n</li>\\n</ul>\\n<hr>\\n'
  expect(dropEscapedLineBreaks(html)).toBe('<p>a</p><ul><li><ul><li>b</li></ul></li></ul><hr>')
})
