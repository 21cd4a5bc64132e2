/** What the transfer server needs to know of a file before it sends it. */
import storag from '../../../base/utils/storage_utils.ts'
import { uploadAddress } from '../../shared/clients/object_addresses.ts'
import { writeThumbnail } from '../cloud_objects.ts'
import { extensionOf, fileSize } from '../../shared/local_files.ts'

const FOR_EVERYBODY = 86_400

interface FileInfo {
  readonly picName: string
  readonly size: number
  /** The extension in lower case. */
  readonly docType: string
}

export async function getFileInfo(path: string): Promise<FileInfo> {
  const docType = extensionOf(path)
  return { picName: shell.basename(path), size: await fileSize(path), docType }
}

export async function getAttachmentUploadInfo(path: string, objectName: string) {
  const { picName: name, size, docType } = await getFileInfo(path)
  return { url: await uploadAddress(storag.getUserId(), 'attachment', objectName, size), name, size, docType }
}

export async function getThumbnailUploadInfo(path: string, objectName: string) {
  const thumbnail = `thumbnail_${objectName}`
  const { path: thumbPath, size } = await writeThumbnail(storag.getUserId(), path, objectName)
  const thumbUrl = await uploadAddress('public', 'image', thumbnail, size, FOR_EVERYBODY)
  return { thumbUrl, thumbPath, thumbnailSize: size, thumbnail }
}

export const getImageUploadUrl = (objectName: string, size: number): Promise<string> =>
  uploadAddress(storag.getUserId(), 'image', objectName, size)
