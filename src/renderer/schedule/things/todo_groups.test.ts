import { expect, test } from 'vitest'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { newListName } from './list_names.ts'
import { groupTodos } from './todo_groups.ts'

const TODAY = 1000
const todo = (id: string, fields: Partial<ThingsRecord> = {}) =>
  ({ id, title: id, doneFlag: 0, isTop: 0, ...fields }) as ThingsRecord
const due = todo('due', { expireTime: TODAY })
const late = todo('late', { expireTime: TODAY - 1 })
const pinned = todo('pinned', { isTop: 1, expireTime: TODAY - 1 })
const done = todo('done', { doneFlag: 1, isTop: 1 })

test.each([
  ['a list stands without a heading', false, [todo('a'), late], [':a,late']],
  ['what is pinned or done has a heading', false, [late, done, pinned], ['置顶:pinned', '未置顶:late', '已完成:done']],
  ['a list of done ones', false, [done], ['已完成:done']],
  ['today', true, [due], [':due']],
  ['today, with pinned and overdue ones', true, [due, pinned, late], ['逾期:late', '置顶:pinned', '今天:due']],
  ['only overdue ones', true, [late], ['逾期:late']],
])('%s', (_case, isToday, todos, groups) => {
  const shown = groupTodos(todos, isToday, TODAY)
  expect(shown.map((group) => `${group.title ?? ''}:${group.todos.map(({ id }) => id).join()}`)).toEqual(groups)
})

test.each([
  [['清单1', '清单3', '清单02'], '清单2'],
  [['清单1', '清单2', '清单+3'], '清单4'],
])('after %s a new list is %s', (names, name) => {
  expect(newListName(names)).toBe(name)
})
