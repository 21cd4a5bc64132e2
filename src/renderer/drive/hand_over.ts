/** Starts transfers from the drive's pages. The transfer list's window runs them. */
import { ElMessageBox } from 'element-plus'
import { errorMessage } from '../../base/error_message.ts'
import { isBareName } from '../../base/outside_names.ts'
import { isCloudSuccess } from '../shared/clients/cloud_http_client.ts'
import { downloadAddress } from '../shared/clients/object_addresses.ts'
import { DoneMessage } from '../shared/reset_message.ts'
import { appStore } from '../shared/store/app_store.ts'
import { type CloudFile, type CloudId, fileCloudApi } from './cloud_apis.ts'
import { showSpaceInsufficientDialog } from './components/space_insufficient.ts'
import {
  DOCUMENT_KINDS,
  failureReport,
  objectNameOf,
  PICTURE_KINDS,
  storageFolderOf,
  uploadRefusal,
} from './file_rules.ts'
import { sendTransferCommand } from './transfers/transfer_task.ts'
import { extensionOf, type LocalFile, findFiles } from '../shared/local_files.ts'

const FOLDER_LIMIT = 9999

export async function uploadByPicker(kinds: readonly string[], dirId: CloudId): Promise<void> {
  const chosen = (await shell.commonUploadFun([...kinds])).filePaths
  // some systems' dialogs answer a name that was typed wrong
  const files = await findFiles(chosen)
  if (files.length < chosen.length) DoneMessage.error('文件不存在')
  if (!files.length) return
  const size = files.reduce((sum, file) => sum + file.size, 0)
  const isFull = size >= Number(appStore.usedStorageInfo['residue'] ?? Infinity)
  // on the pictures page, somebody hears first of a picture that never goes up
  const hasRefused = kinds === PICTURE_KINDS && files.some((file) => hasKind(file, kinds) && isTooLarge(file))
  if (isFull && !hasRefused) showSpaceInsufficientDialog()
  else await handOverUploads(files, kinds, dirId)
}

export async function uploadDropped(dropped: readonly File[], kinds: readonly string[], dirId: CloudId): Promise<void> {
  const wanted = dropped.filter(({ name }) => kinds.includes(extensionOf(name)))
  const files = await findFiles(wanted.map((file) => shell.getPathForFile(file)))
  if (files.length < dropped.length) DoneMessage.error('文件格式不支持上传')
  await handOverUploads(files, kinds, dirId)
}

async function handOverUploads(chosen: readonly LocalFile[], kinds: readonly string[], dirId: CloudId): Promise<void> {
  const files = chosen.filter((file) => hasKind(file, [...DOCUMENT_KINDS, ...PICTURE_KINDS]))
  if (files.length < chosen.length) DoneMessage.error('文件格式不支持上传')
  const tooLarge = files.filter(isTooLarge).map(({ path }) => path)
  const others = files.filter((file) => !isTooLarge(file)).map(({ path }) => path)
  const rest = others.length ? (kinds === PICTURE_KINDS ? '其余图片' : '其余文件') : ''
  if (tooLarge.length && !(await tellSizeLimit(tooLarge, rest))) return
  for (const [type, typeKinds] of [['file', DOCUMENT_KINDS] as const, ['image', PICTURE_KINDS] as const]) {
    const filePaths = others.filter((path) => typeKinds.includes(extensionOf(path)))
    if (filePaths.length) sendTransferCommand({ action: 'add', type, filePaths, dirId })
  }
}

const hasKind = ({ path }: LocalFile, kinds: readonly string[]): boolean => kinds.includes(extensionOf(path))
const isTooLarge = ({ path, size }: LocalFile): boolean => !!uploadRefusal(extensionOf(path), size)

/** True when the user wants the rest to go up; `rest` is empty when there is none. */
async function tellSizeLimit(tooLarge: readonly string[], rest: string): Promise<boolean> {
  const hasOthers = rest !== ''
  const hasDocument = tooLarge.some((path) => DOCUMENT_KINDS.includes(extensionOf(path)))
  const text = hasDocument ? '无法上传超过100MB的文件' : '无法上传超过10MB的图片'
  return ElMessageBox({
    title: '提示',
    message: hasOthers ? `${text} ，${rest}可以继续上传` : text,
    customClass: 'no-drag',
    showClose: false,
    showCancelButton: hasOthers,
    cancelButtonText: '取消',
    confirmButtonText: hasOthers ? '确认' : '我知道了',
  }).then(
    () => hasOthers,
    () => false,
  )
}

/** Asks for a local folder, queues the files and folders, and names what failed. `listType` filters folders' content. */
export async function downloadRows(rows: readonly CloudFile[], listType: string, onChosen?: () => void): Promise<void> {
  const [target] = (await shell.commonDownLoadFun()).filePaths
  if (!target) return
  onChosen?.()
  const failed: CloudFile[] = []
  for (const row of rows) {
    if (row.fileType === 'dir') failed.push(...(await queueFolder(row, target, listType)))
    else if (!(await queueFile(row, target))) failed.push(row)
  }
  if (!failed.length) return
  const isSingleFile = rows.length === 1 && rows[0]?.fileType !== 'dir'
  const names = failed.map(({ fileName, fileId }) => fileName || String(fileId || '未知文件'))
  DoneMessage.error(isSingleFile ? '获取预下载链接出错' : failureReport(names))
}

/** Answers what could not be queued. */
async function queueFolder(folder: CloudFile, target: string, listType: string): Promise<CloudFile[]> {
  const failed: CloudFile[] = []
  try {
    if (!isBareName(folder.fileName)) throw new Error('its name would leave the chosen folder')
    const id = folder.dirId || folder.fileId
    const reply = await fileCloudApi.getCloudFileList(appStore.userId, 0, FOLDER_LIMIT, listType, id, '', '', '')
    if (!isCloudSuccess(reply)) throw new Error('文件夹列表获取失败')
    const local = shell.cacheJoin([target, folder.fileName])
    shell.mkdirs(local)
    for (const row of reply.data.data?.list ?? []) if (!(await queueFile(row, local))) failed.push(row)
    return failed
  } catch (error) {
    shell.logger.error(`[drive] folder not downloaded fileId=${folder.fileId} ${errorMessage(error)}`)
    return [folder]
  }
}

async function queueFile(row: CloudFile, filepath: string): Promise<boolean> {
  try {
    const objectName = objectNameOf(row)
    if (!objectName) throw new Error('下载对象名缺失')
    const downloadUrl = await downloadAddress(appStore.userId, storageFolderOf(row), objectName)
    sendTransferCommand({ action: 'addDownload', type: row.fileType, filepath, list: JSON.stringify(row), downloadUrl })
    return true
  } catch (error) {
    shell.logger.error(`[drive] file not downloaded fileId=${row.fileId} ${errorMessage(error)}`)
    return false
  }
}
