import { v1 as uuid } from 'uuid'
import { delay } from '../../../../base/async.ts'
import { Constants } from '../../../../base/constants.ts'
import { UPLOAD_TYPE } from '../../../../base/transfer.ts'
import storag from '../../../../base/utils/storage_utils.ts'
import { uploadInCore } from '../../../shared/core_transfers.ts'
import { answerOf, changeProfile } from '../profile.ts'
import { fileSize } from '../../../shared/local_files.ts'

const MAX_AVATAR_BYTES = 10 * 1024 * 1024
/** The object storage needs a moment before it knows a new object. */
const SETTLE_MS = 1500
export const UPLOAD_FAILED = '头像上传失败，请重试'

export async function chooseAvatar(): Promise<string | undefined> {
  const { filePaths } = await shell.commonUploadFun([...Constants.photoReg], true)
  return filePaths[0]
}

/** Makes the picture the account's avatar. Answers what went wrong, or nothing when the cloud has it. */
export async function uploadAvatar(filepath: string): Promise<string | undefined> {
  const size = await fileSize(filepath)
  if (size > MAX_AVATAR_BYTES) return '图片大小不能超过10MB'
  const objectName = (await shell.readFileMd5(filepath)).toUpperCase() + shell.extname(filepath)

  const place = await answerOf(api.getUploadUrl('public', 'image', objectName, size))
  if (place?.code !== 200) return UPLOAD_FAILED
  const uploadUrl = place.data.url
  const uploadType = UPLOAD_TYPE.AVATAR
  await uploadInCore({ filepath, uploadUrl, size, objectName, uploadType, dbid: uuid() })

  await delay(SETTLE_MS)
  if ((await answerOf(api.setObjectPublic('public', 'image', objectName)))?.code !== 200) return '修改失败'
  const userPhoto = uploadUrl.replace(/\?.*/s, '')
  if ((await answerOf(api.updateUserPhoto(storag.getUserId(), userPhoto)))?.code !== 200) return '修改失败，请重试'
  changeProfile({ userPhoto })
  return undefined
}
