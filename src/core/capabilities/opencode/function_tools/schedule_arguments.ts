/** What a model may ask of an event or a to-do, and what it leaves out. */
import { isRuleDay, nextRuleDay } from '../../../../base/schedule/repeat_rule.ts'
import { endOfDay, shiftDay } from '../../../../base/utils/local_days.ts'
import { trimText } from '../common/text_utils.ts'
import { type ToolCall, badArguments } from './define_tool.ts'
import { formatTime, isDayOnly, startOf } from './fields.ts'
import { KINDS, type Kind, namedOf, seriesText, wholeSeriesText, dayText } from './schedule_words.ts'

const DEFAULT_EVENT_DURATION_MS = 3_600_000
export const NO_END = '0'

/** The core would ignore a field of another kind, and the model would report a change that was never made. */
export function assertFieldsFit({ type, ...given }: { type: Kind }): void {
  const own = KINDS[type].fields.split(' ')
  const foreign = Object.keys(given).filter((name) => name !== 'id' && !own.includes(name))
  if (foreign.length) throw badArguments(`type=${type} 不能使用 ${foreign.join('、')}，只能使用 ${own.join('、')}`)
}

interface SeriesChange {
  readonly startTime?: string | undefined
  readonly updateScope?: string | undefined
  readonly occurrenceDay?: string | undefined
  readonly repeatDays?: string | undefined
  readonly repeatEndTime?: string | undefined
}

/** "Move Thursday's meetings" must not move those of every Thursday. */
export function assertScopeFits(event: Record<string, unknown>, change: SeriesChange): void {
  const { startTime = '', updateScope, occurrenceDay, repeatDays, repeatEndTime } = change
  if (!event.repeatDays) return
  // Models copy the date from the list, which has that of the first occurrence.
  const firstDay = formatTime(Number(event.startTime)).slice(0, 10)
  if (occurrenceDay && occurrenceDay !== firstDay && startTime.startsWith(firstDay))
    throw badArguments(
      `startTime 写的是第一次的日期；${dayText(occurrenceDay)}那次不换日子时，写 ${occurrenceDay} 和时刻`,
    )
  if (!updateScope && !repeatDays && !repeatEndTime)
    throw badArguments(
      `这是重复日程（${seriesText(event)}），须传 updateScope：用户只说某一天时传 one 和 occurrenceDay，从某一天起都改传 future 和 occurrenceDay，每一次都改传 all`,
    )
  if (updateScope === 'one' && !occurrenceDay) throw badArguments('updateScope=one 时须传 occurrenceDay')
  const day = startTime.slice(0, 10)
  if (updateScope === 'all' && day && day !== firstDay && !repeatDays && !isRuleDay(trimText(event.repeatDays), day))
    throw badArguments(`这是重复日程（${seriesText(event)}），每一次都改到另外的星期时须传 repeatDays`)
}

/** Nothing here has a history, and models often give only what is to be added. */
export function assertTextStays([old, text]: readonly unknown[]): void {
  const wordsIn = (one: unknown) => trimText(one, Infinity).replace(/\s/g, '')
  if (text === undefined || wordsIn(text).includes(wordsIn(old))) return
  throw badArguments(
    `会丢掉原有的“${trimText(old, Infinity)}”。只是补充时，先写上它，再写新的内容；用户要改写或去掉它时，传 replaceText=true`,
  )
}

/** The core knows no default length, and ends a series without a last day after its first occurrence. */
export function completeEvent(event: {
  startTime?: string
  endTime?: string
  repeatDays?: string
  repeatEndTime?: string
}) {
  const { startTime, endTime, repeatDays, repeatEndTime } = event
  if (!startTime) throw badArguments('日程需要 startTime')
  return {
    endTime: endTime ?? (isDayOnly(startTime) ? startTime : formatTime(startOf(startTime) + DEFAULT_EVENT_DURATION_MS)),
    repeatEndTime: repeatDays ? (repeatEndTime ?? 0) : undefined,
  }
}

/** Asks when a series would take place on fewer weekdays, end earlier, or pause before it goes on by another rule. */
export async function askToShorten(
  call: ToolCall,
  old: Record<string, unknown>,
  args: SeriesChange & { readonly id: string },
): Promise<void> {
  const repeatDays = trimText(args.repeatDays ?? old.repeatDays)
  const given = args.repeatEndTime === NO_END ? 0 : endOfDay(startOf(args.repeatEndTime ?? ''))
  const repeatEndTime = args.repeatEndTime ? given : old.repeatEndTime
  const isEarlier = Number(repeatEndTime || Infinity) < Number(old.repeatEndTime || Infinity)
  const lateStart = lateStartOf(trimText(old.repeatDays), args)
  const isLess = isEarlier || lateStart || repeatDays.length < trimText(old.repeatDays).length
  if (!old.repeatDays || !isLess) return
  const from = lateStart ?? (args.updateScope === 'future' && args.occurrenceDay)
  const next = { repeatDays, repeatStartTime: from ? startOf(from) : old.repeatStartTime, repeatEndTime }
  const textOf = isEarlier ? seriesText : wholeSeriesText
  const rules = `现在是${textOf(old)}。\n以后是${textOf(next)}。`
  const question = `减少日程${await namedOf('event', old)}的重复？\n${rules}\n去掉的各次无法恢复。`
  await call.askToDelete([args.id], () => Promise.resolve({ question }))
}

/** The first day of another rule when that is a week or more after the next meeting that it replaces. */
function lateStartOf(oldDays: string, { startTime, updateScope, occurrenceDay, repeatDays }: SeriesChange) {
  const rule = repeatDays === oldDays ? undefined : repeatDays
  const isOneMoved = updateScope === 'one' || (!rule && oldDays.length > 1)
  if (!startTime || !occurrenceDay || updateScope === 'all' || isOneMoved) return undefined
  const day = startTime.slice(0, 10)
  const first = rule ? nextRuleDay(rule, shiftDay(day, -1)) : day
  const today = formatTime(Date.now()).slice(0, 10)
  const replaced = nextRuleDay(oldDays, shiftDay(occurrenceDay > today ? occurrenceDay : today, -1))
  return first && replaced && first >= shiftDay(replaced, 7) ? first : undefined
}

/** A date alone names a day, and the core keeps the hour. On the event's own day it makes the event last whole days. */
export function timeOrDay(
  old: Record<string, unknown>,
  args: { type: Kind; startTime?: string; endTime?: string; occurrenceDay?: string },
) {
  const { type, startTime, endTime, occurrenceDay } = args
  if (type !== 'event' || !(startTime ?? endTime)) return {}
  const [firstDay, lastDay] = [old.startTime, old.endTime].map((time) => formatTime(Number(time)).slice(0, 10))
  const asDay = (name: string, value?: string) =>
    value && isDayOnly(value) ? { [`${name}Time`]: undefined, [`${name}Day`]: value } : {}
  const days = { ...asDay('start', startTime), ...asDay('end', endTime) }
  if (!startTime) return days
  if (isDayOnly(startTime)) {
    const isWhole = endTime ? isDayOnly(endTime) : startTime === (occurrenceDay ?? firstDay)
    return { ...days, ...(isWhole && { configTime: false }) }
  }
  if (old.configTime || endTime) return { ...days, configTime: true }
  const end = firstDay === lastDay ? formatTime(startOf(startTime) + DEFAULT_EVENT_DURATION_MS) : `${lastDay} 23:59`
  return { endTime: end, configTime: true }
}

/** Only another day: what is moved there keeps its hour. */
function atOldHour(given: string, oldTime: unknown): string {
  const [day, hour] = formatTime(Number(oldTime)).split(' ')
  return isDayOnly(given) && given !== day ? `${given} ${hour}` : given
}

/** A single event that begins to repeat goes on without an end, as a new series does. */
export const openEnd = (old: Record<string, unknown>, { repeatDays, repeatEndTime }: SeriesChange) =>
  repeatDays && !old.repeatDays ? { repeatEndTime: repeatEndTime ?? 0 } : {}

/** An update of the due time alone sets the usual reminder; here a to-do is put off and keeps the chosen one. */
export function putOff(
  old: Record<string, unknown>,
  args: { expireTime?: string; advanceTime?: number; allDayAdvTime?: number },
) {
  const { expireTime: given, advanceTime, allDayAdvTime } = args
  if (!given || !old.expireTime || advanceTime !== undefined || allDayAdvTime !== undefined) return {}
  const expireTime = old.configTime ? atOldHour(given, old.expireTime) : given
  if (old.hasScheduleTime === false) return { expireTime, hasScheduleTime: false }
  const isTimed = old.configTime && !isDayOnly(expireTime)
  return isTimed ? { expireTime, advanceTime: Number(old.advanceTime) } : { expireTime }
}
