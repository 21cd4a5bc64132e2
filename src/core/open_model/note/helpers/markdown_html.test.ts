import { expect, test } from 'vitest'
import { toNewText } from './markdown_html.ts'

test.each([
  ['what code has in brackets', '取 `arr[0]` 和 `a*b*c`', '取 arr[0] 和 a*b*c'],
  ['what stands between two lines of dashes', '---\n车次: G7\n---\n正文', '车次: G7\n正文'],
  ['the words behind a picture', '![图](https://a.example/1.png) 见上', '图 见上'],
])('a note from Markdown keeps %s', (_case, markdown, text) => {
  expect(toNewText(markdown, '名').text).toBe(text)
})
