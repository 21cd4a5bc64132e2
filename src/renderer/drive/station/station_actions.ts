/** What the menus and bars of the file station do with its items. */
import { reactive } from 'vue'
import { confirmDeletion } from '../../shared/dialogs/confirm_deletion.ts'
import { tryEach } from '../../../base/async.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { isBareName } from '../../../base/outside_names.ts'
import type { MenuItem } from '../../../base/bridge_types.ts'
import { freeName } from '../../../base/utils/free_name.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { filePortApi } from '../../shared/clients/file_port_api.ts'
import { webapi } from '../../shared/clients/web_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { unchooseHidden } from '../../shared/unchoose_hidden.ts'
import { showSpaceInsufficientDialog } from '../components/space_insufficient.ts'
import { FILE_GONE } from '../file_rules.ts'
import { filePortManager } from './file_port_manager.ts'
import {
  fileStationLocalName,
  isAcceptedType,
  isExpired,
  isPictureExtension,
  ITEM_MODE,
  ITEM_SOURCE,
  ITEM_STATUS,
  ITEM_TYPE,
  localFileOf,
  type StoredStationItem,
} from './file_station_item.ts'
import { fileStationStore } from './file_station_store.ts'
import {
  retryFilePortUpload,
  startFilePortDownload,
  uploadFileStationFiles,
  withRealExtension,
} from './fileport_service.ts'
import { keepInDrive } from './keep_in_drive.ts'
import {
  fileStationFolder,
  fileStationList,
  reloadFileStationList,
  showItemFields,
  syncFileStationList,
} from './station_list.ts'
import { isFileHere } from '../../shared/local_files.ts'

export const stationState = reactive({
  isSelecting: false,
  selectedIds: new Set<number>(),
  deleting: { isShown: false, ids: [] as readonly number[] },
  expiry: { isShown: false, days: 0 },
})

unchooseHidden({
  chosen: () => [...stationState.selectedIds],
  shown: () => fileStationList.value.map(({ id }) => id),
  choose: (ids) => (stationState.selectedIds = new Set(ids)),
})

const itemsOf = (ids: Iterable<number>): StoredStationItem[] => {
  const wanted = new Set(ids)
  return fileStationList.value.filter(({ id }) => wanted.has(id))
}
export const selectedItems = (): StoredStationItem[] => itemsOf(stationState.selectedIds)

const fileOf = (item: StoredStationItem): string => localFileOf(item, fileStationFolder())
const isHere = (item: StoredStationItem): Promise<boolean> => isFileHere(fileOf(item))

/** What did not get up is sent once more; anything else is fetched, also a sent file that is gone from here. */
export async function retryItem(item: StoredStationItem): Promise<void> {
  DoneMessage.close() // it may tell of the failure
  const isUnsent = item.isLocalUpload === 1 && item.mode === ITEM_MODE.UPLOAD && item.status !== ITEM_STATUS.DONE
  if (isUnsent && !(await isHere(item))) return DoneMessage.error(FILE_GONE)
  showItemFields(item.id, { status: ITEM_STATUS.REQUESTED })
  await (isUnsent ? retryFilePortUpload(item) : downloadItem(item))
}

async function downloadItem(item: StoredStationItem): Promise<void> {
  const reply = await webapi.getServerTime(storag.getUserId()).catch(() => undefined) // then the clock here counts
  const now = reply && isCloudSuccess(reply) ? Number(reply.data.data) || Date.now() : Date.now()
  if (!isExpired(item, now)) return startFilePortDownload(item)
  await fileStationStore.update(item.id, { isExceed: true })
  await reloadFileStationList()
}

export async function showItemMenu(item: StoredStationItem): Promise<void> {
  const remove: MenuItem = { label: '删除', click: () => askDelete([item.id]) }
  const isComplete = (await isHere(item)) && (item.isLocalUpload !== 1 || item.status === ITEM_STATUS.DONE)
  if (!isComplete) return docuTransfer.contextMenu([remove])
  docuTransfer.contextMenu([
    ...(shell.isLinux ? [] : [{ label: '多选', click: () => startSelecting(item) }, { type: 'separator' as const }]),
    { label: '另存为', click: report(() => saveAs([item])) },
    ...(isAcceptedType(item) ? [{ label: '保存至文档云', click: report(() => saveToDrive([item])) }] : []),
    { label: '在文件夹中显示', click: () => shell.showItemInFolder(fileOf(item)) },
    { type: 'separator' },
    remove,
  ])
}

function report(act: () => Promise<unknown>): () => void {
  return () => {
    act().catch((error: unknown) => {
      shell.logger.error('[file_station] an action failed', errorMessage(error))
      DoneMessage.error('操作失败，请重试')
    })
  }
}

function startSelecting(item: StoredStationItem): void {
  Object.assign(stationState, { isSelecting: true, selectedIds: new Set([item.id]) })
}

export function stopSelecting(): void {
  Object.assign(stationState, { isSelecting: false, selectedIds: new Set() })
}

/** Only what is complete can be chosen. */
export function toggleItem({ id, status }: StoredStationItem): void {
  if (status === ITEM_STATUS.DONE && !stationState.selectedIds.delete(id)) stationState.selectedIds.add(id)
}

/** Answers false when no folder was chosen. */
export async function saveAs(items: readonly StoredStationItem[]): Promise<boolean> {
  const { filePaths } = await shell.showOpenDialog({
    title: '另存为',
    properties: ['openDirectory', 'createDirectory'],
  })
  const [folder] = filePaths
  if (!folder) return false
  shell.mkdirs(folder)
  await tryEach(
    items,
    (item) => copyInto(folder, item),
    (item, error) => {
      shell.logger.error('[file_station] a file was not copied', errorMessage(error))
      DoneMessage.error(`${item.name ?? ''} 保存失败`, false)
    },
  )
  return true
}

async function copyInto(folder: string, item: StoredStationItem): Promise<void> {
  if (!(await isHere(item))) return
  const isWeChatPicture = item.source === ITEM_SOURCE.WECHAT && /\.pic$/i.test(item.name ?? '')
  const name = isWeChatPicture ? withRealExtension(item) : fileStationLocalName(item)
  if (!isBareName(name)) return
  const ending = shell.extname(name)
  const isTaken = (one: string) => shell.existsSync(shell.cacheJoin([folder, one]))
  const free = freeName(name.slice(0, name.length - ending.length), ending, isTaken)
  await shell.copyFile(fileOf(item), shell.cacheJoin([folder, free]))
}

/** Answers false when there is no room. */
export async function saveToDrive(items: readonly StoredStationItem[]): Promise<boolean> {
  const size = items.reduce((sum, one) => sum + (one.size ?? 0), 0)
  if (!hasRoomFor(size)) return false
  const answers: boolean[] = []
  for (const item of items) {
    const copy = fileStationList.value.find((one) => one.isSave === false && one.fileId === item.fileId)
    // WeChat's files are not among the user's objects: the upload tells the user itself when it is done
    if (item.source === ITEM_SOURCE.WECHAT && !copy) await uploadWeChatFile(item)
    else answers.push(await keepInDrive(copy ?? item))
  }
  if (answers.length && answers.every(Boolean)) DoneMessage.success('已保存')
  void appStore.getStorage()
  return true
}

async function uploadWeChatFile(item: StoredStationItem): Promise<void> {
  const type = isPictureExtension(item.paramsJSON?.type) ? ITEM_TYPE.PICTURE : ITEM_TYPE.FILE
  await uploadFileStationFiles([fileOf(item)], type, false)
  await reloadFileStationList()
}

export function hasRoomFor(size: number): boolean {
  const hasRoom = size < Number(appStore.usedStorageInfo['residue'] ?? Infinity)
  if (!hasRoom) showSpaceInsufficientDialog()
  return hasRoom
}

export function askDelete(ids: readonly number[]): void {
  stationState.deleting = { isShown: true, ids }
}

export async function confirmDelete(): Promise<void> {
  await Promise.all(itemsOf(stationState.deleting.ids).map(deleteItem))
  stationState.deleting = { isShown: false, ids: [] }
  stopSelecting()
  await reloadFileStationList()
  void appStore.getStorage()
}

/** Removes the record whatever the cloud says, but a received file only with its consent. */
async function deleteItem(item: StoredStationItem): Promise<void> {
  const { id, fileId, source } = item
  filePortManager.removeTask(item)
  await fileStationStore.remove(id)
  if (!fileId) return
  const reply = await filePortApi.deleteFilePort(fileId).catch((error: unknown) => {
    shell.logger.error('[file_station] the cloud kept an item', fileId, errorMessage(error))
  })
  if (!reply || !isCloudSuccess(reply) || source === ITEM_SOURCE.COMPUTER || !(await isHere(item))) return
  shell.unlinkSync(fileOf(item))
  shell.logger.info('清除微信图片缓存', fileId)
}

export function showMoreMenu(): void {
  docuTransfer.contextMenu([
    { label: '传输文件有效期', click: report(openExpiry) },
    { label: '清空传输记录', click: report(clearRecords) },
  ])
}

export async function readExpiry(): Promise<void> {
  const reply = await filePortApi.getUserSettings(storag.getUserId())
  if (isCloudSuccess(reply)) stationState.expiry.days = Number(fieldsOf(reply.data.data)['fileportExpire']) || 0
}

async function openExpiry(): Promise<void> {
  await readExpiry()
  stationState.expiry.isShown = true
}

export async function saveExpiry(days: number): Promise<void> {
  stationState.expiry.isShown = false
  if (!isCloudSuccess(await filePortApi.saveFilePortSetting(storag.getUserId(), days))) return
  stationState.expiry.days = days
  DoneMessage.success('保存成功')
}

async function clearRecords(): Promise<void> {
  const question = '你确定要清空传输记录吗？清空传输记录不会影响本地已下载的文件'
  if (!(await confirmDeletion({ title: '清空传输记录', question, action: '清空', isForGood: true }))) return
  const reply = await filePortApi.clearFilePort(storag.getUserId()).catch(() => undefined) // told below
  if (!reply || !isCloudSuccess(reply)) return DoneMessage.error('清空传输记录失败')
  for (const item of await fileStationStore.getListByStatus2()) filePortManager.removeTask(item)
  await fileStationStore.removeAll()
  fileStationList.value = []
  syncFileStationList().catch((error: unknown) => shell.logger.error('[file_station] the list was not read', error))
  DoneMessage.success('清空传输记录成功')
}
