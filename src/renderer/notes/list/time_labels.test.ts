import { beforeEach, expect, test, vi } from 'vitest'
import { computed, effectScope } from 'vue'
import { followDays } from '../../shared/current_day.ts'
import { noteListState } from '../state/list_values.ts'
import { changePageModel } from '../state/sections.ts'
import { groupNotes, rowTime } from './time_labels.ts'

const now = new Date(2026, 3, 15, 14, 32).getTime()
const at = (...parts: [number, number, number, number, number]) => new Date(...parts).getTime()

test.each([
  [at(2026, 3, 15, 9, 5), '09:05', '今天'],
  [at(2026, 3, 15, 23, 59), '23:59', '今天'],
  [at(2026, 3, 14, 23, 30), '昨天 23:30', '最近7天'],
  [at(2026, 3, 13, 0, 0), '前天 00:00', '最近7天'],
  [at(2026, 3, 8, 14, 0), '04月08日', '4月'],
  [at(2026, 3, 16, 1, 0), '04月16日', '4月'],
  [at(2025, 11, 31, 23, 0), '2025年12月31日', '2025年12月'],
])('%i is shown as %s and stands in %s', (time, label, group) => {
  expect(rowTime(time, now)).toBe(label)
  expect(groupNotes([{ noteId: 'a', updateTime: time }], now)[0]?.title).toBe(group)
})

test('what was today is yesterday after midnight, in a window that stays open', () => {
  vi.useFakeTimers({ now: at(2026, 3, 15, 23, 59) })
  const scope = effectScope()
  scope.run(followDays)
  const label = computed(() => rowTime(now))
  expect(label.value).toBe('14:32')
  vi.advanceTimersByTime(120_000)
  expect(label.value).toBe('昨天 14:32')
  scope.stop()
  vi.useRealTimers()
})

beforeEach(() => changePageModel('notes'))

test('flagged cards stand together, except among all notes; groups come with their first note', () => {
  const notes = [
    { noteId: 'a', updateTime: now },
    { noteId: 'b', updateTime: at(2026, 2, 1, 8, 0), isTop: 1 },
    { noteId: 'c', updateTime: now },
  ]
  const groups = () => groupNotes(notes, now).map(({ title, notes: members }) => `${title} ${members.length}`)
  expect(groups()).toEqual(['今天 2', '3月 1'])
  changePageModel('star')
  expect(groups()).toEqual(['今天 2', '旗标 1'])
  expect(noteListState.pageModel.name).toBe('旗标笔记')
})
