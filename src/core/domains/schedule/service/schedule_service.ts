import { v1 as timeUuid } from 'uuid'
import { KeyedQueue } from '../../../../base/async.ts'
import { SCHEDULE_ACTION } from '../../../../base/constants.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import type { ScheduleDayFile, ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import { RESULT_CODE, type Result, ResultUtils } from '../../../../base/result.ts'
import {
  type EventChange,
  type EventEdit,
  type EventRef,
  type PendingChange,
} from '../../../../base/schedule/event_changes.ts'
import { firstDayOf } from '../../../../base/schedule/repeat_rule.ts'
import { cloudDayOf, onDay } from '../../../../base/schedule/schedule_days.ts'
import { type ScheduleChange, ScheduleRepo, isSameSchedule } from '../repo/schedule_repo.ts'
import { onItsWay, withLostChanges } from '../../../platform/dao/own_changes.ts'
import { nextItemId } from './item_ids.ts'
import {
  type Outcome,
  asSentChanges,
  isNews,
  isUnsent,
  makeChange,
  replayChanges,
  waitingChangesOf,
} from './pending_changes.ts'
import { partsOf, relatives, relativesOf, seriesOf, sharedPart } from './series_parts.ts'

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
  /** Whether the cloud's series could be had when they were last asked for. */
  areSeriesReached = true
  /** The days whose news could not be had. */
  readonly unreachedDays = new Set<string>()
  /** When others have changed something of an event, since the last settling. After a start that may be any. */
  private news: Map<string, number> | undefined
  /** Each change is planned on what the one before it has left. */
  private readonly queue = new KeyedQueue()

  constructor(repo = ScheduleRepo.getInstance(), now = Date.now) {
    this.repo = repo
    this.now = now
  }

  /** Everything that people and outside tools do to events. Answers the event as it is now, after a move a new one. */
  applyChange(change: EventChange | StoredChange): Promise<Result<ScheduleRecord>> {
    return this.queue.run('events', async () => {
      if (change.kind === 'create') return this.create(change)
      const event = this.findLive(change.event) ?? this.repo.getByUUid(change.event.uuid ?? '')
      const asked = event && resolved(change, event)
      // A series would be cut for it.
      if (asked?.kind === 'edit' && !hasNews(asked.edit)) return ResultUtils.success(event)
      const before = event ? relativesOf(event, this.repo.getAllRecords()) : []
      const after = asked && makeChange(before, asked, event, this.now(), () => this.nextId())
      if (after) return ResultUtils.success(await this.store(before, after))
      if (change.kind === 'delete') return ResultUtils.success()
      return refused(this.findLive(change.event) ? '这次日程已在别处改动，请重新打开' : '日程不存在')
    })
  }

  private async store(before: readonly ScheduleRecord[], { events, answer }: Outcome): Promise<ScheduleRecord> {
    const changed = events.filter((one) => !before.includes(one))
    await this.repo.replaceEvents(before, events)
    // What is new goes up first.
    appEvent.emit(
      'events-changed',
      changed.toSorted((one, other) => Number(isUnsent(other)) - Number(isUnsent(one))),
    )
    return answer
  }

  /** After other computers' events have come: some may have been changed there and here at the same time. */
  settleSeries = (): Promise<void> =>
    this.queue.run('events', async () => {
      const { news } = this
      if (news && !news.size) return
      this.news = new Map()
      for (const before of relatives(this.repo.getAllRecords())) {
        const [first] = before
        const time = first && (news ? news.get(sharedPart(first.uuid)) : first.lastModified)
        if (!first || time === undefined) continue
        const events = replayChanges(before, time, () => this.nextId())
        const isSame = events.length === before.length && events.every((one) => before.includes(one))
        if (!isSame) await this.store(before, { events, answer: first })
      }
    })

  /** Before a record of the cloud is taken over. */
  noteCloudChange(cloud: ScheduleRecord, known: ScheduleRecord | undefined): void {
    const event = sharedPart(cloud.uuid || known?.uuid || '')
    if (isNews(cloud, known)) this.news?.set(event, Math.max(this.news.get(event) ?? 0, cloud.lastModified ?? 0))
  }

  /** What an upload has taken back that began before ours. Changes that are kept are made once more as a whole. */
  withLostChanges(known: ScheduleRecord, cloud: ScheduleRecord, cloudTime: number): ScheduleRecord {
    if (this.waitingChangesOf(known).length) return known
    return withLostChanges(known, cloud, cloudTime, SCHEDULE_ACTION.UPDATE)
  }

  private waitingChangesOf({ uuid }: Pick<ScheduleRecord, 'uuid'>): readonly PendingChange[] {
    const keepers = this.repo.getAllRecords().filter(({ pendingChanges }) => pendingChanges)
    return waitingChangesOf(keepers.filter((one) => sharedPart(one.uuid) === sharedPart(uuid)))
  }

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
  getDaysOfRange = (start: number, end: number) => this.repo.getDaysOfRange(start, end)
  getScheduleDate = (): string[] => this.repo.getScheduleDate()
  /** An event that is changed right after its reminder may be a new record: `series` tells that it has reminded. */
  getNeedRemindSchedule = (day: string, minute: string): (ScheduleRecord & { series: string })[] =>
    this.repo
      .getNeedRemindSchedule(day, minute)
      .map((event) => ({ ...event, series: sharedPart(event.uuid) + seriesOf(event) }))

  /** In the order in which they go up. */
  getWaitingSeries = (): ScheduleRecord[] =>
    this.repo
      .getRepeatAll()
      .filter((one) => one.localActionV2)
      .toSorted((one, other) => stageOf(one) - stageOf(other) || other.startTime - one.startTime)

  /** Something else of the same event has to go up before, or its series may have been deleted elsewhere. */
  isHeldBack(event: ScheduleRecord): boolean {
    const changes = this.waitingChangesOf(event)
    if (!this.areSeriesReached && changes.some(({ opened }) => opened.repeatDays)) return true
    const isUnreached = (one: ScheduleRecord) => !one.repeatDays && this.unreachedDays.has(cloudDayOf(one))
    if (changes.length && relativesOf(event, this.repo.getAllRecords()).some(isUnreached)) return true
    return relativesOf(event, this.repo.getPending()).some((one) => stageOf(one) < stageOf(event))
  }

  getByUUid = (uuid: string): ScheduleRecord | undefined => this.repo.getByUUid(uuid)

  createScheduleLocal = (fields: ScheduleChange): Promise<ScheduleRecord | undefined> =>
    this.repo.createScheduleLocal(fields)
  createScheduleByRomote = (cloud: ScheduleChange): Promise<void> => this.repo.createScheduleByRomote(cloud)

  async updateSchedule(change: ScheduleChange): Promise<Changed> {
    if (!this.exists(change)) return '更新日程不存在'
    await this.forgetChanges(change)
    return this.repo.updateLocalSchedule(change)
  }

  async updateScheduleByRemote(cloud: ScheduleChange): Promise<Changed> {
    return this.exists(cloud) ? this.repo.updateLocalScheduleByRemote(cloud) : '更新日程不存在'
  }

  async deleteScheduleById(id: number, uuid?: string): Promise<Changed> {
    if (!this.exists({ id, uuid })) return '删除日程不存在'
    await this.forgetChanges({ id, uuid })
    return this.repo.deleteScheduleById(id, uuid)
  }

  /** Made once more, they would take back what is not one of them. */
  private async forgetChanges(event: ScheduleChange): Promise<void> {
    const found = this.repo.getAllRecords().find(isSameSchedule(event))
    if (!found) return
    for (const one of relativesOf(found, this.repo.getAllRecords()))
      if (one.pendingChanges) await this.repo.updateQuietly(one, { pendingChanges: undefined })
  }

  async markUploaded(sent: readonly ScheduleRecord[], synTime: number, cloudDay?: string): Promise<void> {
    await this.repo.markUploaded(sent, synTime, cloudDay)
    for (const event of new Map(sent.map((one) => [sharedPart(one.uuid), one])).values()) {
      const events = relativesOf(event, this.repo.getAllRecords())
      const keeper = events.find(({ pendingChanges }) => pendingChanges)
      if (!keeper || events.some((one) => one.localActionV2)) continue
      await this.repo.updateQuietly(keeper, { pendingChanges: asSentChanges(keeper.pendingChanges, synTime) })
    }
  }

  forgetReplaced = (time: number): Promise<void> => this.repo.forgetReplaced(time)
  updateQuietly = (record: ScheduleRecord, fields: ScheduleChange): Promise<void> =>
    this.repo.updateQuietly(record, fields)
  async prepareUpload(uuid: string): Promise<void> {
    const keeper = relativesOf({ uuid }, this.repo.getAllRecords()).find(({ pendingChanges }) => pendingChanges)
    if (keeper?.pendingChanges?.some(({ isOnItsWay }) => !isOnItsWay))
      await this.repo.updateQuietly(keeper, {
        pendingChanges: keeper.pendingChanges.map((one) => ({ ...one, isOnItsWay: true })),
      })
    const record = this.repo.getByUUid(uuid)
    if (!record) return
    // Another device may have made an event in the same second, and the notebook goes by ids.
    const id = isUnsent(record) && this.repo.isIdShared(record) ? this.nextId() : record.id
    await this.repo.updateQuietly(record, { id, ...onItsWay(record) })
  }
  /** New events whose upload was tried, but has not arrived. */
  async markUnsent(missing: readonly ScheduleRecord[]): Promise<void> {
    for (const one of missing)
      if (one.localActionV2 === SCHEDULE_ACTION.CREATE && one.ownChanges)
        await this.repo.updateQuietly(one, { ownChanges: undefined })
  }

  /** An event that another computer's upload has removed. */
  sendAgain(record: ScheduleRecord): Promise<void> {
    const id = this.repo.isIdShared(record) ? this.nextId() : record.id
    return this.updateQuietly(record, { id, localActionV2: SCHEDULE_ACTION.CREATE, ownChanges: [] })
  }

  getContentJson = (content: ScheduleDayFile, time: number): Promise<string> => this.repo.genContentJson(content, time)
  removeContentJson = (content: ScheduleDayFile, time: number): Promise<boolean> =>
    this.repo.removeContentJson(content, time)

  private async create({
    fields,
    id,
    uuid,
  }: Extract<EventChange, { kind: 'create' }>): Promise<Result<ScheduleRecord>> {
    const record = await this.repo.createScheduleLocal({ ...fields, id: id || this.nextId(), uuid: uuid || timeUuid() })
    if (!record) throw new Error('创建日程失败')
    appEvent.emit('events-changed', [record])
    return ResultUtils.success(record)
  }

  /** By uuid when there is one. */
  findLive({ id, uuid }: Partial<EventRef>): ScheduleRecord | undefined {
    return this.repo.getAllSchedule().find((event) => (uuid ? event.uuid === uuid : event.id === id))
  }

  /** What was made of a series and takes place on a day here. */
  findPartOn(series: ScheduleRecord, day: string): ScheduleRecord | undefined {
    const parts = partsOf(series, this.repo.getAllSchedule()).map(({ record }) => record)
    const found = parts.filter(onDay(day))
    return [series, ...found.filter(({ repeatDays }) => repeatDays), ...found].find((one) => found.includes(one))
  }

  /** The series that goes on where this one was cut off. */
  findNextPart(event: ScheduleRecord): ScheduleRecord | undefined {
    const later = partsOf(event, this.repo.getAllSchedule()).filter(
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

const hasNews = ({ fields, following }: EventEdit): boolean => !!Object.keys({ ...fields, ...following }).length

const refused = (msg: string): Result<never> => ({ code: RESULT_CODE.ERROR, msg })

/**
 * Half of a change in the cloud must not lack a meeting. So single events go up first, then new parts of a series, which
 * end the part before them wherever they come, then what is changed, and last what is deleted.
 */
function stageOf(event: ScheduleRecord): number {
  if (event.delFlag) return 3
  if (!isUnsent(event) && event.localActionV2 !== SCHEDULE_ACTION.CREATE) return 2
  return event.repeatDays ? 1 : 0
}

const resolved = (change: StoredChange, event: ScheduleRecord): PendingChange['change'] =>
  change.kind === 'edit' && typeof change.edit === 'function'
    ? { ...change, edit: change.edit(event) }
    : (change as PendingChange['change'])
