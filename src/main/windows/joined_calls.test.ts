import { expect, onTestFinished, test, vi } from 'vitest'
import { JoinedCalls } from './joined_calls.ts'

test('the first call runs at once, those behind it as one, and none is lost', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const ran: string[] = []
  const calls = new JoinedCalls(100, (key) => ran.push(key))
  for (const key of ['notes', 'notes', 'book', 'notes']) calls.call(key)
  expect(ran).toEqual(['notes', 'book'])
  vi.runAllTimers()
  expect(ran).toEqual(['notes', 'book', 'notes'])
})
