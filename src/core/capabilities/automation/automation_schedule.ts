/** When a task runs next, in the computer's wall-clock time. */
import type { ConditionType, ScheduleType } from '../../../base/assistant/automation.ts'

export type AutomationTrigger =
  | {
      readonly type: 'time'
      readonly scheduleType: ScheduleType
      readonly time: string
      readonly weekdays: readonly number[]
    }
  | { readonly type: 'condition'; readonly conditionType: ConditionType }

interface Scheduled {
  readonly enabled: boolean
  readonly trigger: AutomationTrigger
}

const WEEKDAY_NAMES = ['周一', '周二', '周三', '周四', '周五', '周六', '周日']

/**
 * Strictly later than `from`. It goes by calendar days, not by 24 hours, because of summer time; a time that the clock
 * leaps over comes that much later.
 */
export function computeNextRunAt({ enabled, trigger }: Scheduled, from: number): number | null {
  if (!enabled || trigger.type !== 'time') return null
  const start = new Date(from)
  const [hour = 0, minute = 0] = trigger.time.split(':').map(Number)
  for (let offset = 0; offset <= 7; offset++) {
    const day = new Date(start.getFullYear(), start.getMonth(), start.getDate() + offset, hour, minute)
    const isListed = trigger.scheduleType === 'daily' || trigger.weekdays.includes(day.getDay() || 7)
    if (isListed && day.getTime() > from) return day.getTime()
  }
  return null
}

export function isSameScheduleConfig(a: Scheduled, b: Scheduled): boolean {
  return a.enabled === b.enabled && scheduleKey(a.trigger) === scheduleKey(b.trigger)
}

const scheduleKey = (trigger: AutomationTrigger): string =>
  trigger.type === 'time'
    ? [trigger.scheduleType, trigger.time, ...trigger.weekdays].join()
    : `when ${trigger.conditionType}`

export function triggerLabelOf(trigger: AutomationTrigger): string {
  if (trigger.type === 'condition') return trigger.conditionType === 'document-import' ? '导入文档' : '创建或修改笔记'
  if (trigger.scheduleType === 'daily') return `每天 ${trigger.time}`
  return `每周 ${trigger.weekdays.map((day) => WEEKDAY_NAMES[day - 1]).join('、')} ${trigger.time}`
}
