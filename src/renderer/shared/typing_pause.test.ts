import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { composeWord, finishWord } from './testing/input_method.ts'
import { inTypingPause } from './typing_pause.ts'

test('who comes back after a rest waits for nothing; right after a key it waits', async () => {
  // with these no pause ends
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const acting = inTypingPause(() => 'done')
  vi.useRealTimers()
  expect(await acting).toBe('done')

  document.body.innerHTML = '<textarea></textarea>'
  document.querySelector('textarea')?.focus()
  await userEvent.keyboard('a')
  const act = vi.fn<() => void>()
  const waiting = inTypingPause(act)
  await Promise.resolve()
  expect(act).not.toHaveBeenCalled()
  await waiting
  expect(act).toHaveBeenCalledOnce()
})

test('a word that is being composed is not cut off, however long it takes', async () => {
  document.body.innerHTML = '<textarea></textarea>'
  document.querySelector('textarea')?.focus()
  await composeWord('ci')
  vi.useFakeTimers({ toFake: ['setTimeout', 'performance'] })
  const act = vi.fn<() => void>()
  const waiting = inTypingPause(act)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(act).not.toHaveBeenCalled()
  await finishWord('词')
  await vi.advanceTimersByTimeAsync(10_000)
  vi.useRealTimers()
  await waiting
  expect(act).toHaveBeenCalledOnce()
})
