import { trimText } from '../common/text_utils.ts'
import { type Deletion, type ToolCall, badArguments } from './define_tool.ts'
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

/** Of several to-dos with one name, the list tells which one is meant. */
export async function listOfNamesake(
  call: ToolCall,
  { id, title }: Record<string, unknown>,
): Promise<Pick<Deletion, 'list'>> {
  const { items, lists } = fieldsOf(await call.get('/open-model-schedule/task/list', { keyword: trimText(title) }))
  const namesakes = recordsOf(items).filter((task) => task.title === title)
  const place = namesakes.find((task) => task.id === id)?.localId
  const list = recordsOf(lists).find(({ localId }) => localId === place)
  return list && namesakes.length > 1 ? { list: `清单：${trimText(list.name)}` } : {}
}

export const inList = (list: ToDoList | undefined): string => (list ? `，清单：${list.name}` : '')
