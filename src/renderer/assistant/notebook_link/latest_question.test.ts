import { expect, test } from 'vitest'
import { normalizeChatMessages } from '../history_store/chat_messages.ts'
import { findLatestQuestion } from './latest_question.ts'

const T = 1.7e12
const user = (uid: string, createTime: number) => ({ role: 'user', content: uid, sid: `q-${uid}`, uid, createTime })
const own = (uid: string, createTime: number) => ({ ...user(uid, createTime), sid: `mentra-${T}-${uid}` })
const answer = (uid: string | undefined, createTime: number) => ({ role: 'assistant', content: '答', uid, createTime })

test.each([
  ['asked last', [user('a', T), answer('a', T + 1), user('b', T + 2)], ['b', 'open']],
  ['answered', [user('a', T), answer('a', T + 1)], ['a', 'answered']],
  ['answered by a client that names no turn', [user('a', T), answer(undefined, T)], ['a', 'answered']],
  [
    'asked while the answer before was stopped, which is saved later',
    [user('a', T), user('b', T + 2), answer('a', T + 3)],
    ['b', 'open'],
  ],
  ['answered, by a clock that is behind', [user('a', T + 9), answer('a', T)], ['a', 'answered']],
  ['asked on another computer since', [user('a', T), own('b', T + 1)], ['a', 'of-a-computer']],
  ['from WeChat', [{ ...user('a', T), sid: `wechat:friend-${T}` }], [undefined, 'of-a-computer']],
  [
    'newer than the last look, though a computer with a fast clock asked',
    [user('c', T), own('b', T + 9)],
    ['c', 'open'],
    'q-a',
  ],
  ['as old as the last look', [user('a', T), own('b', T + 9)], ['a', 'of-a-computer'], 'q-a'],
])('a question that is %s', (_case, messages, [uid, state], known?: string) => {
  const latest = findLatestQuestion({ messages: normalizeChatMessages(messages, 'c') }, known)
  expect([latest.user?.uid, latest.state]).toEqual([uid, state])
})
