/** What the editor of a timed task holds, and whether it can be saved. */
import type { AutomationTaskView, ScheduleType } from '../../../../base/assistant/automation.ts'
import type { AutomationTaskPageForm } from '../../opencode_bridge/automation_tasks.ts'
import { touchedFields } from '../touched_fields.ts'

export interface TaskForm {
  readonly name: string
  readonly action: string
  readonly scheduleType: ScheduleType
  /** 1 to 7, ascending. */
  readonly weekdays: readonly number[]
  /** "HH:mm" once it is valid; else as it was typed. */
  readonly time: string
  readonly isSentToWechat: boolean
}

export const NAME_MAX_LENGTH = 30
export const ACTION_MAX_LENGTH = 300

export const NEW_TASK: TaskForm = {
  name: '',
  action: '',
  scheduleType: 'daily',
  weekdays: [1],
  time: '09:00',
  isSentToWechat: true,
}

const QUARTERS = Array.from({ length: 96 }, (_none, place) => {
  const minutes = String((place % 4) * 15).padStart(2, '0')
  return `${String(place >> 2).padStart(2, '0')}:${minutes}`
})

/** The quarters of an hour that fit what was typed, or else the very time that it names. */
export function filterTimes(typed: string): string[] {
  const quarters = QUARTERS.filter((time) => time.includes(typed.trim()))
  const own = normalizeTime(typed)
  return quarters.length || !isTime(own) ? quarters : [own]
}

/** Reads 9:5, 9：05 and 930; anything else stays as it was typed. */
export function normalizeTime(typed: string): string {
  const text = typed.trim().replace('：', ':')
  const [, hour = '', minute = ''] = /^(\d{1,2}):(\d{1,2})$/.exec(text) ?? /^(\d{1,2})(\d\d)$/.exec(text) ?? []
  if (!hour || Number(hour) > 23 || Number(minute) > 59) return text
  return `${hour.padStart(2, '0')}:${minute.padStart(2, '0')}`
}

const isTime = (text: string) => /^(?:[01]\d|2[0-3]):[0-5]\d$/.test(text)
const hasDays = ({ scheduleType, weekdays }: TaskForm) => scheduleType === 'daily' || weekdays.length > 0

export const canSave = (form: TaskForm): boolean =>
  !!form.name.trim() && !!form.action.trim() && isTime(normalizeTime(form.time)) && hasDays(form)

export type TaskFormErrors = Partial<Record<'name' | 'action' | 'weekdays' | 'time', string>>

/** In the order in which they are told. */
export function validateTaskForm(form: TaskForm): TaskFormErrors {
  const [name, action, time] = [form.name.trim(), form.action.trim(), form.time.trim()]
  return {
    ...(name.length > NAME_MAX_LENGTH && { name: `任务名称不能超过${NAME_MAX_LENGTH}个字` }),
    ...(!name && { name: '请输入任务名称' }),
    ...(action.length > ACTION_MAX_LENGTH && { action: `执行内容不能超过${ACTION_MAX_LENGTH}个字` }),
    ...(!action && { action: '请输入执行内容' }),
    ...(!hasDays(form) && { weekdays: '请选择至少一个执行日期' }),
    ...(!isTime(time) && { time: time ? '请选择有效的执行时间' : '请选择执行时间' }),
  }
}

export const formOfTask = (task: AutomationTaskView): TaskForm => ({
  name: task.name,
  action: task.action,
  scheduleType: task.triggerType === 'time' ? task.scheduleType : 'daily',
  weekdays: task.triggerType === 'time' && task.weekdays.length ? task.weekdays : [1],
  time: task.triggerType === 'time' ? task.time : NEW_TASK.time,
  isSentToWechat: task.sendApps.includes('1'),
})

/** What somebody has changed in the form of a task; whether it is switched on is no part of that. */
export const changesOfTask = (task: AutomationTaskView, form: TaskForm): Partial<AutomationTaskPageForm> =>
  touchedFields(taskOfForm(formOfTask(task)), taskOfForm(form))

/** As the cloud takes a new one. */
export const taskOfForm = (form: TaskForm): AutomationTaskPageForm => ({
  id: '',
  name: form.name.trim(),
  action: form.action.trim(),
  sendApps: form.isSentToWechat ? ['1'] : [],
  enabled: true,
  triggerType: 'time',
  scheduleType: form.scheduleType,
  time: form.time.trim(),
  weekdays: form.scheduleType === 'weekly' ? form.weekdays : [],
})
