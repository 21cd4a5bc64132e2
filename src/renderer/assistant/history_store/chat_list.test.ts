import { expect, test } from 'vitest'
import { ChatList } from './chat_list.ts'
import type { ChatHistoryPorts } from './chat_ports.ts'

test('an answer that the cloud has not taken stays unread, whatever the cloud says of its chat', async () => {
  const chat = { chatId: 'c', name: '廊桥', createTime: 1, updateTime: 2 }
  const stored: unknown[] = []
  const local = async (route: string, fields: object) => {
    if (route === '/list-summaries') return [{ ...chat, readFlag: false, localAction: 2 }]
    return stored.push([route, fields]) > 0
  }
  const list = new ChatList({
    userId: () => 'u',
    isOnline: () => true,
    local: local as ChatHistoryPorts['local'],
    cloud: async () => ({ code: 200, message: '', data: [{ ...chat, readFlag: 1 }] }),
    storage: { getJson: () => undefined, setJson: () => undefined },
    warn: () => undefined,
  })
  await list.syncChatSessionList()
  expect(stored).toMatchObject([['/replace-summaries', { sessions: [{ chatId: 'c', readFlag: false }] }]])
})
