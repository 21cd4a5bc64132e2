import { existsSync } from 'node:fs'
import { isBareName } from '../../../../../base/outside_names.ts'
import { type Result, RESULT_CODE, ResultUtils } from '../../../../../base/result.ts'
import { type WebApi, webApi } from '../../../../platform/http/webapi.ts'
import { LOG_ERR, LOG_WRN } from '../../../../platform/logging/core_log.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import { getNoteService } from '../../service/note_kinds.ts'
import type { NoteService } from '../../service/note_service.ts'

interface UploadedAttachment {
  readonly noteId: string
  readonly dir: string
  readonly objectName: string
}

/** Brings a note's resource files into the cloud's object storage; a new one for each push. */
export class NoteUploadHelper {
  private readonly api: WebApi

  constructor(api = webApi) {
    this.api = api
  }

  getNoteService(kind: string): NoteService | undefined {
    return getNoteService(kind)
  }

  /** `dir` is the folder in the cloud; here the file lies in the note's `res`. */
  async uploadAttach(noteId: string, dir: string, objectName: string, size = 0): Promise<Result<UploadedAttachment>> {
    const attachment = { noteId, dir, objectName }
    try {
      const file = isBareName(objectName) ? NoteDao.getInstance().resourcePath(noteId, objectName) : ''
      if (!existsSync(file)) {
        LOG_ERR('uploadAttach', '文件不存在', noteId, objectName)
        return ResultUtils.error(RESULT_CODE.FILE_ERROR, attachment)
      }
      const { userId } = UserContext.getInstance()
      const { data: answer } = await this.api.getUploadUrl({ userId, dir, objectName, size })
      const url = answer.code === 200 ? answer.data?.url : undefined
      if (url && (await this.api.uploadFile({ url, file })).code === 0) return ResultUtils.success(attachment)
      if (url) LOG_ERR('uploadAttach', 'uploadFile 上传失败', noteId, objectName)
      LOG_ERR('uploadAttach', '网络异常', noteId, objectName, answer.code)
      return ResultUtils.error(RESULT_CODE.NETWORK_ERROR, attachment)
    } catch (error) {
      LOG_ERR('uploadAttach', '异常', noteId, objectName, error)
      return ResultUtils.error(RESULT_CODE.ERROR, attachment)
    }
  }

  /** Uploads what the note's change list names, and empties it; gives the names. */
  async uploadChanges(noteId: string, kind: string): Promise<Result<string[] | undefined>> {
    const service = this.getNoteService(kind)
    if (!service) return ResultUtils.error()
    const uploaded: string[] = []
    try {
      // Read anew after each file: what the user adds meanwhile goes up with the rest.
      for (;;) {
        const [change] = await service.getAllAttachChanges(noteId)
        if (!change) return ResultUtils.success(uploaded)
        const { fid, type } = change
        const result = await this.uploadAttach(noteId, type, fid)
        if (ResultUtils.isSuccess(result)) uploaded.push(fid)
        else if (result.code !== RESULT_CODE.FILE_ERROR) {
          LOG_ERR('uploadAttach failed, skipping change:', fid, result)
          return ResultUtils.error()
        }
        const isInCloud = ResultUtils.isSuccess(result) || (await this.isStored(type, fid))
        await service.deleteAttachChange(noteId, fid)
        if (!isInCloud) {
          LOG_ERR('文件本地和云端都不存在，文件已丢失:', noteId, fid)
          return ResultUtils.error()
        }
        if (!ResultUtils.isSuccess(result)) LOG_WRN('文件本地不存在但云端存在，跳过上传', noteId, fid)
      }
    } catch (error) {
      LOG_ERR('uploadChanges error', noteId, error)
      return ResultUtils.error()
    }
  }

  private async isStored(dir: string, objectName: string): Promise<boolean> {
    const { userId } = UserContext.getInstance()
    const { data: answer } = await this.api.getDowloadUrl({ userId, dir, objectName })
    return answer.code === 200 && answer.data?.code === true
  }
}
