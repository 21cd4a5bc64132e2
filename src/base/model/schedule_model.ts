import type { PendingChange } from '../schedule/event_changes.ts'
import type { OwnChanges } from './own_changes.ts'

/** An event of the calendar. Members that only the cloud knows stay in the record. */
export interface ScheduleRecord extends OwnChanges {
  /** 0 when its maker gave none. */
  id: number
  /** The same on every device. */
  uuid: string
  type?: number
  title?: string
  summary?: string
  desc?: string
  startTime: number
  endTime: number
  /** As the clock showed them where the event was made. */
  startTimeStr?: string
  endTimeStr?: string
  /** Of the place where the event was made, as "Asia/Shanghai". Notebooks do not know it. */
  timeZone?: string
  /** Only the day counts, not the instant in it. */
  startDay: number
  endDay: number
  hasScheduleTime?: boolean
  /** How long before the start the reminder comes, in ms; -1 for none. */
  advanceTime?: number
  /** When the reminder comes, on events of outside tools; 0 for none. */
  remindTime?: number
  allDayAdvTime?: number
  /** False for an event of whole days. */
  configTime?: boolean
  /** Weekdays from 1, Monday, to 7, joined by "_". Only repeating events have this member. */
  repeatDays?: string
  repeatStartTime?: number
  /** 0 for an open end. */
  repeatEndTime?: number | null
  /** The notebook that made the event; empty for one made on a computer. */
  sn?: string
  /** JSON text of the linked items. */
  extInfo?: string
  remindState?: number
  uid?: string
  outOfDate?: boolean
  /** 1 once it is deleted; the record stays. */
  delFlag: number
  userId?: string
  lastModified?: number
  /** The change that waits for its push, `SCHEDULE_ACTION`. */
  localActionV2?: number
  /** The day under which the cloud keeps a single event: its day in the time zone where it was made. Stays here. */
  cloudDay?: string
  /** The changes of this event and of all that was made of it, until the cloud has them. Stays here. */
  pendingChanges?: readonly PendingChange[] | undefined
}

/** A daily or weekly report; there is one for each date. */
export interface ScheduleReportRecord {
  /** A day, or the first and last day of a week joined by ",". */
  reportDate: string
  /** 0 for a day, 1 for a week. */
  type: number
  name: string
  reportId?: string
  syncTime?: number
  sn?: string
  createTime?: number
  updateTime?: number
  delFlag?: number
  /** JSON text with the member `html`. */
  content?: string
  html?: string
  /** The change that waits for its push, `SCHEDULE_REPORT_ACTION`. */
  localActionV2?: number
}

/** All single events of one day and one maker, as the cloud keeps them. */
export interface ScheduleDayFile {
  userId: string
  /** "YYYY-MM-DD" */
  dayTime: string
  path: string
  pageList: unknown[]
  scheduleList: Partial<ScheduleRecord>[]
}
