/*
 * Keeps each user's schedules and reports in three tables of the store and answers the schedule
 * routes from them. Single schedules are stored as whole files, while repeating schedules and
 * reports are stored record by record. Every write takes a fresh stamp from the store; for
 * repeating schedules and reports a device sends the last time it knows and gets back only what
 * was stamped later. The routes that save something validate first, then write, then announce the
 * change through the push.
 */
import { isRecord } from '../../../src/base/is_record.ts'
import {
  formRecord,
  number,
  numberField,
  Refusal,
  text,
  textField,
  type Call,
  type Json,
  type Routes,
} from '../server/call.ts'
import { newId } from '../notes/notes.ts'
import { PUSH_TYPE, type Push } from '../server/push.ts'
import type { Store, Table } from '../server/store.ts'

/** The single schedules of one day, as one device keeps them. */
interface DayFile {
  readonly dayTime: string
  readonly content: Json
  readonly synTime: number
}

/**
 * Tells formRecord which fields to give back as numbers and which as booleans, so that a repeating
 * schedule is read back in the types in which the device sent it.
 */
const SCHEDULE_TYPES = {
  numbers:
    'id type startTime endTime startDay endDay advanceTime allDayAdvTime remindTime repeatStartTime repeatEndTime remindState delFlag lastModified syncTime'.split(
      ' ',
    ),
  flags: ['hasScheduleTime', 'configTime', 'outOfDate'],
}

/** Schedules and their reports. */
export class Calendar {
  private readonly store: Store
  private readonly push: Push
  private readonly days: Table<DayFile>
  private readonly repeating: Table<Json>
  private readonly reports: Table<Json>

  constructor(store: Store, push: Push) {
    this.store = store
    this.push = push
    this.days = store.table('scheduleDays')
    this.repeating = store.table('repeatSchedules')
    this.reports = store.table('reports')
  }

  saveDay(userId: string, dayTime: string, sn: string, content: Json): number {
    const synTime = this.store.stamp()
    // Day and device together form the key: a second upload by device nb for 2026-03-05 replaces
    // 2026-03-05/nb and leaves the files of other devices for that day alone.
    this.days.set(userId, `${dayTime}/${sn}`, { dayTime, content, synTime })
    return synTime
  }

  saveRepeating(userId: string, schedule: Json): number {
    const { localActionV2: _localActionV2, ...kept } = schedule
    const syncTime = this.store.stamp()
    // Unlike a to-do, the schedule is not merged with the record saved before, so a device has to
    // send all of it. The owner and the stamp come after the spread and win over sent values.
    this.repeating.set(userId, text(schedule, 'uuid') || text(schedule, 'id'), { ...kept, userId, syncTime })
    return syncTime
  }

  /** There is one report per date; a device that never learnt its report's id still changes that one. */
  saveReport(userId: string, report: Json, content: string): number {
    const known = this.reports.all(userId).find((one) => one.reportDate === report.reportDate)
    // The id that was sent goes first, then the id already stored for this date, and only then a
    // new one.
    const reportId = text(report, 'reportId') || (known ? text(known, 'reportId') : newId())
    const syncTime = this.store.stamp()
    this.reports.set(userId, reportId, { ...report, reportId, content, userId, syncTime })
    return syncTime
  }

  routes(): Routes {
    // The push names the device that made the change, taken from the login and not from the form.
    const announce = (call: Call) => this.push.changed(call.userId, PUSH_TYPE.SCHEDULES, call.login?.sn ?? '')
    // The comparison is strict: with syncTime 100 a record stamped 100 is left out and one stamped
    // 101 is sent.
    const since = (table: Table<Json>, call: Call) => {
      call.beside.sysTime = this.store.now()
      return table.all(call.userId).filter((record) => number(record, 'syncTime') > numberField(call, 'syncTime'))
    }
    return {
      '/tavik-api/note/schedule/getUserAllSchedule': (call) => {
        // Several devices may have a file for the same day. They fold into one entry with the
        // latest stamp: files stamped 5 and 8 give the day once, with 8.
        const days = new Map<string, number>()
        for (const { dayTime, synTime } of this.days.all(call.userId))
          days.set(dayTime, Math.max(synTime, days.get(dayTime) ?? 0))
        return [...days].map(([dayTime, synTime]) => ({ dayTime, synTime }))
      },
      '/tavik-api/note/schedule/getUserDaySchedule': (call) =>
        this.days
          .all(call.userId)
          .filter(({ dayTime }) => dayTime === textField(call, 'day'))
          .map(({ content }) => ({ content })),
      '/tavik-webserver/schedule/synUserSchedule': (call) => {
        const content = fileRecord(call)
        if (!Array.isArray(content.scheduleList)) throw new Refusal(500, '日程文件格式错误')
        const synTime = this.saveDay(call.userId, textField(call, 'dayTime'), textField(call, 'sn'), content)
        announce(call)
        return { synTime }
      },

      '/tavik-api/note/schedule/getRepeatScheduleList': (call) => since(this.repeating, call),
      '/tavik-api/note/schedule/saveRepeatSchedule': (call) => {
        const syncTime = this.saveRepeating(call.userId, formRecord(call, SCHEDULE_TYPES))
        announce(call)
        return { syncTime }
      },

      '/tavik-api/note/schedule/getReportList': (call) =>
        since(this.reports, call).map(({ content: _content, ...report }) => report),
      '/tavik-api/note/schedule/getReportDetail': (call) => {
        // The list of reports leaves out their content, so this is where a device gets it.
        const report = this.reports.get(call.userId, textField(call, 'reportId'))
        if (!report) throw new Refusal(500, '报告不存在')
        return { content: report.content }
      },
      '/tavik-webserver/schedule/synReport': (call) => {
        const numbers = ['type', 'createTime', 'updateTime', 'delFlag']
        // The file is parsed and written out again, so what is stored as content is the text of a
        // JSON record.
        const syncTime = this.saveReport(call.userId, formRecord(call, { numbers }), JSON.stringify(fileRecord(call)))
        announce(call)
        return { syncTime }
      },
    }
  }
}

/**
 * Broken JSON throws and JSON that is no record falls through; both end in the same refusal,
 * before the caller has stored anything.
 */
function fileRecord(call: Call): Json {
  try {
    const value: unknown = JSON.parse(call.file ?? '')
    if (isRecord(value)) return value
  } catch {
    // refused below
  }
  throw new Refusal(500, '文件格式错误')
}
