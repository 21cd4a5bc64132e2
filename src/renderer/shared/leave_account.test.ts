import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { leaveAccount } from './leave_account.ts'
import { fakeBridge } from './testing/fake_bridge.ts'

test('who signs out is asked while something has not reached the cloud, after it was tried', async () => {
  let waiting = Infinity
  fakeBridge.onCore('/sync/hasUnsentChanges', () => waiting-- > 0)
  const left = leaveAccount()
  await expect.poll(() => fakeBridge.coreCalls.length).toBeGreaterThan(1)
  fakeBridge.raiseCore('sync_error', { event: 'notes', msg: '' })
  await page.getByRole('button', { name: '取消' }).click()
  await left
  expect(fakeBridge.sentOn('logout')).toEqual([])

  waiting = 2
  await leaveAccount()
  expect(fakeBridge.sentOn('logout')).toHaveLength(1)
})
