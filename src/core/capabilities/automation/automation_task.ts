/** Builds the records of tasks from pages, from the cloud's list and from the stored file. */
import { randomUUID } from 'node:crypto'
import type { AutomationRunState, AutomationTaskPayload, ExecutionStatus } from '../../../base/assistant/automation.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import { type AutomationTrigger, computeNextRunAt, isSameScheduleConfig } from './automation_schedule.ts'

export interface AutomationTask extends AutomationRunState {
  readonly id: string
  readonly name: string
  /** The prompt of each run. */
  readonly action: string
  readonly sendApps: readonly string[]
  readonly enabled: boolean
  readonly createdAt: number
  readonly updatedAt: number
  readonly trigger: AutomationTrigger
  /** When the account is to be told once more of the last run, in ms: until it knows, another computer would make up for it. */
  readonly reportAt?: number | undefined
}

export const AUTOMATION_SEND_APP_WECHAT = '1'
const STATUSES: readonly ExecutionStatus[] = ['idle', 'running', 'success', 'error']

const OWN_ID = 'automation-'

const NEVER_RUN: AutomationRunState = {
  nextRunAt: null,
  executionStatus: 'idle',
  lastRunAt: null,
  lastFinishedAt: null,
  lastError: '',
  lastNotificationError: '',
  lastSessionId: '',
  lastChatId: '',
  runningSince: null,
}
export const NOT_RUNNING = { executionStatus: 'idle', runningSince: null } as const

export function createAutomationTask(payload: AutomationTaskPayload, now: number): AutomationTask {
  const enabled = payload.enabled !== false
  const fresh = { ...NEVER_RUN, id: OWN_ID + randomUUID(), enabled, createdAt: now, updatedAt: now }
  return schedule({ ...fresh, ...readContent(payload) }, now)
}

/** One that was made here is unknown to the account. */
export const isFromCloud = ({ id }: AutomationTask): boolean => !id.startsWith(OWN_ID)

export function updateAutomationTask(task: AutomationTask, payload: AutomationTaskPayload, now: number) {
  const enabled = typeof payload.enabled === 'boolean' ? payload.enabled : task.enabled
  const changed = { ...task, ...readContent(payload, task), enabled, updatedAt: now }
  return schedule(task.enabled && enabled ? changed : { ...changed, ...NOT_RUNNING }, now)
}

export const enableAutomationTask = (task: AutomationTask, enabled: boolean, now: number): AutomationTask =>
  schedule({ ...task, ...(!enabled && NOT_RUNNING), enabled, updatedAt: now }, now)

/**
 * A task as the cloud has it, with the run state that only this computer knows. `isPending` says whether the stored next
 * run is still to come, is due or under way: then an unchanged schedule keeps it.
 */
export function buildTaskFromRemoteCache(
  item: AutomationTaskPayload,
  stored: AutomationTask | undefined,
  now: number,
  isPending: (stored: AutomationTask) => boolean,
): AutomationTask {
  const enabled = typeof item.enabled === 'boolean' ? item.enabled : (stored?.enabled ?? true)
  const lastRunAt =
    Math.max(positive(item.lastExecutionTime) ?? 0, stored?.lastRunAt ?? 0, stored?.lastFinishedAt ?? 0) || null
  const task: AutomationTask = {
    ...NEVER_RUN,
    ...stored,
    id: trimText(item.id, 120),
    ...readContent(item, stored),
    enabled,
    createdAt: positive(item.createdAt) ?? stored?.createdAt ?? now,
    updatedAt: positive(item.updatedAt) ?? now,
    lastRunAt,
    lastFinishedAt: lastRunAt,
    ...(!enabled && NOT_RUNNING),
  }
  const keepsNextRun = stored?.nextRunAt && isSameScheduleConfig(stored, task) && isPending(stored)
  return keepsNextRun ? task : schedule(task, now)
}

/** Undefined for a record that is no task any more. */
export function normalizeStoredTask(raw: unknown, now: number): AutomationTask | undefined {
  const record = fieldsOf(raw)
  const nested = fieldsOf(record.trigger)
  const id = trimText(record.id, 120)
  const sendApps = record.sendApps ?? record.sendApp
  try {
    const content = readContent({ ...record, triggerType: nested.type ?? record.triggerType, ...nested, sendApps })
    return id
      ? {
          id,
          ...content,
          enabled: record.enabled !== false,
          createdAt: positive(record.createdAt) ?? now,
          updatedAt: positive(record.updatedAt) ?? now,
          nextRunAt: positive(record.nextRunAt) ?? null,
          executionStatus: STATUSES.find((status) => status === record.executionStatus) ?? 'idle',
          lastRunAt: positive(record.lastRunAt) ?? null,
          lastFinishedAt: positive(record.lastFinishedAt) ?? null,
          lastError: trimText(record.lastError, 1200),
          lastNotificationError: content.sendApps.length ? trimText(record.lastNotificationError, 1200) : '',
          lastSessionId: trimText(record.lastSessionId, 200),
          lastChatId: trimText(record.lastChatId, 200),
          runningSince: positive(record.runningSince) ?? null,
          reportAt: positive(record.reportAt),
        }
      : undefined
  } catch {
    return undefined
  }
}

const schedule = (task: AutomationTask, from: number): AutomationTask => ({
  ...task,
  nextRunAt: computeNextRunAt(task, from),
})

/** What the user has written. Fails with the first thing that is missing. */
function readContent(payload: AutomationTaskPayload, stored?: AutomationTask) {
  const name = trimText(payload.name, 200)
  if (!name) throw new Error('请输入任务名称')
  const action = trimText(payload.action, 4000)
  if (!action) throw new Error('请输入执行内容')
  const isTimed = trimText(payload.triggerType, 20) === 'time'
  const trigger = isTimed ? createTimeTrigger(payload) : createConditionTrigger(payload)
  const sendApps = normalizeSendApps(payload.sendApps)
  return {
    name,
    action,
    trigger,
    sendApps,
    lastNotificationError: sendApps.length ? (stored?.lastNotificationError ?? '') : '',
  }
}

function createTimeTrigger(payload: AutomationTaskPayload): AutomationTrigger {
  const scheduleType = trimText(payload.scheduleType, 20)
  if (scheduleType !== 'daily' && scheduleType !== 'weekly') throw new Error('请选择有效的时间触发类型')
  const time = trimText(payload.time, 16)
  if (!/^(?:[01]\d|2[0-3]):[0-5]\d$/.test(time)) throw new Error('请选择有效的执行时间')
  const weekdays = scheduleType === 'weekly' ? ensureWeekdays(payload.weekdays) : []
  if (scheduleType === 'weekly' && !weekdays.length) throw new Error('每周任务至少选择一个周几')
  return { type: 'time', scheduleType, time, weekdays }
}

function createConditionTrigger(payload: AutomationTaskPayload): AutomationTrigger {
  const conditionType = trimText(payload.conditionType, 40)
  if (conditionType === 'note-upsert' || conditionType === 'document-import')
    return { type: 'condition', conditionType }
  throw new Error('请选择有效的条件触发方式')
}

function ensureWeekdays(value: unknown): number[] {
  const days = Array.isArray(value) ? value.map((day) => Number.parseInt(String(day), 10)) : []
  return [...new Set(days.filter((day) => day >= 1 && day <= 7))].toSorted((a, b) => a - b)
}

function normalizeSendApps(value: unknown): string[] {
  const apps = Array.isArray(value) ? value : trimText(value).split(',')
  return apps.some((app) => /^(?:1|wechat)$/i.test(trimText(app))) ? [AUTOMATION_SEND_APP_WECHAT] : []
}

const positive = (value: unknown): number | undefined => {
  const number = value === null ? NaN : Number(value)
  return Number.isFinite(number) && number > 0 ? number : undefined
}
