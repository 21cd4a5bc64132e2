import type { ToolPart } from '@redizozeza-ai/sdk/v2/client'
import { expect, test } from 'vitest'
import { getStrivoOperationFeedback } from './strivo_operation_feedback.ts'

test.each([
  ['strivo_schedule_create', 'task', 'create', 'todo', '待办创建成功'],
  ['strivo_schedule_create', 'task', 'create', 'schedule', undefined],
  ['strivo_schedule_update', undefined, 'update', 'schedule', '日程修改成功'],
  ['strivo_schedule_delete', 'task', 'delete', 'schedule', '已删除'],
  ['strivo_note_rename', undefined, 'update', 'note', '笔记修改成功'],
  ['strivo_note_rename', undefined, 'move', 'note', undefined],
  ['strivo_office_delete_folder', undefined, 'delete', 'document', '已删除'],
  ['strivo_note_read', undefined, 'create', 'note', undefined],
])('%s of a %s that reports %s %s is announced as %s', (tool, type, kind, target, message) => {
  const part = (ok: boolean, verified?: boolean): ToolPart => ({
    id: 'p',
    sessionID: 's',
    messageID: 'm',
    type: 'tool',
    callID: 'c',
    tool,
    state: {
      status: 'completed',
      input: { type },
      output: '',
      title: '',
      time: { start: 1, end: 2 },
      metadata: { ok, operationFeedback: { kind, target, verified } },
    },
  })
  expect(getStrivoOperationFeedback(part(true, true))?.message).toBe(message)
  expect([getStrivoOperationFeedback(part(false, true)), getStrivoOperationFeedback(part(true))]).toEqual([
    undefined,
    undefined,
  ])
})
