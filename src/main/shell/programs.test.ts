import { expect, test } from 'vitest'
import { startDetached } from './programs.ts'

test.each([
  ['ends well', 'exit 0', true],
  ['fails at once', 'exit 3', false],
])('an opener that %s', async (_case, script, hasWorked) => {
  expect(await startDetached('sh', ['-c', script])).toBe(hasWorked)
})

test('an opener that stays open with its document has worked', async () => {
  expect(await startDetached('sleep', ['5'], false, 10)).toBe(true)
})
