import type { AutomationTaskPayload, AutomationTaskView, ConditionType } from '../../../base/assistant/automation.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import type { ConditionPayload } from './automation_run_texts.ts'
import {
  type AutomationTask,
  buildTaskFromRemoteCache,
  createAutomationTask,
  enableAutomationTask,
  updateAutomationTask,
} from './automation_task.ts'
import { AutomationTaskStore } from './automation_task_store.ts'
import { toView } from './automation_task_view.ts'
import { AutomationTimetable, CORE_PORTS, type TimetablePorts } from './automation_timetable.ts'

const AUTOMATION_CONDITION_COOLDOWN_MS = 60_000

/** The user's tasks: what the account has, and how their runs stand on this computer. */
export class AutomationTaskService {
  private static instance?: AutomationTaskService

  static getInstance(): AutomationTaskService {
    return (this.instance ??= new AutomationTaskService())
  }

  private readonly store: AutomationTaskStore
  private readonly timetable: AutomationTimetable
  private readonly now: () => number

  constructor(store = new AutomationTaskStore(), ports: Partial<TimetablePorts> = {}) {
    const given = { ...CORE_PORTS, ...ports }
    this.store = store
    this.timetable = new AutomationTimetable(store, given)
    this.now = given.now
  }

  /** From now on tasks run by themselves. */
  start(): Promise<void> {
    return this.timetable.start()
  }

  stop(): void {
    this.timetable.stop()
  }

  tick(): Promise<void> {
    return this.timetable.tick()
  }

  async listTasks(): Promise<AutomationTaskView[]> {
    const now = this.now()
    await this.store.ensureLoaded(now)
    return this.store.list().map((task) => toView(task, now))
  }

  /** The cloud's list is the truth; only what this computer knows of runs stays. */
  async syncTasksFromRemote(userId: unknown, items: readonly AutomationTaskPayload[]): Promise<AutomationTaskView[]> {
    const now = this.now()
    await this.store.ensureLoaded(now)
    try {
      this.store.activate(userId)
    } catch (error) {
      assistantLogger.warn(`[automation-task] reject remote cache userId=${trimText(userId)} ${errorMessage(error)}`)
      throw error
    }
    const known = new Map(this.store.list().map((task) => [task.id, task]))
    const isPending = (task: AutomationTask) => this.timetable.isPending(task, now)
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
    const now = this.now()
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
    await this.store.ensureLoaded(this.now())
    const task = this.store.find(trimText(taskId, 120))
    if (!task) throw new Error('任务不存在，无法删除')
    this.store.replaceAll(this.store.list().filter((one) => one !== task))
    this.timetable.forget(task.id)
    await this.store.persist()
    return { success: true }
  }

  /** Starts the tasks that wait for this, and says how many. */
  async notifyConditionTriggered(kind: unknown, payload: ConditionPayload) {
    const now = this.now()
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
    for (const { id } of due) void this.timetable.executeTask(id, wanted, payload)
    return { success: true, triggeredCount: due.length } as const
  }

  /** What a changed note tells the tasks that wait for one. */
  async buildNoteUpsertPayload(noteId: unknown): Promise<ConditionPayload> {
    const id = trimText(noteId, 180)
    const { NoteListService } = await import('../../domains/note/service/note_list_service.ts')
    const note = id ? NoteListService.getInstance().getNoteByNoteId(id) : undefined
    const noteType = Number(note?.type)
    return { noteId: id, noteName: trimText(note?.noteName, 200), ...(note && { noteType }) }
  }

  private async change(
    taskId: unknown,
    refusal: string,
    apply: (task: AutomationTask, now: number) => AutomationTask,
  ): Promise<AutomationTaskView> {
    const now = this.now()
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
