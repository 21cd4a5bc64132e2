import { join } from 'node:path'
import { AutomationTaskService } from '../capabilities/automation/automation_task_service.ts'
import { AutomationTaskStore } from '../capabilities/automation/automation_task_store.ts'

/** A timetable of so many tasks, none of them due, with a file in the folder. */
export async function makeTimetable(folder: string, count: number): Promise<AutomationTaskService> {
  const store = new AutomationTaskStore(
    () => join(folder, 'tasks.json'),
    () => 'u1',
  )
  const service = new AutomationTaskService(store, { readWindow: async () => ({ min: 0, max: 300 }) })
  const inTwoMinutes = new Date(Date.now() + 120_000).toTimeString().slice(0, 5)
  const tasks = Array.from({ length: count }, (_none, place) => ({
    id: `t${place}`,
    name: `任务 ${place}`,
    action: '总结昨天新增的笔记，列出今天的日程和到期的待办',
    triggerType: 'time',
    scheduleType: 'weekly',
    weekdays: [1, 2, 3, 4, 5, 6, 7],
    time: inTwoMinutes,
  }))
  await service.syncTasksFromRemote('u1', tasks)
  return service
}
