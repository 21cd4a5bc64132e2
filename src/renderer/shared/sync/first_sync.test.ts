import { expect, test } from 'vitest'
import { fakeBridge } from '../testing/fake_bridge.ts'
import { firstSyncEnded } from './first_sync.ts'

test('a hundred texts that wait for the first sync ask the core no more often than one', async () => {
  let questions = 0
  fakeBridge.onCore('/sync/status', () => ({ triedParts: ++questions > 2 ? ['things'] : [] }) as never)
  await Promise.all(Array.from({ length: 100 }, () => firstSyncEnded('things')))
  expect(questions).toBe(3)
})
