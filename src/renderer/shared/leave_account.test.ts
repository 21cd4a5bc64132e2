import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { RELAY_CHANNEL } from '../../base/ipc/envelope.ts'
import { leaveAccount } from './leave_account.ts'
import { fakeBridge } from './testing/fake_bridge.ts'

test('who signs out is asked while something has not reached the cloud, after it was tried', async () => {
  fakeBridge.onCore('/sync/hasUnsentChanges', () => true)
  const left = leaveAccount()
  await expect.poll(() => fakeBridge.coreCalls.length).toBeGreaterThan(1)
  fakeBridge.raiseCore('sync_error', { event: 'all', source: 'manual', msg: '' })
  await page.getByRole('button', { name: '取消' }).click()
  await left
  expect(fakeBridge.sentOn('logout')).toEqual([])
})

test('who signs out during a sync is not asked about what the next one sends, although that one fails', async () => {
  // what the core does with requests during a run
  const isFollowed = (message: unknown) => JSON.stringify(message).includes('"source":"manual"')
  let looks = 0
  fakeBridge.onCore('/sync/hasUnsentChanges', () => {
    if (!fakeBridge.sentOn(RELAY_CHANNEL.REQUEST).some(isFollowed)) return true
    looks += 1
    if (looks === 1) fakeBridge.raiseCore('sync_error', { event: 'all', source: 'silent', msg: '' })
    return looks < 4
  })
  await leaveAccount()
  expect(fakeBridge.sentOn('logout')).toHaveLength(1)
})
