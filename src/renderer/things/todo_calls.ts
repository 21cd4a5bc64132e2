import { ref } from 'vue'
import type { ThingsRecord } from '../../base/model/things_model.ts'
import { coreApi } from '../shared/clients/core_api.ts'
import { DoneMessage } from '../shared/reset_message.ts'
import { pushOneThingsAction, pushOneThingsDirAction } from '../shared/sync/push_one.ts'

/** A list of to-dos; "0" is the inbox. */
export interface TodoList {
  readonly localId: string
  readonly name: string
}

/** The lists that a to-do can be moved to. */
export const todoLists = ref<readonly TodoList[]>([])

/** Every change of a to-do goes to the cloud at once. Each call answers whether the core has taken it. */

export async function updateTodo(fields: { id: string; [field: string]: unknown }): Promise<boolean> {
  return pushed(fields.id, coreApi.updateThings(fields))
}

/** Makes a to-do, or changes the one of this id; the answer is the reason of a refusal. */
export async function saveTodo(
  todo: Partial<ThingsRecord> & { id: string },
  isNew: boolean,
): Promise<string | undefined> {
  const { code, msg } = await (isNew ? coreApi.addThings(todo) : coreApi.updateThings(todo))
  if (code !== 200) return msg || '保存失败'
  void pushOneThingsAction(todo.id)
  return undefined
}

/** The live to-dos of all lists. */
export async function loadAllTodos(): Promise<ThingsRecord[] | undefined> {
  const { code, data } = await coreApi.getThings({})
  return code === 200 ? data : undefined
}

export async function moveTodo(fields: { id: string; localId: string }): Promise<boolean> {
  return pushed(fields.id, coreApi.moveThingsFolder(fields))
}

export async function deleteTodo(id: string): Promise<boolean> {
  return pushed(id, coreApi.deleteThings(id))
}

/** Ticks to-dos, one id or several joined by ",", or takes their ticks away. A refusal is shown. */
export async function setTodosDone(ids: string, done: 0 | 1): Promise<boolean> {
  const { code, msg } = await coreApi.thingsDone(ids, done)
  if (code !== 200) {
    DoneMessage.error(msg)
    return false
  }
  for (const id of ids.split(',')) void pushOneThingsAction(id)
  return true
}

export async function createTodoList(name: string): Promise<boolean> {
  const { code, data } = await coreApi.addThingsDirList(name)
  if (code !== 200) return false
  await reloadTodoLists()
  void pushOneThingsDirAction((data as TodoList | undefined)?.localId ?? '')
  return true
}

export async function reloadTodoLists(): Promise<void> {
  const { code, data } = await coreApi.getThingsDirList()
  // the first entry only counts what is due today
  if (code === 200 && Array.isArray(data)) todoLists.value = (data as TodoList[]).slice(1)
}

async function pushed(id: string, call: Promise<{ code: number }>): Promise<boolean> {
  const { code } = await call
  if (code === 200) void pushOneThingsAction(id)
  return code === 200
}
