import { expect, test } from 'vitest'
import { toNewText } from './markdown_html.ts'

test.each([
  ['what code has in brackets', '取 `arr[0]` 和 `a*b*c`', '取 arr[0] 和 a*b*c'],
  ['what stands between two lines of dashes', '---\n车次: G7\n---\n正文', '车次: G7\n正文'],
  ['no more in a table than its words', '|名|数|\n|:-:|--:|\n|甲|1|', '名 数\n甲 1'],
  ['the words behind a picture', '![图](https://a.example/1.png) 见上', '图 见上'],
])('a note from Markdown keeps %s', (_case, markdown, text) => {
  expect(toNewText(markdown, '名').text).toBe(text)
})

test('code in a note from Markdown keeps its indentation', () => {
  const { html } = toNewText('```\nif a < 1:\n    b  = 2\n```', '名')
  expect(html.replace(/<[^>]+>/g, '|')).toBe('|if a &lt; 1:||\u00A0\u00A0\u00A0 b\u00A0 = 2|')
})
