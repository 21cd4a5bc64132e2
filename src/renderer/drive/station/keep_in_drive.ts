import storag from '../../../base/utils/storage_utils.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { addCloudRecord, verifyUploadedObjectBeforeCloudRecord } from '../cloud_objects.ts'
import { type FileStationItem, storageFolderOfItem } from './file_station_item.ts'

/** Lists an object of the file station in the cloud drive too. Says so when that fails. */
export async function keepInDrive(item: FileStationItem): Promise<boolean> {
  const { name = '', size = 0, paramsJSON: { objectName = '', thumbnail } = {} } = item
  const dir = storageFolderOfItem(item)
  const isPicture = dir === 'image'
  const label = `fileport-panel${isPicture ? '图片' : '文件'}`
  const userId = storag.getUserId()
  try {
    if (!objectName) throw new Error('保存云盘前对象名为空，禁止创建云盘记录')
    if (!(await verifyUploadedObjectBeforeCloudRecord(userId, dir, objectName, label)))
      throw new Error('保存云盘前预下载校验失败')
    await addCloudRecord(userId, { isPicture, name, objectName, size, thumbnail, dirId: '' })
    // the drive's views show it when the user goes there to look
    shell.send('notify_cloud', { event: 'update_file_msg', data: { type: 'refresh' } })
    return true
  } catch (error) {
    shell.logger.error(label, objectName, error)
    DoneMessage.error('上传失败，请重试')
    return false
  }
}
