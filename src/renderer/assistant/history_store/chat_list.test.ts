import { expect, test } from 'vitest'
import { ChatList } from './chat_list.ts'
import type { ChatHistoryPorts } from './chat_ports.ts'

test('an answer that the cloud has not taken stays unread, whatever the cloud says of its chat', async () => {
  const chat = { chatId: 'c', name: '廊桥', createTime: 1, updateTime: 2 }
  const stored: unknown[] = []
  const local = async (route: string, fields: object) => {
    if (route === '/list-pending-delete') return []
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

test('after a question the chats are compared only when the cloud knows more than this page', async () => {
  const chat = (chatId: string, syncTime: string) => ({ chatId, name: chatId, updateTime: 2, syncTime, readFlag: 1 })
  let inCloud = [chat('a', '1'), chat('b', '1')]
  const marks = new Map<string, unknown>()
  const calls: string[] = []
  const list = new ChatList({
    userId: () => 'u',
    isOnline: () => true,
    local: (async (route: string) => {
      calls.push(route)
      return route.startsWith('/list-') ? [] : true
    }) as ChatHistoryPorts['local'],
    cloud: async () => ({ code: 200, message: '', data: inCloud }),
    storage: { getJson: (key) => marks.get(key), setJson: (key, value) => marks.set(key, value) },
    warn: () => undefined,
  })
  const callsOf = async (chats: typeof inCloud) => {
    inCloud = chats
    calls.length = 0
    await list.syncNews('asked')
    return calls.filter((route) => route === '/replace-summaries').length
  }
  await list.syncChatSessionList({ force: true })
  expect(await callsOf(inCloud)).toBe(0)
  expect(await callsOf([chat('a', '2'), chat('b', '1')])).toBe(1)
  expect(await callsOf([chat('a', '2')])).toBe(1)
  await list.changeChat('a', async () => undefined)
  expect(await callsOf([chat('a', '3')])).toBe(0)
})

test('a refused deletion is sent again, but not of a chat in which somebody has asked on since', async () => {
  const calls: unknown[] = []
  const list = new ChatList({
    userId: () => 'u',
    isOnline: () => true,
    local: (async (route: string, fields: object) => {
      if (route === '/list-pending-delete') return ['old', 'asked'].map((chatId) => ({ chatId, syncTime: '9' }))
      if (route === '/list-summaries') return []
      return calls.push([route, fields]) > 0
    }) as ChatHistoryPorts['local'],
    cloud: async (call, fields) => {
      calls.push([call, fields])
      const data = [
        { chatId: 'old', syncTime: '9' },
        { chatId: 'asked', syncTime: '10' },
      ]
      return { code: 200, message: '', data }
    },
    storage: { getJson: () => undefined, setJson: () => undefined },
    warn: () => undefined,
  })
  await list.syncChatSessionList()
  expect(calls).toMatchObject([
    ['getEffectiveList', {}],
    ['/mark-delete-status', { chatIds: ['asked'], deleteStatus: 'exist' }],
    ['delChat', { chatIds: 'old' }],
    ['/remove-chats', { chatIds: ['old'] }],
    ['/replace-summaries', { sessions: [{ chatId: 'asked' }] }],
  ])
})
