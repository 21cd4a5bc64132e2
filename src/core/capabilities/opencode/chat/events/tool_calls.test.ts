import { expect, test } from 'vitest'
import { ToolCalls } from './tool_calls.ts'

type Result = 'ok' | 'failed' | 'refused' | 'unknown' | 'running' | 'asking' | 'waiting'
/** What is called and what comes of it, and in which message when that matters. */
type Step = readonly [tool: string, input: Record<string, unknown>, result: Result, message?: string]

const create = 'strivo_schedule_create'
const update = 'strivo_schedule_update'

test.each<[string, Step[], string]>([
  ['nothing', [], ''],
  ['a look-up that fails', [['strivo_schedule_overview', {}, 'failed']], ''],
  ['an event', [[create, { title: '例会' }, 'ok']], '改动：已创建 📅例会'],
  [
    'two events of the same name, and a file that is written twice',
    [
      [create, { title: '例会' }, 'ok'],
      [create, { title: '例会' }, 'ok'],
      ['write', { filePath: '/home/桥/小结.md' }, 'ok'],
      ['write', { filePath: '/home/桥/小结.md' }, 'ok'],
    ],
    '改动：已创建 📅例会；已创建 📅例会；写入文件「小结.md」',
  ],
  [
    'two commands, one of which fails',
    [
      ['bash', {}, 'ok'],
      ['bash', {}, 'failed'],
    ],
    '运行命令',
  ],
  ['a patch that fails', [['apply_patch', { patchText: '' }, 'failed']], '改动：无\n没有完成：编辑文件'],
  ['a command that the user refuses', [['bash', {}, 'refused']], '改动：无'],
  ['a deletion that the user refuses', [['strivo_note_delete', { id: 'a' }, 'refused']], '改动：无'],
  [
    'a deletion that the user refuses, and another change',
    [
      ['strivo_note_delete', { id: 'a' }, 'refused'],
      [create, { title: '例会' }, 'ok'],
    ],
    '改动：已创建 📅例会\n没有完成：删除笔记「小结」',
  ],
  [
    'a command that the user refuses, and another that he allows',
    [
      ['bash', {}, 'refused'],
      ['bash', {}, 'ok'],
    ],
    '运行命令',
  ],
  [
    'a command, and a deletion that the user refuses',
    [
      ['bash', {}, 'ok'],
      ['strivo_note_delete', { id: 'a' }, 'refused'],
    ],
    '没有完成：删除笔记「小结」\n运行命令',
  ],
  [
    'a file that the user agrees to when he is asked again',
    [
      ['write', { filePath: '/home/桥/小结.md' }, 'refused'],
      ['write', { filePath: '/home/桥/小结.md' }, 'ok'],
    ],
    '改动：写入文件「小结.md」',
  ],
  [
    'a file that fails, one that the user refuses, and another',
    [
      ['write', { filePath: '/home/桥/小结.md' }, 'failed'],
      ['write', { filePath: '/home/桥/目录.md' }, 'refused'],
      ['write', { filePath: '/home/桥/附录.md' }, 'ok'],
    ],
    '改动：写入文件「附录.md」\n没有完成：写入文件「小结.md」、写入文件「目录.md」',
  ],
  ['an event that fails', [[create, { title: '例会' }, 'failed']], '改动：无\n没有完成：创建日程「例会」'],
  ['no answer of the core', [[create, { title: '例会' }, 'unknown']], '无法确认：创建日程「例会」'],
  ['a stop in the middle', [[create, { title: '例会' }, 'running']], '无法确认：创建日程「例会」'],
  ['a stop in the middle of a command', [['bash', {}, 'running']], '运行命令'],
  [
    'a stop before the user has agreed, and while another deletion waits to ask',
    [
      ['strivo_note_delete', { id: 'a' }, 'asking', 'm'],
      ['strivo_note_delete', { id: 'b' }, 'waiting', 'm'],
    ],
    '',
  ],
  [
    'an event that succeeds later, under another title',
    [
      [create, { title: '部门会' }, 'failed'],
      [create, { title: '例会' }, 'ok'],
    ],
    '改动：已创建 📅例会',
  ],
  [
    'another event of the same message',
    [
      [create, { title: '例会' }, 'failed', 'm'],
      [create, { title: '晚会' }, 'ok', 'm'],
    ],
    '改动：已创建 📅晚会\n没有完成：创建日程「例会」',
  ],
  [
    'a change of the same event later, and one of another',
    [
      [update, { id: 'a' }, 'failed'],
      [update, { id: 'b', title: '晚会' }, 'failed'],
      [update, { id: 'a', title: '例会' }, 'ok'],
    ],
    '改动：已创建 📅例会\n没有完成：更新日程「晚会」',
  ],
])('the small lines after %s', (_case, steps, lines) => {
  expect(callsOf(steps).summarize(false)).toBe(lines)
})

test('where a change is expected, the lines tell that there was none, unless nobody knows', () => {
  const linesAfter = (...steps: Step[]) => callsOf(steps).summarize(true)
  expect(linesAfter(['strivo_schedule_overview', {}, 'ok'])).toBe('改动：无')
  expect(linesAfter(['bash', {}, 'ok'])).toBe('运行命令')
  expect(linesAfter([create, {}, 'running'])).toBe('无法确认：创建日程')
})

function callsOf(steps: readonly Step[]): ToolCalls {
  const calls = new ToolCalls()
  for (const [place, [tool, input, result, messageID = `m${place}`]] of steps.entries()) {
    const output = JSON.stringify({
      code: 200,
      data: { replyText: `已创建 📅[${String(input.title)}](strivo://schedule/${place})` },
    })
    const time = { start: place, end: place }
    const metadata = { ok: result === 'ok', isRefused: result === 'refused', isUnknown: result === 'unknown' }
    const part = { id: String(place), callID: `c${place}`, sessionID: 's', messageID, type: 'tool', tool } as const
    const state = ['running', 'asking', 'waiting'].includes(result)
      ? ({ status: 'running', input, time } as const)
      : ({ status: 'completed', input, output, title: '', metadata, time } as const)
    if (result === 'asking') calls.hold(part.callID)
    if (result === 'refused' && tool !== 'write')
      calls.hold(part.callID, '删除笔记「小结」？\n删除后可以在回收站找回。')
    if (result === 'waiting') calls.take({ ...part, state: { status: 'pending', input: {}, raw: '' } })
    calls.take({ ...part, state })
  }
  return calls
}
