import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEvent } from '../../../base/event/app_event.ts'
import { sendUnsentChanges } from './send_unsent_changes.ts'

const SECOND = 1000

let start = 0
let unsent = 0
/** What the cloud refuses stays. */
let refused = 0
/** Parts that could not be fetched. */
let failed = 0
let isSyncing = false
let isAway = false
let heardAt = 0
let syncs: number[] = []
let told: boolean[] = []

beforeEach(() => {
  vi.useFakeTimers()
  ;[start, unsent, refused, failed, isSyncing, isAway, heardAt, syncs, told] = [
    Date.now(),
    0,
    0,
    0,
    false,
    false,
    0,
    [],
    [],
  ]
  sendUnsentChanges({
    count: () => unsent,
    countFailed: () => failed,
    tell: (hasUnsent) => void told.push(hasUnsent),
    isSyncing: () => isSyncing,
    heardAt: () => heardAt,
    sync: async () => {
      syncs.push((Date.now() - start) / SECOND)
      if (isAway) appEvent.emit('cloud-unreachable')
      else [unsent, failed] = [refused, 0]
      store()
      return Promise.resolve()
    },
  })
})
afterEach(() => {
  appEvent.offAll('records-stored')
  appEvent.offAll('cloud-unreachable')
  appEvent.offAll('sync-ended')
  vi.useRealTimers()
})

const store = () => void appEvent.emit('records-stored')
const change = () => {
  unsent += 1
  store()
}
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * SECOND)

test('what is written goes to the cloud once its writer pauses, and the pages hear how it stands', async () => {
  for (let saves = 0; saves < 10; saves++) {
    change()
    await pass(5)
  }
  expect([syncs, told]).toEqual([[], [true]])
  await pass(60)
  expect([syncs, told]).toEqual([[60], [true, false]])
})

test('the first words after a minute go at once, so that other devices hear of this one', async () => {
  await pass(70)
  for (let saves = 0; saves < 10; saves++) {
    change()
    await pass(1.2)
  }
  expect(syncs).toEqual([70.5])
})

test('what somebody writes without a pause goes every minute', async () => {
  for (let saves = 0; saves < 100; saves++) {
    change()
    await pass(2)
  }
  expect(syncs).toEqual([60, 120, 180])
})

test('while another device is in use, it goes after a short pause', async () => {
  heardAt = Date.now()
  change()
  await pass(5)
  expect(syncs).toEqual([3])
})

test('a change during a sync goes with the next one', async () => {
  isSyncing = true
  change()
  await pass(20)
  expect(syncs).toEqual([])
  isSyncing = false
  await pass(20)
  expect(syncs).toEqual([30])
})

test('what the cloud refuses is tried ever more rarely, and holds nothing else up', async () => {
  refused = 1
  change()
  await pass(3600)
  expect(syncs.length).toBeLessThan(10)
  const before = syncs.length
  change()
  await pass(20)
  expect(syncs).toHaveLength(before + 1)
})

test('during an outage it is tried at least every five minutes, however long somebody writes on', async () => {
  isAway = true
  unsent = 1
  const write = async (minutes: number) => {
    for (let saves = 0; saves < 12 * minutes; saves++) {
      store()
      await pass(5)
    }
  }
  await pass(15)
  appEvent.emit('cloud-unreachable')
  await write(20)
  expect(syncs).toEqual([30, 60, 120, 240, 480, 780, 1080])
  isAway = false
  await write(5)
  expect([unsent, syncs.length]).toEqual([0, 8])
})

test('what fails after a sync that somebody has asked for is tried soon, however long the last failure had lasted', async () => {
  const syncByHand = (failures: number) => {
    failed = failures
    appEvent.emit('sync-ended')
  }
  isAway = true
  syncByHand(1)
  await pass(3600)
  isAway = false
  syncByHand(0)
  await pass(60)
  const before = syncs.length
  syncByHand(1)
  await pass(20)
  expect(syncs).toHaveLength(before + 1)
})
