import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { RELAY_CHANNEL } from '../../../../base/ipc/envelope.ts'
import { savesEnded } from '../../../notes/open/drafts.ts'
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

test('what waits while nobody changes anything is sent, once after each change though the cloud refuses a part', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  await openMainWindow([])
  fakeBridge.onCore('/sync/hasUnsentChanges', () => true)
  const asked = () => fakeBridge.coreCalls.filter(({ route }) => route === '/sync/hasUnsentChanges').length
  const request = JSON.stringify({ event: 'sync_all', data: { event: 'all', source: 'silent' } })
  const syncs = () => fakeBridge.sentOn(RELAY_CHANNEL.REQUEST).filter((sent) => JSON.stringify(sent) === request)
  for (const expected of [1, 2]) {
    for (let looks = 0; looks < 4; looks++) {
      const before = asked()
      vi.advanceTimersByTime(15_000)
      await expect.poll(asked).toBeGreaterThan(before)
    }
    await expect.poll(syncs).toHaveLength(expected)
    fakeBridge.raiseCore('sync_done_all', { msg: '', source: 'silent' })
    savesEnded.value += 1
  }
})
