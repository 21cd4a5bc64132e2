import { KeyedQueue, limitConcurrency } from '../../../../base/async.ts'
import { SCHEDULE_ACTION } from '../../../../base/constants.ts'
import type { ScheduleDayFile, ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import { type Result, ResultUtils } from '../../../../base/result.ts'
import { lostFields, underOwnChanges, withoutOwnChanges } from '../../../platform/dao/own_changes.ts'
import { flushStores } from '../../../platform/dao/stored_state.ts'
import { readAnswer } from '../../../platform/http/cloud_answer.ts'
import { hasId } from '../../../platform/http/only_records.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { type SyncTimeService, syncTimeService } from '../../note/service/sync_time_service.ts'
import { cloudDayOf, isRepeating } from '../../../../base/schedule/schedule_days.ts'
import { isSameSchedule } from '../repo/schedule_repo.ts'
import { sentVersionOf } from '../service/pending_changes.ts'
import { ScheduleService } from '../service/schedule_service.ts'
import { type DaySummary, type ScheduleApi, scheduleApi } from './schedule_api.ts'

const AT_ONCE = 6
const DAY_MS = 86_400_000

export const isPending = ({ localActionV2 }: ScheduleRecord): boolean =>
  (localActionV2 ?? SCHEDULE_ACTION.DEFAULT) !== SCHEDULE_ACTION.DEFAULT

/** What waits here counts, except a new event that the cloud knows: it has been there, and its answer was lost. */
export const isLastWord = (local: ScheduleRecord): boolean =>
  isPending(local) && (local.localActionV2 !== SCHEDULE_ACTION.CREATE || !!local.ownChanges?.length)

/** An event whose change waits, over the cloud's. */
export function keptOver(cloud: ScheduleRecord, local: ScheduleRecord): ScheduleRecord {
  const { uuid, ownChanges } = local
  if (!ownChanges) return { ...local, ...(cloud.cloudDay && !local.cloudDay ? { cloudDay: cloud.cloudDay } : {}) }
  const localActionV2 = local.delFlag ? SCHEDULE_ACTION.DELETE : SCHEDULE_ACTION.UPDATE
  return { ...underOwnChanges(local, cloud, cloud.lastModified ?? 0), uuid, localActionV2 }
}

/**
 * Single events. The cloud keeps one file for each day and maker, and an upload replaces it: so a day is fetched and
 * merged before it goes up. Events made on computers have no maker, and all computers share their file.
 */
export class ScheduleDaysSync {
  private readonly schedules: ScheduleService
  private readonly times: SyncTimeService
  private readonly api: ScheduleApi
  /** One day at a time is fetched, merged and sent, whoever asks for it. */
  private readonly queue = new KeyedQueue()
  private lastUpload = 0

  constructor(schedules = ScheduleService.getInstance(), times = syncTimeService, api = scheduleApi) {
    this.schedules = schedules
    this.times = times
    this.api = api
  }

  /** False when a day could not be brought into line. */
  async run(): Promise<boolean> {
    const { data: answer } = await this.api.getUserAllSchedule(this.userId)
    if (answer.code !== 200 || !Array.isArray(answer.data)) return false
    const isDue = ({ dayTime, synTime }: DaySummary) => {
      const known = this.times.getSingleScheduleSyncTime(dayTime)
      return known.synTime < synTime || known.state === 1
    }
    let isComplete = true
    const settled: DaySummary[] = []
    // What others have made comes before own uploads, which keep clear of its ids and are made once more on top of it.
    await limitConcurrency(answer.data.filter(isDue), AT_ONCE, async (day) => {
      if (await this.queue.run(day.dayTime, () => this.pullDay(day.dayTime, day.synTime))) settled.push(day)
      else isComplete = false
    })
    await this.schedules.settleSeries()
    if (!(await this.pushAll())) isComplete = false
    // Not the time of an own upload: others may have sent something just before it. Such a day is looked at once more.
    await this.times.setSingleScheduleSyncTimes(
      settled.map(({ dayTime, synTime }) => ({ day: dayTime, synTime, state: 0 })),
    )
    return isComplete
  }

  async pushAll(): Promise<boolean> {
    let isComplete = true
    await limitConcurrency([...this.schedules.getPendingDays()], AT_ONCE, async (day) => {
      if (!(await this.syncDay(day, this.times.getSingleScheduleSyncTime(day).synTime))) isComplete = false
    })
    return isComplete
  }

  private syncDay(day: string, cloudTime: number): Promise<boolean> {
    return this.queue.run(day, async () => (await this.pullDay(day, cloudTime)) && this.pushLocalItem(day))
  }

  private async pullDay(day: string, cloudTime: number): Promise<boolean> {
    let isHere = false
    try {
      isHere = await this.fetchDay(day, cloudTime)
      return isHere
    } finally {
      if (isHere) this.schedules.unreachedDays.delete(day)
      else this.schedules.unreachedDays.add(day)
    }
  }

  private async fetchDay(day: string, cloudTime: number): Promise<boolean> {
    const { data: answer } = await this.api.getUserDaySchedule(this.userId, day)
    if (answer.code !== 200) return false
    const files = Array.isArray(answer.data) ? answer.data : []
    const cloud = files
      .flatMap((file) => file?.content?.scheduleList ?? [])
      .filter((schedule) => hasId(schedule, 'uuid', 'id') && isNear(day, schedule.startDay)) as ScheduleRecord[]
    // A notebook may have emptied the day, but the cloud keeps its file.
    const isAnswered = files.some((file) => file?.content?.scheduleList)
    if (!isAnswered && this.schedules.getIncludeDel(day).some((one) => one.cloudDay)) return false
    await this.takeIn(day, cloud, await this.timeOf(day, cloud, cloudTime))
    const here = this.schedules.getIncludeDel(day)
    for (const own of here.filter(isLostFrom(cloud))) await this.schedules.sendAgain(own)
    await this.schedules.markUnsent(here.filter((own) => !own.cloudDay && !cloud.some(isSameSchedule(own))))
    return true
  }

  /** A single push knows only the time of the last sync, which does not tell when a change was lost. */
  private async timeOf(day: string, cloud: readonly ScheduleRecord[], known: number): Promise<number> {
    const here = this.schedules.getIncludeDel(day)
    const isDoubtful = cloud.some((schedule) => {
      const local = here.find(isSameSchedule(schedule))
      const lost = local ? lostFields(local, schedule) : []
      return lost.some((name) => known <= (local?.replaced?.[name]?.sentAt ?? 0))
    })
    if (!isDoubtful) return known
    const { data: answer } = await this.api.getUserAllSchedule(this.userId)
    return answer.data?.find(({ dayTime }) => dayTime === day)?.synTime ?? known
  }

  private async takeIn(day: string, cloud: readonly ScheduleRecord[], lastModified: number): Promise<void> {
    const here = this.schedules.getIncludeDel(day)
    const writes = cloud.map(async (schedule) => {
      const known = here.find(isSameSchedule(schedule)) ?? (schedule.uuid && this.schedules.getByUUid(schedule.uuid))
      const found = { ...schedule, lastModified, cloudDay: day }
      this.schedules.noteCloudChange(found, known || undefined)
      const local = known && this.schedules.withLostChanges(known, found, lastModified)
      if (!known || !local) await this.schedules.createScheduleByRomote(found)
      else if (isRepeating(local) || ((local.cloudDay ?? day) !== day && !hasMoved(local, schedule))) return
      else if (!isLastWord(local)) await this.schedules.updateScheduleByRemote({ ...found, uuid: local.uuid })
      else await this.schedules.updateQuietly(known, keptOver(found, local))
    })
    await Promise.all(writes)
  }

  /** A group that fails does not hold up the others. */
  private async pushLocalItem(day: string): Promise<boolean> {
    const waiting = this.schedules.getIncludeDel(day).filter(isPending)
    const ready = new Set(waiting.filter((one) => !this.schedules.isHeldBack(one)).map(({ uuid }) => uuid))
    for (const uuid of ready) await this.schedules.prepareUpload(uuid)
    await flushStores()
    let isComplete = true
    for (const group of classBySN(this.schedules.getIncludeDel(day)))
      if (!(await this.pushDaySchedule(group, ready))) isComplete = false
    return isComplete
  }

  /** `group`: a day's events of one maker. `ready`: those whose change may go up now. */
  private async pushDaySchedule(group: readonly ScheduleRecord[], ready: ReadonlySet<string>): Promise<boolean> {
    const [first] = group
    if (!first || !group.some(({ uuid }) => ready.has(uuid))) return true
    if (!first.startDay) return false
    return ResultUtils.isSuccess(await this.pushOneDaySchedule(group, ready, first.sn ?? '', cloudDayOf(first)))
  }

  private async pushOneDaySchedule(
    group: readonly ScheduleRecord[],
    ready: ReadonlySet<string>,
    sn: string,
    dayTime: string,
  ): Promise<Result> {
    const { userId } = this
    const isHeld = (one: ScheduleRecord) => isPending(one) && !ready.has(one.uuid)
    const scheduleList = group
      .flatMap((one) => (isHeld(one) ? sentVersionOf(one) : one))
      .map(withoutOwnChanges)
      .map(
        ({ lastModified: _time, localActionV2: _action, cloudDay: _day, pendingChanges: _made, ...fields }) => fields,
      )
    const content: ScheduleDayFile = { userId, dayTime, path: '', pageList: [], scheduleList }
    const folder = (this.lastUpload = Math.max(Date.now(), this.lastUpload + 1))
    try {
      const file = await this.schedules.getContentJson(content, folder)
      const sent = file ? await this.api.synUserSchedule({ file, userId, sn, dayTime }) : undefined
      const answer = sent?.code === 0 ? readAnswer(sent.response) : undefined
      const synTime = answer?.code === 200 ? Number((answer.data as { synTime?: number } | undefined)?.synTime) : 0
      if (!synTime) {
        LOG_ERR('上传日程失败，服务端未返回成功状态', dayTime, answer?.code)
        return ResultUtils.error()
      }
      await this.schedules.markUploaded(
        group.filter((one) => !isHeld(one)),
        synTime,
        dayTime,
      )
      // At once, also in a run: after a crash the same file would go up again, over what others have made of it.
      await flushStores()
      return ResultUtils.success()
    } catch (error) {
      LOG_ERR('上传日程失败', dayTime, error)
      return ResultUtils.error()
    } finally {
      await this.schedules.removeContentJson(content, folder)
    }
  }

  private get userId(): string {
    return UserContext.getInstance().userId
  }
}

/** Two computers that send one day at the same moment: the later file lacks the other's event, which goes again as a new one. */
const isLostFrom = (cloud: readonly ScheduleRecord[]) => (own: ScheduleRecord) =>
  !own.sn && own.delFlag === 0 && !!own.cloudDay && !isPending(own) && !cloud.some(isSameSchedule(own))

/** Computers make a new event for another day; a notebook may file the same one there. */
const hasMoved = (local: ScheduleRecord, cloud: ScheduleRecord): boolean =>
  !!cloud.sn && !cloud.delFlag && !isPending(local)

/** An event lies under its day in the time zone where it was made, and may have been moved within a day elsewhere. */
const isNear = (day: string, time = NaN): boolean => Math.abs(time - Date.parse(`${day}T12:00Z`)) < 2.5 * DAY_MS

/** Groups by maker: first those of notebooks, then the computers' own. */
export function classBySN(schedules: readonly ScheduleRecord[]): ScheduleRecord[][] {
  const groups = [...Map.groupBy(schedules, (schedule) => schedule.sn ?? '')]
  return groups.toSorted(([one], [other]) => Number(!one) - Number(!other)).map(([, group]) => group)
}
