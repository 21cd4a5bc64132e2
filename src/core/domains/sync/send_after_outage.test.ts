import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEvent } from '../../../base/event/app_event.ts'
import { sendAfterOutage } from './send_after_outage.ts'

const SECOND = 1000

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  appEvent.offAll('cloud-unreachable')
  vi.useRealTimers()
})

test('a change made while the cloud is away is tried ever more rarely until it is sent, then no more', async () => {
  let isAway = true
  let isUnsent = true
  const tries: number[] = []
  const start = Date.now()
  const sync = async () => {
    tries.push((Date.now() - start) / SECOND)
    if (isAway) for (let call = 0; call < 4; call++) appEvent.emit('cloud-unreachable')
    else isUnsent = false
    return Promise.resolve()
  }
  sendAfterOutage(() => isUnsent, sync)
  appEvent.emit('cloud-unreachable')
  await vi.advanceTimersByTimeAsync(600 * SECOND)
  expect(tries).toEqual([30, 90, 210, 450])

  isAway = false
  await vi.advanceTimersByTimeAsync(3600 * SECOND)
  expect(tries).toEqual([30, 90, 210, 450, 750])

  isUnsent = true
  appEvent.emit('cloud-unreachable')
  await vi.advanceTimersByTimeAsync(30 * SECOND)
  expect(tries).toHaveLength(6)
})
