import type { OwnChanges } from './own_changes.ts'

/** A to-do. Members that only the cloud knows stay in the record. */
export interface ThingsRecord extends OwnChanges {
  /** The same on every device. */
  id: string
  title: string
  userId?: string
  sn?: string
  isTop: number
  topTime: number
  doneFlag: number
  doneTime?: number
  /** 1 once it is deleted; the record stays. */
  delFlag: number
  createTime: number
  updateTime: number
  synTime?: number
  /** The list's local id; "0" is the inbox. */
  localId: string
  /** The list's cloud id, as far as it has one. */
  dirId?: string
  /** When it is due, in ms. */
  expireTime?: number
  /** 1 when a note made it. */
  fromNote?: number
  /** JSON text of the linked items. */
  extInfo?: string
  /** How long before it is due the reminder comes, in ms. */
  advanceTime?: number | null
  allDayAdvTime?: number | null
  hasScheduleTime?: boolean
  configTime?: boolean
  /** Waiting changes, `NOTE_ACTION_V2`. */
  localActionV2: number
}

/** A list of to-dos. */
export interface ThingsDirRecord extends OwnChanges {
  /** The same on every device; "0" for the inbox. */
  localId: string
  /** The cloud's id, once it knows the list. */
  dirId?: string
  userId?: string
  /** With every "<" as "&lt;". */
  name: string
  createTime: number
  updateTime: number
  delFlag: number
  synTime?: number
  /** The change that waits for its push, `DIR_ACTION`. */
  localActionV2?: number
}

/** A list with its live and its finished to-dos counted. */
export interface ListedThingsDir extends ThingsDirRecord {
  length: number
  doneLength: number
}
