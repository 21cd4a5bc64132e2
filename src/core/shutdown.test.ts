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
  const never = () => new Promise(() => undefined)
  await runShutdownSteps(
    [
      step('throws', () => {
        throw new Error('at once')
      }),
      step('fails', () => Promise.reject(new Error('later'))),
      step('hangs', never),
      step('ends', () => Promise.resolve(seen.push('ended'))),
    ],
    50,
  )
  expect(seen).toEqual(['throws', 'fails', 'hangs', 'ends', 'ended'])
})
