import { expect, test } from 'vitest'
import { asInCloud, normalizeChatMessages, shapeChatDetail } from './chat_messages.ts'
import { mergeChatMessages } from './merge_messages.ts'

const ask = (content: string, createTime: unknown, more = {}) => ({ role: 'human', content, createTime, ...more })
const reply = (content: string, createTime: unknown, more = {}) => ({ role: 'AI', content, createTime, ...more })
const uid = 't'
const card = { uid, attachments: [{ type: 'note-item', html: '<p>x</p>' }] }

test.each([
  ['times in three forms', [ask('c', '2030-01-01T00:00:00Z'), ask('b', 1.8e12), ask('a', '1700000000')], 'a b c'],
  ['an answer older than its question', [reply('r', 5, { uid }), ask('n', 7), ask('q', 9, { uid })], 'q r n'],
  ['a question stored twice', [ask('q', 10), ask('q', 20), ask('q', 90), ask(' ', 95)], 'q q'],
  ['a question asked twice', [ask('q', 10, { sid: 'mentra-1-a' }), ask('q', 20, { sid: 'mentra-2-b' })], 'q q'],
  ['the later of two answers', [ask('q', 1, { uid }), reply('new', 3, { uid }), reply('old', 2, { uid })], 'q new'],
  ['the answer with a card', [ask('q', 1, { uid }), reply('card', 2, card), reply('new', 3, { uid })], 'q card'],
  ['no raw note block', [ask('q', 1, { uid }), reply('r', 2, { uid }), reply('@@@ {', 3, { uid })], 'q r'],
])('a bare list of messages with %s', (_case, list, expected) => {
  const messages = normalizeChatMessages(shapeChatDetail(JSON.stringify(list))?.messages, 'chat')
  expect(mergeChatMessages(messages, []).map(({ content }) => content)).toEqual(expected.split(' '))
})

const LINES = '改动：已创建日程 例会\n运行命令'
test.each([
  [undefined, '好', undefined],
  ['已停止', '好', '已停止'],
  [LINES, `好\n\n${LINES}`, LINES],
  ['请求失败', '好', undefined],
  [`请求失败\n${LINES}`, `好\n\n${LINES}`, `已停止\n${LINES}`],
])('with the small lines %j the cloud gets %j, and a computer the text alone', (subText, content, inCloud) => {
  const sent = asInCloud({ content: '好', subText })
  expect(sent).toEqual({ content, subText: inCloud })
  expect(normalizeChatMessages([{ role: 'assistant', ...sent }], 'chat')).toMatchObject([{ content: '好' }])
})
