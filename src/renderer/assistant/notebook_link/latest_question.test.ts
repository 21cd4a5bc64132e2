import { expect, test } from 'vitest'
import { normalizeChatMessages } from '../history_store/chat_messages.ts'
import { findLatestQuestion } from './latest_question.ts'

const T = 1.7e12
const user = (uid: string, createTime: number) => ({ role: 'user', content: uid, sid: `q-${uid}`, uid, createTime })
const answer = (uid: string | undefined, createTime: number) => ({ role: 'assistant', content: '答', uid, createTime })

test.each([
  ['asked last', [user('a', T), answer('a', T + 1), user('b', T + 2)], ['b', false]],
  ['answered', [user('a', T), answer('a', T + 1)], ['a', true]],
  ['answered by a client that names no turn', [user('a', T), answer(undefined, T)], ['a', true]],
  [
    'asked while the answer before was stopped, which is saved later',
    [user('a', T), user('b', T + 2), answer('a', T + 3)],
    ['b', false],
  ],
  ['answered, by a clock that is behind', [user('a', T + 9), answer('a', T)], ['a', true]],
])('a question that is %s', (_case, messages, [uid, isAnswered]) => {
  const latest = findLatestQuestion({ messages: normalizeChatMessages(messages, 'c') })
  expect([latest?.user.uid, latest?.isAnswered]).toEqual([uid, isAnswered])
})

test('a chat without a question has nothing to answer', () => {
  expect(findLatestQuestion({ messages: normalizeChatMessages([answer('a', T)], 'c') })).toBeUndefined()
})
