import { expect, test } from 'vitest'
import { normalizeChatMessages } from '../history_store/chat_messages.ts'
import { type ChatViewMessage, normalizeHistoryMessagesToUi } from './conversation.ts'
import type { ExecutionProcessCacheRecord } from './execution_process_cache.ts'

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

test.each([
  ['a whole answer', undefined, '1s'],
  ['a stopped answer', '已停止', '2s'],
])('%s of 1.6 seconds says how long it took', (_case, subText, time) => {
  const [askedAt, uid] = [1e12 + 1, 'u']
  const stored = normalizeChatMessages(
    [
      { sid: 'q', uid, role: 'user', content: '问', createTime: askedAt },
      { sid: 'a', uid, role: 'assistant', content: '答', createTime: askedAt + 1600, subText },
    ],
    'c1',
  )
  expect(normalizeHistoryMessagesToUi(stored, [], [])[1]?.thinkingTime).toBe(time)
})

test('an answer that was stopped or cut off by closing the page says so, until it is there after all', () => {
  const process = (uid: string, status: ExecutionProcessCacheRecord['status']): ExecutionProcessCacheRecord => {
    return { uid, status, assistantId: `a${uid}`, requestId: uid, thinkingTime: '', subText: '', runtimeParts: [] }
  }
  const say = (sid: string, uid: string, role: string) => ({ sid, uid, role, content: sid, createTime: 1e12 + 1 })
  const stored = normalizeChatMessages(
    [
      say('q1', '1', 'user'),
      say('q2', '2', 'user'),
      say('answer', '2', 'assistant'),
      say('q3', '3', 'user'),
      say('q4', '4', 'user'),
      say('q5', '5', 'user'),
    ],
    'c1',
  )
  const step = { key: 's1', type: 'reasoning', text: '先找文件夹' } as const
  const stopped = { ...process('4', 'stopped'), subText: '已停止', runtimeParts: [step] }
  const begun = {
    ...process('5', 'running'),
    runtimeParts: [step, { key: 't1', type: 'text', text: '第一条' } as const],
  }
  const processes = [process('1', 'running'), process('2', 'running'), process('3', 'stopped'), stopped, begun]
  const shown = normalizeHistoryMessagesToUi(stored, processes, [])
  const contents = shown.map(({ content, subText }) => content || subText)
  expect(contents).toEqual([
    'q1',
    '应用异常关闭，请重试！',
    'q2',
    'answer',
    'q3',
    'q4',
    '已停止',
    'q5',
    '第一条\n\n> 应用异常关闭，请重试！',
  ])
})
