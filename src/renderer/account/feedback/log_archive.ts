import { v1 as uuid } from 'uuid'
import { LOG_UPLOAD_USER_ID } from '../../../base/settings.ts'
import { UPLOAD_TYPE } from '../../../base/transfer.ts'
import { md5Encrypt } from '../../../base/utils/digest.ts'
import { randomString } from '../../../base/utils/string_utils.ts'
import { uploadInCore } from '../../shared/core_transfers.ts'
import { fileSize, isFileHere } from '../../shared/local_files.ts'

/** Packs every log of the program, and the one of its last installation. Answers the archive's path. */
export async function packLogs(): Promise<string> {
  const { logMkdirPath, updaterInstallLogPath, zipLogPath } = shell
  const names = await shell.getMatchingFiles(logMkdirPath, /\.log$/i)
  const logs = names.toSorted().map((name) => shell.cacheJoin([logMkdirPath, name]))
  if (await isFileHere(updaterInstallLogPath)) logs.push(updaterInstallLogPath)
  shell.mkdirs(logMkdirPath)
  await shell.yazlzip(logs, zipLogPath)
  return zipLogPath
}

/** Answers the name under which the cloud has the archive, or nothing when it refuses to take it. */
export async function uploadLogs(filepath: string): Promise<string | undefined> {
  const dir = 'attachment'
  const objectName = md5Encrypt(`feedback${filepath}${dir}${randomString(10)}`) + shell.extname(filepath)
  const size = await fileSize(filepath)
  const place = (await api.getUploadUrl(LOG_UPLOAD_USER_ID, dir, objectName, size)).data
  if (place.code !== 200) return undefined
  const request = { filepath, uploadUrl: place.data.url, size, objectName, uploadType: UPLOAD_TYPE.FEEDBACK_LOG }
  await uploadInCore({ ...request, dbid: uuid() })
  return objectName
}
