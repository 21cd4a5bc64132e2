import type { AutoCycleWindow } from '../../../base/assistant/automation.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import { readWechatToken } from '../wechat/wechat_acp_storage.ts'
import { drawDelay, readAutomationAutoCycleConfig } from './automation_auto_cycle.ts'
import { sendWaitingRuns } from './automation_chat_history.ts'
import { readTaskStanding, reportAutomationRun } from './automation_cloud_report.ts'
import { AUTOMATION_EXECUTION_TIMEOUT_MS, runAutomationTask } from './automation_run.ts'
import type { AutomationRunKind, ConditionPayload } from './automation_run_texts.ts'
import { computeNextRunAt } from './automation_schedule.ts'
import { type AutomationTask, enableAutomationTask, isFromCloud, NOT_RUNNING } from './automation_task.ts'
import type { AutomationTaskStore } from './automation_task_store.ts'

const AUTOMATION_POLL_INTERVAL_MS = 30_000
/** A run that is overdue by more than this is skipped: the computer slept. */
const AUTOMATION_TIME_MISFIRE_GRACE_MS = 60_000
const AUTOMATION_AUTO_CYCLE_PREPARE_WINDOW_MS = 360_000

/** One run under way. A tick may end it before its work has ended; the next run then has a mark of its own. */
interface Run {
  readonly servedRunAt: number | null
}

interface PreparedRun {
  /** The `nextRunAt` that the time was drawn for; for any other it does not hold. */
  readonly baseRunAt: number
  readonly randomizedRunAt: number
  readonly offsetSeconds: number
}

export interface TimetablePorts {
  readonly now: () => number
  readonly readWindow: () => Promise<AutoCycleWindow | null>
  readonly drawDelay: (window: AutoCycleWindow) => number
  readonly readStanding: typeof readTaskStanding
  readonly run: typeof runAutomationTask
  /** Tells the account of a run that begins. */
  readonly announce: typeof reportAutomationRun
  readonly report: typeof reportAutomationRun
}

export const CORE_PORTS: TimetablePorts = {
  now: Date.now,
  // Each occurrence runs on one computer: first on one that is bound to WeChat, where its answer can be sent.
  readWindow: async () => {
    const window = await readAutomationAutoCycleConfig()
    if (!window) return null
    const { min, max } = window
    const early = min + Math.floor((max - min) / 5)
    const isBound = !!(await readWechatToken().catch(() => null))
    return isBound ? { min, max: early } : { min: Math.min(early + 1, max), max }
  },
  drawDelay,
  readStanding: readTaskStanding,
  run: runAutomationTask,
  announce: reportAutomationRun,
  report: async (task, userId) => {
    const isSent = await sendWaitingRuns()
    return (await reportAutomationRun(task, userId)) && isSent
  },
}

/** Runs the tasks of a store when they are due, each occurrence once. */
export class AutomationTimetable {
  private readonly store: AutomationTaskStore
  private readonly ports: TimetablePorts
  private readonly runs = new Map<string, Run>()
  private randomizedTimeTriggers = new Map<string, PreparedRun>()
  private timer: ReturnType<typeof setInterval> | undefined
  private ticking: Promise<void> | undefined

  constructor(store: AutomationTaskStore, ports: TimetablePorts) {
    this.store = store
    this.ports = ports
  }

  /** Runs missed while the core was off stay missed. */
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

  /** Whether the task's next run is still to come, due, or under way. */
  isPending(task: AutomationTask, now: number): boolean {
    const { id, nextRunAt } = task
    if (nextRunAt === null) return false
    const triggerAt = this.preparedFor(task)?.randomizedRunAt ?? nextRunAt
    return this.runs.has(this.markOf(id)) || now - triggerAt <= AUTOMATION_TIME_MISFIRE_GRACE_MS
  }

  /** The task was deleted: what its run brings belongs to nobody. */
  forget(taskId: string): void {
    this.runs.delete(this.markOf(taskId))
  }

  /** One run, to its end. Never fails; nothing happens while one is under way. */
  async executeTask(taskId: string, kind: AutomationRunKind, payload?: ConditionPayload): Promise<void> {
    const { store, ports } = this
    const userId = store.activeUserId
    const task = store.find(taskId)
    const mark = this.markOf(taskId)
    if (!task?.enabled || this.runs.has(mark) || UserContext.getInstance().isSignedOut()) return
    const run: Run = { servedRunAt: kind === 'time' ? task.nextRunAt : null }
    this.runs.set(mark, run)
    // The cloud's list may have changed the task meanwhile, or taken it away; a tick may have ended the run.
    const current = () => (this.runs.get(mark) === run ? store.find(taskId, userId) : undefined)
    const write = (changes: Partial<AutomationTask>) => {
      const stored = current()
      if (stored) store.replace({ ...stored, ...changes, updatedAt: ports.now() }, userId)
    }
    if (kind === 'time' && isFromCloud(task) && !(await this.isStillDue(task, userId, run))) return
    const startedAt = ports.now()
    try {
      write({ executionStatus: 'running', runningSince: startedAt, lastRunAt: startedAt })
      await store.persist()
      // Other computers would else run it as well, as long as this takes.
      if (isFromCloud(task)) void ports.announce({ ...task, lastRunAt: startedAt }, userId)
      await ports.run({ task, kind, payload, startedAt }, write)
    } catch (error) {
      assistantLogger.error(`[automation-task] run failed taskId=${taskId}`, errorMessage(error))
      write({ executionStatus: 'error', lastError: trimText(errorMessage(error), 1200) || '自动任务执行失败' })
    }
    const ended = current()
    const end = ports.now()
    if (ended) write({ runningSince: null, lastFinishedAt: end, ...nextRunAfter(ended, run, end) })
    if (this.runs.get(mark) === run) this.runs.delete(mark)
    if (ended && (await this.save())) await this.report(store.find(taskId, userId) ?? ended, userId)
  }

  /** What the account could not be told waits as long again as it has waited so far. */
  private async report(task: AutomationTask, userId: string): Promise<void> {
    const write = (reportAt: number | undefined) => {
      const stored = this.store.find(task.id, userId)
      if (stored) this.store.replace({ ...stored, reportAt }, userId)
    }
    const now = this.ports.now()
    // before the answer, which may take longer than the next tick
    write(2 * now - (task.lastRunAt ?? now))
    const isReported = await this.ports.report(task, userId)
    if (isReported) write(undefined)
    if (!isReported || task.reportAt) await this.save()
  }

  /** Follows the account where it says otherwise; the run then ends before it has begun. */
  private async isStillDue(task: AutomationTask, userId: string, run: Run): Promise<boolean> {
    const { store, ports } = this
    const standing = await ports.readStanding(task, userId)
    const current = store.find(task.id, userId)
    if (standing === 'due' && current) return true
    assistantLogger.info(`[automation-task] not run taskId=${task.id} standing=${standing}`)
    const now = ports.now()
    // A deleted task leaves with the next list from the cloud; until then each occurrence is asked about.
    if (current && standing === 'disabled') store.replace(enableAutomationTask(current, false, now), userId)
    else if (current) store.replace({ ...current, ...nextRunAfter(current, run, now) }, userId)
    this.forget(task.id)
    await this.save()
    return false
  }

  /** Whether the file has it; if not, the next write will bring it. */
  private async save(): Promise<boolean> {
    try {
      await this.store.persist()
      return true
    } catch (error) {
      assistantLogger.warn(`[automation-task] the tasks are not stored: ${errorMessage(error)}`)
      return false
    }
  }

  private async pass(): Promise<void> {
    const { store, ports } = this
    await store.ensureLoaded(ports.now())
    const window = store.list().some((task) => this.isUnprepared(task, ports.now())) ? await ports.readWindow() : null

    // From here on nothing waits, so no sync comes between a decision and its run.
    const now = ports.now()
    const before = store.list()
    const after = before.map((task) => this.endOverdueRun(task, now))
    const prepared = new Map<string, PreparedRun>()
    const due: string[] = []
    for (const [place, task] of after.entries()) {
      const { id, nextRunAt } = task
      if (nextRunAt === null) continue
      const known =
        this.preparedFor(task) ?? (window && this.isUnprepared(task, now) ? this.prepare(nextRunAt, window, now) : null)
      if (known) prepared.set(id, known)
      const triggerAt = known?.randomizedRunAt ?? nextRunAt
      if (triggerAt > now || this.runs.has(this.markOf(id))) continue
      if (now - triggerAt <= AUTOMATION_TIME_MISFIRE_GRACE_MS) due.push(id)
      else {
        assistantLogger.info('[automation-task] skip stale time trigger', { id, nextRunAt, triggerAt, now })
        after[place] = { ...task, nextRunAt: computeNextRunAt(task, now), updatedAt: now }
      }
    }
    const drawn = [...prepared].flatMap(([id, run]) =>
      this.randomizedTimeTriggers.get(id) === run ? [] : { id, ...run },
    )
    if (drawn.length) assistantLogger.info('[automation-task] randomized time trigger prepared', { ...window, drawn })
    this.randomizedTimeTriggers = prepared
    const isChanged = after.some((task, place) => task !== before[place])
    if (isChanged) store.replaceAll(after)
    for (const id of due) void this.executeTask(id, 'time')
    for (const task of after) if (task.reportAt && task.reportAt <= now) void this.report(task, store.activeUserId)
    if (isChanged) await store.persist()
  }

  private endOverdueRun(task: AutomationTask, now: number): AutomationTask {
    const { executionStatus, runningSince, id } = task
    if (executionStatus !== 'running' || !runningSince || now - runningSince < AUTOMATION_EXECUTION_TIMEOUT_MS)
      return task
    assistantLogger.warn(`[automation-task] cleanup stale running task taskId=${id}`)
    const run = this.runs.get(this.markOf(id)) ?? { servedRunAt: task.nextRunAt }
    this.runs.delete(this.markOf(id))
    const lastError = '自动任务执行超时，已自动结束本次任务'
    const ended = { runningSince: null, lastFinishedAt: now, updatedAt: now, ...nextRunAfter(task, run, now) }
    return { ...task, ...ended, executionStatus: 'error', lastError }
  }

  /** Near enough that its delay is to be drawn. */
  private isUnprepared(task: AutomationTask, now: number): boolean {
    const { nextRunAt } = task
    const isNear = nextRunAt !== null && nextRunAt - now <= AUTOMATION_AUTO_CYCLE_PREPARE_WINDOW_MS
    return isNear && !this.preparedFor(task)
  }

  private prepare(baseRunAt: number, window: AutoCycleWindow, now: number): PreparedRun {
    const offsetSeconds = this.ports.drawDelay(window)
    return { baseRunAt, randomizedRunAt: Math.max(now, baseRunAt + offsetSeconds * 1000), offsetSeconds }
  }

  private preparedFor({ id, nextRunAt }: AutomationTask): PreparedRun | undefined {
    const prepared = this.randomizedTimeTriggers.get(id)
    return prepared?.baseRunAt === nextRunAt ? prepared : undefined
  }

  private markOf(taskId: string): string {
    return `${this.store.activeUserId}:${taskId}`
  }
}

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
