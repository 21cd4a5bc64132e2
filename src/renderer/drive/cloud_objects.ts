/** The steps around an upload or a download that need the cloud: addresses, the check afterwards, the drive's record. */
import { delay } from '../../base/async.ts'
import rendererConfig from '../../base/config.ts'
import { errorMessage } from '../../base/error_message.ts'
import { isCloudSuccess } from '../shared/clients/cloud_http_client.ts'
import { downloadAddress } from '../shared/clients/object_addresses.ts'
import { normalizeObjectName } from '../shared/clients/web_api.ts'
import { extensionOf } from '../shared/local_files.ts'
import { type CloudId, fileCloudApi, imageCloudApi } from './cloud_apis.ts'

const VERIFY_TRIES = 3
const VERIFY_PAUSE_MS = 700

/** Equal files share one object: its name is made of their MD5, in upper case, and the extension. */
export const objectNameOfFile = async (path: string): Promise<string> =>
  (await shell.readFileMd5(path)).toUpperCase() + shell.extname(path)

/** Writes a picture's thumbnail into the user's data folder. */
export async function writeThumbnail(
  userId: string,
  picture: string,
  objectName: string,
): Promise<{ path: string; size: number }> {
  const path = shell.cacheJoin([shell.cachePath, 'data', userId, 'images', `thumbnail_${objectName}`])
  const size = await shell.writeThumbnail(picture, path)
  if (!size) throw new Error('获取缩略图失败')
  return { path, size }
}

/** A record must never point to an object that the cloud cannot serve. `prefix` begins the log lines. */
export async function verifyUploadedObjectBeforeCloudRecord(
  userId: string,
  dir: string,
  objectName: string,
  prefix: string,
): Promise<boolean> {
  for (let attempt = 1; attempt <= VERIFY_TRIES; attempt++) {
    try {
      await downloadAddress(userId, dir, objectName)
      return true
    } catch (error) {
      shell.logger.error(
        `${prefix}上传后预下载校验失败 attempt=${attempt} message=${errorMessage(error)} objectName=${objectName}`,
      )
    }
    if (attempt < VERIFY_TRIES) await delay(VERIFY_PAUSE_MS)
  }
  return false
}

interface UploadedFile {
  readonly isPicture: boolean
  readonly name: string
  readonly objectName: string
  readonly size: number
  /** Where a picture came with one. */
  readonly thumbnail?: string
  readonly dirId: CloudId
}

/** Makes the drive's record of an uploaded object; fails when the cloud refuses it. */
export async function addCloudRecord(userId: string, file: UploadedFile): Promise<void> {
  const { name, objectName, size, dirId } = file
  const thumbnail = file.thumbnail || `image/thumbnail_${objectName}`
  const extension = extensionOf(name)
  const picture = { picName: name, picExt: extension, url: `image/${objectName}`, size, thumbnail }
  const document = { docName: name, docExt: extension, url: `attachment/${objectName}`, docSize: size, thumbnail: '' }
  const reply = file.isPicture
    ? await imageCloudApi.addPic(userId, JSON.stringify(picture), dirId, true)
    : await fileCloudApi.addDoc(userId, JSON.stringify(document), dirId, true)
  if (!isCloudSuccess(reply)) throw new Error(`上传结果 code=${reply.data.code} ${reply.data.message ?? ''}`)
}

/** The address of a thumbnail, which everybody may see; `path` as the cloud's lists give it. */
export const thumbnailAddress = (path = ''): string =>
  path && rendererConfig.URL_COMMON.public_image + encodeURIComponent(normalizeObjectName(path, 'image'))
