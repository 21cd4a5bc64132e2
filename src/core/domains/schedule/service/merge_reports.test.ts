import { expect, test } from 'vitest'
import { mergeReports } from './merge_reports.ts'

const text = '<h2>今天</h2><ol start="1"><li>选题会</li><li>取纸样</li></ol><p><br></p>'

test.each([
  ['the same text', text, text, text],
  ['a text and an empty one', text, '', text],
  ['a line more on either side', `${text}<p>甲</p>`, `<p>乙</p>${text}`, `<p>乙</p>${text}<p>甲</p>`],
  [
    'another item of one list',
    text,
    text.replace('</ol>', '<li>改稿</li></ol>'),
    text.replace('</ol>', '<li>改稿</li></ol>'),
  ],
  [
    'one line changed on both sides',
    '<p>会开了</p><p>完</p>',
    '<p>会没开</p><p>完</p>',
    '<p>会开了</p><p>会没开</p><p>完</p>',
  ],
  [
    'other tags around the same words',
    '<p id="a"><b>一</b> 二</p>',
    '<p id="b">一 二</p>',
    '<p id="a"><b>一</b> 二</p>',
  ],
  ['loose words and pictures', '前<img src="1">后', '<img src="1">后<img src="2">', '前<img src="1">后<img src="2">'],
])('%s', (_case, own, other, merged) => {
  expect(mergeReports(own, other)).toBe(merged)
  expect(mergeReports(merged, other)).toBe(merged)
})
