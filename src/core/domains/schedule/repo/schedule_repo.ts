import { mkdir, readdir, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { v1 as timeUuid } from 'uuid'
import { SCHEDULE_ACTION } from '../../../../base/constants.ts'
import type { ScheduleDayFile, ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import { removeLeftover } from '../../../../base/node/whole_file.ts'
import { type PendingChange, timeFields } from '../../../../base/schedule/event_changes.ts'
import { dueOccurrence } from '../../../../base/schedule/due_reminders.ts'
import { addDays, localDay } from '../../../../base/utils/local_days.ts'
import { EncryptedRecordDao } from '../../../platform/dao/encrypted_record_dao.ts'
import { OVERLAP_MS, asSent, asTaken, changedHere, isOutlived } from '../../../platform/dao/own_changes.ts'
import { asStored } from '../../../platform/dao/stored_record.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import {
  cloudDayOf,
  daysOf,
  isBetween,
  isRepeating,
  onDay,
  startDayOf,
} from '../../../../base/schedule/schedule_days.ts'

export type ScheduleChange = Partial<ScheduleRecord>

const UPLOAD_FILE = 'schedule.json'

/** The events of the calendar, `schedule_db.json`. Deleted ones stay, marked, for other devices to learn of it. */
export class ScheduleRepo extends EncryptedRecordDao<ScheduleRecord> {
  private static instance?: ScheduleRepo

  static getInstance(): ScheduleRepo {
    return (this.instance ??= new ScheduleRepo())
  }

  protected override readonly kind = { idOf: (event: ScheduleRecord) => event.uuid }
  override dbName = 'schedule_db.json'

  getAllSchedule(): ScheduleRecord[] {
    return this.records.list.filter(isLive)
  }

  getSearchAllSchedule(): ScheduleRecord[] {
    return this.getAllSchedule()
  }

  /** Deleted ones included, as in the next three. */
  getRepeatAll(): ScheduleRecord[] {
    return this.records.list.filter(isRepeating)
  }

  /** The single events that the cloud keeps under this day. */
  getIncludeDel(day: string): ScheduleRecord[] {
    return this.records.list.filter((record) => !isRepeating(record) && cloudDayOf(record) === day)
  }

  getDayIncludeDel(day: string): ScheduleRecord[] {
    return this.records.list.filter((record) => startDayOf(record) === day)
  }

  /** The days under which the cloud keeps single events, or will. */
  getDateStartDay(): string[] {
    return [...new Set(this.records.list.filter((record) => !isRepeating(record)).map(cloudDayOf))]
  }

  /** Those of them with events that wait for their upload. */
  getPendingDays(): Set<string> {
    return new Set(this.records.list.filter((one) => one.localActionV2 && !isRepeating(one)).map(cloudDayOf))
  }

  getPending(): ScheduleRecord[] {
    return this.records.list.filter((one) => one.localActionV2)
  }

  getDaySchedule(day: string): ScheduleRecord[] {
    return this.getDayIncludeDel(day).filter(isLive)
  }

  getDayAll(day: string): ScheduleRecord[] {
    return this.records.list.filter(onDay(day))
  }

  /** Each day's events one after the other: what lasts several days comes several times. */
  getScheduleAllByRange(start: number, end: number): ScheduleRecord[] {
    return this.getDaysOfRange(start, end).flatMap(({ events }) => events)
  }

  getDaysOfRange(start: number, end: number): { day: string; events: ScheduleRecord[] }[] {
    const near = this.records.list.filter(isBetween(localDay(start), localDay(end)))
    const days: string[] = []
    for (let date = new Date(start); date.getTime() < end; date = addDays(date, 1)) days.push(localDay(date))
    return days.map((day) => ({ day, events: near.filter(onDay(day)) }))
  }

  getScheduleDate(): string[] {
    return [...new Set(this.getAllSchedule().flatMap(daysOf))]
  }

  /** `minute` is "HH:mm". Each event comes with the times of the occurrence that is due. */
  getNeedRemindSchedule(day: string, minute: string): ScheduleRecord[] {
    return this.getAllSchedule().flatMap((record) => {
      const occurrence = dueOccurrence(record, day, minute)
      return occurrence ? [{ ...record, ...timeFields(occurrence) }] : []
    })
  }

  getById(id: number): ScheduleRecord | undefined {
    return this.records.list.find((record) => record.id === id)
  }

  isIdShared({ id, uuid }: ScheduleRecord): boolean {
    return this.records.list.some((record) => record.id === id && record.uuid !== uuid)
  }

  getByUUid(uuid: string): ScheduleRecord | undefined {
    return this.records.list.find((record) => record.uuid === uuid)
  }

  /** Undefined when that event exists, also as a deleted one. */
  async createScheduleLocal(fields: ScheduleChange): Promise<ScheduleRecord | undefined> {
    if (this.records.list.some((record) => record.uuid === fields.uuid)) return undefined
    const record = newRecord({ userId: this.userId, ...fields })
    await this.records.append(record)
    return record
  }

  /** Whoever calls has looked for the event before. */
  createScheduleByRomote(cloud: ScheduleChange): Promise<void> {
    return this.records.append({
      ...cloud,
      uuid: cloud.uuid || (cloud.id ? String(cloud.id) : timeUuid()),
      lastModified: cloud.lastModified ?? Date.now(),
      localActionV2: SCHEDULE_ACTION.DEFAULT,
    } as ScheduleRecord)
  }

  updateLocalSchedule(change: ScheduleChange): Promise<ScheduleRecord | undefined> {
    return this.update(change, change.localActionV2 ?? SCHEDULE_ACTION.UPDATE)
  }

  updateLocalScheduleByRemote(change: ScheduleChange): Promise<ScheduleRecord | undefined> {
    return this.update(change, SCHEDULE_ACTION.DEFAULT)
  }

  async deleteScheduleById(id: number, uuid?: string): Promise<ScheduleRecord | undefined> {
    const isMeant = isSameSchedule({ id, ...(uuid ? { uuid } : {}) })
    const place = this.records.list.findIndex((record) => isLive(record) && isMeant(record))
    if (place < 0) LOG_ERR('delete schedule fail', id, uuid)
    else await this.records.merge(place, deletionOf(this.records.list[place] as ScheduleRecord))
    return this.records.list[place]
  }

  /** What a change has made of some events, in one write. */
  replaceEvents(before: readonly ScheduleRecord[], after: readonly ScheduleRecord[]): Promise<void> {
    const [old, next] = [new Set(before), new Map(after.map((record) => [record.uuid, record]))]
    const kept = this.records.list.flatMap((record) => (old.has(record) ? (next.get(record.uuid) ?? []) : record))
    const known = new Set(kept.map(({ uuid }) => uuid))
    return this.records.replaceAll([...kept, ...after.filter(({ uuid }) => !known.has(uuid))])
  }

  /** With deleted ones. */
  getAllRecords = (): readonly ScheduleRecord[] => this.records.list

  /** The cloud has these events as they were sent; what was changed since then still has to go. */
  markUploaded(sent: readonly ScheduleRecord[], synTime: number, cloudDay?: string): Promise<void> {
    const records = new Set(sent)
    const place = cloudDay ? { cloudDay } : {}
    const fields = { lastModified: synTime, localActionV2: SCHEDULE_ACTION.DEFAULT, ...place }
    return this.records.mergeAll(
      (record) => records.has(record),
      (record) => ({ ...fields, ...asSent(record, synTime) }),
    )
  }

  /** By the cloud's clock. */
  forgetReplaced(time: number): Promise<void> {
    const isOver = ({ pendingChanges }: ScheduleRecord) => !!pendingChanges && areOver(pendingChanges, time)
    return this.records.mergeAll(
      (record) => isOutlived(record, time) || isOver(record),
      (record) => ({
        replaced: isOutlived(record, time) ? undefined : record.replaced,
        pendingChanges: isOver(record) ? undefined : record.pendingChanges,
      }),
    )
  }

  /** What does not come from the user: no mark, no new time. Nothing when the event has been changed since. */
  async updateQuietly(record: ScheduleRecord, fields: ScheduleChange): Promise<void> {
    await this.records.mergeFirst((one) => one === record, fields)
  }

  /** Writes what goes up for a day, into a folder named `time`. Gives the path, or "" after a failure. */
  async genContentJson(content: ScheduleDayFile, time: number): Promise<string> {
    const path = join(this.uploadFolder(time), UPLOAD_FILE)
    try {
      await mkdir(this.uploadFolder(time), { recursive: true })
      await writeFile(path, JSON.stringify(content))
      return path
    } catch (error) {
      LOG_ERR('[schedule] upload file not written', error)
      return ''
    }
  }

  removeContentJson(_content: ScheduleDayFile, time: number): Promise<boolean> {
    return removeLeftover(this.uploadFolder(time))
  }

  /** A crash during an upload leaves its file behind, in clear text. */
  async removeLeftUploads(): Promise<void> {
    const names = (await readdir(this.basePath)).filter((name) => /^\d{13,}$/.test(name))
    for (const name of names) {
      const isUpload = await stat(join(this.basePath, name, UPLOAD_FILE)).catch(() => undefined)
      if (isUpload) await removeLeftover(join(this.basePath, name))
    }
  }

  private uploadFolder(time: number): string {
    return join(this.basePath, String(Math.trunc(time)))
  }

  private async update(change: ScheduleChange, localActionV2: number): Promise<ScheduleRecord | undefined> {
    const place = this.records.list.findIndex(isSameSchedule(change))
    const record = this.records.list[place]
    if (!record) {
      LOG_ERR('update schedule fail', change.id, change.uuid)
      return undefined
    }
    const news = newsOf(record, { ...change, localActionV2 })
    const tracked = localActionV2 ? changedHere(record, news) : { ...news, ...asTaken(record, news.lastModified ?? 0) }
    await this.records.merge(place, tracked)
    return this.records.list[place]
  }
}

/** Whoever has changed the event at this time of the cloud knows these changes of it. */
export const areOver = (changes: readonly PendingChange[], cloudTime: number): boolean =>
  changes.every(({ sentAt }) => sentAt && cloudTime - sentAt > OVERLAP_MS)

/** An event that is made here. */
export const newRecord = (fields: ScheduleChange): ScheduleRecord =>
  asStored({
    type: 0,
    remindState: 0,
    uid: '',
    delFlag: 0,
    outOfDate: false,
    lastModified: Date.now(),
    ...asStored(fields),
    desc: fields.desc ?? '',
    sn: '',
    localActionV2: SCHEDULE_ACTION.CREATE,
    extInfo: fields.extInfo ?? '',
  } as ScheduleRecord)

export function changedRecord(record: ScheduleRecord, change: ScheduleChange): ScheduleRecord {
  const isNew = record.localActionV2 === SCHEDULE_ACTION.CREATE
  const localActionV2 = isNew ? SCHEDULE_ACTION.CREATE : SCHEDULE_ACTION.UPDATE
  return asStored({ ...record, ...changedHere(record, newsOf(record, { localActionV2, ...change })) })
}

export const deletionOf = (record: ScheduleRecord): ScheduleChange =>
  changedHere(record, { delFlag: 1, localActionV2: SCHEDULE_ACTION.DELETE })

function newsOf(record: ScheduleRecord, change: ScheduleChange): ScheduleChange {
  // The notebook calls its title a summary.
  const hasSubject = 'title' in change || 'summary' in change
  const title = record.sn && hasSubject ? { title: change.title || change.summary } : {}
  return { ...change, lastModified: change.lastModified ?? Date.now(), ...title } as ScheduleChange
}

/** By uuid when both have one, else by id. */
export function isSameSchedule(change: ScheduleChange): (record: ScheduleRecord) => boolean {
  return ({ uuid, id }) => (uuid && change.uuid ? uuid === change.uuid : id === change.id)
}

const isLive = (record: ScheduleRecord): boolean => record.delFlag === 0
