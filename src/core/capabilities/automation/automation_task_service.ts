import type {
  AutomationTaskPayload,
  AutomationTaskView,
  AutoCycleWindow,
  ConditionType,
} from '../../../base/assistant/automation.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import { drawDelay, readAutomationAutoCycleConfig } from './automation_auto_cycle.ts'
import { AUTOMATION_EXECUTION_TIMEOUT_MS, runAutomationTask } from './automation_run.ts'
import type { AutomationRunKind, ConditionPayload } from './automation_run_texts.ts'
import { computeNextRunAt } from './automation_schedule.ts'
import {
  type AutomationTask,
  NOT_RUNNING,
  buildTaskFromRemoteCache,
  createAutomationTask,
  enableAutomationTask,
  updateAutomationTask,
} from './automation_task.ts'
import { AutomationTaskStore } from './automation_task_store.ts'
import { toView } from './automation_task_view.ts'
import { reportAutomationRun } from './automation_cloud_report.ts'

const AUTOMATION_POLL_INTERVAL_MS = 30_000
const AUTOMATION_CONDITION_COOLDOWN_MS = 60_000
/** An occurrence that is found later than this is skipped: the computer slept. */
const AUTOMATION_TIME_MISFIRE_GRACE_MS = 60_000
const AUTOMATION_AUTO_CYCLE_PREPARE_WINDOW_MS = 360_000

/** One run under way. A tick may end it before its work has ended; the next run then has a mark of its own. */
interface Run {
  readonly servedRunAt: number | null
}

export interface AutomationPorts {
  readonly now: () => number
  readonly readWindow: () => Promise<AutoCycleWindow | null>
  readonly drawDelay: (window: AutoCycleWindow) => number
  readonly run: typeof runAutomationTask
  readonly report: typeof reportAutomationRun
}

const CORE: AutomationPorts = {
  now: Date.now,
  readWindow: readAutomationAutoCycleConfig,
  drawDelay,
  run: runAutomationTask,
  report: reportAutomationRun,
}

/** Keeps the user's tasks and runs them on their timetable. */
export class AutomationTaskService {
  private static instance?: AutomationTaskService

  static getInstance(): AutomationTaskService {
    return (this.instance ??= new AutomationTaskService())
  }

  private readonly store: AutomationTaskStore
  private readonly ports: AutomationPorts
  private readonly runs = new Map<string, Run>()
  /** The drawn time of each task's next occurrence. It holds only for the `nextRunAt` that it was drawn for. */
  private randomizedTimeTriggers = new Map<string, { baseRunAt: number; randomizedRunAt: number }>()
  private timer: ReturnType<typeof setInterval> | undefined
  private ticking: Promise<void> | undefined

  constructor(store = new AutomationTaskStore(), ports: Partial<AutomationPorts> = {}) {
    this.store = store
    this.ports = { ...CORE, ...ports }
  }

  async listTasks(): Promise<AutomationTaskView[]> {
    const now = this.ports.now()
    await this.store.ensureLoaded(now)
    return this.store.list().map((task) => toView(task, now))
  }

  /** The cloud's list is the truth; only what this computer knows of runs stays. */
  async syncTasksFromRemote(userId: unknown, items: readonly AutomationTaskPayload[]): Promise<AutomationTaskView[]> {
    const now = this.ports.now()
    await this.store.ensureLoaded(now)
    try {
      this.store.activate(userId)
    } catch (error) {
      assistantLogger.warn(`[automation-task] reject remote cache userId=${trimText(userId)} ${errorMessage(error)}`)
      throw error
    }
    const known = new Map(this.store.list().map((task) => [task.id, task]))
    const isPending = (task: AutomationTask) =>
      this.runs.has(this.markOf(task.id)) || now - this.triggerTimeOf(task) <= AUTOMATION_TIME_MISFIRE_GRACE_MS
    const tasks = items.flatMap((item) => {
      const id = trimText(item.id, 120)
      if (!id) return []
      try {
        return buildTaskFromRemoteCache(item, known.get(id), now, isPending)
      } catch (error) {
        assistantLogger.warn(`[automation-task] sync remote cache item ignored id=${id} ${errorMessage(error)}`)
        return []
      }
    })
    this.store.replaceAll(tasks)
    await this.store.persist()
    return this.listTasks()
  }

  async createTask(payload: AutomationTaskPayload): Promise<AutomationTaskView> {
    const now = this.ports.now()
    await this.store.ensureLoaded(now)
    const task = createAutomationTask(payload, now)
    this.store.replaceAll([task, ...this.store.list()])
    await this.store.persist()
    return toView(task, now)
  }

  updateTask(taskId: unknown, payload: AutomationTaskPayload): Promise<AutomationTaskView> {
    return this.change(taskId, '任务不存在，无法编辑', (task, now) => updateAutomationTask(task, payload, now))
  }

  setTaskEnabled(taskId: unknown, enabled: boolean): Promise<AutomationTaskView> {
    return this.change(taskId, '任务不存在', (task, now) => enableAutomationTask(task, enabled, now))
  }

  async deleteTask(taskId: unknown): Promise<{ success: true }> {
    await this.store.ensureLoaded(this.ports.now())
    const task = this.store.find(trimText(taskId, 120))
    if (!task) throw new Error('任务不存在，无法删除')
    this.store.replaceAll(this.store.list().filter((one) => one !== task))
    this.runs.delete(this.markOf(task.id))
    await this.store.persist()
    return { success: true }
  }

  /** From now on tasks run by themselves. What was due while the core was off is not made up. */
  async start(): Promise<void> {
    if (this.timer) return
    this.timer = setInterval(() => void this.tick(), AUTOMATION_POLL_INTERVAL_MS).unref()
    const now = this.ports.now()
    await this.store.ensureLoaded(now)
    const tasks = this.store.list().map((task) => resumeTask(task, now))
    if (!tasks.length) return
    this.store.replaceAll(tasks)
    await this.store.persist()
    await this.tick()
  }

  /** Runs under way end with the core; the next start finds them idle. */
  stop(): void {
    clearInterval(this.timer)
    this.timer = undefined
    this.runs.clear()
  }

  /** Starts what is due. Never fails. */
  tick(): Promise<void> {
    this.ticking ??= this.pass()
      .catch((error: unknown) => assistantLogger.error('[automation-task] tick failed', errorMessage(error)))
      .finally(() => (this.ticking = undefined))
    return this.ticking
  }

  /** Starts the tasks that wait for this, and says how many. */
  async notifyConditionTriggered(kind: unknown, payload: ConditionPayload) {
    const now = this.ports.now()
    await this.store.ensureLoaded(now)
    const wanted: ConditionType = kind === 'document-import' ? kind : 'note-upsert'
    const due = this.store
      .list()
      .filter(
        ({ enabled, trigger, executionStatus, lastRunAt }) =>
          enabled &&
          trigger.type === 'condition' &&
          trigger.conditionType === wanted &&
          executionStatus !== 'running' &&
          (!lastRunAt || now - lastRunAt >= AUTOMATION_CONDITION_COOLDOWN_MS),
      )
    for (const { id } of due) void this.executeTask(id, wanted, payload)
    return { success: true, triggeredCount: due.length } as const
  }

  /** One run, to its end. Never fails; nothing happens while one is under way. */
  async executeTask(taskId: string, kind: AutomationRunKind, payload?: ConditionPayload): Promise<void> {
    const { store } = this
    const userId = store.activeUserId
    const task = store.find(taskId)
    const mark = this.markOf(taskId)
    if (!task?.enabled || this.runs.has(mark)) return
    const run: Run = { servedRunAt: kind === 'time' ? task.nextRunAt : null }
    this.runs.set(mark, run)
    // The cloud's list may have changed the task meanwhile, or taken it away; a tick may have ended the run.
    const current = () => (this.runs.get(mark) === run ? store.find(taskId, userId) : undefined)
    const write = (changes: Partial<AutomationTask>) => {
      const stored = current()
      if (stored) store.replace({ ...stored, ...changes, updatedAt: this.ports.now() }, userId)
    }
    const startedAt = this.ports.now()
    try {
      write({ executionStatus: 'running', runningSince: startedAt, lastRunAt: startedAt })
      await store.persist()
      await this.ports.run({ task, kind, payload, startedAt }, write)
    } catch (error) {
      write({ executionStatus: 'error', lastError: trimText(errorMessage(error), 1200) || '自动任务执行失败' })
    }
    const ended = current()
    const end = this.ports.now()
    if (ended) write({ runningSince: null, lastFinishedAt: end, ...nextRunAfter(ended, run, end) })
    if (this.runs.get(mark) === run) this.runs.delete(mark)
    if (!ended) return
    try {
      await store.persist()
      await this.ports.report(store.find(taskId, userId) ?? ended, userId)
    } catch (error) {
      assistantLogger.warn(`[automation-task] the end of a run is not stored taskId=${taskId} ${errorMessage(error)}`)
    }
  }

  private async pass(): Promise<void> {
    const { store, ports } = this
    await store.ensureLoaded(ports.now())
    const isUnprepared = (task: AutomationTask, now: number) =>
      task.nextRunAt !== null &&
      task.nextRunAt - now <= AUTOMATION_AUTO_CYCLE_PREPARE_WINDOW_MS &&
      this.randomizedTimeTriggers.get(task.id)?.baseRunAt !== task.nextRunAt
    const window = store.list().some((task) => isUnprepared(task, ports.now())) ? await ports.readWindow() : null

    // From here on nothing waits, so no sync comes between a decision and its run.
    const now = ports.now()
    const before = store.list()
    const after = before.map((task) => this.endOverdueRun(task, now))
    const prepared: typeof this.randomizedTimeTriggers = new Map()
    const due: string[] = []
    for (const [place, task] of after.entries()) {
      const { id, nextRunAt } = task
      if (nextRunAt === null) continue
      const known = this.randomizedTimeTriggers.get(id)
      if (known?.baseRunAt === nextRunAt) prepared.set(id, known)
      else if (window && isUnprepared(task, now)) prepared.set(id, this.prepareRun(task, nextRunAt, window, now))
      const triggerAt = prepared.get(id)?.randomizedRunAt ?? nextRunAt
      if (triggerAt > now || this.runs.has(this.markOf(id))) continue
      if (now - triggerAt <= AUTOMATION_TIME_MISFIRE_GRACE_MS) due.push(id)
      else {
        assistantLogger.info('[automation-task] skip stale time trigger', { id, nextRunAt, triggerAt, now })
        after[place] = { ...task, nextRunAt: computeNextRunAt(task, now), updatedAt: now }
      }
    }
    this.randomizedTimeTriggers = prepared
    const isChanged = after.some((task, place) => task !== before[place])
    if (isChanged) store.replaceAll(after)
    for (const id of due) void this.executeTask(id, 'time')
    if (isChanged) await store.persist()
  }

  private endOverdueRun(task: AutomationTask, now: number): AutomationTask {
    const { executionStatus, runningSince, id } = task
    if (executionStatus !== 'running' || !runningSince || now - runningSince < AUTOMATION_EXECUTION_TIMEOUT_MS)
      return task
    assistantLogger.warn(`[automation-task] cleanup stale running task taskId=${id}`)
    const run = this.runs.get(this.markOf(id)) ?? { servedRunAt: task.nextRunAt }
    this.runs.delete(this.markOf(id))
    return {
      ...task,
      executionStatus: 'error',
      runningSince: null,
      lastFinishedAt: now,
      updatedAt: now,
      lastError: '自动任务执行超时，已自动结束本次任务',
      ...nextRunAfter(task, run, now),
    }
  }

  private prepareRun({ id }: AutomationTask, baseRunAt: number, window: AutoCycleWindow, now: number) {
    const offsetSeconds = this.ports.drawDelay(window)
    const randomizedRunAt = Math.max(now, baseRunAt + offsetSeconds * 1000)
    const details = { id, baseRunAt, randomizedRunAt, offsetSeconds, ...window }
    assistantLogger.info('[automation-task] randomized time trigger prepared', details)
    return { baseRunAt, randomizedRunAt }
  }

  private triggerTimeOf({ id, nextRunAt }: AutomationTask): number {
    const prepared = this.randomizedTimeTriggers.get(id)
    return prepared && prepared.baseRunAt === nextRunAt ? prepared.randomizedRunAt : (nextRunAt ?? 0)
  }

  private readonly markOf = (taskId: string): string => `${this.store.activeUserId}:${taskId}`

  private async change(
    taskId: unknown,
    refusal: string,
    apply: (task: AutomationTask, now: number) => AutomationTask,
  ): Promise<AutomationTaskView> {
    const now = this.ports.now()
    await this.store.ensureLoaded(now)
    const task = this.store.find(trimText(taskId, 120))
    if (!task) throw new Error(refusal)
    const changed = apply(task, now)
    this.store.replace(changed)
    await this.store.persist()
    return toView(changed, now)
  }
}

export const getAutomationTaskService = (): AutomationTaskService => AutomationTaskService.getInstance()

/** A run that the last core left unfinished is over. One that came before its set time is not repeated at it. */
function resumeTask(task: AutomationTask, now: number): AutomationTask {
  const isOver = task.executionStatus === 'running' || !task.enabled
  const next = computeNextRunAt(task, now)
  const isServed = next !== null && computeNextRunAt(task, next) === task.nextRunAt
  return { ...task, ...(isOver && NOT_RUNNING), nextRunAt: isServed ? task.nextRunAt : next }
}

/** Only the occurrence that was served moves on; a schedule that was changed meanwhile keeps its own next run. */
function nextRunAfter(task: AutomationTask, { servedRunAt }: Run, end: number): Pick<AutomationTask, 'nextRunAt'> {
  if (task.trigger.type === 'time' && servedRunAt !== task.nextRunAt) return { nextRunAt: task.nextRunAt }
  return { nextRunAt: computeNextRunAt(task, Math.max(end, servedRunAt ?? 0)) }
}
