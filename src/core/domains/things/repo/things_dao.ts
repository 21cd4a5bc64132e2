import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { ThingsRecord } from '../../../../base/model/things_model.ts'
import { withDateHere } from '../../../../base/schedule/due_dates.ts'
import { NO_REMINDER, reminderMoment } from '../../../../base/schedule/reminders.ts'
import { localDay, localMinute, shiftDay } from '../../../../base/utils/local_days.ts'
import { changedHere } from '../../../platform/dao/own_changes.ts'
import { byNumber } from '../../../platform/dao/by_number.ts'
import { EncryptedRecordDao } from '../../../platform/dao/encrypted_record_dao.ts'
import { LOG_INF } from '../../../platform/logging/core_log.ts'

/** The to-dos, `things_db.json`. Deleted ones stay, marked, for other devices to learn of it. */
export class ThingsDao extends EncryptedRecordDao<ThingsRecord> {
  private static instance?: ThingsDao

  static getInstance(): ThingsDao {
    return (this.instance ??= new ThingsDao())
  }

  protected override readonly kind = { idOf: (thing: ThingsRecord) => thing.id }
  override dbName = 'things_db.json'

  /** A record stays when any field of the filter is equal. */
  getAllThings(
    filter?: Partial<ThingsRecord>,
    orderBy = 'createTime',
    order = 'desc',
    includeDeleted = false,
  ): ThingsRecord[] {
    const wanted = filter && Object.entries(filter)
    return (includeDeleted ? this.records.list : this.getLive())
      .filter((thing) => !wanted || wanted.some(([name, value]) => thing[name as keyof ThingsRecord] === value))
      .toSorted(byNumber(orderBy, order))
  }

  getById(id: string): ThingsRecord | undefined {
    return this.records.list.find((thing) => thing.id === id)
  }

  async addThings(thing: ThingsRecord): Promise<string> {
    if (this.getById(thing.id)) {
      LOG_INF('新增代办有重复的id', thing.id)
      await this.updateById(thing.id, thing)
    } else await this.records.append(thing)
    return thing.id
  }

  updateThings(id: string, title: string): Promise<void> {
    return this.change([id], NOTE_ACTION_V2.UPDATE, { title })
  }

  setIsTop(ids: readonly string[], isTop: number): Promise<void> {
    return this.change(ids, NOTE_ACTION_V2.UPDATE, { isTop, topTime: Date.now() })
  }

  setIsDel(ids: readonly string[]): Promise<void> {
    return this.change(ids, NOTE_ACTION_V2.DELETE, { delFlag: 1 })
  }

  setIsDone(ids: readonly string[], doneFlag: number): Promise<void> {
    return this.change(ids, NOTE_ACTION_V2.UPDATE, { doneFlag, doneTime: Date.now() })
  }

  async updateById(id: string, fields: Partial<ThingsRecord>): Promise<void> {
    await this.records.mergeFirst((thing) => thing.id === id, { ...fields, updateTime: Date.now() })
  }

  updateByLocalId(localId: string, fields: Partial<ThingsRecord>): Promise<void> {
    return this.records.mergeAll(
      (thing) => thing.localId === localId,
      (thing) => changedHere(thing, { ...fields, updateTime: Date.now() }),
    )
  }

  /** Other fields for many to-dos, in one write. */
  updateAll(fieldsById: ReadonlyMap<string, Partial<ThingsRecord>>): Promise<void> {
    return this.records.mergeAll(
      ({ id }) => fieldsById.has(id),
      ({ id }) => fieldsById.get(id) ?? {},
    )
  }

  /** To-dos as the cloud has them, new and known ones, in one write. */
  store(things: readonly ThingsRecord[]): Promise<void> {
    const sent = new Map(things.map((thing) => [thing.id, thing]))
    const known = new Set(this.records.list.map((thing) => thing.id))
    return this.records.mergeAndAppend(
      (thing) => sent.has(thing.id) && { ...thing, ...sent.get(thing.id) },
      things.filter((thing) => !known.has(thing.id)),
    )
  }

  /** Also what is due the day after. */
  getDayAll(day: string): ThingsRecord[] {
    const days = [day, shiftDay(day, 1)]
    return this.getLive().filter((thing) => days.includes(dueDay(thing)))
  }

  getTheDayAll(day: string): ThingsRecord[] {
    return this.getLive().filter((thing) => !!day && dueDay(thing) === day)
  }

  getThingAllByRange(start: number, end: number): ThingsRecord[] {
    return this.getLive().filter(({ expireTime }) => !!expireTime && start <= expireTime && expireTime <= end)
  }

  /** `minute` is "HH:mm". */
  getNeedRemindThing(day: string, minute: string): ThingsRecord[] {
    return this.getDayAll(day).filter((thing) => {
      const { hasScheduleTime, doneFlag, expireTime, advanceTime } = thing
      const hasLead = typeof advanceTime === 'number' && advanceTime !== NO_REMINDER
      if (hasScheduleTime !== true || doneFlag !== 0 || !expireTime || !hasLead) return false
      const moment = reminderMoment(thing, expireTime)
      return localDay(moment) === day && localMinute(moment) === minute
    })
  }

  /** With their dates as they stand here. */
  private getLive(): ThingsRecord[] {
    return this.records.list.filter(isLive).map(withDateHere)
  }

  private change(ids: readonly string[], action: number, fields: Partial<ThingsRecord>): Promise<void> {
    return this.records.mergeAll(
      ({ id }) => ids.includes(id),
      (thing) => {
        const localActionV2 = thing.localActionV2 | action
        return changedHere(thing, { ...fields, updateTime: Date.now(), localActionV2 })
      },
    )
  }
}

const isLive = (thing: ThingsRecord): boolean => thing.delFlag === 0
const dueDay = ({ expireTime }: ThingsRecord): string => (expireTime ? localDay(expireTime) : '')
