import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import { syncState } from '../../../shared/sync/sync_state.ts'
import { closeMainWindow, openMainWindow } from '../testing.ts'

afterEach(closeMainWindow)

test('the sync button has three dots only while something syncs, although changes wait', async () => {
  await openMainWindow([])
  fakeBridge.onCore('/sync/hasUnsentChanges', () => true)
  for (const [inSync, dots] of [
    [true, 3],
    [false, 0],
  ] as const) {
    syncState.inSync = inSync
    await expect.poll(() => document.querySelectorAll('.header-sync circle').length).toBe(dots)
  }
})

test('Enter presses a button that has a tip', async () => {
  await openMainWindow([])
  const bin = page.getByRole('button', { name: '回收站' })
  bin.element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(bin).toHaveClass('is-active')
})
