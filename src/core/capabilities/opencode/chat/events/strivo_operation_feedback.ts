/** The notice that a change to the user's data has succeeded. */
import type { ToolPart } from '@redizozeza-ai/sdk/v2/client'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { trimText } from '../../common/text_utils.ts'
import type { TurnStream } from '../turn/turn_stream.ts'

const CHANGES: Readonly<Record<string, { kind: string; target: string }>> = {
  strivo_note_create_file: { kind: 'create', target: 'note' },
  strivo_note_rename: { kind: 'update', target: 'note' },
  strivo_note_move: { kind: 'move', target: 'note' },
  strivo_note_delete: { kind: 'delete', target: 'note' },
  strivo_schedule_create: { kind: 'create', target: 'schedule' },
  strivo_schedule_update: { kind: 'update', target: 'schedule' },
  strivo_schedule_delete: { kind: 'delete', target: 'schedule' },
  strivo_office_delete: { kind: 'delete', target: 'document' },
  strivo_office_delete_folder: { kind: 'delete', target: 'document' },
}
const MESSAGES: Readonly<Record<string, string>> = {
  'create note': '笔记新建成功',
  'create schedule': '日程创建成功',
  'create todo': '待办创建成功',
  'update schedule': '日程修改成功',
  'update todo': '待办修改成功',
  'update note': '笔记修改成功',
  'move note': '笔记移动成功',
}

interface OperationFeedback {
  readonly message: string
  readonly kind: string
  readonly target: string
}

/** Undefined unless the tool has confirmed a change of its own kind. */
export function getStrivoOperationFeedback({ tool, state }: ToolPart): OperationFeedback | undefined {
  if (state.status !== 'completed') return undefined
  const { ok, operationFeedback } = fieldsOf(state.metadata)
  const { kind, target, verified } = fieldsOf(operationFeedback)
  const change = CHANGES[tool.trim()]
  if (!change || ok !== true || verified !== true || kind !== change.kind) return undefined
  const isTodo = change.target === 'schedule' && trimText(state.input.type).toLowerCase() === 'task'
  const expected = isTodo && kind !== 'delete' ? 'todo' : change.target
  const message = kind === 'delete' ? '已删除' : MESSAGES[`${change.kind} ${expected}`]
  return message && target === expected ? { message, kind: change.kind, target: expected } : undefined
}

export function emitStrivoOperationToastNotice(part: ToolPart, requestId: string, stream: TurnStream): void {
  const feedback = getStrivoOperationFeedback(part)
  if (!feedback) return
  const { message, kind, target } = feedback
  const input = JSON.stringify(part.state.input).slice(0, 500)
  const key = ['strivo-operation-success', requestId, part.id, kind, target, input].join(':')
  stream.emitNotice({ level: 'success', message, key })
}
