/** Keeps the runs on this computer in step with the account, which other computers change and serve too. */
import config from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { filterTime, parseLocalDateTimeTimestamp } from '../../../base/utils/time_utils.ts'
import { cloudClient } from '../../platform/http/core_http_client.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import type { AutomationTask } from './automation_task.ts'

const { URL_USER } = config
/** A run waits for the list. */
const LIST_TIMEOUT_MS = 5000

/** What the account says of a task that is due here. */
export type TaskStanding = 'due' | 'deleted' | 'disabled' | 'served'

/**
 * Whether the occurrence is still to be run: the task may have been deleted, switched off or served on another computer.
 * Never fails; without an answer the task is due.
 */
export async function readTaskStanding(task: AutomationTask, userId: string): Promise<TaskStanding> {
  const rows = await fetchTaskRows(userId)
  if (!rows) return 'due'
  const row = rows.find(({ id }) => String(id) === task.id)
  if (!row) return 'deleted'
  if (String(row.isEnabled) === '0') return 'disabled'
  const lastRunAt = parseLocalDateTimeTimestamp(String(row.lastExecutionTime)) ?? 0
  return task.nextRunAt && lastRunAt >= task.nextRunAt ? 'served' : 'due'
}

/** Tells when the task has run, without undoing what was changed meanwhile. Never fails. */
export async function reportAutomationRun(task: AutomationTask, userId: string): Promise<void> {
  const { id, lastRunAt } = task
  const details = { taskId: id, userId, lastRunAt }
  if (!userId || !id || !lastRunAt) {
    assistantLogger.warn('[automation-task] skip remote last execution sync: missing required fields', details)
    return
  }
  try {
    const own = buildRemoteUpdatePayload(task, userId)
    const rows = await fetchTaskRows(userId)
    const row = rows?.find((one) => String(one.id) === id)
    // Saving a task that was deleted meanwhile would bring it back.
    if (rows && !row) return
    const current = Object.fromEntries(Object.keys(own).map((name) => [name, row?.[name] ?? '']))
    const payload = row ? { ...current, id, userId, lastExecutionTime: own.lastExecutionTime } : own
    const { data: reply } = await cloudClient.post(URL_USER.saveOrUpdateVidiTask, payload)
    if (Number(reply.code) !== 200) throw new Error(`code=${reply.code} ${reply.msg ?? reply.message ?? ''}`)
  } catch (error) {
    const message = errorMessage(error).slice(0, 800)
    assistantLogger.warn('[automation-task] remote last execution sync failed', { ...details, message })
  }
}

/** The whole task as the cloud keeps it; every value is text. */
function buildRemoteUpdatePayload(task: AutomationTask, userId: string) {
  const { id, name, action, enabled, sendApps, trigger, lastRunAt } = task
  const isTimed = trigger.type === 'time'
  return {
    id,
    userId,
    taskName: name,
    executionContent: action,
    triggerType: isTimed ? '1' : '2',
    isEnabled: enabled ? '1' : '0',
    lastExecutionTime: filterTime(lastRunAt ?? 0),
    sendApp: sendApps.join(','),
    scheduleType: isTimed ? (trigger.scheduleType === 'weekly' ? '2' : '1') : '',
    executeTime: isTimed ? trigger.time : '',
    weekDays: isTimed ? trigger.weekdays.join(',') : '',
    conditionType: isTimed ? '' : trigger.conditionType === 'document-import' ? '2' : '1',
  }
}

/** Undefined when the list cannot be had. */
async function fetchTaskRows(userId: string): Promise<Readonly<Record<string, unknown>>[] | undefined> {
  try {
    const form = { userId, pageNum: 1, pageSize: 1000 }
    const { data: reply } = await cloudClient.post(URL_USER.getVidiTaskList, form, { timeout: LIST_TIMEOUT_MS })
    if (Number(reply.code) !== 200) return undefined
    const { list, records, rows, data } = fieldsOf(reply.data)
    return [reply.data, list, records, rows, data].find(Array.isArray)?.map(fieldsOf)
  } catch {
    return undefined // this computer's own copy then has to do
  }
}
