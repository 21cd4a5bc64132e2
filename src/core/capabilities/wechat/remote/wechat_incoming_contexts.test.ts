import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { startTestCloud } from '../../../testing/test_cloud.ts'

const cloud = await startTestCloud()
const { rememberIncomingMessage } = await import('./wechat_incoming_contexts.ts')
afterAll(() => cloud.close())

test('a bridge that asks again means the same message; the same words later are a new one', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 1e12 })
  onTestFinished(() => void vi.useRealTimers())
  const ask = () => rememberIncomingMessage({ promptText: '继续', contextToken: 'c1', fromUserId: 'wx-1' })
  const first = ask()
  vi.setSystemTime(1e12 + 300_000)
  expect(ask()).toBe(first)
  if (first) first.answeredAt = Date.now()
  expect(ask()).toBe(first)
  vi.setSystemTime(1e12 + 400_000)
  expect(ask()).not.toBe(first)
  await first?.binding
})
