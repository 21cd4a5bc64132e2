import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import type { CoreEvents } from '../../../base/core_events.ts'
import { fakeBridge } from '../testing/fake_bridge.ts'
import { handleSyncIPC, requestSync, type SyncSource, unHandleSyncIPC } from './sync_action.ts'
import { bindSyncDoneAction, SYNC_DONE_ACTIONS, unBindSyncDoneAction } from './sync_registry.ts'
import { restoreSyncTime, syncState } from './sync_state.ts'

const refresh = vi.fn<() => void>()

beforeEach(() => {
  fakeBridge.reset()
  refresh.mockClear()
  handleSyncIPC()
  bindSyncDoneAction(SYNC_DONE_ACTIONS.NOTE_LIST, refresh)
})
afterEach(() => {
  unHandleSyncIPC()
  unBindSyncDoneAction(SYNC_DONE_ACTIONS.NOTE_LIST)
  document.body.replaceChildren()
})

type Report = { [K in keyof CoreEvents]: [K, CoreEvents[K]] }[keyof CoreEvents]
const done = (event: string, source: string): Report => ['sync_done', { msg: '', event, source }]
const failed = (event: string, source: string): Report => ['sync_error', { msg: '', event, source }]
const ended = (source: string): Report => ['sync_done_all', { msg: '', source }]
const last = (source: string): Report => ['sync_storage', { event: 'all', source }]
const ALL = ['notes', 'calendar', 'things', 'book']

test.each<[string, { source: SyncSource; event?: string }, Report[], string[], number]>([
  ['every part', { source: 'manual' }, [...ALL.map((part) => done(part, 'manual')), ended('manual')], ['同步成功'], 1],
  [
    'one part fails, whatever it reports later',
    { source: 'manual' },
    [failed('things', 'manual'), ...ALL.map((part) => done(part, 'manual')), last('manual')],
    ['同步失败'],
    1,
  ],
  // the forced sync of a start has no other end, and not every account has every part
  ['the start', { source: 'startup' }, [done('notes', 'startup'), last('startup')], ['同步成功'], 1],
  ['nobody asked', { source: 'silent' }, [...ALL.map((part) => done(part, 'silent')), ended('silent')], [], 1],
  ['nobody asked, and a part fails', { source: 'silent' }, [failed('notes', 'silent'), last('silent')], [], 1],
  ['a push', { source: 'silent', event: 'notes' }, [done('notes', 'silent'), ended('silent')], [], 1],
])('a sync tells once how it ended: %s', async (_case, call, reports, notices, refreshes) => {
  requestSync({ event: 'all', force: call.source === 'startup', ...call })
  expect(syncState.inSync).toBe(true)
  for (const [event, data] of reports) fakeBridge.raiseCore(event, data as never)
  await nextTick()
  // at once, as a notice that nobody should see goes away by itself
  expect(shownNotices()).toEqual(notices)
  expect(syncState.inSync).toBe(false)
  expect(refresh).toHaveBeenCalledTimes(refreshes)
})

test.each<[string, Report[], boolean]>([
  ['a run that fails', [failed('notes', 'manual'), done('book', 'manual'), last('manual')], false],
  ['a silent run that fails', [failed('notes', 'silent'), last('silent')], false],
  ['a silent run that succeeds', [done('notes', 'silent'), ended('silent'), last('silent')], true],
])(
  'the last success tells the time, also after a restart, and ends an earlier failure: %s',
  (_case, reports, moves) => {
    localStorage.clear()
    restoreSyncTime()
    syncState.isSyncError = true
    for (const [event, data] of reports) fakeBridge.raiseCore(event, data as never)
    const { syncTime } = syncState
    expect([syncTime > 0, syncState.isSyncError]).toEqual([moves, !moves])
    restoreSyncTime()
    expect(syncState).toMatchObject({ syncTime, isFirstSync: !moves })
  },
)

test("another one's sync is not taken for the own, unless none is going any more", () => {
  requestSync({ event: 'all', force: false, source: 'manual' })
  for (const [event, data] of [failed('notes', 'silent'), ended('silent')]) fakeBridge.raiseCore(event, data as never)
  expect(syncState).toMatchObject({ inSync: true, syncInfo: {} })
  // what it has brought is news all the same
  expect(refresh).toHaveBeenCalledOnce()
  // The core has been asked, and nothing runs any more.
  fakeBridge.raiseCore('sync_done_all', { msg: '', source: 'silent', isIdle: true })
  expect(syncState.inSync).toBe(false)
})

test('a sync whose core has stopped has failed, and another one can start', async () => {
  requestSync({ event: 'all', force: false, source: 'manual' })
  fakeBridge.raise('bridge:changed', { port: 17501 })
  await vi.waitFor(() => expect(shownNotices()).toEqual(['同步失败']))
  expect(syncState).toMatchObject({ inSync: false, isSyncError: true })
})

const shownNotices = () => [...document.querySelectorAll('.el-message__content')].map((notice) => notice.textContent)
