import { expect, test } from 'vitest'
import { runShutdownSteps } from './shutdown.ts'

test('every step has its turn, whatever becomes of the ones before it', async () => {
  const seen: string[] = []
  const step = (name: string, end: () => Promise<unknown>) => ({
    failure: `${name} failed:`,
    load: async () => () => {
      seen.push(name)
      return end()
    },
  })
  const last = Promise.withResolvers<void>()
  const never = () => new Promise(() => undefined)
  await runShutdownSteps(
    [
      step('throws', () => {
        throw new Error('at once')
      }),
      step('fails', () => Promise.reject(new Error('later'))),
      step('hangs', never),
      step('is slow', () => last.promise.then(() => seen.push('was slow'))),
      step('ends', () => Promise.resolve(last.resolve())),
    ],
    50,
  )
  expect(seen).toEqual(['throws', 'fails', 'hangs', 'is slow', 'ends', 'was slow'])
})
