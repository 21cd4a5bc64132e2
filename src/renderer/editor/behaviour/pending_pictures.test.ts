import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { awaitPicture, awaitWebPicture, picturesArrived } from './pending_pictures.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a note is not left before its pasted picture is stored, but soon without that of a slow website', async () => {
  const stored = Promise.withResolvers<void>()
  awaitPicture(stored.promise)
  awaitWebPicture(new Promise(() => {}))
  const left = vi.fn<() => void>()
  void picturesArrived()?.then(left)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(left).not.toHaveBeenCalled()
  stored.resolve()
  await vi.advanceTimersByTimeAsync(0)
  expect(left).toHaveBeenCalled()
  expect(picturesArrived()).toBeUndefined()
})
