import { KeyedQueue } from '../../../../base/async.ts'
import type { ScheduleRecord, ScheduleReportRecord } from '../../../../base/model/schedule_model.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { withoutOwnChanges } from '../../../platform/dao/own_changes.ts'
import { flushStores } from '../../../platform/dao/stored_state.ts'
import { readAnswer } from '../../../platform/http/cloud_answer.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { type SyncTimeService, syncTimeService } from '../../note/service/sync_time_service.ts'
import { htmlOf } from '../repo/schedule_report_repo.ts'
import { isSameSchedule } from '../repo/schedule_repo.ts'
import { ScheduleReportService } from '../service/schedule_report_service.ts'
import { ScheduleService } from '../service/schedule_service.ts'
import { sharedPart } from '../service/series_parts.ts'
import { type ScheduleApi, scheduleApi, scheduleReportApi } from './schedule_api.ts'
import { isLastWord, isPending, keptOver } from './schedule_days_sync.ts'

/** Of one event in one sync: two computers, or a cloud that changes what it is sent, could answer each other without end. */
const MOST_UPLOADS = 10

/** Repeating events and reports: the cloud keeps each by itself. */
export class ScheduleSeriesSync {
  private readonly schedules: ScheduleService
  private readonly reports: ScheduleReportService
  private readonly times: SyncTimeService
  private readonly api: ScheduleApi
  private readonly queue = new KeyedQueue()

  constructor(
    schedules = ScheduleService.getInstance(),
    reports = ScheduleReportService.getInstance(),
    times = syncTimeService,
    api = scheduleApi,
  ) {
    this.schedules = schedules
    this.reports = reports
    this.times = times
    this.api = api
  }

  /** False when something was refused; fails when the cloud is out of reach. */
  async runRepeating(): Promise<boolean> {
    const refused = new Set<string>()
    const sent: string[] = []
    // Each goes up over what others have made of it meanwhile. What they sent at the same moment shows after the last one.
    for (;;) {
      const reached = await this.pullRepeating()
      if (reached === undefined) return false
      await this.schedules.settleSeries()
      const waiting = this.schedules.getWaitingSeries()
      if (!waiting.length) {
        await this.times.setScheduleSyncTime(reached)
        return true
      }
      const next = waiting.find((one) => !refused.has(sharedPart(one.uuid)) && !this.schedules.isHeldBack(one))
      if (!next) return false
      sent.push(next.uuid)
      const isStuck = sent.filter((uuid) => uuid === next.uuid).length > MOST_UPLOADS
      if (isStuck || !(await this.send(next))) refused.add(sharedPart(next.uuid))
    }
  }

  /** The time up to which the cloud's series are here; undefined when it refuses. */
  async pullRepeating(): Promise<number | undefined> {
    const since = this.times.getScheduleSyncTime()
    this.schedules.areSeriesReached = false
    const { data: answer } = await this.api.getRepeatScheduleList(this.userId, since)
    if (answer.code !== 200 || !Array.isArray(answer.data)) return undefined
    await Promise.all(answer.data.map((schedule) => this.takeIn(schedule)))
    // Since that time none was sent that is not listed.
    const isMissing = (own: ScheduleRecord) => !answer.data?.some(isSameSchedule(own))
    await this.schedules.markUnsent(this.schedules.getRepeatAll().filter(isMissing))
    this.schedules.areSeriesReached = true
    return answer.sysTime ?? since
  }

  private send({ uuid, id }: ScheduleRecord): Promise<boolean> {
    return this.queue.run(uuid, async () => {
      await this.schedules.prepareUpload(uuid)
      const schedule = this.schedules.getRepeatAll().find(isSameSchedule({ uuid, id }))
      if (!schedule || !isPending(schedule)) return true
      const { localActionV2: _action, cloudDay: _day, pendingChanges: _made, ...fields } = withoutOwnChanges(schedule)
      const { data: answer } = await this.api.saveRepeatSchedule({ userId: this.userId, ...fields })
      const syncTime = answer.code === 200 ? answer.data?.syncTime : undefined
      if (syncTime) {
        await this.schedules.markUploaded([schedule], syncTime)
        await flushStores()
      } else LOG_ERR('上传重复日程失败', uuid, answer.code)
      return !!syncTime
    })
  }

  /** As `runRepeating`. */
  async runReports(): Promise<boolean> {
    const since = this.times.getScheduleReportSyncTime()
    const { data: answer } = await scheduleReportApi.getReportList(this.userId, since)
    if (answer.code !== 200 || !Array.isArray(answer.data)) return false
    const unread = await this.pullReports(answer.data)
    let isComplete = !unread.size
    for (const { reportDate } of this.reports.getAllReport().filter((report) => report.localActionV2))
      if (!unread.has(reportDate) && !(await this.pushOneScheduleReport(reportDate))) isComplete = false
    if (isComplete) await this.times.setScheduleReportSyncTime(answer.sysTime ?? since)
    return isComplete
  }

  private get userId(): string {
    return UserContext.getInstance().userId
  }

  private async takeIn(cloud: ScheduleRecord & { syncTime: number }): Promise<void> {
    const schedule = { ...cloud, lastModified: cloud.syncTime }
    const known = this.schedules.getRepeatAll().find(isSameSchedule(cloud))
    this.schedules.noteCloudChange(schedule, known)
    const local = known && this.schedules.withLostChanges(known, schedule, cloud.syncTime)
    if (!known || !local) await this.schedules.createScheduleByRomote(schedule)
    else if (isPending(local) ? !isLastWord(local) : (local.lastModified ?? 0) < cloud.syncTime)
      await this.schedules.updateScheduleByRemote({ ...schedule, uuid: local.uuid })
    else if (isPending(local)) await this.schedules.updateQuietly(known, keptOver(schedule, local))
  }

  /** Gives the dates whose newest text could not be had: the one here does not go up over it. */
  private async pullReports(listed: readonly (ScheduleReportRecord & { syncTime: number })[]): Promise<Set<string>> {
    const unread = new Set<string>()
    for (const report of listed) {
      const { reportDate, reportId = '' } = report
      // The date names a folder.
      if (!isBareName(reportDate)) {
        LOG_ERR('[calendar] report without a usable date', reportId)
        continue
      }
      const content = await this.fetchContent(reportId).catch((error: unknown) => LOG_ERR('获取日报失败', error))
      if (content === undefined && !report.delFlag) unread.add(reportDate)
      else await this.reports.takeIn({ ...report, content: content ?? '' }, htmlOf(readAnswer(content ?? '')))
    }
    return unread
  }

  /** Undefined without the text, which an emptied report still has. One that never had any is empty twice in a row. */
  private async fetchContent(reportId: string, isRepeated = false): Promise<string | undefined> {
    const { data: answer } = await scheduleReportApi.getReportDetail(this.userId, reportId)
    const content = answer.code === 200 ? answer.data?.content : undefined
    if (content === '' && !isRepeated) return this.fetchContent(reportId, true)
    return content === '' || 'html' in readAnswer(content ?? '') ? content : undefined
  }

  private async pushOneScheduleReport(reportDate: string): Promise<boolean> {
    const report = this.reports.find(reportDate)
    const html = (await this.reports.getReportDetailByReportDate(reportDate))?.html
    // A report whose text is lost must not empty the cloud's.
    if (!report || html === undefined) return false
    await this.reports.markSent(reportDate, html)
    const file = await this.reports.getContentJson({ html }, reportDate)
    // By a clock that is late, the text would seem older than the one it was made from, and be merged with that again.
    const updateTime = Math.max(report.updateTime ?? 0, (report.syncTime ?? 0) + 1)
    try {
      const sent = file
        ? await scheduleReportApi.synReport({ userId: this.userId, ...report, updateTime, file })
        : undefined
      const answer = sent?.code === 0 ? readAnswer(sent.response) : undefined
      const syncTime = answer?.code === 200 ? Number((answer.data as { syncTime?: number } | undefined)?.syncTime) : 0
      if (!syncTime) {
        LOG_ERR('上传日报失败', reportDate, answer?.code)
        return false
      }
      await this.reports.markUploaded(report, html, syncTime)
      return true
    } finally {
      if (file) await this.reports.removeContentJson(file)
    }
  }
}
