import { expect, test } from 'vitest'
import type { ChatMessageRecord } from './chat_messages.ts'
import { ChatList } from './chat_list.ts'
import type { ChatStorePorts, CloudChatAnswer } from './chat_ports.ts'
import { ChatStore } from './chat_store.ts'

type Message = Partial<ChatMessageRecord> & { readonly sid: string }

/** A core that stores at once, and a cloud that answers when the test says so. */
function openStore() {
  const chats = new Map<string, Message[]>()
  const cloudCalls: { message: Message; answer(id: string): void; refuse(): void }[] = []
  const put = (chatId: string, message: Message) => {
    const others = (chats.get(chatId) ?? []).filter(({ sid }) => sid !== message.sid)
    return chats.set(chatId, [...others, message]) && true
  }
  const local = async (route: string, fields: { chatId: string; message: Message; messages: Message[] } & Message) => {
    const { chatId, sid, attachments, message, messages } = fields
    const stored = chats.get(chatId)
    if (route === '/save-message') return put(chatId, message)
    if (route === '/get-detail') return stored && { chatId, name: '', createTime: 1, updateTime: 1, messages: stored }
    if (route === '/replace-detail') return chats.set(chatId, messages) && true
    if (route === '/update-message-attachments')
      return put(chatId, { ...stored?.find((one) => one.sid === sid), sid, attachments, localAction: 2 } as Message)
    if (route.startsWith('/list-')) return []
    if (route === '/remove-chats') return chats.delete((fields as unknown as { chatIds: string[] }).chatIds[0] ?? '')
    return true
  }
  /** What the cloud answers to anything but a save. */
  const inCloud: Record<string, unknown> = {}
  const saved: Record<string, unknown> = {}
  const cloud = (call: string, { message = '{}' }: { message?: string }) => {
    const { promise, resolve } = Promise.withResolvers<CloudChatAnswer>()
    if (call !== 'saveChat') resolve({ code: call in inCloud ? 200 : 500, message: '', data: inCloud[call] })
    const answer = (id: string) => resolve({ code: 200, message: '', data: { chatId: id, syncTime: '5' } })
    const refuse = () => resolve({ code: -1, message: '', data: undefined })
    if (call === 'saveChat') cloudCalls.push({ message: JSON.parse(message) as Message, answer, refuse })
    return promise
  }
  const ports: ChatStorePorts = {
    userId: () => 'u',
    isOnline: () => true,
    local: local as unknown as ChatStorePorts['local'],
    saveMessage: async ({ chatId, message }) => put(chatId, message as Message) || undefined,
    cloud: cloud as ChatStorePorts['cloud'],
    storage: { getJson: (key) => saved[key], setJson: (key, value) => void (saved[key] = value) },
    warn: () => undefined,
  }
  return { chats, cloudCalls, inCloud, store: new ChatStore(ports, new ChatList(ports)) }
}

const question = (sid: string): Message => ({ sid, role: 'user', content: sid, uid: sid, createTime: Number(sid) })
const contents = (messages: readonly Message[] = []) => messages.map(({ content }) => content)

test('questions are stored here while the cloud is silent, and make one chat of it in their order', async () => {
  const { chats, cloudCalls, store } = openStore()
  const chatId = 'mentra-1700000000000-a'
  const saves = ['1', '2'].map((sid) => store.saveChatMessage({ chatId, message: question(sid) }))
  await expect.poll(() => contents(chats.get(chatId))).toEqual(['1', '2'])
  expect(cloudCalls).toHaveLength(1)
  cloudCalls[0]?.answer('c')
  await expect.poll(() => cloudCalls.length).toBe(2)
  cloudCalls[1]?.answer('c')
  expect(await Promise.all(saves)).toMatchObject([{ chatId: 'c' }, { chatId: 'c' }])
  expect(cloudCalls.map(({ message }) => message.content)).toEqual(['1', '2'])
  expect([...chats].map(([id, messages]) => [id, contents(messages)])).toEqual([['c', ['1', '2']]])
})

test('a note of an answer that is edited while the cloud is silent stays as it was edited', async () => {
  const { chats, cloudCalls, store } = openStore()
  const message = { ...question('1'), attachments: [{ type: 'note-item', id: 'n', html: '原' }] } as unknown as Message
  const saving = store.saveChatMessage({ chatId: 'c', message })
  await expect.poll(() => cloudCalls.length).toBe(1)
  const attachments = [{ type: 'note-item', id: 'n', html: '改' }] as unknown as ChatMessageRecord['attachments']
  expect(await store.updateMessageAttachments({ chatId: 'c', sid: '1', attachments })).toBe(true)
  cloudCalls[0]?.answer('c')
  await saving
  expect(chats.get('c')).toMatchObject([{ content: '1', attachments: [{ html: '改' }], localAction: 2 }])
})

test('a question that the cloud has refused goes up before its answer', async () => {
  const { chats, cloudCalls, store } = openStore()
  const asked = store.saveChatMessage({ chatId: 'c', message: question('1') })
  await expect.poll(() => cloudCalls.length).toBe(1)
  cloudCalls[0]?.refuse()
  expect(await asked).toMatchObject({ success: false })
  const answered = store.saveChatMessage({ chatId: 'c', message: { ...question('2'), role: 'assistant', uid: '1' } })
  for (const call of [1, 2]) {
    await expect.poll(() => cloudCalls.length).toBe(call + 1)
    cloudCalls[call]?.answer('c')
  }
  expect(await answered).toMatchObject({ success: true })
  expect(cloudCalls.map(({ message }) => message.content)).toEqual(['1', '1', '2'])
  expect(chats.get('c')?.map(({ localAction }) => localAction)).toEqual([0, 0])
})

test('a question whose answer was lost stands in the chat that the cloud has made of it, once', async () => {
  const { cloudCalls, inCloud, store } = openStore()
  const chatId = 'mentra-1700000000000-a'
  const save = () => store.saveChatMessage({ chatId, message: question('1') })
  const first = save()
  await expect.poll(() => cloudCalls.length).toBe(1)
  cloudCalls[0]?.refuse()
  expect(await first).toMatchObject({ success: false })
  expect([await save(), cloudCalls.length]).toMatchObject([{ success: false }, 1]) // the cloud does not say
  Object.assign(inCloud, {
    getEffectiveList: [{ sessionId: 'c' }],
    getChatDetail: [{ chatId: 'c', messages: [question('1')] }],
  })
  expect(await save()).toMatchObject({ success: true, chatId: 'c' })
  expect(cloudCalls).toHaveLength(1)
})
