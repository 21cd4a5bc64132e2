import { expect, test } from 'vitest'
import { ToolCalls } from './tool_calls.ts'

const create = 'strivo_schedule_create'
const update = 'strivo_schedule_update'
const operate = 'strivo_schedule_operate'

test.each([
  ['another title for the same event', update, { id: 'a', title: '会' }, { id: 'a', title: '部门会' }, ''],
  ['the words of a link', create, { title: '看[廊桥](strivo://note/a)' }, { title: '看廊桥' }, ''],
  ['an event with a shorter title', create, { title: '部门会' }, { title: '会' }, '没有完成：创建日程「部门会」'],
  ['only another time', update, { id: 'a', title: '会' }, { id: 'a', startTime: '' }, '没有完成：更新日程「会」'],
])('a failed call, then %s', (_case, tool, failed, later, line) => {
  expect(lineAfter(tool, [failed, later], ['first', 'second'])).toBe(line)
})

test('another call of the same message makes up for no failure', () => {
  const calls = [{ id: 'a' }, { id: 'b' }]
  expect(lineAfter(operate, calls, ['first', 'first'])).toBe('没有完成：处理日程')
  expect(lineAfter(operate, calls, ['first', 'second'])).toBe('')
})

/** The first call fails, and the second one ends after that. */
function lineAfter(tool: string, inputs: readonly Record<string, unknown>[], messages: readonly string[]): string {
  const calls = new ToolCalls()
  for (const [place, input] of inputs.entries()) {
    const result = { output: '', title: '', metadata: { ok: place > 0 }, time: { start: place, end: place } }
    const state = { status: 'completed', input, ...result } as const
    const ids = { id: String(place), callID: String(place), sessionID: 's', messageID: messages[place] ?? '' }
    calls.take({ ...ids, type: 'tool', tool, state })
  }
  return calls.summary
}
