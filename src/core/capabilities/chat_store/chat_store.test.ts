import { mkdir, mkdtemp, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { MentraChatLocalDao } from './mentra_chat_local_dao.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

const userId = 'u1'
let base: string
let store: MentraChatLocalDao
const path = (...names: string[]) => join(base, 'mentra_chat_local', ...names)
const say = (chatId: string, content: string, more = {}, user = userId) =>
  store.saveChatMessage({ userId: user, chatId, message: { role: 'user', content, sid: content, ...more } })
const names = async (user = userId) => (await store.listChatSummaries(user)).map(({ name }) => name).toSorted()
const texts = async (chatId: string) => (await store.getChatDetail(userId, chatId))?.messages.map((one) => one.content)

beforeEach(async () => {
  base = await mkdtemp(join(tmpdir(), 'chats-'))
  store = new MentraChatLocalDao(() => base)
})
afterEach(() => removeFolder(base))

test('messages saved at once are all kept, in order of time and once for each sid', async () => {
  await Promise.all([
    say('a', 'second', { createTime: 2, localAction: 2 }),
    say('a', 'first', { createTime: 1 }),
    say('a', '  '),
    say('a', 'again', { createTime: 2, sid: 'second' }),
  ])
  expect(await texts('a')).toEqual(['first', 'again'])
  expect(await store.listChatSummaries(userId)).toMatchObject([{ name: 'second', localAction: 0 }])
})

test.each([
  ['deleted', () => rm(path('list.json'))],
  ['damaged', () => writeFile(path('list.json'), '{"sessions":[{')],
  ["another user's", () => say('c', 'theirs', {}, 'u2')],
])('with the index %s every chat is found, and a deleted one stays hidden', async (_case, spoil) => {
  await Promise.all([say('../a b', 'one'), say('b', 'two'), say('gone', 'three')])
  await store.markChatsDeleteStatus({ userId, chatIds: ['gone'], deleteStatus: 'deleteing' })
  await spoil()
  expect(await names()).toEqual(['one', 'two'])
  expect(await texts('../a b')).toEqual(['one'])
  expect(await store.getChatDetail('u2', 'b')).toBeUndefined()
})

test('chats that were all deleted on another computer do not return', async () => {
  await say('a', 'one')
  await store.replaceChatSummaries({ userId, sessions: [] })
  expect(await names()).toEqual([])
})

test('the index of the older format is taken over', async () => {
  await mkdir(path('users'), { recursive: true })
  await writeFile(path('users', 'u1.json'), JSON.stringify([{ chatId: 'a', userId, name: 'old' }]))
  expect(await names()).toEqual(['old'])
  expect((await readdir(path())).toSorted()).toEqual(['list.json', 'sessions'])
})

test('the next message replaces neither an unreadable nor a damaged file', async () => {
  await say('a', 'one')
  await rename(path('sessions', 'a.json'), path('away'))
  await mkdir(path('sessions', 'a.json'))
  await expect(say('a', 'two')).rejects.toThrow('EISDIR')
  await rm(path('sessions', 'a.json'), { recursive: true })

  const torn = (await readFile(path('away'), 'utf8')).slice(0, -5)
  await writeFile(path('sessions', 'a.json'), torn)
  await say('a', 'two')
  const [, kept = ''] = (await readdir(path('sessions'))).toSorted()
  expect(await readFile(path('sessions', kept), 'utf8')).toBe(torn)
})

test("the cloud's list and copy undo no deletion and no read mark; a mark changes no name or place", async () => {
  const sessions = ['a', 'b', 'c'].map((id, i) => ({ chatId: id, name: id, updateTime: i + 1, readFlag: false }))
  await store.replaceChatSummaries({ userId, sessions })
  await store.setChatReadFlag({ userId, chatId: 'a', readFlag: true })
  await store.markChatsDeleteStatus({ userId, chatIds: ['c', 'unlisted'], deleteStatus: 'deleteing' })
  await store.replaceChatDetail({ userId, chatId: 'c', messages: [{ content: 'late' }] })
  expect(await store.listChatSummariesPage({ userId, page: 2, pageSize: 1 })).toMatchObject({
    list: [{ name: 'a', updateTime: 1 }],
    total: 2,
    hasMore: false,
  })

  await store.replaceChatSummaries({ userId, sessions: sessions.map((chat) => ({ ...chat, syncTime: '9' })) })
  expect((await store.listChatSummaries(userId)).map(({ readFlag }) => readFlag)).toEqual([false, true])
  // of a chat that is to go, what it was then
  const pending = await store.listPendingDeleteChatSummaries(userId)
  expect(pending.map(({ syncTime }) => syncTime)).toEqual([undefined, undefined])
  await store.removeChats({ userId, chatIds: ['c'] })
  expect(await store.listPendingDeleteChatSummaries(userId)).toMatchObject([{ chatId: 'unlisted' }])
  expect(await readdir(path('sessions'))).toEqual([])
})

test('changed attachments mark the message and its chat', async () => {
  await say('a', 'one')
  const change = { userId, chatId: 'a', attachments: [{ id: 'card' }], messageLocalAction: 2 }
  expect(await store.updateMessageAttachments({ ...change, sid: 'other' })).toBe(false)
  expect(await store.updateMessageAttachments({ ...change, sid: 'one' })).toBe(true)
  expect(await store.getChatDetail(userId, 'a')).toMatchObject({
    localAction: 2,
    messages: [{ attachments: [{ id: 'card' }], localAction: 2 }],
  })
})
