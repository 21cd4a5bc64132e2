/** How the tools name events, to-dos and stars to the user and to the model. */
import { quoteWords } from '../../../../base/assistant/quote_words.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { repeatRuleLabel } from '../../../../base/schedule/repeat_rule.ts'
import { endOfDay } from '../../../../base/utils/local_days.ts'
import { trimText } from '../common/text_utils.ts'
import { formerNames } from './former_names.ts'
import { formatTime, startOf } from './fields.ts'

export const KINDS = {
  event: {
    word: '日程',
    target: 'schedule',
    fields:
      'title startTime endTime desc repeatDays repeatEndTime uuid updateScope occurrenceDay advanceTime allDayAdvTime',
  },
  task: { word: '待办', target: 'todo', fields: 'title expireTime localId advanceTime allDayAdvTime' },
  nimble: { word: '关注星', target: undefined, fields: 'content' },
} as const
export type Kind = keyof typeof KINDS

export const wordsOf = ({ title, content }: Record<string, unknown>): string => trimText(title ?? content, 200)

export const nameOf = (item: Record<string, unknown>): string => quoteWords(wordsOf(item), '「」')

/** An event that is moved gets another id, and sometimes keeps its uuid. */
export const keysOf = (type: Kind, { id, uuid }: Record<string, unknown>): string[] =>
  [id, uuid].filter(Boolean).map((one) => `${type}:${String(one)}`)

/** With the name by which the user knows it. */
export const namedOf = async (type: Kind, item: Record<string, unknown>): Promise<string> =>
  nameOf(item) + (await formerNames(keysOf(type, item), wordsOf(item)))

export async function deletionQuestion(
  type: Kind,
  item: Record<string, unknown>,
  occurrenceDay?: string,
): Promise<string> {
  const what = KINDS[type].word + (await namedOf(type, item))
  const time = trimText(item.startTimeText ?? item.expireTimeText)
  const hour = time.slice(10)
  if (occurrenceDay) return `删除 ${dayText(occurrenceDay)}${hour && `${hour} `}的${what}？\n其他各次保留。`
  if (item.repeatDays)
    return `删除${what}及其全部重复（${wholeSeriesText(item)}，包括后来改动过的）？\n删除后无法恢复。`
  return `删除${what}${time && `（${dayText(time)}${hour}）`}？\n删除后无法恢复。`
}

/** "每周三，自 3 月 4 日" */
export function seriesText({ repeatDays, repeatStartTime, repeatEndTime }: Record<string, unknown>): string {
  const rule = repeatRuleLabel(trimText(repeatDays)).replace(/重复$/, '')
  const last = repeatEndTime ? `，至 ${dayText(formatTime(Number(repeatEndTime)))}` : ''
  return `${rule}，自 ${dayText(formatTime(Number(repeatStartTime)))}${last}`
}

/** Without the end: what changes or deletes a series also comes to the parts in which it goes on after an earlier change. */
export const wholeSeriesText = (item: Record<string, unknown>): string =>
  `${seriesText({ ...item, repeatEndTime: 0 })}起`

/** "next Wednesday" is counted from the day of the week. */
export const timeAndWeekday = (): string =>
  `${formatTime(Date.now())}，${new Date().toLocaleDateString('zh-CN', { weekday: 'long' })}`

/** Of a text that begins with "YYYY-MM-DD". The year only where it is another one. */
export function dayText(text: string): string {
  const [year, month, date] = text.slice(0, 10).split('-').map(Number)
  return `${year === new Date().getFullYear() ? '' : `${year} 年 `}${month} 月 ${date} 日`
}

/** In December, models take "14 January" for the one that has been. */
export function pastText({ startTime, expireTime }: { startTime?: string; expireTime?: string }, item: object): string {
  const time = startTime ?? expireTime
  const isPast = time && !fieldsOf(item).repeatDays && endOfDay(startOf(time)) < Date.now()
  return isPast ? '，注意：这一天已经过去，不会提醒' : ''
}

export function describe(item: Record<string, unknown>): string {
  const name = trimText(item.displayTitle) || `「${trimText(item.content, 200)}」`
  const [start, end, due] = [item.startTimeText, item.endTimeText, item.expireTimeText].map((one) => trimText(one))
  if (!start || !end) return due ? `${name}，截止时间：${due}` : name
  const until = start === end ? '' : ` 至 ${end.startsWith(start.slice(0, 10)) ? end.slice(11) : end}`
  const reminder = item.hasScheduleTime ? trimText(item.remindTimeText) : ''
  const more = [item.repeatDays && `重复：${seriesText(item)}`, reminder && reminder !== start && `提醒：${reminder}`]
  return [`${name}，时间：${start}${until}`, ...more.filter(Boolean)].join('，')
}
