/** What the calendar's dialogs show, and the changes that they lead to. */
import { shallowRef } from 'vue'
import { appEvent } from '../../../base/event/app_event.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import type { EventChange, EventDeletion, EventRef, RepeatDeleteChoice } from '../../../base/schedule/event_changes.ts'
import { localMinute, timeOn } from '../../../base/utils/local_days.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { openForTyping } from '../../shared/field_focus.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { deleteTodo, setTodosDone } from '../../things/things_state.ts'
import { MONTH_VIEW, calendarDataStatus, reloadCalendar, setSelectedDay } from '../calendar_state.ts'
import {
  type DialogItem,
  type DialogResult,
  type EditMode,
  lastEditDialogMode,
  type Slot,
} from '../dialog/dialog_items.ts'
import { track, trackSave } from '../pc_analytics.ts'
import { saveNewTodo, saveTodo } from '../things/todo_drafts.ts'
import type { CalendarEntry } from './calendar_entries.ts'

export const shownItem = shallowRef<DialogItem>()
export const itemToDelete = shallowRef<DialogItem>()

/** Where the grid was clicked last; new items of the menu start at that time of day, too. */
let lastSlot: Slot | undefined
/** A second click on 保存 or 删除 must not repeat the first. */
let isBusy = false

export function openNewItem(mode: EditMode, source = 'sidebar'): void {
  const day = calendarDataStatus.selectedDay
  const item = { mode, day, slot: lastSlot && slotOn(day, lastSlot) }
  openForTyping(() => (shownItem.value = item))
  track('schedule_create_click', { schedule_type: mode === 'thing_edit' ? 'task' : 'event', entry_source: source })
}

export function createFromGrid(day: string, slot?: Slot): void {
  setSelectedDay(day)
  lastSlot = slot
  openNewItem(lastEditDialogMode.value, 'calendar_grid')
}

function slotOn(day: string, { start, end, configTime }: Slot): Slot {
  const moved = timeOn(day, localMinute(start))
  return { start: moved, end: moved + end - start, configTime }
}

export function openEntry({ dataType, record, day, ruleDay }: CalendarEntry): void {
  if (dataType === 'note') {
    appEvent.emit('switch-tabs', record.type, record.noteId)
    return
  }
  setSelectedDay(day)
  shownItem.value =
    dataType === 'thing'
      ? { mode: 'thing_info', day, todo: record, newestTodo: () => findTodo(record.id) }
      : { mode: 'schedule_info', day, event: record, ruleDay }
  track('schedule_detail_view', { schedule_type: dataType === 'thing' ? 'task' : 'event', source_page: 'calendar' })
}

const findTodo = (id: string) => calendarDataStatus.periodDueTodos.find((one) => one.id === id)

export function showDayMenu(day: string): void {
  setSelectedDay(day)
  main.contextMenu([{ label: '新建事件', click: () => createFromGrid(day) }])
}

export function showEntryMenu({ dataType, record, day, ruleDay, start, end, hasTime }: CalendarEntry): void {
  if (dataType !== 'calendar') return
  setSelectedDay(day)
  const create = {
    label: '新建事件',
    click: () => createFromGrid(day, hasTime ? { start, end, configTime: true } : undefined),
  }
  const remove = {
    label: '删除',
    click: () => void (itemToDelete.value = { mode: 'schedule_info', day, event: record, ruleDay }),
  }
  main.contextMenu(calendarDataStatus.calendarView === MONTH_VIEW ? [create, remove] : [remove])
}

/** The dialog stays, with its input, until the core has taken the change. */
export function saveShownItem(result: DialogResult): Promise<void> {
  return changeOnce(async () => {
    const item = shownItem.value
    if (!item) return
    const refusal = await save(item, result)
    // of a to-do only what was changed is sent
    if (result.kind === 'thing') trackSave('task', !item.todo, { ...item.todo, ...result.record }, !refusal)
    else trackSave('event', !item.event, result.record, !refusal)
    if (refusal) DoneMessage.error(refusal)
    else if (shownItem.value === item) shownItem.value = undefined
  })
}

export function deleteItem(choice: RepeatDeleteChoice | undefined): Promise<void> {
  return changeOnce(async () => {
    if (!itemToDelete.value) return
    const { event, todo, day, ruleDay = day } = itemToDelete.value
    const deletion: EventDeletion = { day: ruleDay, scope: choice?.scope ?? 'all' }
    const refusal = event
      ? await applyChange({ kind: 'delete', event: refOf(event), deletion })
      : todo && (await deleteTodo(todo.id))
    const fields = { delete_scope: choice?.name ?? 'current', is_success: refusal ? 0 : 1 }
    track('schedule_delete', { schedule_type: event ? 'event' : 'task', ...fields })
    if (refusal) DoneMessage.error(refusal)
    else itemToDelete.value = undefined
  })
}

export async function toggleTodo({ id, doneFlag }: ThingsRecord): Promise<void> {
  const done = doneFlag === 1 ? 0 : 1
  const refusal = await setTodosDone(id, done)
  if (refusal) return DoneMessage.error(refusal)
  const isFromAssistant = mainRouter.currentRoute.value.query['source_page'] === 'tessary_result'
  track('task_complete_toggle', {
    is_completed: done,
    source_page: isFromAssistant ? 'tessary_result' : 'schedule_detail',
  })
  await reloadCalendar()
}

function save({ event, todo }: DialogItem, result: DialogResult): Promise<string | undefined> {
  if (result.kind === 'thing')
    return todo ? saveTodo({ ...result.record, id: todo.id }, todo) : saveNewTodo(result.record)
  const { record, edit } = result
  return applyChange(event && edit ? { kind: 'edit', event: refOf(event), edit } : { kind: 'create', fields: record })
}

/** The reason of a refusal. */
async function applyChange(change: EventChange): Promise<string | undefined> {
  const { code, msg } = await coreApi.applyEventChange(change)
  return code === 200 ? undefined : msg || (change.kind === 'delete' ? '日程删除失败' : '保存失败')
}

const refOf = ({ id, uuid }: ScheduleRecord): EventRef => ({ id, uuid })

async function changeOnce(change: () => Promise<void>): Promise<void> {
  if (isBusy) return
  isBusy = true
  try {
    await change()
  } finally {
    isBusy = false
  }
  await reloadCalendar()
}
