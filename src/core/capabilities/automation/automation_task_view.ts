import type { AutomationTaskView } from '../../../base/assistant/automation.ts'
import { filterEndTime } from '../../../base/utils/time_utils.ts'
import { triggerLabelOf } from './automation_schedule.ts'
import type { AutomationTask } from './automation_task.ts'

/** A task with the words that the pages show. */
export function toView(task: AutomationTask, now: number): AutomationTaskView {
  const { id, name, action, sendApps, enabled, createdAt, updatedAt, trigger, ...run } = task
  const isTimed = trigger.type === 'time'
  return {
    id,
    name,
    action,
    sendApps,
    enabled,
    createdAt,
    updatedAt,
    ...(isTimed
      ? {
          triggerType: 'time' as const,
          scheduleType: trigger.scheduleType,
          time: trigger.time,
          weekdays: trigger.weekdays,
        }
      : { triggerType: 'condition' as const, conditionType: trigger.conditionType }),
    ...run,
    triggerLabel: triggerLabelOf(trigger),
    nextRunLabel: enabled && isTimed && run.nextRunAt ? filterEndTime(run.nextRunAt) : '',
    lastRunLabel: run.lastRunAt ? filterEndTime(run.lastRunAt) : '',
    statusLabel: statusLabelOf(task, now),
    statusTone: run.executionStatus,
  }
}

function statusLabelOf({ enabled, executionStatus, lastRunAt, lastNotificationError }: AutomationTask, now: number) {
  if (!enabled) return '已停用'
  const age = lastRunAt ? ` · ${ageOf(now - lastRunAt)}` : ''
  switch (executionStatus) {
    case 'running':
      return '执行中'
    case 'error':
      return age ? `最近失败${age}` : '最近执行失败'
    case 'success':
      return (age ? `最近成功${age}` : '最近执行成功') + (lastNotificationError && '，微信通知失败')
    case 'idle':
      return age ? `最近执行${age}` : '等待首次执行'
  }
}

function ageOf(ms: number): string {
  const minutes = Math.max(0, Math.floor(ms / 60_000))
  if (minutes < 1) return '刚刚'
  if (minutes < 60) return `${minutes} 分钟前`
  const hours = Math.floor(minutes / 60)
  return hours < 24 ? `${hours} 小时前` : `${Math.floor(hours / 24)} 天前`
}
