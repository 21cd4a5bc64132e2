import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { leaveAccount } from './leave_account.ts'
import { fakeBridge } from './testing/fake_bridge.ts'

test('who signs out is asked while something has not reached the cloud, after it was tried', async () => {
  let waiting = Infinity
  fakeBridge.onCore('/sync/hasUnsentChanges', () => waiting-- > 0)
  const left = leaveAccount()
  await page.getByRole('button', { name: '取消' }).click()
  await left
  expect(fakeBridge.sentOn('logout')).toEqual([])

  waiting = 2
  await leaveAccount()
  expect(fakeBridge.sentOn('logout')).toHaveLength(1)
})
