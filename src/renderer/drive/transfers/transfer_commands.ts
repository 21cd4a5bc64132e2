/** What the transfer list does for other windows and for its own rows. */
import { limitConcurrency } from '../../../base/async.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { downloadAddress } from '../../shared/clients/object_addresses.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import type { CloudFile, CloudId } from '../cloud_apis.ts'
import { objectNameOfFile } from '../cloud_objects.ts'
import { downloadedPath, replaceDownloadedFiles, revealFile } from '../downloaded_files.ts'
import { downloadName, FILE_GONE, objectNameOf, storageFolderOf, uploadRefusal } from '../file_rules.ts'
import type { CloudTransferController } from './cloud_transfer_controller.ts'
import { type CloudTransferTask, TASK_MODE, TASK_STATUS, TASK_TYPE, type TransferListCommand } from './transfer_task.ts'
import { extensionOf, fileSize, findFiles, isFileHere } from '../../shared/local_files.ts'

const HASHED_AT_ONCE = 3
const RECORD_MS = 500

/** Obeys the other windows and tells them what has ended, for as long as the page lives. */
export function serveTransferCommands(controller: CloudTransferController): void {
  shell.on('msg', (_record, payload) => {
    const command = payload as TransferListCommand
    if (command.action === 'sendCurrentStatus') controller.sendCurrentStatus()
    else if (command.action === 'showFailure') controller.emit('showFailure')
    else if (command.action === 'addDownload') addDownload(controller, command)
    else if (command.action === 'add')
      void limitConcurrency(command.filePaths, HASHED_AT_ONCE, (path) =>
        addUpload(controller, path, command.type !== 'file', command.dirId).catch((error: unknown) => {
          shell.logger.error(`[drive] file not added path=${path} ${errorMessage(error)}`)
        }),
      )
  })

  const downloaded = new Map<CloudId, string>()
  const record = () => {
    if (!downloaded.size) return
    const added = [...downloaded].map(([fileId, filepath]) => ({ fileId, filepath }))
    downloaded.clear()
    replaceDownloadedFiles(
      controller.userId,
      added.map(({ fileId }) => fileId),
      added,
    )
    shell.send('notify_cloud', { event: 'download_done' })
  }
  controller.on('manageStatus', ({ status, fileId = '' }, filepath) => {
    if (status !== TASK_STATUS.DONE) return
    if (!filepath) return shell.send('notify_cloud', { event: 'update_file_msg', data: { type: 'upload' } })
    if (!downloaded.size) window.setTimeout(record, RECORD_MS)
    downloaded.set(fileId, filepath)
  })
  window.addEventListener('pagehide', () => controller.flush())
  shell.send('transfer-list-ready')
  controller.sendCurrentStatus()
}

export async function retryTask(controller: CloudTransferController, task: CloudTransferTask): Promise<void> {
  const { id, url, type, mode, filePath = '', picExt } = task
  if (mode === TASK_MODE.UPLOAD) {
    const [file] = await findFiles([filePath])
    const refusal = file ? uploadRefusal(picExt, file.size) : FILE_GONE
    return refusal ? DoneMessage.error(refusal) : controller.retry(id)
  }
  try {
    const folder = type === TASK_TYPE.PICTURE ? 'image' : 'attachment'
    controller.retry(id, { downloadUrl: await downloadAddress(controller.userId, folder, url) })
  } catch (error) {
    shell.logger.error(`[drive] no address for a retried download id=${id} ${errorMessage(error)}`)
    DoneMessage.error('获取预下载链接出错')
  }
}

export async function revealDownload(userId: string, task: CloudTransferTask): Promise<void> {
  const path = downloadedPath(userId, task.fileId) ?? `${task.saveDir}/${downloadName(task.picName)}`
  if (await isFileHere(path)) revealFile(path)
  else DoneMessage.error(FILE_GONE)
}

async function addUpload(controller: CloudTransferController, filePath: string, isPicture: boolean, dirId?: CloudId) {
  const url = await objectNameOfFile(filePath)
  const size = await fileSize(filePath)
  controller.deleteByUrl(url, dirId)
  controller.add({
    type: isPicture ? TASK_TYPE.PICTURE : TASK_TYPE.DOCUMENT,
    mode: TASK_MODE.UPLOAD,
    picName: shell.basename(filePath),
    picExt: extensionOf(filePath),
    saveDir: '',
    filePath,
    size,
    url,
    dirId,
  })
}

/** The picture list names the same things otherwise. */
type CloudItem = Partial<CloudFile> & { id?: CloudId; picName?: string; picExt?: string; size?: number }

function addDownload(controller: CloudTransferController, command: TransferListCommand & { action: 'addDownload' }) {
  const item = JSON.parse(command.list) as CloudItem
  const row = { ...item, fileType: command.type }
  const isPicture = command.type === 'image'
  const name = item.fileName ?? item.picName ?? ''
  controller.add({
    type: isPicture ? TASK_TYPE.PICTURE : TASK_TYPE.DOCUMENT,
    mode: TASK_MODE.DOWNLOAD,
    picName: isPicture ? name : name.replaceAll(':', ''),
    picExt: item.fileExt ?? item.picExt ?? '',
    size: item.fileSize ?? item.size ?? 0,
    url: `${storageFolderOf(row)}/${objectNameOf(row) ?? ''}`,
    // elsewhere a backslash is part of a folder's name
    saveDir: shell.isWin && !shell.isLinux ? command.filepath.replaceAll('\\', '/') : command.filepath,
    downloadUrl: command.downloadUrl,
    fileId: (isPicture ? item.id : undefined) ?? item.fileId,
  })
}
