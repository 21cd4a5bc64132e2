import { HOSTS } from './settings.ts'

export const NOTE_TYPE = {
  /** handwritten pages with recognised text */
  COMPLEX: '1',
  /** a recording with its transcript */
  RECORD: '2',
  RICH: '10',
  /** text layer, handwriting and audio on pages */
  MIXTURE: '20',
  MIND: '21',
  /** an AI summary: only exports use it, no stored note has it */
  AIGC: '99',
} as const
export type NoteType = (typeof NOTE_TYPE)[keyof typeof NOTE_TYPE]

/** Bits of `localActionV2`: what happened to a note here and still has to reach the cloud. */
export const NOTE_ACTION_V2 = {
  DEFAULT: 0,
  CREATE: 2,
  UPDATE: 4,
  DELETE: 8,
  UPDATE_PROP: 16,
  /** moved into the recycle bin */
  APP_DEL: 32,
  /** restored from the recycle bin */
  RECYCLE_DEL: 64,
} as const

/** The single action of `localAction` in note lists of version 0; each name has its bit in `NOTE_ACTION_V2`. */
export const NOTE_ACTION = {
  DEFAULT: 0,
  CREATE: 1,
  UPDATE: 2,
  DELETE: 3,
  APP_DEL: 4,
  UPDATE_PROP: 5,
  RECYCLE_DEL: 6,
} as const

/** What the cloud still has to learn about a folder, tag, schedule, report, book note or relation. */
export const DIR_ACTION_ENUM = { DEFAULT: 0, CREATE: 1, UPDATE: 2, DELETE: 3 } as const
export const DIR_ACTION = DIR_ACTION_ENUM
export const TAG_ACTION = DIR_ACTION_ENUM
export const SCHEDULE_ACTION = DIR_ACTION_ENUM
export const SCHEDULE_REPORT_ACTION = DIR_ACTION_ENUM
export const BOOK_NOTE_ACTION = DIR_ACTION_ENUM
export const NOTE_RELA_ACTION = DIR_ACTION_ENUM

export const LIST_TYPE = {
  NOTES: 'notes',
  /** pinned notes */
  STAR: 'star',
  /** notes with a read lock */
  ENCRYPT: 'encrypt',
  RECYCLE: 'recycle',
  FOLDER: 'folder',
} as const
export type ListType = (typeof LIST_TYPE)[keyof typeof LIST_TYPE]

export const ProxyType = { NONE: 'none', HTTP: 'http', SOCKS: 'socks' } as const
export type ProxyType = (typeof ProxyType)[keyof typeof ProxyType]

export const Constants = {
  NOTE_ACTION,
  NOTE_ACTION_V2,
  DIR_ACTION,
  TAG_ACTION,
  SCHEDULE_ACTION,
  SCHEDULE_REPORT_ACTION,
  BOOK_NOTE_ACTION,
  NOTE_RELA_ACTION,
  DB_NAME: 'db.json',
  DB_NAME_BACK: 'db_bak.json',
  NOTE_JSON_FILENAME: 'note_json',
  NOTE_JSON_QUICKLOOK: 'quick_json',
  AIGC_JSON_FILENAME: 'aigc_json',
  SCHEDULE_REPORT_JSON_FILENAME: 'schedule_report_json',
  officeReg: ['pptx', 'ppt', 'xlsx', 'xls', 'doc', 'docx'],
  imgReg: ['jpg', 'png', 'jpe', 'jpeg'],
  ebookReg: ['txt', 'pdf', 'epub', 'mobi', 'azw3'],
  otherReg: ['apk'],
  /** case matters */
  photoReg: ['jpg', 'png', 'JPG', 'PNG'],
  /** public thumbnails lie below this address */
  baseUrl: `${HOSTS.publicObjects}/public/image/`,
  APP_KEY: 'gad-tn',
} as const

/** Lies in the folder of a note or book whose resources are all here; holds `time`, the moment of the download. */
export const DOWNLOAD_MARK = 'downloadInfo2.json'

export const WINDOW_CONFIG = { MIN_MAIN_WINDOW_WIDTH: 1180, MIN_MAIN_WINDOW_HEIGHT: 700 } as const

/** The core's code for a save whose `revision` is outdated: a pull has replaced the content since it was read. */
export const STALE_REVISION = 409
/** The answer for a note whose content cannot be read, and that only its user can have mended. */
export const DAMAGED_NOTE = 422
