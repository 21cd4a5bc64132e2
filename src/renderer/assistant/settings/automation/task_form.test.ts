import { expect, test } from 'vitest'
import { canSave, filterTimes, NEW_TASK, normalizeTime, taskOfForm, validateTaskForm } from './task_form.ts'

const filled = { ...NEW_TASK, name: ' 周报 ', action: '写周报' }

test.each([
  ['930', '09:30'],
  ['9：5', '09:05'],
  [' 23:59 ', '23:59'],
  ['24:00', '24:00'],
  ['中午', '中午'],
])('%s reads as %s', (typed, time) => expect(normalizeTime(typed)).toBe(time))

test('the list of times follows what is typed, and offers the very time where no quarter fits', () => {
  expect(filterTimes('')).toHaveLength(96)
  expect(filterTimes('9:1')).toEqual(['09:15', '19:15'])
  expect([filterTimes('9:05'), filterTimes('2460')]).toEqual([['09:05'], []])
})

test.each([
  ['complete', filled, []],
  ['empty', { ...NEW_TASK, time: '' }, ['请输入任务名称', '请输入执行内容', '请选择执行时间']],
  ['weekly on no day', { ...filled, scheduleType: 'weekly', weekdays: [] }, ['请选择至少一个执行日期']],
  ['an impossible time', { ...filled, time: '24:00' }, ['请选择有效的执行时间']],
] as const)('a form that is %s', (_case, form, errors) => {
  expect(Object.values(validateTaskForm(form))).toEqual(errors)
  expect(canSave(form)).toBe(!errors.length)
})

test('a name from elsewhere may be too long, which is said only when it is saved', () => {
  const long = { ...filled, name: '字'.repeat(31) }
  expect([canSave(long), validateTaskForm(long)]).toEqual([true, { name: '任务名称不能超过30个字' }])
})

test('a daily task has no weekdays', () => {
  expect(taskOfForm(filled)).toMatchObject({ name: '周报', weekdays: [], sendApps: ['1'], enabled: true })
  expect(taskOfForm({ ...filled, scheduleType: 'weekly', weekdays: [1, 5] }).weekdays).toEqual([1, 5])
})
