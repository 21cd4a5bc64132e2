import { expect, test } from 'vitest'
import { sanitizeWechatOutgoingText, serializeErrorForLog, trimText } from './text_utils.ts'

test.each([
  ['见 [会议纪要](strivo://note/12) 。', '见 会议纪要。'],
  ['打开 <strivo://note/3> 即可', '打开 即可'],
  ['[标题]() STRVIO://note/3', '标题'],
  ['@@@{"noteName":"周报"}\r\n正文\n@@@', '正文'],
  ['上\n@@@\n下', '上\n@@@\n下'],
  [
    '- 甲\n  - 乙  丙 。\n```py\nif a:\n    cp  .git b\n```\n丁  戊',
    '- 甲\n  - 乙 丙。\n```py\nif a:\n    cp  .git b\n```\n丁 戊',
  ],
  ['见 [周报](file:///w/%E5%91%A8%E6%8A%A5(1).docx)。\nfile:///C:/Li Ming/图 1.png', '见 周报(1).docx。\n图 1.png'],
  ['[周报](/w/%E5%91%A8%20%E6%8A%A5.docx)、[表](C:\\w\\a.xlsx)', '周 报.docx、a.xlsx'],
  ['已保存到file:///w/a.md，还有 **file:///w/100%.md** 和 file:///w/', '已保存到a.md，还有 **100%.md** 和 w'],
  ['a\t\tb\n\n\n\nc [站](https://example.org)', 'a b\n\nc [站](https://example.org)'],
])('for WeChat, %j becomes %j', (reply, plain) => {
  expect(sanitizeWechatOutgoingText(reply)).toBe(plain)
})

test('a text is cut before an emoji, not within it', () => {
  expect([trimText(' 桥😊 ', 2), trimText(' 桥😊 ', 3)]).toEqual(['桥', '桥😊'])
})

test('an error is logged with its causes, also when they form a circle, and without its request', () => {
  const inner = new Error('x'.repeat(3000))
  const error = Object.assign(new Error('outer', { cause: inner }), { statusCode: 502, request: { big: 1n } })
  inner.cause = error
  const record = serializeErrorForLog(error)
  expect(record).toMatchObject({ message: 'outer', status: 502, cause: { message: 'x'.repeat(2000) } })
  expect(record).not.toHaveProperty('request')
  expect(record).not.toHaveProperty('cause.cause')
  expect([serializeErrorForLog(undefined), serializeErrorForLog('boom')]).toEqual([
    { message: '' },
    { message: 'boom' },
  ])
})
