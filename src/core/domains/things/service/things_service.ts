import { v1 as timeUuid } from 'uuid'
import config from '../../../../base/config.ts'
import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { ThingsRecord } from '../../../../base/model/things_model.ts'
import { addDays } from '../../../../base/utils/local_days.ts'
import { changedHere } from '../../../platform/dao/own_changes.ts'
import { byNumber } from '../../../platform/dao/by_number.ts'
import { ThingsDao } from '../repo/things_dao.ts'
import { INBOX_ID, ThingsDirDao } from '../repo/things_dir_dao.ts'

/** Fields as they come from a request: numbers and flags may be texts. */
type Sent = { [K in keyof ThingsRecord]?: unknown }

const NUMBERS = 'isTop topTime doneFlag delFlag createTime updateTime synTime expireTime'.split(' ')
const MORE_NUMBERS = ['advanceTime', 'allDayAdvTime']
const FLAGS = ['hasScheduleTime', 'configTime']

/** The to-dos. Where ids are asked for, several may come joined by ",". */
export class ThingsService {
  private static instance?: ThingsService

  static getInstance(): ThingsService {
    return (this.instance ??= new ThingsService())
  }

  private readonly thingsDao: ThingsDao
  private readonly dirDao: ThingsDirDao
  private lastCreateTime = 0

  constructor(thingsDao = ThingsDao.getInstance(), dirDao = ThingsDirDao.getInstance()) {
    this.thingsDao = thingsDao
    this.dirDao = dirDao
  }

  /** Deleted ones included. */
  getAll(localId?: string, orderBy?: string, order?: string): ThingsRecord[] {
    return this.thingsDao.getAllThings(localId ? { localId } : undefined, orderBy, order, true)
  }

  getAllThings(localId?: string, orderBy?: string, order?: string): ThingsRecord[] {
    return this.thingsDao.getAllThings(localId ? { localId } : undefined, orderBy, order)
  }

  getThingsListInDir(localId: string, orderBy = 'createTime', order = 'desc'): ThingsRecord[] {
    return this.thingsDao.getAllThings({ localId }, orderBy, order)
  }

  /** What is open and due today, or has been for longer. */
  getTodayThings(localId?: string, orderBy = 'createTime', order = 'desc'): ThingsRecord[] {
    const tomorrow = addDays(new Date().setHours(0, 0, 0, 0), 1).getTime()
    return this.thingsDao
      .getThingAllByRange(0, tomorrow - 1)
      .filter((thing) => !thing.doneFlag && (!localId || thing.localId === localId))
      .toSorted(byNumber(orderBy, order))
  }

  getById = (id: string): ThingsRecord | undefined => this.thingsDao.getById(id)

  async addThings(
    title: string,
    localId: string,
    expireTime?: number,
    id?: string,
    doneFlag?: number,
    fromNote = 0,
    extInfo?: string,
    advanceTime?: number | null,
    allDayAdvTime?: number | null,
    hasScheduleTime?: boolean,
    configTime?: boolean,
  ): Promise<string> {
    const folder = this.dirDao.getDirList().find((one) => one.localId === localId)
    const now = Date.now()
    // Lists go by it, also when several are made within a millisecond.
    this.lastCreateTime = Math.max(now, this.lastCreateTime + 1)
    const thing = {
      id: id || timeUuid(),
      title,
      userId: this.thingsDao.userId,
      sn: config.APP.APP_KEY,
      isTop: 0,
      doneFlag: doneFlag ?? 0,
      delFlag: 0,
      createTime: this.lastCreateTime,
      updateTime: now,
      // The cloud may know one that is here already, and its copy must not pass for this one.
      localActionV2: NOTE_ACTION_V2.CREATE | (id && this.getById(id) ? NOTE_ACTION_V2.UPDATE : 0),
      topTime: 0,
      synTime: 0,
      localId: folder?.localId ?? INBOX_ID,
      dirId: folder?.dirId ?? '',
      expireTime,
      fromNote,
      extInfo,
      advanceTime,
      allDayAdvTime,
      hasScheduleTime,
      configTime,
    }
    return this.thingsDao.addThings(thing as ThingsRecord)
  }

  createByRemote(cloud: ThingsRecord): Promise<string> {
    return this.thingsDao.addThings({ ...cloud, localActionV2: NOTE_ACTION_V2.DEFAULT })
  }

  updateThings = (id: string, title: string): Promise<void> => this.thingsDao.updateThings(id, title)
  setIsTop = (ids: string, isTop = 1): Promise<void> => this.thingsDao.setIsTop(ids.split(','), isTop)
  setIsDel = (ids: string): Promise<void> => this.thingsDao.setIsDel(ids.split(','))
  setIsDone = (ids: string, doneFlag = 1): Promise<void> => this.thingsDao.setIsDone(ids.split(','), doneFlag)

  updateById(id: string, fields: Sent): Promise<void> {
    const converted = convert(fields, [...NUMBERS, ...MORE_NUMBERS], FLAGS)
    const change = { ...converted, id, localActionV2: NOTE_ACTION_V2.UPDATE }
    const stored = this.getById(id)
    return this.thingsDao.updateById(id, stored ? changedHere(stored, change) : change)
  }

  /** Changes all to-dos of the folder. */
  updateByLocalId(localId: string, fields: Sent): Promise<void> {
    return this.thingsDao.updateByLocalId(localId, {
      ...convert(fields, NUMBERS, []),
      localActionV2: NOTE_ACTION_V2.UPDATE,
    })
  }

  /** The sync corrects `dirId`, once the folder has one. */
  updateDirId(id: string, localId: string): Promise<void> {
    const folder = this.dirDao.getDirList().find((one) => one.localId === localId)
    return this.updateById(id, { localId: folder?.localId ?? INBOX_ID })
  }

  updateByRomoteLocalId(id: string, fields: Partial<ThingsRecord>): Promise<void> {
    return this.thingsDao.updateById(id, { ...fields, ownChanges: undefined, localActionV2: NOTE_ACTION_V2.DEFAULT })
  }

  /** What does not come from the user: no mark, no new time. */
  updateQuietly = (fieldsById: ReadonlyMap<string, Partial<ThingsRecord>>): Promise<void> =>
    this.thingsDao.updateAll(fieldsById)

  /** Many to-dos that have come from the cloud, new and known ones. */
  storeCloud = (things: readonly ThingsRecord[]): Promise<void> => this.thingsDao.store(things)

  getDayAll = (day: string): ThingsRecord[] => this.thingsDao.getDayAll(day)
  getTheDayAll = (day: string): ThingsRecord[] => this.thingsDao.getTheDayAll(day)
  getThingAllByRange = (start: number, end: number): ThingsRecord[] => this.thingsDao.getThingAllByRange(start, end)
  getNeedRemindThing = (day: string, minute: string): ThingsRecord[] => this.thingsDao.getNeedRemindThing(day, minute)
}

function convert(fields: Sent, numbers: readonly string[], flags: readonly string[]): Partial<ThingsRecord> {
  return Object.fromEntries(
    Object.entries(fields).map(([name, value]) => {
      if (typeof value !== 'string') return [name, value]
      if (numbers.includes(name)) return [name, Number(value)]
      return [name, flags.includes(name) ? value === 'true' : value]
    }),
  )
}
