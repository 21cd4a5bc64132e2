import { type Json, numberField, Refusal, type Routes, text, textField } from '../server/call.ts'
import type { Store, Table } from '../server/store.ts'

const MEMBERS =
  'taskName executionContent triggerType isEnabled lastExecutionTime sendApp scheduleType executeTime weekDays conditionType'.split(
    ' ',
  )

const automationTasks = (store: Store): Table<Json> => store.table<Json>('automationTasks')

/** The assistant's timed tasks, as the account keeps them. */
export function automationTaskRoutes(store: Store): Routes {
  const tasks = automationTasks(store)
  const known = (userId: string, id: string): Json => {
    const task = tasks.get(userId, id)
    if (!task) throw new Refusal(500, '任务不存在')
    return task
  }
  return {
    '/tavik-api/user/userVidiTask/getTaskList': (call) => {
      const pageSize = numberField(call, 'pageSize', 1000)
      const start = (numberField(call, 'pageNum', 1) - 1) * pageSize
      return tasks.all(call.userId).slice(start, start + pageSize)
    },
    // A task that was deleted meanwhile comes back with its old id: clients have to look before they write.
    '/tavik-api/user/userVidiTask/saveOrUpdateTask': (call) => {
      const given = MEMBERS.flatMap((name) => (call.fields[name] === undefined ? [] : [[name, call.fields[name]]]))
      saveAutomationTask(store, call.userId, { id: textField(call, 'id'), ...Object.fromEntries(given) })
    },
    '/tavik-api/user/userVidiTask/updateVidiTaskStatus': (call) => {
      const id = textField(call, 'id')
      saveAutomationTask(store, call.userId, { ...known(call.userId, id), isEnabled: textField(call, 'isEnabled') })
    },
    '/tavik-api/user/userVidiTask/saveOrUpdateRemoteControl': (call) => {
      const appType = textField(call, 'appType')
      store.table<Json>('remoteControl').set(call.userId, appType, { appType, isEnabled: textField(call, 'isEnabled') })
    },
    '/tavik-api/user/userVidiTask/delVidiTask': (call) => {
      tasks.delete(call.userId, String(known(call.userId, textField(call, 'id')).id))
    },
  }
}

export function saveAutomationTask(store: Store, userId: string, given: Json): void {
  const tasks = automationTasks(store)
  const id = text(given, 'id') || String(store.stamp())
  const now = localTime(store.now())
  const empty = { lastExecutionTime: '', sendApp: '', weekDays: '', conditionType: '', createTime: now }
  tasks.set(userId, id, { ...empty, ...tasks.get(userId, id), ...given, id, updateTime: now })
}

/** "YYYY-MM-DD HH:mm:ss", as the cloud writes times. */
function localTime(time: number): string {
  return new Date(time - new Date(time).getTimezoneOffset() * 60_000).toISOString().slice(0, 19).replace('T', ' ')
}
