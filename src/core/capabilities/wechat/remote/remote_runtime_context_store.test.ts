import { expect, test } from 'vitest'
import { RemoteRuntimeContextStore } from './remote_runtime_context_store.ts'

test('a chat that is deleted while its answer is awaited begins anew with its question, and goes on', async () => {
  const chats = new Map<string, string[]>()
  let count = 0
  const store = new RemoteRuntimeContextStore(async ({ chatId = '', content, uid = '' }) => {
    const id = chats.has(chatId) ? chatId : `c${++count}`
    chats.set(id, [...(chats.get(id) ?? []), content])
    return { chatId: id, syncTime: '1', uid }
  })
  const question = { promptText: '廊桥？', modelCode: 'm', proxySessionId: 's' }
  const place = await store.saveRemoteRuntimeUserMessage(question)
  chats.clear()
  if (place) await store.saveRemoteRuntimeAssistantMessage(place, '在浙南', question)
  await store.saveRemoteRuntimeUserMessage({ ...question, promptText: '有几座？' })
  expect([...chats.values()]).toEqual([['在浙南', '廊桥？', '有几座？']])
})

test.each([
  ['the answer', 'assistant', { chatId: 'old', content: '在浙南' }],
  ['the question of a chat that begins anew', 'user', { chatId: 'new', content: '廊桥？' }],
])('%s is kept here when the cloud does not take it', async (_case, refused, message) => {
  const kept: unknown[] = []
  const store = new RemoteRuntimeContextStore(
    async ({ role, uid = '' }) => {
      if (role === refused) throw new Error('offline')
      return { chatId: 'new', syncTime: '1', uid }
    },
    async (unsent) => void kept.push(unsent),
  )
  const question = { promptText: '廊桥？', modelCode: 'm', proxySessionId: 's' }
  await store.saveRemoteRuntimeAssistantMessage({ chatId: 'old', syncTime: '', uid: 'u' }, '在浙南', question)
  expect(kept).toMatchObject([{ ...message, uid: 'u' }])
})
