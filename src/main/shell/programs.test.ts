import { expect, test } from 'vitest'
import { startDetached } from './programs.ts'

test.each([
  ['ends well', 'exit 0', true],
  ['fails at once', 'exit 3', false],
  ['stays open with its document, and fails later', 'sleep 5; exit 1', true],
])('an opener that %s', async (_case, script, hasWorked) => {
  expect(await startDetached('sh', ['-c', script])).toBe(hasWorked)
})
