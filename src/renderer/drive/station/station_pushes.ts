/** Fetches what other devices send, whichever view is open, and tells the user. */
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { filePortApi } from '../../shared/clients/file_port_api.ts'
import { getPlatformName } from '../../shared/utils/common_utils.ts'
import { type FileStationItem, hasFile } from './file_station_item.ts'
import { fileStationStore, receivedItem } from './file_station_store.ts'
import { startFilePortDownload } from './fileport_service.ts'
import { type FilePortPushMessage, resolveFilePortPush } from './push_message.ts'
import { initFileStationStore, reloadFileStationList, syncFileStationList } from './station_list.ts'
import './transfer_results.ts'
import { isFileStationOpen } from './unseen_items.ts'

/** A push can come twice, also after a lost connection. */
const handled = new Set<string>()

/** Answers whether the push was one of the file station's, and new. */
export async function handleFilePortPush(packet: unknown): Promise<boolean> {
  const userId = storag.getUserId()
  const message = resolveFilePortPush(packet, userId, getPlatformName())
  if (!message) return false
  const { messageId } = fieldsOf(fieldsOf(packet)['data'])
  const key = [typeof messageId === 'number' ? messageId : message.fileId, message.fileId, userId].join(':')
  if (handled.has(key)) return false
  handled.add(key)
  try {
    await receive(message)
    return true
  } catch (error) {
    tellFailure(message, error)
    return false
  }
}

async function receive(message: FilePortPushMessage): Promise<void> {
  await initFileStationStore()
  const reply = await filePortApi.getFilePortDetail<FileStationItem>(message.fileId)
  if (!isCloudSuccess(reply) || !reply.data.data) throw new Error('文件详情获取失败')
  const { id: _id, ...detail } = reply.data.data
  if (!isFileStationOpen()) shell.send('notify_main', { event: 'show-docu__number' })
  await syncFileStationList().catch((error: unknown) => {
    shell.logger.error('文件驿站 DAdoz 消息列表刷新失败', errorMessage(error))
  })
  if (hasFile(detail)) return startFilePortDownload(detail, true)
  // the list may have been read just before this came
  await fileStationStore.addOnce(receivedItem(detail))
  await reloadFileStationList()
  if (isFileStationOpen()) return
  shell.send('notify_main', {
    what: 'docuSuccess',
    data: { msg: '已收到文件', name: detail.name || detail.paramsJSON?.title || message.title },
  })
}

function tellFailure({ fileId, title }: FilePortPushMessage, error: unknown): void {
  shell.logger.error('文件驿站 DAdoz 文件处理失败', fileId, errorMessage(error))
  if (isFileStationOpen()) return
  const data = { msg: '文件接收失败', name: title || fileId, use: '重新下载' }
  shell.send('notify_main', { what: 'docuError', data })
}
