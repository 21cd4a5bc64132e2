import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { ThingsRecord } from '../../base/model/things_model.ts'
import { timeOn } from '../../base/utils/local_days.ts'
import { followDays } from '../shared/current_day.ts'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import { useTodoChanges } from './follow_changes.ts'
import { refreshTodos, thingsDataStatus as state } from './things_state.ts'

afterEach(() => void vi.useRealTimers())

test('what is due today changes at midnight, in a window that stays open', async () => {
  fakeBridge.reset()
  const todos = ['2026-12-31', '2027-01-01'].map((id) => ({ id, expireTime: timeOn(id) }) as ThingsRecord)
  fakeBridge.onCore('/things/todayList', () => todos.filter(({ expireTime = 0 }) => expireTime <= Date.now()))
  fakeBridge.onCore('/things/getDirListV2', () => [])
  vi.useFakeTimers({ now: timeOn('2026-12-31', '23:59'), toFake: ['Date', 'setInterval', 'clearInterval'] })
  const scope = effectScope()
  scope.run(() => {
    followDays()
    useTodoChanges()
  })
  await refreshTodos()
  expect(state.currentTodos.map(({ id }) => id)).toEqual(['2026-12-31'])
  vi.advanceTimersByTime(120_000)
  await vi.waitFor(() => expect(state.currentTodos.map(({ id }) => id)).toEqual(['2026-12-31', '2027-01-01']))
  scope.stop()
})
