import { fieldsOf } from '../is_record.ts'
import { localMinute } from '../utils/local_days.ts'

export interface ReminderNotice {
  readonly heading: string
  /** "HH:mm"; empty for an all-day item. */
  readonly time: string
  readonly text: string
}

/** `item` is the JSON text of a due event or to-do, with its `msgType`. */
export function readReminderNotice(item: string): ReminderNotice {
  const { msgType, configTime, startTime, expireTime, title, summary } = fieldsOf(JSON.parse(item))
  const text = title || summary
  return {
    heading: msgType === 'schedule' ? '事件提醒' : '任务提醒',
    time: configTime ? localMinute(Number(startTime ?? expireTime)) : '',
    text: typeof text === 'string' ? text : '',
  }
}
