import { afterEach, expect, test } from 'vitest'
import { recordSuccess } from '../../../shared/sync/sync_state.ts'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import { closeMainWindow, openMainWindow } from '../testing.ts'

afterEach(closeMainWindow)

test('the sync button has its tick only while nothing waits to be sent, and three dots otherwise', async () => {
  await openMainWindow([])
  for (const [isWaiting, dots] of [
    [true, 3],
    [false, 0],
  ] as const) {
    fakeBridge.onCore('/sync/hasUnsentChanges', () => isWaiting)
    recordSuccess()
    await expect.poll(() => document.querySelectorAll('.header-sync circle').length).toBe(dots)
  }
})
