import { expect, test } from 'vitest'
import { withConnection } from './stream_connections.ts'

test('a sixth answer waits for a connection, and one that is stopped meanwhile takes none', async () => {
  const started: number[] = []
  const stops = Array.from({ length: 8 }, () => new AbortController())
  const ends = stops.map(() => Promise.withResolvers<void>())
  const answers = stops.map(({ signal }, at) =>
    withConnection(signal, async () => {
      started.push(at)
      await ends[at]?.promise
    }),
  )
  expect(started).toEqual([0, 1, 2, 3, 4])
  stops[5]?.abort()
  await expect(answers[5]).rejects.toThrow('abort')
  for (const { resolve } of ends) resolve()
  await Promise.allSettled(answers)
  expect(started).toEqual([0, 1, 2, 3, 4, 6, 7])
})
