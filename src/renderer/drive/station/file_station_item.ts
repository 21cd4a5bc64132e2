import { Constants } from '../../../base/constants.ts'
import { isBareName } from '../../../base/outside_names.ts'
import { cutToUtf8Length, utf8Length } from '../../../base/utils/string_utils.ts'

/** What the notebook, a phone, WeChat or another computer has sent here, or what this computer sends them. */
export interface FileStationItem {
  /** The key in this computer's own store. */
  readonly id?: number
  /** The cloud's record; an own upload has one once it is up. */
  readonly fileId?: string
  /** Of a text, the text. */
  readonly name?: string
  readonly type?: number
  readonly mode?: number
  readonly status?: number
  readonly source?: number
  readonly serviceIdentifier?: string
  readonly paramsJSON?: StationParams
  /** Some texts of the notebook carry their parameters here alone. */
  readonly params?: string
  /** 1 for what was sent from this computer. */
  readonly isLocalUpload?: number
  /** False hides the record: an upload that only brings a WeChat file into the cloud drive. */
  readonly isSave?: boolean
  readonly size?: number
  readonly filepath?: string
  readonly download_url?: string
  readonly thumbPath?: string
  readonly createTime?: number
  readonly updateTime?: number
  /** Absent or 0: never. */
  readonly expireTime?: number
  readonly expireFlag?: unknown
  /** Found expired on this computer. */
  readonly isExceed?: boolean
}

interface StationParams {
  readonly objectName?: string
  readonly docType?: string
  /** The extension to go by: WeChat may have named the file ".pic". */
  readonly type?: string
  readonly download_url?: string
  /** With them a WeChat file is deciphered. */
  readonly key_base64?: string
  readonly iv_base64?: string
  readonly url?: string
  readonly title?: string
  readonly content?: string
  readonly dir?: string
  readonly thumbnail?: string
  readonly userId?: string
  readonly filepath?: string
}

/** An item that lies in the store. */
export type StoredStationItem = FileStationItem & { readonly id: number }

export const ITEM_TYPE = { PICTURE: 0, FILE: 1, TEXT: 2 } as const
export const ITEM_MODE = { UPLOAD: 0, DOWNLOAD: 1 } as const
export const ITEM_STATUS = { WAITING: 0, REQUESTED: 1, RUNNING: 2, DONE: 3, FAILED: 4 } as const
export const ITEM_SOURCE = { WECHAT: 0, NOTEBOOK: 1, COMPUTER: 2, PHONE: 3 } as const
const WECHAT_LINK = 'WxStdSendMsg.WxStdSendUrl'
export const WECHAT_MUSIC = 'WxStdSendMsg.WxStdSendMusic'

const PICTURE_TYPES: readonly string[] = Constants.imgReg
export const FILE_TYPES: readonly string[] = [...Constants.officeReg, ...Constants.ebookReg, ...Constants.otherReg]

/** As written: the cloud gives these types in lower case. */
export const isPictureExtension = (extension: string | undefined): boolean => PICTURE_TYPES.includes(extension ?? '')

export const typeOfItem = ({ paramsJSON }: FileStationItem): string =>
  (paramsJSON?.type || paramsJSON?.docType || '').toLowerCase()

/** Where the item's object lies among the user's objects. */
export const storageFolderOfItem = ({ paramsJSON }: FileStationItem): string =>
  paramsJSON?.dir || (isPictureExtension(paramsJSON?.docType) ? 'image' : 'attachment')

/** Whether the cloud drive takes such a file. */
export const isAcceptedType = (item: FileStationItem): boolean =>
  [...PICTURE_TYPES, ...FILE_TYPES].includes(typeOfItem(item))

export const isWeChatLink = ({ serviceIdentifier }: FileStationItem): boolean =>
  serviceIdentifier === WECHAT_LINK || serviceIdentifier === WECHAT_MUSIC

/** Texts and links have no file. */
export const hasFile = (item: FileStationItem): boolean => item.serviceIdentifier !== 'text' && !isWeChatLink(item)

/** File systems take 255 bytes, of which a transfer needs up to seven for its own ending. */
const LONGEST_NAME_BYTES = 248
const LONGEST_ENDING_BYTES = 32

/** The item's id in it keeps two files of one name apart, also where a long name is cut. */
export function fileStationLocalName({ name = '', fileId = '' }: FileStationItem): string {
  const { name: stem, ext } = shell.parse(name)
  const whole = `${stem}_${fileId}${ext}`
  if (utf8Length(whole) <= LONGEST_NAME_BYTES) return whole
  // after the dot of "1.一句很长的话" comes no file type
  const [start, ending] = utf8Length(ext) > LONGEST_ENDING_BYTES ? [name, ''] : [stem, ext]
  const tail = `_${fileId}${ending}`
  return cutToUtf8Length(start, LONGEST_NAME_BYTES - utf8Length(tail)) + tail
}

/** Where the file lies or will lie; empty for a name that would leave the folder. */
export function localFileOf(item: FileStationItem, folder: string): string {
  if (item.isLocalUpload === 1) return item.filepath ?? ''
  const name = fileStationLocalName(item)
  return isBareName(name) ? shell.cacheJoin([folder, name]) : ''
}

const WECHAT_KEEPS_MS = 24 * 3_600_000

export function isExpired(item: FileStationItem, now: number): boolean {
  if (item.source === ITEM_SOURCE.WECHAT) return now - (item.createTime ?? 0) > WECHAT_KEEPS_MS
  return Boolean(item.expireFlag) || Boolean(item.expireTime && item.expireTime <= now)
}
