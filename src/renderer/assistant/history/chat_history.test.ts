import { expect, onTestFinished, test } from 'vitest'
import { createApp, shallowRef } from 'vue'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { createConversation } from '../conversation/conversation.ts'
import { type ChatHistory, useChatHistory } from './chat_history.ts'

test('the chats stay listed while the core is away, and come anew with the next one', async () => {
  const chat = { userId: 'u1', createTime: 1, updateTime: 2, readFlag: true, localAction: 0 }
  const summary = (chatId: string, name: string) => ({ ...chat, chatId, name, deleteStatus: 'exist' as const })
  const chats = [summary('c1', '廊桥')]
  fakeBridge.reset()
  fakeBridge.onCore('/mentra-chat-local/list-summaries', () => chats)
  let history!: ChatHistory
  const app = createApp({
    setup() {
      history = useChatHistory(shallowRef(createConversation()), () => undefined)
      return () => undefined
    },
  })
  onTestFinished(() => app.unmount())
  app.mount(document.createElement('div'))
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
