import { trimText } from '../common/text_utils.ts'
import { type ToolCall, badArguments } from './define_tool.ts'
import { recordsOf } from './presentation.ts'
import { fieldsOf } from '../../../../base/is_record.ts'

interface ToDoList {
  readonly localId: string
  readonly name: string
}

/** By its id or, as models like to give it, its name: the core would put the to-do into the inbox without a word. */
export async function findToDoList(call: ToolCall, wanted: string | undefined): Promise<ToDoList | undefined> {
  if (!wanted) return undefined
  const { lists } = fieldsOf(await call.get('/open-model-schedule/task/list'))
  const all = recordsOf(lists).map(({ localId, name }) => ({ localId: trimText(localId), name: trimText(name) }))
  const found = all.find(({ localId }) => localId === wanted) ?? all.find(({ name }) => name === wanted)
  if (!found) throw badArguments(`没有清单「${wanted}」，已有的清单：${all.map(({ name }) => name).join('、')}`)
  return found
}

export const inList = (list: ToDoList | undefined): string => (list ? `，清单：${list.name}` : '')
