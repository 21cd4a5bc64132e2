/** Which domains run, in which order, one run at a time, and what the pages hear of it. */
import { afterAll, beforeEach, expect, test } from 'vitest'
import type { SyncRequest } from '../../../base/core_events.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { startTestCloud } from '../../testing/test_cloud.ts'

const cloud = await startTestCloud()
const { UserContext } = await import('../../platform/runtime/user_context.ts')
Object.assign(UserContext.getInstance(), cloud.session, { cachePath: cloud.folder })
const { SyncManager } = await import('./sync_manager.ts')
afterAll(() => cloud.close())

const DOMAINS = ['book', 'things', 'calendar', 'notes'] as const
let ran: string[] = []
let told: [event: string, data: unknown][] = []
let results: Record<string, () => Promise<boolean>> = {}
let sync = new SyncManager()

beforeEach(() => {
  ;[ran, told, results] = [[], [], {}]
  sync = new SyncManager((event, ...[data]) => void told.push([event, data]))
  for (const event of DOMAINS)
    sync.registerDomain(event, async (...args) => {
      ran.push([event, ...args].join(' '))
      return (await results[event]?.()) ?? true
    })
})

const names = () => told.map(([event]) => event)
const untilTheLast = async (event: string) => {
  while (names().at(-1) !== event) await new Promise(setImmediate)
}

test.each<[Partial<SyncRequest>, string[]]>([
  [{ event: 'all' }, ['notes', 'calendar', 'things', 'book']],
  [{ event: 'something else' }, ['notes', 'calendar', 'things', 'book']],
  [{ event: 'book' }, ['book']],
  [{ event: 'book', args: [true] }, ['book true', 'notes true', 'calendar true', 'things true']],
  [{ event: 'notes', args: [false], eventsArgs: [{ notes: [false, true] }] }, ['notes false true']],
])('%j runs %j', async (request, expected) => {
  await sync.syncAll({ event: 'all', ...request })
  expect(ran).toEqual(expected)
})

test('a domain that throws stops no other, and the run says that it failed', async () => {
  results = { notes: () => Promise.reject(new Error('broken')), things: () => Promise.resolve(false) }
  const request = { event: 'all', source: 'silent' }
  await sync.syncAll(request)
  expect(ran).toHaveLength(4)
  expect(told[0]).toEqual(['sync_error', { ...request, msg: '部分同步失败' }])
  expect(sync.getStatus()).toMatchObject({ running: false, lastSyncSucceeded: false, lastSyncError: '部分同步失败' })
  results = {}
  await sync.syncAll(request)
  expect(names().slice(3)).toEqual(['sync_done_all', 'sync_note_pwd', 'sync_storage'])
  expect(sync.getStatus()).toMatchObject({ lastSyncSucceeded: true, lastSyncError: '' })
})

test('a part counts as tried after its run, and each while no call to the cloud was ever answered', async () => {
  appEvent.emit('cloud-unreachable')
  expect(sync.getStatus().triedParts.toSorted()).toEqual(DOMAINS.toSorted())
  appEvent.emit('cloud-answered')
  appEvent.emit('cloud-unreachable')
  expect(sync.getStatus().triedParts).toEqual([])
  await sync.syncAll({ event: 'things' })
  expect(sync.getStatus().triedParts).toEqual(['things'])
})

test('during a run a silent request is dropped, and of the others the last one follows', async () => {
  const end = Promise.withResolvers<boolean>()
  results = { notes: () => end.promise }
  const first = sync.syncAll({ event: 'notes' })
  expect(sync.getStatus()).toMatchObject({ running: true, source: 'silent', lastSyncSucceeded: null })
  await sync.syncAll({ event: 'things', source: 'silent' })
  await sync.syncAll({ event: 'calendar', source: 'manual' })
  await sync.syncAll({ event: 'book', args: [true] })
  end.resolve(true)
  await first
  await untilTheLast('sync_storage')
  expect(ran).toEqual(['notes', 'book true', 'notes true', 'calendar true', 'things true'])
  // A forced run has no word of its own; the password is read once, at the end of the chain.
  expect(names()).toEqual(['sync_done_all', 'sync_note_pwd', 'sync_storage'])
  expect(sync.getSyncSource()).toBe('startup')
})

test.each<[string, SyncRequest[], string[]]>([
  ['after it, each part once', [], ['notes', 'calendar']],
  ['with what the user has asked for', [{ event: 'all', source: 'manual' }], ['notes', 'calendar', 'things', 'book']],
])('what is announced during a run is fetched %s', async (_case, asked, expected) => {
  const end = Promise.withResolvers<boolean>()
  results = { notes: () => end.promise }
  const first = sync.syncAll({ event: 'notes', source: 'silent' })
  const announced = ['notes', 'calendar', 'notes'].map((event) => ({ event, source: 'silent', isAnnounced: true }))
  for (const request of [...announced, ...asked]) await sync.syncAll(request)
  end.resolve(true)
  await first
  await untilTheLast('sync_storage')
  expect(ran).toEqual(['notes', ...expected])
})

test('the last word is of the whole account once all of it has gone through, although a push has asked for notes', async () => {
  const notes = { event: 'notes', source: 'silent' }
  const first = sync.syncAll({ event: 'all', source: 'silent' })
  await sync.syncAll({ ...notes, isAnnounced: true })
  await first
  await untilTheLast('sync_storage')
  await sync.syncAll(notes)
  results = { notes: () => Promise.resolve(false) }
  await sync.syncAll(notes)
  results = {}
  await sync.syncAll(notes)
  const last = told.flatMap(([event, data]) => (event === 'sync_storage' ? [(data as SyncRequest).event] : []))
  expect(last).toEqual(['all', 'notes', 'notes', 'all'])
})
