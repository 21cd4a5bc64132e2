/** The page's chat history on computers of one account, with real cores and the development cloud. */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { type CoreProcess, startCore } from '../../src/core/testing/core_process.ts'
import { ChatList } from '../../src/renderer/assistant/history_store/chat_list.ts'
import type { ChatHistoryPorts, ChatStorePorts } from '../../src/renderer/assistant/history_store/chat_ports.ts'
import { ChatStore } from '../../src/renderer/assistant/history_store/chat_store.ts'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import { TestDevice } from '../cloud/test_device.ts'

const NO_ANSWER = { code: 500, message: 'offline', data: undefined }

let cloud: RunningCloud
let userId: string
let cores: CoreProcess[]

beforeEach(async () => {
  cloud = await startCloud()
  userId = cloud.control.createAccount({ mobile: '13800000001', password: 'secret12' }).userId
  cores = []
})
afterEach(() => Promise.all([cloud.close(), ...cores.map((core) => core.stop())]))

async function computer() {
  const core = await startCore({ userId })
  cores.push(core)
  const device = new TestDevice(cloud, userId)
  const stored = new Map<string, unknown>()
  const network = { isOnline: true }
  const ports: ChatHistoryPorts = {
    userId: () => userId,
    isOnline: () => network.isOnline,
    // a list may still be on its way when the test ends, and neither port fails
    local: async (route, fields) =>
      (await core.call(`/mentra-chat-local${route}`, fields).catch(() => undefined))?.data,
    cloud: async (call, fields) =>
      network.isOnline ? device.call(`cl/chat/${call}`, { ...fields }).catch(() => NO_ANSWER) : NO_ANSWER,
    storage: { getJson: (key) => stored.get(key), setJson: (key, value) => void stored.set(key, value) },
    warn: () => undefined,
  }
  const openPage = () => {
    const list = new ChatList(ports)
    const saveMessage: ChatStorePorts['saveMessage'] = (message) => ports.local('/save-message', message)
    const store = new ChatStore({ ...ports, saveMessage }, list)
    let time = Date.now()
    return {
      list,
      store,
      say: async (content: string, chatId?: string, more = {}) =>
        (await store.saveChatMessage({ chatId, message: { role: 'user', content, createTime: time++, ...more } }))
          .chatId,
      listed: async () => (await list.syncChatSessionList({ force: true })).sessions,
      texts: async (chatId: string) => (await store.loadChatDetail(chatId))?.messages.map(({ content }) => content),
    }
  }
  return { ...openPage(), openPage, network, core }
}

test('a chat reaches a second computer and stays there offline', async () => {
  const [a, b] = await Promise.all([computer(), computer()])
  const chatId = await a.say('廊桥在哪里', undefined, { uid: 't1' })
  await a.say('在浙南', chatId, { uid: 't1', role: 'assistant', subText: '已停止' })
  await a.say('余额不足', chatId, { uid: 't2', role: 'assistant', subText: '请求失败' })
  expect(await b.listed()).toMatchObject([{ id: chatId, title: '廊桥在哪里' }])
  await b.texts(chatId)

  b.network.isOnline = false
  expect(await b.listed()).toHaveLength(1)
  expect((await b.store.loadChatDetail(chatId))?.messages).toMatchObject([
    { content: '廊桥在哪里' },
    { content: '在浙南', subText: '已停止' },
    { content: '余额不足', subText: undefined },
  ])
  expect((await a.store.loadChatDetail(chatId))?.messages.at(-1)?.subText).toBe('请求失败')
})

test('a chat that was deleted elsewhere while an answer is awaited comes back with its question', async () => {
  const [a, b] = await Promise.all([computer(), computer()])
  const chatId = await a.say('earlier', undefined, { uid: 't1' })
  await a.say('廊桥在哪里', chatId, { uid: 't2' })
  await b.list.deleteChats(chatId)
  await a.listed()
  const newId = await a.say('在浙南', chatId, { uid: 't2', role: 'assistant' })
  expect(newId).not.toBe(chatId)
  for (const one of [a, b]) expect(await one.texts(newId)).toEqual(['廊桥在哪里', '在浙南'])
})

test("what the cloud refused and what was edited here outlives the cloud's copy", async () => {
  const a = await computer()
  const chatId = await a.say('one', undefined, { sid: 'mentra-1-a' })
  cloud.control.fault({ path: 'saveChat', code: 500 })
  await a.say('refused', chatId)
  const attachments = [{ id: 'card', name: 'card', html: 'edited' }]
  await a.store.updateMessageAttachments({ chatId, sid: 'mentra-1-a', attachments })
  cloud.control.writeChat({ userId, chatId, messages: [{ role: 'bot', content: 'elsewhere', createdAt: 4e9 }] })
  await a.texts(chatId)
  expect((await a.store.loadChatDetail(chatId))?.messages).toMatchObject([
    { content: 'one', attachments: [{ html: 'edited' }] },
    { content: 'refused' },
    { content: 'elsewhere', role: 'assistant', createTime: 4e12 },
  ])
})

test('a chat whose first saves failed is listed after a restart, and goes out whole with its next message', async () => {
  const a = await computer()
  cloud.control.fault({ path: 'saveChat', code: 500, count: 2 })
  const ownId = await a.say('one')
  expect(await a.say('two', ownId)).toBe(ownId)

  const page = a.openPage()
  expect(await page.listed()).toMatchObject([{ id: ownId, title: 'one' }])
  const [cloudId, sameId] = await Promise.all([page.say('three', ownId), page.say('four', ownId)])
  expect(sameId).toBe(cloudId)
  expect(await page.listed()).toMatchObject([{ id: cloudId }])
  const sent = ['one', 'two', 'three', 'four'].map((content) => ({ content }))
  expect(cloud.control.state({ userId }).chats).toMatchObject([{ chatId: cloudId, messages: sent }])
  expect(JSON.stringify(cloud.control.requests())).not.toContain(ownId)
})

test('an unreadable, refusing or lagging cloud takes nothing away and brings nothing back', async () => {
  const a = await computer()
  const [kept, deleted] = [await a.say('kept'), await a.say('deleted')]
  await a.listed()
  for (const fault of [{ code: 500 }, { body: '{"code":200,"data":"busy"}' }]) {
    cloud.control.fault({ path: 'getEffectiveList', ...fault })
    expect(await a.openPage().listed()).toHaveLength(2)
  }
  cloud.control.setChatBehaviour({ lags: true })
  await a.say('more', kept)
  await a.say('new')
  await a.list.deleteChats(deleted)
  expect((await a.listed()).map(({ title }) => title)).toEqual(['new', 'kept'])
  expect(await a.texts(kept)).toEqual(['kept', 'more'])
})

test('a refused deletion hides the chat, and is repeated until the cloud agrees', async () => {
  const a = await computer()
  const chatId = await a.say('one')
  cloud.control.fault({ path: 'delChat', code: 500, count: 2 })
  expect(await a.list.deleteChats(chatId)).toMatchObject({ success: false })
  const page = a.openPage()
  for (const left of [1, 0]) {
    expect(await page.listed()).toEqual([])
    expect(cloud.control.state({ userId }).chats ?? []).toHaveLength(left)
  }
})

test('read marks follow the cloud, and one that it missed is told again', async () => {
  const a = await computer()
  const chatId = await a.say('one')
  await a.listed()
  cloud.control.writeChat({ userId, chatId, messages: [{ role: 'ai', content: 'news' }] })
  await a.listed()
  expect(await a.listed()).toMatchObject([{ readFlag: false }])

  a.network.isOnline = false
  await a.list.markChatRead(chatId)
  a.network.isOnline = true
  expect(await a.listed()).toMatchObject([{ readFlag: true }])
  await expect.poll(() => cloud.control.state({ userId }).chats).toMatchObject([{ readFlag: 1 }])
})
