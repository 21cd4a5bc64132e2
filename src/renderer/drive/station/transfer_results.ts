/** What follows from the steps of the file station's transfers, whichever view is open. */
import { appEvent } from '../../../base/event/app_event.ts'
import type { TransferEvent } from '../../../base/event/tables/book_events.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { filePortApi } from '../../shared/clients/file_port_api.ts'
import { wordFinished } from '../../shared/finished_word.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'
import type { StationTask } from './file_port_manager.ts'
import { type FileStationItem, isPictureExtension, ITEM_SOURCE, ITEM_STATUS } from './file_station_item.ts'
import { fileStationStore, recordIn } from './file_station_store.ts'
import { isFilePortPushTask } from './fileport_service.ts'
import { keepInDrive } from './keep_in_drive.ts'
import { retryItem } from './station_actions.ts'
import {
  draft,
  fileStationList,
  itemById,
  reloadFileStationList,
  returnedNames,
  syncFileStationList,
  transferViews,
} from './station_list.ts'
import { isFileStationOpen } from './unseen_items.ts'

appEvent.on('transfer', (event) => {
  if (event.transferSource !== 'fileport') return
  followTransfer(event).catch((error: unknown) => {
    shell.logger.error('[file_station] a transfer was not followed', error)
  })
})

shell.on('notify_docu', (_record, notice) => {
  const item = itemById(Number(notice.data?.id))
  if (item)
    retryItem(item).catch((error: unknown) => shell.logger.error('[file_station] not tried again', item.id, error))
})

async function followTransfer(event: TransferEvent): Promise<void> {
  const task = JSON.parse(event.task) as StationTask
  const { id } = task
  if (event.what === 'progress') return void transferViews.set(id, { progress: event.progress ?? 0 })
  if (event.what === 'start') transferViews.set(id, { progress: 0 })
  else transferViews.set(id, { t: Date.now() })
  if (event.what === 'success' && event.isUpload) await finishUpload(task)
  await reloadFileStationList()
  if (event.what === 'error') tellFailure(task, event)
  else if (event.what === 'success') {
    if (event.isDownload && isUnseen(id)) {
      const data = { msg: '已收到文件', name: itemById(id)?.name, filepath: task.filepath }
      shell.send('notify_main', { what: 'docuSuccess', data })
    }
    void appStore.getStorage()
  }
}

/** The user has to be told elsewhere. */
const isUnseen = (id: number): boolean =>
  isFilePortPushTask(id) ? !isFileStationOpen() : appStore.activeBookMenu !== 'book_fileport'

function tellFailure(
  { id, name }: Pick<StationTask, 'id' | 'name'>,
  { isUpload, error, refusal }: Partial<TransferEvent>,
): void {
  const direction = isUpload ? '文件驿站文件上传失败' : '文件驿站下载传输文件时出错'
  shell.logger.error(`${direction}==========`, id, error)
  if (!itemById(id)) return
  if (!isUnseen(id)) return DoneMessage.error(refusal ?? (isUpload ? '上传失败' : '下载失败'))
  const [msg, use] = isUpload ? ['文件上传失败', '重新上传'] : ['文件接收失败', '重新下载']
  shell.send('notify_main', { what: 'docuError', data: { msg: refusal ?? msg, name, id, use } })
}

/** Uploads that the cloud may have recorded, though it could not be asked. Tried again, they are first looked for. */
const unsure = new Set<string>()

/** Other devices learn of the file or text only by its record in the cloud. */
async function finishUpload(task: StationTask): Promise<void> {
  const { id, name, size, objectName, docType, filepath, content } = task
  if (!task.isSave) return keepWeChatFile(task)
  const isText = docType === 'link'
  const isPicture = isPictureExtension(docType.toLowerCase())
  const userId = storag.getUserId()
  const place = {
    dir: isPicture ? 'image' : 'attachment',
    thumbnail: isPicture ? `image/thumbnail_${objectName}` : '',
  }
  const params = JSON.stringify(isText ? { content, objectName } : { objectName, userId, docType, filepath, ...place })
  const isUnsure = unsure.has(objectName)
  const findRecord = () => fileStationStore.findRecorded(userId, objectName, isUnsure)
  const earlier = isUnsure ? await findRecord() : undefined
  const isNew = earlier === undefined
  const source = ITEM_SOURCE.COMPUTER
  const reply = isNew
    ? await filePortApi
        .saveFilePort<FileStationItem>('', userId, '', name, size, source, isText ? 'text' : 'oss', params)
        .catch((error: unknown) => shell.logger.error('[file_station] an upload was not recorded', id, error))
    : undefined
  const answered = reply && isCloudSuccess(reply) ? reply.data.data : undefined
  const record = isNew ? (answered ?? (await findRecord())) : earlier
  if (record === null) unsure.add(objectName)
  else unsure.delete(objectName)
  if (!record) {
    DoneMessage.error(reply?.data.message || '上传失败')
    if (!isText) return fileStationStore.updateStatus(id, ITEM_STATUS.FAILED)
    if (record === null) returnedNames.set(name, objectName)
    return takeBack(id, name)
  }
  // since the text came back, a sync may have brought it like another device's
  const isCopy = (item: FileStationItem) => item.id !== id && item.paramsJSON?.objectName === objectName
  if (earlier) await fileStationStore.remove(fileStationList.value.find(isCopy)?.id)
  await storeRecord(id, record, isText ? {} : { status: ITEM_STATUS.DONE })
  await syncFileStationList() // after an outage the others' items are still missing
}

async function storeRecord(id: number, record: FileStationItem, status: FileStationItem = {}): Promise<void> {
  const { id: _id, createTime, updateTime: _time, ...saved } = record
  if (await fileStationStore.has(id)) await fileStationStore.update(id, { ...saved, ...status, updateTime: createTime })
  // deleted while it was being recorded
  else if (saved.fileId) await filePortApi.deleteFilePort(saved.fileId)
}

/**
 * An earlier run ended before the cloud had answered: such a text comes back to the box, unless the cloud has it. While the
 * cloud cannot be asked it stays where it is.
 */
export async function finishLeftTexts(): Promise<void> {
  const left = fileStationList.value.filter(
    ({ isLocalUpload, serviceIdentifier, fileId, createTime = 0 }) =>
      isLocalUpload === 1 && serviceIdentifier === 'text' && !fileId && createTime < performance.timeOrigin,
  )
  if (!left.length) return
  const recorded = await fileStationStore.getFilePortList(storag.getUserId(), 0)
  for (const { id, name = '', paramsJSON } of left) {
    const record = recordIn(recorded, paramsJSON?.objectName)
    if (record) await storeRecord(id, record)
    else if (record === undefined && (await fileStationStore.has(id))) await takeBack(id, name)
  }
  await reloadFileStationList()
}

async function takeBack(id: number, text: string): Promise<void> {
  await fileStationStore.remove(id)
  await wordFinished()
  draft.value = [text, draft.value].filter(Boolean).join('\n')
}

/** The upload was named after the received file, whose name ends in the item's id. */
async function keepWeChatFile({ id, name, size, objectName, docType }: StationTask): Promise<void> {
  const ending = shell.extname(name)
  const stem = name.slice(0, name.length - ending.length)
  const cut = stem.lastIndexOf('_')
  const dir = isPictureExtension(docType) ? 'image' : 'attachment'
  const original = { name: stem.slice(0, cut) + ending, fileId: stem.slice(cut + 1) }
  const thumbnail = dir === 'image' ? `image/thumbnail_${objectName}` : ''
  if (!(await keepInDrive({ ...original, size, paramsJSON: { objectName, dir, docType } })))
    return fileStationStore.remove(id)
  const paramsJSON = { docType, objectName, dir, thumbnail }
  await fileStationStore.update(id, { ...original, status: ITEM_STATUS.DONE, paramsJSON })
  DoneMessage.success('已保存')
}
