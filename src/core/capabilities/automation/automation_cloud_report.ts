/** Keeps the runs on this computer in step with the account, which other computers change and serve too. */
import config from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { filterTime, parseLocalDateTimeTimestamp } from '../../../base/utils/time_utils.ts'
import { isRefused } from '../../platform/http/cloud_answer.ts'
import { cloudClient } from '../../platform/http/core_http_client.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import type { AutomationTask } from './automation_task.ts'

const { URL_USER } = config
/** A run waits for the list. */
const LIST_TIMEOUT_MS = 5000
/** A task is saved whole; every value is text. */
const TASK_FIELDS =
  'taskName executionContent triggerType isEnabled sendApp scheduleType executeTime weekDays conditionType'.split(' ')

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
  return task.nextRunAt && lastRunOf(row) >= task.nextRunAt ? 'served' : 'due'
}

/**
 * Tells when the task has run, without undoing what was changed meanwhile. False when nobody knows whether the account
 * has heard of it. Never fails.
 */
export async function reportAutomationRun({ id, lastRunAt }: AutomationTask, userId: string): Promise<boolean> {
  const details = { taskId: id, userId, lastRunAt }
  if (!userId || !id || !lastRunAt) {
    assistantLogger.warn('[automation-task] skip remote last execution sync: missing required fields', details)
    return true
  }
  try {
    const rows = await fetchTaskRows(userId)
    if (!rows) return false
    const row = rows.find((one) => String(one.id) === id)
    // Saving a task that was deleted meanwhile would bring it back.
    if (!row || lastRunOf(row) >= lastRunAt) return true
    const current = Object.fromEntries(TASK_FIELDS.map((name) => [name, row[name] ?? '']))
    const payload = { ...current, id, userId, lastExecutionTime: filterTime(lastRunAt) }
    const { data: reply } = await cloudClient.post(URL_USER.saveOrUpdateVidiTask, payload)
    if (Number(reply.code) === 200) return true
    assistantLogger.warn('[automation-task] remote last execution sync refused', { ...details, code: reply.code })
    return isRefused(reply.code)
  } catch (error) {
    const message = errorMessage(error).slice(0, 800)
    assistantLogger.warn('[automation-task] remote last execution sync failed', { ...details, message })
    return false
  }
}

const lastRunOf = (row: Readonly<Record<string, unknown>>): number =>
  parseLocalDateTimeTimestamp(String(row.lastExecutionTime)) ?? 0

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
