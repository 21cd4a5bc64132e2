import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEvent } from '../../../base/event/app_event.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { ResultUtils } from '../../../base/result.ts'
import { sendWaitingNotes } from './send_waiting_notes.ts'

let waiting: string[] = []
let refused: string[] = []
let isAway = false
let isRunning = false
/** Beside good answers the account's run gets none for one record. */
let isRecordLost = false
/** What was asked of the cloud, by minute. */
let asked: [minute: number, what: string][] = []

beforeEach(() => {
  vi.useFakeTimers()
  ;[waiting, refused, isAway, isRunning, isRecordLost, asked] = [[], [], false, false, false, []]
  const start = Date.now()
  const call = async (what: string) => {
    asked.push([Math.round((Date.now() - start) / 60_000), what])
    if (isAway || (isRecordLost && what === 'account')) appEvent.emit('cloud-unreachable')
    if (!isAway) appEvent.emit('cloud-answered')
    return Promise.resolve()
  }
  const sync = {
    isRunning: () => isRunning,
    syncAll: () => call('account'),
    pushOneNote: async (note?: StoredNote) => {
      const noteId = note?.noteId ?? ''
      await call(noteId)
      if (isAway || refused.includes(noteId)) return ResultUtils.error()
      waiting = waiting.filter((id) => id !== noteId)
      return ResultUtils.success()
    },
  }
  sendWaitingNotes(sync, () => waiting.map((noteId) => ({ noteId }) as StoredNote))
})
afterEach(() => {
  appEvent.offAll('cloud-unreachable')
  appEvent.offAll('cloud-answered')
  vi.useRealTimers()
})

const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * 60_000)

test('what is written goes up once a minute; when nothing waits, nothing is asked', async () => {
  for (let saves = 0; saves < 30; saves++) {
    waiting = ['open']
    await pass(0.1)
  }
  await pass(10)
  expect(asked).toEqual([1, 2, 3].map((minute) => [minute, 'open']))
})

test('a note that the cloud refuses waits twice as long each time, and holds up no other', async () => {
  refused = ['bad']
  waiting = ['bad']
  await pass(19)
  waiting.push('good')
  await pass(1)
  expect(asked).toEqual([...[1, 3, 7, 15].map((minute) => [minute, 'bad']), [20, 'good']])
  // It has gone up in another way, so its next words wait no longer than others.
  waiting = []
  await pass(1)
  waiting = ['bad']
  await pass(1)
  expect(asked.at(-1)).toEqual([22, 'bad'])
})

test('while the cloud is away, one run of the account is tried each minute until it gets through', async () => {
  waiting = ['one', 'other']
  isAway = true
  await pass(2)
  isRunning = true
  await pass(1)
  isRunning = false
  await pass(1)
  isAway = false
  await pass(2)
  expect(asked).toEqual([
    [1, 'one'],
    [2, 'account'],
    [3, 'one'],
    [4, 'account'],
    [5, 'account'],
    [6, 'one'],
    [6, 'other'],
  ])
})

test('a record that never gets an answer has the account synced ever more rarely, and keeps no words waiting', async () => {
  isRecordLost = true
  appEvent.emit('cloud-unreachable')
  await pass(19)
  waiting = ['open']
  await pass(5)
  const runs = [1, 3, 7, 15, 23].map((minute) => [minute, 'account'])
  expect(asked).toEqual([...runs.slice(0, 4), [20, 'open'], ...runs.slice(4)])
})
