/** Sends the user's files and texts to the other devices, and fetches theirs. */
import { v1 as uuid } from 'uuid'
import { tryEach } from '../../../base/async.ts'
import { errorMessage } from '../../../base/error_message.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { pathFormat } from '../../../base/utils/string_utils.ts'
import { downloadAddress } from '../../shared/clients/object_addresses.ts'
import { objectNameOfFile } from '../cloud_objects.ts'
import { filePortManager } from './file_port_manager.ts'
import {
  type FileStationItem,
  isPictureExtension,
  ITEM_MODE,
  ITEM_SOURCE,
  ITEM_STATUS,
  ITEM_TYPE,
  localFileOf,
  storageFolderOfItem,
  type StoredStationItem,
} from './file_station_item.ts'
import { fileStationStore } from './file_station_store.ts'
import { fileStationFolder, reloadFileStationList, returnedNames } from './station_list.ts'
import { fileSize } from '../../shared/local_files.ts'
import { DoneMessage } from '../../shared/reset_message.ts'

/** Downloads that a push has started. */
const pushed = new Set<number>()
export const isFilePortPushTask = (id: number): boolean => pushed.has(id)

/**
 * One after the other; each is on its way while the next is read. The user hears which ones cannot be sent. Without
 * `isSave` a file goes only into the drive.
 */
export async function uploadFileStationFiles(paths: readonly string[], type: number, isSave = true): Promise<void> {
  await tryEach(
    paths,
    (path) => uploadFile(path, type, isSave),
    (path, error) => {
      shell.logger.error('[file_station] a file cannot be sent', errorMessage(error))
      DoneMessage.error(`${shell.basename(path)} 上传失败`, false)
    },
  )
}

async function uploadFile(filepath: string, type: number, isSave: boolean): Promise<void> {
  const name = shell.basename(filepath)
  const extension = shell.extname(name)
  const md5 = (await objectNameOfFile(filepath)).slice(0, -extension.length || undefined)
  const record = {
    ...newOwnItem(),
    filepath,
    mode: ITEM_MODE.UPLOAD,
    status: ITEM_STATUS.WAITING,
    type,
    size: await fileSize(filepath),
    name,
    isSave,
    paramsJSON: { objectName: md5 + uuid() + extension, docType: extension.slice(1) },
  }
  void filePortManager.exec({ ...record, id: await fileStationStore.add(record) })
}

export async function sendFileStationText(text: string): Promise<void> {
  const objectName = returnedNames.get(text) ?? `${uuid()}.link`
  returnedNames.clear()
  const record = {
    ...newOwnItem(),
    isSave: true,
    name: text,
    serviceIdentifier: 'text',
    type: ITEM_TYPE.TEXT,
    paramsJSON: { objectName, content: text },
  }
  const id = await fileStationStore.add(record)
  await reloadFileStationList()
  await filePortManager.exec({ ...record, id })
}

function newOwnItem() {
  const now = Date.now()
  return { createTime: now, updateTime: now, source: ITEM_SOURCE.COMPUTER, isLocalUpload: 1 }
}

/** Sends the file once more. */
export async function retryFilePortUpload(record: StoredStationItem): Promise<void> {
  const type = isPictureExtension(record.paramsJSON?.docType?.toLowerCase()) ? ITEM_TYPE.PICTURE : ITEM_TYPE.FILE
  const again = { ...record, status: ITEM_STATUS.WAITING, type }
  await fileStationStore.update(record.id, again)
  await filePortManager.exec(again)
}

/** Fetches the item's file, also when it has been here before. Records of unknown sources only wait. */
export async function startFilePortDownload(record: FileStationItem, isPush = false): Promise<void> {
  const { source = -1, paramsJSON = {} } = record
  // what was sent from here stays so, also when its own file is gone and the cloud's copy takes its place
  const isLocalUpload = record.id !== undefined && record.isLocalUpload === 1 ? 1 : 0
  const isPicture = isPictureExtension(paramsJSON.type)
  const item: FileStationItem = {
    ...record,
    type: record.type || (isPicture ? ITEM_TYPE.PICTURE : ITEM_TYPE.FILE),
    mode: ITEM_MODE.DOWNLOAD,
    status: ITEM_STATUS.WAITING,
    isLocalUpload,
    name: pathFormat(source === ITEM_SOURCE.WECHAT && isPicture ? withRealExtension(record) : record.name),
  }
  const id = record.id ?? (await fileStationStore.addOnce(item))
  if (isPush) pushed.add(id)
  else pushed.delete(id)
  const isKnownSource = Object.values<number>(ITEM_SOURCE).includes(source)
  const folder = fileStationFolder()
  const place = isKnownSource
    ? { filepath: localFileOf({ ...item, isLocalUpload: 0 }, folder), download_url: await addressOf(item) }
    : {}
  // deleted while the cloud was asked for the address
  if (!(await fileStationStore.has(id))) return
  await fileStationStore.update(id, { ...item, ...place })
  if (!isKnownSource) return reloadFileStationList()
  shell.mkdirs(folder)
  void filePortManager.exec({ ...item, ...place, id })
}

/** WeChat calls its pictures ".pic". */
export const withRealExtension = ({ name = '', paramsJSON }: FileStationItem): string =>
  name.slice(0, name.indexOf('.') + 1) + (paramsJSON?.type ?? '')

/** Empty when the cloud does not give one. */
async function addressOf(item: FileStationItem): Promise<string> {
  const { source, paramsJSON = {} } = item
  if (source === ITEM_SOURCE.WECHAT) return paramsJSON.download_url ?? ''
  try {
    return await downloadAddress(storag.getUserId(), storageFolderOfItem(item), paramsJSON.objectName ?? '')
  } catch (error) {
    shell.logger.error('[file_station] no address for the file', errorMessage(error))
    return ''
  }
}
