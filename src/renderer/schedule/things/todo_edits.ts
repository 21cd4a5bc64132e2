/** The changes that a to-do list makes. They show at once, and go back with the core's reason when it refuses them. */
import { appEvent } from '../../../base/event/app_event.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { localDay, localMinute, timeOn } from '../../../base/utils/local_days.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { decodeName } from '../../../base/note_name.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import {
  deleteTodo,
  moveTodo,
  refreshTodos,
  setTodoTop,
  setTodosDone,
  showTodos,
  thingsDataStatus as state,
  todayStart,
  type TodoList,
} from '../../things/things_state.ts'
import type { DialogResult } from '../dialog/dialog_items.ts'
import { track, trackSave } from '../pc_analytics.ts'
import { keepTypedTodo, saveNewTodo, saveTodo } from './todo_drafts.ts'

/** Answers whether the core has taken it. What is made under 今天 is due today. */
export async function createTodo(title: string, chosen = 0): Promise<boolean> {
  track('schedule_create_click', { schedule_type: 'task', entry_source: 'task_list' })
  const expireTime = chosen || (state.currentList ? 0 : todayStart())
  const fields = { title, localId: state.currentList?.localId ?? '0', ...(expireTime && { expireTime }) }
  const refusal = await saveNewTodo(fields)
  trackSave('task', true, fields, !refusal)
  return finish(refusal)
}

/** A to-do without words keeps those that it had. */
const editsOf = (todo: ThingsRecord, { title, expireTime }: Partial<ThingsRecord>): Partial<ThingsRecord> => ({
  ...(title && title !== todo.title && { title }),
  ...(expireTime !== undefined && expireTime !== (todo.expireTime || 0) && { expireTime }),
})

/** What is typed in an open row is on the disk before the row is left. */
export const keepTyped = (todo: ThingsRecord, fields: Partial<ThingsRecord>): void =>
  keepTypedTodo(editsOf(todo, fields), todo)

/** Answers whether everything is stored. */
export async function editTodo(todo: ThingsRecord, fields: Partial<ThingsRecord>): Promise<boolean> {
  const edited = editsOf(todo, fields)
  if (!Object.keys(edited).length) {
    keepTypedTodo({}, todo)
    return true
  }
  const isStored = await change([{ ...edited, id: todo.id }], () => update(todo, edited))
  if (isStored) DoneMessage.success('修改成功')
  return isStored
}

/** The new day of everything that is overdue; 0 for none. */
export async function reschedule(todos: readonly ThingsRecord[], day: number): Promise<void> {
  if (await putOff(todos, day)) DoneMessage.success('修改成功')
}

/** The time of day stays, since reminders are reckoned from it. */
function putOff(todos: readonly ThingsRecord[], day: number): Promise<boolean> {
  const dueTime = ({ expireTime }: ThingsRecord) =>
    day && expireTime ? timeOn(localDay(day), localMinute(expireTime)) : day
  const edited = todos.map((todo) => ({ id: todo.id, expireTime: dueTime(todo) }))
  return change(edited, async () => {
    const refusals = await Promise.all(todos.map((todo) => update(todo, { expireTime: dueTime(todo) })))
    return refusals.find((refusal) => refusal)
  })
}

export async function saveFromDialog(todo: ThingsRecord, { kind, record }: DialogResult): Promise<boolean> {
  if (kind !== 'thing') return false
  const refusal = await update(todo, record)
  if (!refusal) DoneMessage.success('修改成功')
  return finish(refusal)
}

export async function toggleTodo({ id, doneFlag: before }: ThingsRecord): Promise<void> {
  const doneFlag = before ? 0 : 1
  if (!(await change([{ id, doneFlag }], () => setTodosDone(id, doneFlag)))) return
  const isFromAssistant = mainRouter.currentRoute.value.query['source_page'] === 'tessary_result'
  track('task_complete_toggle', {
    is_completed: doneFlag,
    source_page: isFromAssistant ? 'tessary_result' : 'task_list',
  })
}

export async function pinTodo({ id, isTop: before }: ThingsRecord): Promise<void> {
  const isTop = before ? 0 : 1
  await change([{ id, isTop }], () => setTodoTop(id, isTop))
}

export async function removeTodo({ id }: ThingsRecord): Promise<void> {
  const refusal = await deleteTodo(id)
  track('schedule_delete', { schedule_type: 'task', delete_scope: 'current', is_success: Number(!refusal) })
  await finish(refusal)
}

export async function moveTodoTo(
  { id, localId }: ThingsRecord,
  target: Pick<TodoList, 'localId' | 'name'>,
): Promise<void> {
  if (localId === target.localId || !(await finish(await moveTodo(id, target.localId)))) return
  appEvent.emit('sync_one_things', { localId })
  DoneMessage.success(`已移动至 ${decodeName(target.name)}`)
}

/** Dropped on 今天. */
export async function makeDueToday(todo: ThingsRecord): Promise<void> {
  if (await putOff([todo], todayStart())) DoneMessage.success('已移动至 今天')
}

async function update(todo: ThingsRecord, fields: Partial<ThingsRecord>): Promise<string | undefined> {
  const refusal = await saveTodo({ ...fields, id: todo.id }, todo)
  trackSave('task', false, { ...todo, ...fields }, !refusal)
  return refusal
}

async function change(
  edited: readonly Partial<ThingsRecord>[],
  save: () => Promise<string | undefined>,
): Promise<boolean> {
  const before = state.currentTodos
  const byId = new Map(edited.map((fields) => [fields.id, fields]))
  const shown = before.map((one) => ({ ...one, ...byId.get(one.id) }))
  showTodos(shown)
  const refusal = await save()
  if (refusal && state.currentTodos === shown) showTodos(before)
  return finish(refusal)
}

async function finish(refusal: string | undefined): Promise<boolean> {
  if (refusal) DoneMessage.error(refusal)
  await refreshTodos()
  return !refusal
}
