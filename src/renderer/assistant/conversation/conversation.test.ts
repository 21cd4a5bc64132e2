import { expect, test } from 'vitest'
import { normalizeChatMessages } from '../history_store/chat_messages.ts'
import { type ChatViewMessage, normalizeHistoryMessagesToUi } from './conversation.ts'

test('what this page has asked keeps its place before what came from WeChat later', () => {
  const own = (id: string, role: 'assistant' | 'user', createTime: number): ChatViewMessage => {
    return { id, uid: 'u1', role, content: id, createTime, isOwn: true }
  }
  const stored = normalizeChatMessages(
    [
      { sid: 'asked here', uid: 'u1', role: 'user', content: 'asked here', createTime: 1e12 + 1 },
      { sid: 'from WeChat', uid: 'u2', role: 'user', content: 'from WeChat', createTime: 1e12 + 3 },
    ],
    'c1',
  )
  const shown = [own('asked here', 'user', 1e12 + 1), own('not stored yet', 'assistant', 1e12 + 4)]
  const order = normalizeHistoryMessagesToUi(stored, [], shown).map(({ id }) => id)
  expect(order).toEqual(['asked here', 'not stored yet', 'from WeChat'])
})
