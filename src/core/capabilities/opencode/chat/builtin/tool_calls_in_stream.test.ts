import { expect, test } from 'vitest'
import { resolveToolActivityText } from './tool_calls_in_stream.ts'

const inDelta = (call: object) => ({ choices: [{ delta: { tool_calls: [call] } }] })

test.each([
  ['a text', { choices: [{ delta: { content: '好' } }] }, ''],
  ['a told step', { progress: { message: '正在查找' }, ...inDelta({ function: { name: 'read' } }) }, '正在查找'],
  ['a call', inDelta({ type: 'function', function: { name: 'bash', arguments: '{"command":"ls"}' } }), '运行命令：ls'],
  ['the rest of its arguments', inDelta({ index: 0, function: { arguments: '"}' } }), ''],
  ['an item', { item: { type: 'function_call', name: 'strivo_note_read', arguments: '' } }, '读取笔记内容'],
  [
    'a label around it',
    { item: { name: 'tool_call', arguments: '{"name":"glob","args":{"pattern":"*"}}' } },
    '查找文件：*',
  ],
  ['a label alone', inDelta({ function: { name: 'function' } }), ''],
])('%s', (_case, payload, line) => expect(resolveToolActivityText(payload)).toBe(line))
