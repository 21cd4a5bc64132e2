import { expect, test } from 'vitest'
import { markdownOfHtml } from '../../../../note_format/text/html_markdown.ts'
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

test.each([
  ['code', '看：\n```\na = 1\n\n\nb = 2\n```\n\n```\n  c\n\n```\n完'],
  ['code that shows fences', '````\n```js\na\n```\n````'],
  ['quotations', '> 一\n>\n> 二\n> > 三\n\n> 另一段'],
  ['lines of one paragraph', '# 诗\n春眠**不觉**晓\n处处闻啼鸟\n\n<u>夜来</u>风雨声'],
  ['formulas', '$$\na = b\n\nc = d\n$$'],
  ['links, to another file too', '见[站](https://a.example/b)和[笔记](./%E7%94%B2%20b.md#c)'],
  ['lists and tables', '买：\n- 纸\n  - 道林\n\n1. 一\n2. 二\n\n| 甲 | 乙 |\n| --- | --- |\n| 1 | 2 |\n\n末'],
])('a note from Markdown gives it back: %s', (_case, markdown) => {
  expect(markdownOfHtml(toNewText(markdown, '名').html)).toBe(markdown)
})

const TABLE = '| 甲 | 乙 |\n| --- | --- |\n| 1 | 2 |'
test.each([
  ['a list', '- 纸\n\n末', '</ul>', '</ul><ul data-start-line="0"><li>笔</li></ul>', '- 纸\n- 笔\n\n末'],
  ['a table', TABLE + '\n\n末', '</tbody>', '<tr><td>3</td><td>4</td></tr></tbody>', TABLE + '\n| 3 | 4 |\n\n末'],
])('what stands below %s does not become part of it when that has grown', (_case, markdown, end, added, grown) => {
  const { html } = toNewText(markdown, '名')
  expect(markdownOfHtml(html.replace(end, added))).toBe(grown)
})
