import { expect, test } from 'vitest'
import { byId as linesById, changesOf, lateChangesOf, mergeLines, type TodoLine } from './todo_lines.ts'

const line = (id: string, content = id, done: 0 | 1 = 0): TodoLine => ({ id, content, done })
const byId = (...lines: TodoLine[]) => linesById(lines)

test('only what has changed is sent, and only what was written here is cut to its length', () => {
  const saved = byId(line('same'), line('ticked', '长'.repeat(250)), line('gone'), line('emptied'), line('long'))
  const shown = [
    line('same'),
    line('ticked', '长'.repeat(250), 1),
    line('emptied', ' '),
    line('new'),
    line('long', '长'.repeat(250)),
  ]
  expect(changesOf(saved, shown).map(({ kind, fields }) => [kind, fields])).toEqual([
    ['update', { id: 'ticked', doneFlag: 1 }],
    ['add', { id: 'new', title: 'new', doneFlag: 0, fromNote: 0 }],
    ['update', { id: 'long', title: '长'.repeat(200) }],
    ['delete', { id: 'gone', delFlag: 1 }],
    ['delete', { id: 'emptied', delFlag: 1 }],
  ])
})

test('lines of an earlier run leave words alone that have been written since, and get a to-do of their own', () => {
  const saved = byId(line('same'), line('newer'), line('ticked'), line('deleted'), line('stored'))
  const left = [
    line('same', 'same, late'),
    line('newer', 'newer, late', 1),
    line('ticked', 'ticked', 1),
    line('stored', 'stored, late'),
  ]
  const current = byId(
    line('same'),
    line('newer', 'written since'),
    line('ticked', 'written since'),
    line('deleted', 'written since'),
    line('stored', 'stored, late'),
  )
  expect(lateChangesOf(saved, left, current).map(({ kind, fields }) => [kind, fields])).toEqual([
    ['update', { id: 'same', title: 'same, late' }],
    ['add', { title: 'newer, late', doneFlag: 1, fromNote: 0 }],
    ['update', { id: 'ticked', doneFlag: 1 }],
  ])
})

test('a reload brings what others did, and keeps places and unsent words', () => {
  const saved = byId(line('a'), line('b'), line('c'), line('d'), line('e'))
  const shown = [line('a'), line('b', 'b, written here'), line('blank', ''), line('c'), line('e', 'e', 1)]
  const stored = [
    line('theirs'),
    line('d'),
    line('c', 'c, changed there'),
    line('b', 'b, changed there', 1),
    line('e', 'e, changed there'),
  ]
  expect(mergeLines(shown, saved, stored)).toEqual([
    line('theirs'),
    line('b', 'b, written here', 1),
    line('blank', ''),
    line('c', 'c, changed there'),
    line('e', 'e, changed there', 1),
  ])
})
