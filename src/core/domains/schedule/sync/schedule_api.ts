import config from '../../../../base/config.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import type { ScheduleDayFile, ScheduleRecord, ScheduleReportRecord } from '../../../../base/model/schedule_model.ts'
import type { CloudResponse } from '../../../platform/http/cloud_answer.ts'
import { onlyChangedRecords, onlyRecord, onlyRecords } from '../../../platform/http/only_records.ts'
import { type CloudClient, cloudClient } from '../../../platform/http/core_http_client.ts'
import type { UploadFields } from '../../../platform/http/multipart.ts'
import type { UploadResult } from '../../../platform/http/webapi.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { reportName } from '../repo/schedule_report_repo.ts'

type Answer<T = unknown> = Promise<CloudResponse<T>>

export interface DaySummary {
  readonly dayTime: string
  /** Rises with every change of the day's events. */
  readonly synTime: number
}

/** One day's events of one maker on their way up. */
interface DayUpload {
  readonly file: string
  readonly userId: string
  readonly sn: string
  readonly dayTime: string
}

type ReportUpload = Partial<ScheduleReportRecord> & {
  readonly file: string
  readonly userId: string
  readonly reportDate: string
}

const URL = config.CALENDAR
const REPORT_URL = config.CALENDAT_REPORT
const SECOND_MS = 1000

/** The cloud's calendar: single events lie there in one file for each day and maker, repeating ones by themselves. */
export class ScheduleApi {
  private readonly client: CloudClient

  constructor(client = cloudClient) {
    this.client = client
  }

  getUserAllSchedule(userId: string): Answer<DaySummary[]> {
    return onlyRecords(this.client.post(URL.getUserAllSchedule, { userId }), 'dayTime')
  }

  getUserDaySchedule(userId: string, day: string): Answer<{ content?: Partial<ScheduleDayFile> }[]> {
    return onlyRecords(this.client.post(URL.getUserDaySchedule, { userId, day }), 'content')
  }

  /** Takes the place of what the cloud has of that day and maker. */
  synUserSchedule(upload: DayUpload): Promise<UploadResult<DayUpload>> {
    const createTime = String(Math.floor(Date.now() / SECOND_MS) * SECOND_MS)
    return sendFile(this.client, URL.synUserSchedule, upload, { ...upload, createTime })
  }

  getRepeatScheduleList(userId: string, syncTime: number): Answer<(ScheduleRecord & { syncTime: number })[]> {
    return onlyChangedRecords(this.client.post(URL.getRepeatScheduleList, { userId, syncTime }), 'uuid', 'id')
  }

  saveRepeatSchedule(schedule: Partial<ScheduleRecord>): Answer<{ syncTime?: number }> {
    return onlyRecord(this.client.post(URL.saveRepeatSchedule, schedule), 'syncTime')
  }

  getDaySchedule(userId: string, day: string): Answer {
    return this.client.post(URL.getDaySchedule, { day, userId })
  }

  getScheduleList(userId: string, beginDate: string, endDate: string): Answer {
    return this.client.post(URL.getScheduleList, { beginDate, endDate, userId })
  }
}

class ScheduleReportApi {
  private readonly client: CloudClient

  constructor(client = cloudClient) {
    this.client = client
  }

  synReport(upload: ReportUpload): Promise<UploadResult<ReportUpload>> {
    const { file, reportId = '', userId, type, reportDate, sn, createTime, updateTime, delFlag } = upload
    const name = upload.name ?? reportName(type, reportDate)
    const fields = { file, reportId, userId, name, type, reportDate, sn, createTime, updateTime, delFlag }
    return sendFile(this.client, REPORT_URL.synReport, upload, fields)
  }

  getReportList(userId: string, syncTime: number): Answer<(ScheduleReportRecord & { syncTime: number })[]> {
    return onlyChangedRecords(this.client.post(REPORT_URL.getReportList, { syncTime, userId }), 'reportId')
  }

  getReportDetail(userId: string, reportId: string): Answer<{ content?: string }> {
    return this.client.post(REPORT_URL.getReportDetail, { reportId, userId })
  }

  deleteReport(userId: string, reportId: string): Answer {
    return this.client.post(REPORT_URL.deleteReport, { reportId, userId })
  }
}

async function sendFile<P>(
  client: CloudClient,
  url: string,
  params: P,
  fields: UploadFields & { readonly file: string },
): Promise<UploadResult<P>> {
  try {
    const answer = await client.requestData(url, { ...fields, file: { path: fields.file } })
    if (answer.code === 0) return { code: 0, response: answer.response, params }
  } catch (error) {
    LOG_ERR('[calendar] upload failed', url, error)
  }
  // Unlike a note it has no turn of its own: the next run sends it.
  appEvent.emit('cloud-unreachable')
  return { code: -1 }
}

export const scheduleApi = new ScheduleApi()
export const scheduleReportApi = new ScheduleReportApi()
