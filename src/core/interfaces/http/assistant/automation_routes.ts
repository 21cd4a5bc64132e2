import { fieldsOf } from '../../../../base/is_record.ts'
import { listOf } from '../../../../base/read_values.ts'
import { saveAutomationAutoCycleConfig } from '../../../capabilities/automation/automation_auto_cycle.ts'
import { getAutomationTaskService } from '../../../capabilities/automation/automation_task_service.ts'
import type { AssistantHandlers } from './assistant_handler.ts'

export const AUTOMATION_ROUTES = {
  'GET /automation/tasks': () => getAutomationTaskService().listTasks(),
  'POST /automation/tasks/cache/sync': ({ body }) =>
    getAutomationTaskService().syncTasksFromRemote(body.userId, listOf(body.tasks).map(fieldsOf)),
  'POST /automation/tasks': ({ body }) => getAutomationTaskService().createTask(body),
  'POST /automation/tasks/:taskId': ({ path, body }) => getAutomationTaskService().updateTask(path.taskId, body),
  'DELETE /automation/tasks/:taskId': ({ path }) => getAutomationTaskService().deleteTask(path.taskId),
  'POST /automation/tasks/:taskId/enabled': ({ path, body }) =>
    getAutomationTaskService().setTaskEnabled(path.taskId, body.enabled !== false),
  'POST /automation/config/auto-cycle': ({ body }) => saveAutomationAutoCycleConfig(body.value),
} satisfies Partial<AssistantHandlers>
