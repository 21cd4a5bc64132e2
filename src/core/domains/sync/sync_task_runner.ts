import { LOG_INF } from '../../platform/logging/core_log.ts'

const ORDER = ['notes', 'calendar', 'things', 'book'] as const
const NAMES = { notes: '同步笔记', calendar: '同步日程', things: '同步待办', book: '同步云书架' } as const

export interface SyncTask {
  readonly event: (typeof ORDER)[number]
  /** True for success. */
  readonly sync: (...args: readonly unknown[]) => Promise<boolean>
}

/** The domains of a full run, in their order, whenever they joined. */
export class SyncTaskRunner {
  private readonly tasks = new Map<string, SyncTask>()

  register(task: SyncTask): void {
    const sync = async (...args: readonly unknown[]) => {
      LOG_INF(`${NAMES[task.event]}>>>>`)
      const start = Date.now()
      const isDone = await task.sync(...args)
      LOG_INF(`${NAMES[task.event]}耗时(ms)`, Date.now() - start)
      return isDone
    }
    this.tasks.set(task.event, { event: task.event, sync })
  }

  /** One named domain, all for any other name; a forced one comes first and the others follow. */
  select(event?: string, force = false): SyncTask[] {
    const all = ORDER.flatMap((name) => this.tasks.get(name) ?? [])
    const named = all.find((task) => task.event === event)
    if (!named) return all
    return force ? [named, ...all.filter((task) => task !== named)] : [named]
  }

  /** Does nothing for a domain that has not joined. */
  async run(event: SyncTask['event'], args: readonly unknown[]): Promise<boolean> {
    return (await this.tasks.get(event)?.sync(...args)) ?? true
  }
}
