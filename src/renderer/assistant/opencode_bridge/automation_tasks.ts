/** The user's timed tasks. They lie in the cloud account; the page hands them to the core, which runs them. */
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { parseLocalDateTimeTimestamp } from '../../../base/utils/time_utils.ts'
import { listOf } from '../../../base/read_values.ts'
import { setting } from '../../shared/clients/settings_api.ts'
import { cutFirstText, firstText } from '../history_store/loose_values.ts'
import { requireCloudData } from './cloud_reply.ts'
import { requestCore } from './opencode_bridge.ts'

export interface AutomationTaskPageForm {
  readonly id: string
  readonly name: string
  /** The prompt. */
  readonly action: string
  /** "1" stands for WeChat. */
  readonly sendApps: readonly '1'[]
  readonly enabled: boolean
  readonly createdAt?: number
  readonly updatedAt?: number
  readonly lastExecutionTime?: number
  readonly triggerType: 'time'
  readonly scheduleType: 'daily' | 'weekly'
  /** As "HH:mm". */
  readonly time: string
  /** 1 to 7, ascending. */
  readonly weekdays: readonly number[]
}

const CACHE_MS = 60_000
const DEFAULT_TIME = '09:00'

const cacheKey = (userId: string) => `mentra:automation:remote-cache:v1:${userId}`

/** The new task that was sent last without a good answer, and the form in which it was written. */
let unanswered: { readonly text: string; readonly form: object; readonly id?: string } | undefined

/** Whoever tries again after a lost answer, as it was or corrected, gets the task that the account has, not a second one. */
export async function createCloudAutomationTask(task: AutomationTaskPageForm, form: object) {
  const userId = requireUserId()
  const textOf = (one: AutomationTaskPageForm) => JSON.stringify(buildCloudAutomationTask(userId, one))
  const [text, former] = [textOf(task), unanswered]
  const isAgain = former && (former.text === text || former.form === form)
  const isFormer = (one: AutomationTaskPageForm) => one.id === former?.id || textOf(one) === former?.text
  const made = isAgain ? (await fetchAutomationTasks(true)).tasks.find(isFormer) : undefined
  unanswered = { text, form, ...(made && { id: made.id }) }
  if (!made || textOf(made) !== text) {
    const record = buildCloudAutomationTask(userId, task, made?.id)
    await changeTask('创建自动任务失败', () => setting.saveOrUpdateVidiTask(record))
  }
  unanswered = undefined
}
/** A task is saved whole: the changes go over what the account has by now. */
export const updateCloudAutomationTask = (id: string, changes: Partial<AutomationTaskPageForm>) =>
  changeTask('编辑自动任务失败', async (userId) => {
    const stored = (await fetchAutomationTasks(true)).tasks.find((task) => task.id === id)
    if (!stored) throw new Error('该自动任务已在其他设备上删除')
    return setting.saveOrUpdateVidiTask(buildCloudAutomationTask(userId, { ...stored, ...changes }, id))
  })
export const deleteCloudAutomationTask = (id: string) =>
  changeTask('删除自动任务失败', (userId) => setting.deleteVidiTask(cutFirstText(120, id), userId))
export const setCloudAutomationTaskEnabled = (id: string, isEnabled: boolean) =>
  changeTask('切换自动任务失败', (userId) =>
    setting.updateVidiTaskStatus(cutFirstText(120, id), userId, isEnabled ? '1' : '0'),
  )

/** For a minute the last answer serves, unless a task was changed or `force` is set. */
export async function fetchAutomationTasks(force = false) {
  const userId = requireUserId()
  const cached = force ? undefined : readAutomationTaskCache(userId)
  if (cached) return { userId, tasks: cached }
  const data = requireCloudData(await setting.getVidiTaskList(userId, 1, 1000), '读取自动任务失败')
  const { list, records, rows, data: inner } = fieldsOf(data)
  const found = [data, list, records, rows, inner].find((one) => Array.isArray(one))
  // An answer that cannot be read is not "no tasks": the scheduler would drop them all.
  if (!found) throw new Error('读取自动任务失败')
  const tasks = listOf(found).flatMap((row) => normalizeAutomationTask(row) ?? [])
  pageStorage.setJson(cacheKey(userId), { updatedAt: Date.now(), tasks })
  return { userId, tasks }
}

/** Hands the cloud's list to the core, which runs it, and answers how its tasks stand. */
export const refreshAutomationTasksCache = async (force = false) =>
  requestCore('POST /automation/tasks/cache/sync', await fetchAutomationTasks(force))

export const applyAutomationAutoCycle = (value: unknown) => requestCore('POST /automation/config/auto-cycle', { value })

export function readAutomationTaskCache(userId: string, now = Date.now()): AutomationTaskPageForm[] | undefined {
  const { updatedAt, tasks } = fieldsOf(pageStorage.getJson(cacheKey(userId)))
  if (typeof updatedAt !== 'number' || now - updatedAt > CACHE_MS || !Array.isArray(tasks)) return undefined
  return tasks.flatMap((task) => normalizeAutomationTask(task) ?? [])
}

/** Reads the cloud's rows and our own cached ones. Undefined for a task that no time starts. */
export function normalizeAutomationTask(raw: unknown): AutomationTaskPageForm | undefined {
  const row = fieldsOf(raw)
  const [id, name] = [cutFirstText(120, row.id), cutFirstText(200, row.taskName, row.name)]
  const action = cutFirstText(4000, row.executionContent, row.action)
  if (!id || !name || !action || !['1', 'time'].includes(firstText(row.triggerType))) return undefined
  const times = {
    createdAt: readTime(row.createTime ?? row.createdAt),
    updatedAt: readTime(row.updateTime ?? row.updatedAt),
    lastExecutionTime: readTime(row.lastExecutionTime),
  }
  const apps = row.sendApp ?? row.sendApps
  const isSentToWechat = (Array.isArray(apps) ? apps : cutFirstText(120, apps).split(',')).some((app) =>
    /^(?:1|wechat)$/i.test(firstText(app)),
  )
  return {
    id,
    name,
    action,
    sendApps: isSentToWechat ? ['1'] : [],
    enabled: ![false, 0, '0'].some((off) => off === (row.isEnabled ?? row.enabled)),
    ...Object.fromEntries(Object.entries(times).filter(([, time]) => time)),
    triggerType: 'time',
    scheduleType: ['2', 'weekly'].includes(firstText(row.scheduleType)) ? 'weekly' : 'daily',
    time: cutFirstText(16, row.executeTime, row.time) || DEFAULT_TIME,
    weekdays: normalizeAutomationWeekdays(row.weekDays ?? row.weekdays),
  }
}

export function normalizeAutomationWeekdays(value: unknown): number[] {
  const given = Array.isArray(value) ? value : cutFirstText(64, value).split(',')
  const days = given.map((day) => Number.parseInt(firstText(day), 10)).filter((day) => day >= 1 && day <= 7)
  return [...new Set(days)].toSorted((a, b) => a - b)
}

export function buildCloudAutomationTask(userId: string, task: AutomationTaskPageForm, id = '') {
  const isWeekly = task.scheduleType === 'weekly'
  return {
    userId,
    taskName: cutFirstText(200, task.name),
    executionContent: cutFirstText(4000, task.action),
    triggerType: '1',
    isEnabled: task.enabled ? '1' : '0',
    ...(id && { id: cutFirstText(120, id) }),
    scheduleType: isWeekly ? '2' : '1',
    executeTime: cutFirstText(16, task.time) || DEFAULT_TIME,
    weekDays: isWeekly ? task.weekdays.join(',') : '',
    sendApp: task.sendApps.join(','),
  }
}

async function changeTask(failure: string, call: (userId: string) => Promise<{ data: unknown }>) {
  const userId = requireUserId()
  requireCloudData(await call(userId), failure)
  pageStorage.remove(cacheKey(userId))
  return { success: true } as const
}

function requireUserId(): string {
  const userId = cutFirstText(120, storag.getUserId())
  if (!userId) throw new Error('未获取到用户ID')
  return userId
}

const readTime = (value: unknown): number | undefined => {
  const text = firstText(value)
  return Number(text) > 0 ? Number(text) : parseLocalDateTimeTimestamp(text)
}
