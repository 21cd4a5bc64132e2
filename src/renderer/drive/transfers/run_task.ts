/** The steps of one task, from its first request to the drive's record. */
import { delay } from '../../../base/async.ts'
import { UPLOAD_TYPE } from '../../../base/transfer.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { TransferRefusal, uploadAddress } from '../../shared/clients/object_addresses.ts'
import { webapi } from '../../shared/clients/web_api.ts'
import { downloadInCore, type TransferWatch, uploadInCore } from '../../shared/core_transfers.ts'
import { asDriveUpload } from '../../shared/drive_uploads.ts'
import {
  addCloudRecord,
  objectNameOfFile,
  verifyUploadedObjectBeforeCloudRecord,
  writeThumbnail,
} from '../cloud_objects.ts'
import { downloadName, FILE_GONE, uploadRefusal } from '../file_rules.ts'
import { type CloudTransferTask, TASK_MODE, TASK_TYPE } from './transfer_task.ts'
import { findFiles } from '../../shared/local_files.ts'

/** The store needs a moment before it serves what it has just been given. */
const SETTLE_MS = 1000
const THUMBNAIL_INCREMENT = 86_400

export interface TaskWatch extends TransferWatch {
  /** What goes up is the file as it is now, not as it was when the task was added. */
  readonly onFile: (file: FileToSend) => void
}

type FileToSend = Pick<CloudTransferTask, 'url' | 'size'>

/** Fails when any step does. A download answers the path that it wrote. */
export async function runTask(userId: string, task: CloudTransferTask, watch: TaskWatch): Promise<string | undefined> {
  if (task.mode === TASK_MODE.DOWNLOAD) return download(task, watch)
  await asDriveUpload(() => upload(userId, task, watch))
  return undefined
}

async function download(task: CloudTransferTask, watch: TransferWatch): Promise<string> {
  const { id, saveDir, size, fileId, downloadUrl = '' } = task
  shell.mkdirs(saveDir)
  const pathOf = (name: string) => `${saveDir}/${name}`
  const isTaken = (name: string) => shell.existsSync(pathOf(name)) || shell.existsFolderSync(pathOf(name))
  const filepath = pathOf(downloadName(task.picName, isTaken))
  const downType = task.type === TASK_TYPE.PICTURE ? 1 : 0
  await downloadInCore({ filepath, downloadUrl, downType, dbid: id, size, fileId }, watch)
  return filepath
}

async function upload(userId: string, task: CloudTransferTask, watch: TaskWatch): Promise<void> {
  const { id: dbid, filePath: filepath = '' } = task
  const isPicture = task.type === TASK_TYPE.PICTURE
  const file = await fileToSend(task)
  watch.onFile(file)
  const { url: objectName, size } = file
  if (isPicture) await uploadThumbnail(userId, { ...task, ...file }, watch)
  const uploadUrl = await uploadAddress(userId, isPicture ? 'image' : 'attachment', objectName, size)
  const uploadType = isPicture ? UPLOAD_TYPE.PICTURE : UPLOAD_TYPE.FILE
  await uploadInCore({ filepath, uploadUrl, size, objectName, dbid, uploadType }, watch)
  watch.onProgress(100)
  await delay(SETTLE_MS)
  await recordUpload(userId, { ...task, ...file }, watch.signal)
}

/** Fails when the file has not arrived. One that stands in the drive already stays there once. */
export async function recordUpload(userId: string, task: CloudTransferTask, signal?: AbortSignal): Promise<void> {
  const { picName: name, url: objectName, size, dirId = '' } = task
  const isPicture = task.type === TASK_TYPE.PICTURE
  const prefix = `cloud_download_controller${isPicture ? '图片' : '文件'}`
  if (!(await verifyUploadedObjectBeforeCloudRecord(userId, isPicture ? 'image' : 'attachment', objectName, prefix)))
    throw new Error(`${prefix}上传成功但云端资源不可读，已阻止创建云盘记录 objectName=${objectName} fileName=${name}`)
  signal?.throwIfAborted()
  await addCloudRecord(userId, { isPicture, name, objectName, size, dirId })
}

async function fileToSend({ filePath = '', picExt }: CloudTransferTask): Promise<FileToSend> {
  const [file] = await findFiles([filePath])
  const refusal = file ? uploadRefusal(picExt, file.size) : FILE_GONE
  if (!file || refusal) throw new TransferRefusal(refusal)
  return { url: await objectNameOfFile(filePath), size: file.size }
}

async function uploadThumbnail(userId: string, task: CloudTransferTask, watch: TransferWatch): Promise<void> {
  const { path, size } = await writeThumbnail(userId, task.filePath ?? '', task.url)
  const name = `thumbnail_${task.url}`
  const uploadUrl = await uploadAddress('public', 'image', name, size, THUMBNAIL_INCREMENT)
  // counted together with the picture, so that it fills only its share of the bar
  const request = { filepath: path, uploadUrl, size: size + task.size, objectName: task.url, dbid: task.id }
  await uploadInCore({ ...request, uploadType: UPLOAD_TYPE.THUMBNAIL }, watch)
  await delay(SETTLE_MS)
  watch.signal.throwIfAborted()
  if (!isCloudSuccess(await webapi.setObjectPublic('public', 'image', name))) throw new Error('设置缩略图为public失败')
}
