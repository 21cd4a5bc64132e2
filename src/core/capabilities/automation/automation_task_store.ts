import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { readJsonFileForUpdate, writeJsonFile } from '../opencode/common/json_file.ts'
import { resolveOpenVidiPath } from '../opencode/common/path/strivo_paths.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import { type AutomationTask, normalizeStoredTask } from './automation_task.ts'

const VERSION = 2

export const cutUserId = (value: unknown): string => trimText(value, 120)

/** The tasks of all who sign in on this computer, in one file. In memory they are replaced, never edited. */
export class AutomationTaskStore {
  private readonly file: () => string
  private readonly runtimeUser: () => string
  private readonly tasksByUser = new Map<string, readonly AutomationTask[]>()
  private loading: Promise<void> | undefined
  activeUserId = ''

  constructor(
    file = () => resolveOpenVidiPath('mentra-automation-tasks.json'),
    runtimeUser = () => UserContext.getInstance().userId,
  ) {
    this.file = file
    this.runtimeUser = () => cutUserId(runtimeUser())
  }

  /** Reads the file once; only after a failure the next call reads it again. */
  ensureLoaded(now: number): Promise<void> {
    this.loading ??= this.load(now).catch((error: unknown) => {
      this.loading = undefined
      throw new Error(`自动任务没有读出来：${errorMessage(error)}`, { cause: error })
    })
    return this.loading
  }

  /** Makes the user the active one. Only the signed-in user can be. */
  activate(given: unknown): void {
    const userId = cutUserId(given)
    if (!userId) throw new Error('缺少用户ID')
    const current = this.runtimeUser()
    if (current && current !== userId) throw new Error('自动任务账号与当前登录账号不一致')
    this.activeUserId = userId
  }

  list(userId = this.activeUserId): readonly AutomationTask[] {
    return this.tasksByUser.get(userId) ?? []
  }

  find(taskId: string, userId = this.activeUserId): AutomationTask | undefined {
    return this.list(userId).find(({ id }) => id === taskId)
  }

  replaceAll(tasks: readonly AutomationTask[], userId = this.activeUserId): void {
    this.tasksByUser.set(userId, tasks)
  }

  /** Nothing happens when the task has left the list. */
  replace(task: AutomationTask, userId = this.activeUserId): void {
    this.replaceAll(
      this.list(userId).map((one) => (one.id === task.id ? task : one)),
      userId,
    )
  }

  /** Fulfilled when everything up to now is on disk. */
  async persist(): Promise<void> {
    const { activeUserId, tasksByUser } = this
    await writeJsonFile(this.file(), {
      version: VERSION,
      activeUserId,
      tasksByUser: Object.fromEntries(tasksByUser),
    })
  }

  private async load(now: number): Promise<void> {
    const loggerMessage = '[automation-task] read json failed'
    const stored = await readJsonFileForUpdate(this.file(), {}, { loggerMessage })
    // The first layout was a bare list, of nobody in particular.
    const byUser = Array.isArray(stored) ? { '': stored } : fieldsOf(fieldsOf(stored).tasksByUser)
    for (const [userId, tasks] of Object.entries(byUser)) {
      const list = Array.isArray(tasks) ? tasks.flatMap((task) => normalizeStoredTask(task, now) ?? []) : []
      this.tasksByUser.set(cutUserId(userId), list)
    }
    this.activeUserId = this.runtimeUser() || cutUserId(fieldsOf(stored).activeUserId)
  }
}
