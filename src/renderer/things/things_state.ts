/** To-dos and their lists, as every view of this window shows them, and the changes to them. */
import { v1 as timeUuid } from 'uuid'
import { shallowReactive } from 'vue'
import type { ListedThingsDir, ThingsRecord } from '../../base/model/things_model.ts'
import { startOfDay } from '../../base/utils/local_days.ts'
import { coreApi } from '../shared/clients/core_api.ts'
import { untilAnswered } from '../shared/clients/core_client.ts'
import { currentTime } from '../shared/current_day.ts'
import { pushOneThingsAction, pushOneThingsDirAction, syncAllThingsAction } from '../shared/sync/push_one.ts'

/** A list of to-dos; "0" is the inbox. */
export type TodoList = ListedThingsDir

export interface TodoOrder {
  readonly orderBy: 'createTime' | 'expireTime'
  readonly order: 'desc' | 'asc'
}

type TodoFields = Readonly<Record<string, unknown>> & { readonly id: string }

/** Values are replaced, never changed in place. */
export const thingsDataStatus = shallowReactive({
  todoOrder: { orderBy: 'createTime', order: 'desc' } as TodoOrder,
  /** Without one, what is due today is shown. */
  currentList: undefined as TodoList | undefined,
  /** Those of the current list, or what is due today. */
  currentTodos: [] as readonly ThingsRecord[],
  /** The inbox, then the others, newest first. */
  todoLists: [] as readonly TodoList[],
  /** `length` counts what is open and due today or overdue. */
  todayGroup: { title: '今天', length: 0 },
  /** How the last reading of the shown to-dos ended. */
  loaded: undefined as 'yes' | 'failed' | undefined,
})
const state = thingsDataStatus

export const todayStart = (): number => startOfDay(currentTime())
export const isBeforeToday = (day: Date): boolean => day.getTime() < todayStart()

export async function setCurrentList(list: TodoList | undefined): Promise<void> {
  state.currentList = list
  await loadTodos()
}

export async function setTodoOrder(order: TodoOrder): Promise<void> {
  state.todoOrder = order
  await loadTodos()
}

/** Loads by their number: an answer may arrive after that of a later one. */
let lastLoad = 0

/** Reads the shown to-dos again; what cannot be read stays as it was. */
export async function loadTodos(): Promise<void> {
  const own = (lastLoad += 1)
  const { currentList, todoOrder } = state
  const data = await dataOf(
    currentList
      ? coreApi.getThings({ ...todoOrder, localId: currentList.localId })
      : coreApi.getTodayThings({ ...todoOrder }),
  )
  if (own !== lastLoad) return
  if (data) Object.assign(state, { currentTodos: data, loaded: 'yes' })
  else state.loaded = 'failed'
}

/** Shows a change before the core has answered; what is being read does not know of it yet. */
export function showTodos(todos: readonly ThingsRecord[]): void {
  lastLoad += 1
  state.currentTodos = todos
}

/** The lists with their counts. */
export async function reloadTodoLists(): Promise<void> {
  const data = await dataOf(coreApi.getThingsDirList())
  if (!data) return
  const [today, ...lists] = data
  state.todayGroup = { ...state.todayGroup, length: today?.length ?? 0 }
  state.todoLists = lists as TodoList[]
  const { currentList } = state
  if (!currentList) return
  state.currentList = state.todoLists.find(({ localId }) => localId === currentList.localId)
  // it has been deleted, and 今天 takes its place
  if (!state.currentList) await loadTodos()
}

/** Reads lists and shown to-dos again. */
export async function refreshTodos(): Promise<void> {
  await Promise.all([reloadTodoLists(), loadTodos()])
}

/** Leaves out deleted to-dos. Without `localId`, those of all lists. */
export function loadAllTodos(localId?: string): Promise<ThingsRecord[] | undefined> {
  return dataOf(coreApi.getThings(localId ? { localId } : {}))
}

/** Nothing when the core does not answer with data; its client has logged why. */
async function dataOf<T>(call: Promise<{ code: number; data?: T | null }>): Promise<T | undefined> {
  try {
    const { code, data } = await call
    return code === 200 ? (data ?? undefined) : undefined
  } catch {
    return undefined
  }
}

/** Each change goes to the cloud at once. The calls below answer why the core has refused it; nothing when it has not. */

export async function addTodo(fields: Partial<ThingsRecord> & { title: string }): Promise<string | undefined> {
  const named = { ...fields, id: fields.id || timeUuid() }
  const { code, msg, data } = await untilAnswered(() => coreApi.addThings(named))
  if (code !== 200) return msg || '保存失败'
  void pushOneThingsAction(data ?? named.id)
  return undefined
}

export const updateTodo = (fields: TodoFields): Promise<string | undefined> =>
  changed(
    fields.id,
    untilAnswered(() => coreApi.updateThings(fields)),
  )

export const setTodoTop = (id: string, isTop: 0 | 1): Promise<string | undefined> =>
  changed(id, coreApi.setThingsIsTop({ id, isTop }))

export const moveTodo = (id: string, localId: string): Promise<string | undefined> =>
  changed(id, coreApi.moveThingsFolder({ id, localId }))

export const deleteTodo = (id: string): Promise<string | undefined> =>
  changed(id, coreApi.deleteThings(id), '待办删除失败')

/** Ticks to-dos, one id or several joined by ",", or takes their ticks away. */
export const setTodosDone = (ids: string, done: 0 | 1): Promise<string | undefined> =>
  changed(ids, coreApi.thingsDone(ids, done))

export async function createTodoList(name: string): Promise<string | undefined> {
  const { code, msg, data } = await coreApi.addThingsDirList(name)
  if (code !== 200 || !data) return msg || '创建失败'
  await reloadTodoLists()
  void pushOneThingsDirAction(data.localId)
  return undefined
}

/** With all its to-dos. */
export async function deleteTodoList(localId: string): Promise<string | undefined> {
  const { code, msg } = await coreApi.deleteThingsDir(localId)
  if (code !== 200) return msg || '删除失败'
  await reloadTodoLists()
  void syncAllThingsAction()
  return undefined
}

async function changed(
  ids: string,
  call: Promise<{ code: number; msg: string }>,
  failure = '保存失败',
): Promise<string | undefined> {
  const { code, msg } = await call
  if (code !== 200) return msg || failure
  void (ids.includes(',') ? syncAllThingsAction() : pushOneThingsAction(ids))
  return undefined
}
