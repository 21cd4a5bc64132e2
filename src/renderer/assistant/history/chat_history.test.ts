import { expect, onTestFinished, test, vi } from 'vitest'
import { createApp, nextTick, ref, shallowRef } from 'vue'
import config from '../../../base/config.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { createConversation } from '../conversation/conversation.ts'
import { type ChatHistory, useChatHistory } from './chat_history.ts'

const chat = { userId: 'u1', createTime: 1, updateTime: 2, readFlag: true, localAction: 0 }
const summary = (chatId: string, name: string) => ({ ...chat, chatId, name, deleteStatus: 'exist' as const })

const isListShown = ref(true)

function mountHistory(): ChatHistory {
  let history!: ChatHistory
  const app = createApp({
    setup() {
      history = useChatHistory(shallowRef(createConversation()), () => undefined, isListShown)
      return () => undefined
    },
  })
  onTestFinished(() => app.unmount())
  app.mount(document.createElement('div'))
  return history
}

test('the chats stay listed while the core is away, and come anew with the next one', async () => {
  const chats = [summary('c1', '廊桥')]
  fakeBridge.reset()
  fakeBridge.onCore('/mentra-chat-local/list-summaries', () => chats)
  const history = mountHistory()
  const titles = () => history.entries.value.map(({ title }) => title)
  await expect.poll(titles).toEqual(['廊桥'])

  fakeBridge.isCoreDown = true
  await history.refresh()
  expect(titles()).toEqual(['廊桥'])
  fakeBridge.isCoreDown = false
  chats.push(summary('c2', '风雨桥'))
  fakeBridge.raise('bridge:changed', { port: 46589 })
  await expect.poll(titles).toEqual(['廊桥', '风雨桥'])
})

test('an opened chat loses its mark, and thousands of others are not loaded for it', async () => {
  let loads = 0
  fakeBridge.reset()
  fakeBridge.onCore('/mentra-chat-local/list-summaries', () => {
    loads++
    return [summary('c2', '风雨桥'), { ...summary('c1', '廊桥'), readFlag: false }]
  })
  const newest = { list: [summary('c3', '石桥')], page: 1, pageSize: 30, total: 3, hasMore: false }
  fakeBridge.onCore('/mentra-chat-local/list-summaries-page', () => newest)
  const history = mountHistory()
  await expect.poll(() => history.hasUnread.value).toBe(true)
  await history.choose('c1')
  expect(history.hasUnread.value).toBe(false)
  expect(history.entries.value.map(({ id }) => id)).toEqual(['c3', 'c2', 'c1'])
  expect(loads).toBe(1)
})

test('a last turn that the cloud has not taken goes up with the next refresh, unless its chat was deleted elsewhere', async () => {
  fakeBridge.reset()
  pageStorage.setJson('userInfo', { detail: { userId: 'u1' } })
  const chats = ['c1', 'gone', 'refused', 'edited', 'unknown'].map((id) => ({ ...summary(id, id), localAction: 2 }))
  const message = (role: 'user' | 'assistant', chatId: string, createTime: number) => {
    const content = `${role} of ${chatId}`
    const fields = { code: 0, contentType: 'text', attachments: [], tools: [], tool_calls: [], localAction: 2 } as const
    return { ...fields, role, content, sid: content, uid: chatId, createTime }
  }
  fakeBridge.onCore('/mentra-chat-local/list-pending-delete', () => [])
  fakeBridge.onCore('/mentra-chat-local/list-summaries', () => chats)
  fakeBridge.onCore('/mentra-chat-local/get-detail', ({ chatId }) => {
    const question = message('user', chatId, 1)
    const messages = chatId === 'refused' ? [question] : [question, message('assistant', chatId, 2)]
    return { ...summary(chatId, chatId), messages }
  })
  for (const route of ['replace-summaries', 'save-message', 'save-meta'] as const)
    fakeBridge.onCore(`/mentra-chat-local/${route}`, () => true as const)
  const { getChatDetail, getEffectiveList, saveChat } = config.URL_MENTRA_CHAT
  const listed = ['c1', 'refused', 'edited', 'unknown'].map((chatId) => ({ chatId }))
  fakeBridge.onCloud(getEffectiveList, () => ({ code: 200, data: listed }))
  // the note draft of its answer was changed here, which the cloud never gets
  const inCloud = (['user', 'assistant'] as const).map((role) => message(role, 'edited', 1))
  fakeBridge.onCloud(getChatDetail, ({ chatId }) => {
    if (chatId === 'unknown') return { code: 500 }
    const messages = chatId === 'edited' ? inCloud : [{ sid: 'earlier' }]
    return { code: 200, data: { chatId, messages } }
  })
  fakeBridge.onCloud(saveChat, ({ chatId }) => ({ code: 200, data: { chatId } }))
  await mountHistory().refresh()
  const sent = fakeBridge.cloudCalls.filter(({ url }) => url === saveChat).map(({ fields }) => fields['message'])
  expect(sent.map((text) => JSON.parse(String(text)))).toMatchObject([
    { content: 'user of c1' },
    { content: 'assistant of c1' },
  ])
})

test('the list comes from the cloud every 20 minutes while it is shown, and when it is shown after so long', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  onTestFinished(() => void vi.useRealTimers())
  fakeBridge.reset()
  pageStorage.setJson('userInfo', { detail: { userId: 'u1' } })
  fakeBridge.onCore('/mentra-chat-local/list-summaries', () => [])
  mountHistory()
  const asked = () => fakeBridge.cloudCalls.filter(({ url }) => url === config.URL_MENTRA_CHAT.getEffectiveList).length
  const wait = (minutes: number) => vi.advanceTimersByTime(minutes * 60_000)
  wait(20)
  await expect.poll(asked).toBe(1)
  isListShown.value = false
  await nextTick()
  wait(60)
  isListShown.value = true
  await expect.poll(asked).toBe(2)
  wait(20)
  await expect.poll(asked).toBe(3)
})
