import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createOfficeBookWsBridge, type NotebookQuestion } from './office_book_ws_bridge.ts'

/** What the cloud gives of the chat, look by look; the last holds on. */
let looks: (NotebookQuestion['state'] | 'unreadable')[]
let looked: number
/** Tells the notebook's questions in one chat apart. */
let asked: number
let busyChat: string
let answers: { signature: string; look: number; end: () => void }[]
let reports: string[]
let bridge: ReturnType<typeof createOfficeBookWsBridge<NotebookQuestion & { look: number }>>

beforeEach(() => {
  vi.useFakeTimers()
  looked = asked = 0
  busyChat = ''
  answers = []
  reports = []
  bridge = createOfficeBookWsBridge({
    async resolve(chatId) {
      const state = (looks.length > 1 ? looks.shift() : looks[0]) ?? 'unreadable'
      looked += 1
      const signature = `${chatId} ${state}${asked || ''}`
      return state === 'unreadable' ? undefined : { chatId, signature, state, look: looked }
    },
    untilIdle: (chatId) => (chatId === busyChat ? new Promise(() => {}) : Promise.resolve()),
    answer({ signature, look }) {
      const { promise: ended, resolve: end } = Promise.withResolvers<void>()
      answers.push({ signature, look, end })
      return { ended, stop: end }
    },
    refreshHistory: () => undefined,
    report: (type, chatId) => reports.push(`${type} ${chatId}`) > 0,
  })
})
afterEach(() => vi.useRealTimers())

const say = (type: string, chatId: string) => bridge.handleWsIncomingMessage({ type, chatId, code: 0 })
const ask = (chatId: string) => say('1', chatId)

test.each([
  ['open', ['open'], 1, []],
  ['there a moment later', ['answered', 'unreadable', 'open'], 1, []],
  ['answered already', ['answered'], 0, ['Answer c']],
  ['of a computer', ['of-a-computer'], 0, []],
  ['not to be read', ['unreadable'], 0, []],
] as const)('a question that is %s', async (_case, given, answered, reported) => {
  looks = [...given]
  ask('c')
  await vi.runAllTimersAsync()
  expect([answers.length, reports]).toEqual([answered, reported])
})

test('one answer at a time; what is stopped while it waits is not begun', async () => {
  looks = ['open']
  for (const chatId of ['a', 'a', 'b', 'c']) ask(chatId)
  await vi.runAllTimersAsync()
  expect(answers.map(({ signature }) => signature)).toEqual(['a open'])
  say('7', 'b')
  answers[0]?.end()
  await vi.runAllTimersAsync()
  expect(answers.map(({ signature }) => signature)).toEqual(['a open', 'c open'])
  expect(reports).toEqual(['Stop b'])
})

test('a chat that waits for somebody at the computer holds no other one up', async () => {
  looks = ['open']
  busyChat = 'a'
  for (const chatId of ['a', 'b']) ask(chatId)
  await vi.runAllTimersAsync()
  expect(answers.map(({ signature }) => signature)).toEqual(['b open'])
})

test('a newer question finds the chat as the answer has left it that was stopped for it', async () => {
  looks = ['open']
  ask('c')
  await vi.runAllTimersAsync()
  asked = 1
  ask('c')
  await vi.runAllTimersAsync()
  expect(answers.map(({ signature, look }) => [signature, look])).toEqual([
    ['c open', 1],
    ['c open1', 3],
  ])
})

test('what WeChat has just announced is answered there', async () => {
  looks = ['open']
  bridge.markRecentWechatRemoteChatUpdated('c')
  ask('c')
  await vi.runAllTimersAsync()
  expect(answers).toEqual([])
})
