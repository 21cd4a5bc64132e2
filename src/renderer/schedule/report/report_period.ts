import { shiftDay } from '../../../base/utils/local_days.ts'

/** The days of a week, or a single one. */
export type ReportPeriod = readonly string[]

const edges = (days: ReportPeriod): string[] => [...days.slice(0, 1), ...days.slice(1).slice(-1)]
const kind = (days: ReportPeriod): string => (days.length > 1 ? '周报' : '日报')

/** Reports are stored by it. */
export const reportDateOf = (days: ReportPeriod): string => edges(days).join()
/** 0: daily, 1: weekly. */
export const reportTypeOf = (days: ReportPeriod): 0 | 1 => (days.length > 1 ? 1 : 0)
export const reportTitleOf = (days: ReportPeriod, between = '-'): string => edges(days).join(between) + kind(days)

/** The day after, or the week after. */
export const periodAfter = (days: ReportPeriod): ReportPeriod => days.map((day) => shiftDay(day, days.length))

/** Why there is no report of a period in which nothing stands in the calendar. */
export const noMaterialNotice = (isWeek: boolean): string =>
  isWeek ? '本周无法生成周报，周报基于事件/任务生成' : '本日无法生成日报，日报基于事件/任务生成'
