import { v1 as timeUuid } from 'uuid'
import { KeyedQueue } from '../../../../base/async.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import type { ScheduleDayFile, ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import { RESULT_CODE, type Result, ResultUtils } from '../../../../base/result.ts'
import {
  type EventChange,
  type EventEdit,
  type EventFields,
  type EventPlan,
  type EventRef,
  remarkOf,
  subjectOf,
} from '../../../../base/schedule/event_changes.ts'
import { nextItemId } from '../../../../base/schedule/item_ids.ts'
import { firstDayOf } from '../../../../base/schedule/repeat_rule.ts'
import { onDay } from '../../../../base/schedule/schedule_days.ts'
import { type PartPlan, planDeletion, planEdit } from '../../../../base/schedule/series_changes.ts'
import { planOverlaps } from '../../../../base/schedule/series_overlaps.ts'
import { type ScheduleChange, ScheduleRepo } from '../repo/schedule_repo.ts'
import { onItsWay } from '../../../platform/dao/own_changes.ts'
import { cutSeries, partOf, partUuid, partsWith, sharedPart } from './series_parts.ts'

type Changed = ScheduleRecord | string | undefined
/** An edit may depend on what the event is once its turn has come. */
type StoredChange =
  | Exclude<EventChange, { readonly kind: 'create' }>
  | { readonly kind: 'edit'; readonly event: EventRef; readonly edit: (newest: ScheduleRecord) => EventEdit }

/** The events of the calendar. Days are "YYYY-MM-DD", in local time. */
export class ScheduleService {
  private static instance?: ScheduleService

  static getInstance(): ScheduleService {
    return (this.instance ??= new ScheduleService())
  }

  private readonly repo: ScheduleRepo
  private readonly now: () => number
  /** A move takes two writes; a second one of the same event in between would leave it there twice. */
  private readonly queue = new KeyedQueue()

  constructor(repo = ScheduleRepo.getInstance(), now = Date.now) {
    this.repo = repo
    this.now = now
  }

  /** Everything that people and outside tools do to events. Answers the event as it is now, after a move a new one. */
  applyChange(change: EventChange | StoredChange): Promise<Result<ScheduleRecord>> {
    return this.queue.run('events', async () => {
      if (change.kind === 'create') return this.carryOut({ create: [change.fields] }, undefined, change)
      const plans = this.planChange(change)
      if (!plans.length && change.kind === 'edit')
        return refused(this.findLive(change.event) ? '这次日程已在别处改动，请重新打开' : '日程不存在')
      let result: Result<ScheduleRecord> = ResultUtils.success()
      for (const { record, plan } of plans) result = await this.carryOut(plan, record)
      // A part that is given another end can reach into the next one.
      if (change.kind === 'edit') await this.endOverlaps()
      return result
    })
  }

  /** What a change comes to now, also of an event that has been deleted since somebody opened it. */
  private planChange(change: StoredChange): PartPlan[] {
    const { uuid = '' } = change.event
    const record = this.findLive(change.event) ?? this.repo.getByUUid(uuid)
    if (!record) return []
    const parts = partsWith(record, this.repo.getAllSchedule())
    const event = { parts, opened: parts.find((part) => part.record === record) ?? partOf(record) }
    if (change.kind === 'delete') return planDeletion(event, change.deletion)
    const edit = typeof change.edit === 'function' ? change.edit(record) : change.edit
    return planEdit(event, edit, this.now())
  }

  /** After other computers' series have come: some may have been cut there and here at the same time. */
  settleSeries = (): Promise<void> => this.queue.run('events', () => this.endOverlaps())

  getAllSchedule = (): ScheduleRecord[] => this.repo.getAllSchedule()
  getSearchAllSchedule = (): ScheduleRecord[] => this.repo.getSearchAllSchedule()
  getRepeatAll = (): ScheduleRecord[] => this.repo.getRepeatAll()
  getIncludeDel = (day: string): ScheduleRecord[] => this.repo.getIncludeDel(day)
  getDayIncludeDel = (day: string): ScheduleRecord[] => this.repo.getDayIncludeDel(day)
  getDaySchedule = (day: string): ScheduleRecord[] => this.repo.getDaySchedule(day)
  getDateStartDay = (): string[] => this.repo.getDateStartDay()
  getPendingDays = (): Set<string> => this.repo.getPendingDays()
  getPending = (): ScheduleRecord[] => this.repo.getPending()
  getDayAll = (day: string): ScheduleRecord[] => this.repo.getDayAll(day)
  getScheduleAllByRange = (start: number, end: number): ScheduleRecord[] => this.repo.getScheduleAllByRange(start, end)
  getScheduleDate = (): string[] => this.repo.getScheduleDate()
  /** An event that is changed right after its reminder may be a new record: `series` tells that it has reminded. */
  getNeedRemindSchedule = (day: string, minute: string): (ScheduleRecord & { series: string })[] =>
    this.repo.getNeedRemindSchedule(day, minute).map((event) => ({ ...event, series: sharedPart(event.uuid) }))

  getByUUid = (uuid: string): ScheduleRecord | undefined => this.repo.getByUUid(uuid)

  createScheduleLocal = (fields: ScheduleChange): Promise<ScheduleRecord | undefined> =>
    this.repo.createScheduleLocal(fields)
  createScheduleByRomote = (cloud: ScheduleChange): Promise<void> => this.repo.createScheduleByRomote(cloud)

  async updateSchedule(change: ScheduleChange): Promise<Changed> {
    return this.exists(change) ? this.repo.updateLocalSchedule(change) : '更新日程不存在'
  }

  async updateScheduleByRemote(cloud: ScheduleChange): Promise<Changed> {
    return this.exists(cloud) ? this.repo.updateLocalScheduleByRemote(cloud) : '更新日程不存在'
  }

  async deleteScheduleById(id: number, uuid?: string): Promise<Changed> {
    return this.exists({ id, uuid }) ? this.repo.deleteScheduleById(id, uuid) : '删除日程不存在'
  }

  markUploaded = (sent: readonly ScheduleRecord[], synTime: number, cloudDay?: string): Promise<void> =>
    this.repo.markUploaded(sent, synTime, cloudDay)
  forgetReplaced = (time: number): Promise<void> => this.repo.forgetReplaced(time)
  updateQuietly = (record: ScheduleRecord, fields: ScheduleChange): Promise<void> =>
    this.repo.updateQuietly(record, fields)
  /** Before the first upload: another device may have made an event in the same second, and the notebook goes by ids. */
  async giveNextId(uuid: string): Promise<void> {
    const record = this.repo.getByUUid(uuid)
    if (!record || !isNew(record)) return
    const id = this.repo.isIdShared(record) ? this.nextId() : record.id
    await this.repo.updateQuietly(record, { id, ...onItsWay(record) })
  }
  getContentJson = (content: ScheduleDayFile, time: number): Promise<string> => this.repo.genContentJson(content, time)
  removeContentJson = (content: ScheduleDayFile, time: number): Promise<boolean> =>
    this.repo.removeContentJson(content, time)

  private async endOverlaps(): Promise<void> {
    const changed: ScheduleRecord[] = []
    for (const { record, update } of cutSeries(this.repo.getAllSchedule()).flatMap(planOverlaps))
      changed.push((await this.replace(record, update)) ?? record)
    if (changed.length) appEvent.emit('events-changed', changed)
  }

  /** All of a plan, or nothing: whatever fails, the user still has the old event. */
  private async carryOut(
    { create, cutDay, update }: EventPlan,
    old: ScheduleRecord | undefined,
    identity: Partial<EventRef> = {},
  ): Promise<Result<ScheduleRecord>> {
    const created: ScheduleRecord[] = []
    try {
      for (const fields of create) {
        const isPart = old && !isOwnSeries(old, fields)
        created.push(await this.store(fields, isPart ? { uuid: partUuid(old.uuid, cutDay) } : identity))
      }
      const changed = old && (await this.replace(old, update))
      appEvent.emit('events-changed', changed ? [...created, changed] : created)
      return ResultUtils.success(created[0] ?? changed)
    } catch (error) {
      for (const { id, uuid } of created) await this.repo.deleteScheduleById(id, uuid)
      throw error
    }
  }

  private async store(fields: EventFields, identity: Partial<EventRef>): Promise<ScheduleRecord> {
    const id = identity.id || this.nextId()
    const uuid = identity.uuid || timeUuid()
    const record = await this.repo.createScheduleLocal({ ...fields, id, uuid })
    if (!record) throw new Error('创建日程失败')
    return record
  }

  private replace(old: ScheduleRecord, update: EventPlan['update']): Promise<ScheduleRecord | undefined> {
    const { id, uuid } = old
    if (!update) return this.repo.deleteScheduleById(id, uuid)
    // On a notebook's event a new remark would take the place of the subject.
    const title = 'summary' in update && !update.title ? { title: subjectOf(old) } : {}
    // A summary that repeats the old subject would pass for the remark.
    const isRenamed = !!update.title && !('summary' in update) && !old.sn && old.summary === old.title
    const remark = isRenamed ? { summary: remarkOf(old), desc: remarkOf(old) } : {}
    return this.repo.updateLocalSchedule({ ...update, ...title, ...remark, id, uuid })
  }

  /** By uuid when there is one. */
  findLive({ id, uuid }: Partial<EventRef>): ScheduleRecord | undefined {
    return this.repo.getAllSchedule().find((event) => (uuid ? event.uuid === uuid : event.id === id))
  }

  /** What was made of a series and takes place on a day here. */
  findPartOn(series: ScheduleRecord, day: string): ScheduleRecord | undefined {
    const parts = partsWith(series, this.repo.getAllSchedule()).map(({ record }) => record)
    const found = parts.filter(onDay(day))
    return [series, ...found.filter(({ repeatDays }) => repeatDays), ...found].find((one) => found.includes(one))
  }

  /** The series that goes on where this one was cut off. */
  findNextPart(event: ScheduleRecord): ScheduleRecord | undefined {
    const later = partsWith(event, this.repo.getAllSchedule()).filter(
      ({ record }) => record.repeatDays && firstDayOf(record) > firstDayOf(event),
    )
    return later.toSorted((one, other) => firstDayOf(one.record).localeCompare(firstDayOf(other.record)))[0]?.record
  }

  /** The time in seconds, which an earlier run or another device may have used already. */
  private nextId(): number {
    return nextItemId((id) => !!this.repo.getById(id) || !!this.repo.getByUUid(String(id)))
  }

  private exists({ id, uuid }: { id?: number | undefined; uuid?: string | undefined }): boolean {
    return !!(uuid ? this.repo.getByUUid(uuid) : id === undefined ? undefined : this.repo.getById(id))
  }
}

const refused = (msg: string): Result<never> => ({ code: RESULT_CODE.ERROR, msg })

/** What the cloud has waits with the names of its changed fields. */
const isNew = ({ localActionV2, ownChanges }: ScheduleRecord): boolean => !!localActionV2 && !ownChanges

/** An occurrence that was moved out of a series, and repeats from now on. */
const isOwnSeries = (old: ScheduleRecord, { repeatDays }: EventFields): boolean =>
  !!repeatDays && !old.repeatDays && !!partOf(old).cutDay
