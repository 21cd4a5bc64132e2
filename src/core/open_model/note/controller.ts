import type { OpenModelNoteTimeRange } from '../../../base/open_model_routes.ts'
import { ResponseUtils } from '../../interfaces/http/common/response_utils.ts'
import {
  type OpenModelHandler,
  type OpenModelParams,
  toIdList,
  toOptionalBoolean,
  toOptionalTime,
  toText,
} from '../handler.ts'
import { OpenModelNoteChanges } from './changes.ts'
import { toOpenModelNoteModelOutput } from './items.ts'
import { OpenModelNoteService } from './service.ts'

const service = () => OpenModelNoteService.getInstance()
const changes = () => OpenModelNoteChanges.getInstance()

export class OpenModelNoteController {
  static readonly health: OpenModelHandler = () => ResponseUtils.success(service().getHealth())

  static readonly getList: OpenModelHandler = (params) => {
    const options = { ...timeRange(params), recursive: toOptionalBoolean(params['recursive']) }
    return ResponseUtils.success(service().getList(toText(params['parentId']), options))
  }

  static readonly getFileList: OpenModelHandler = async (params) => {
    const items = await service().getFileList(toText(params['keyword'] ?? params['keywords']), timeRange(params))
    return ResponseUtils.success(toOpenModelNoteModelOutput(items))
  }

  static readonly search: OpenModelHandler = async (params) => {
    const items = await service().search(toText(params['keyword']), timeRange(params))
    return ResponseUtils.success(toOpenModelNoteModelOutput(items))
  }

  static readonly getFileContent: OpenModelHandler = async ({ id }) =>
    ResponseUtils.success(await service().getFileContent(toText(id)))

  static readonly createFile: OpenModelHandler = async ({ parentId, name, markdown }) =>
    ResponseUtils.success(await changes().createFile(toText(parentId), toText(name), toText(markdown)))

  static readonly createFolder: OpenModelHandler = async ({ parentId, name }) =>
    ResponseUtils.success(await changes().createFolder(toText(parentId), toText(name)))

  static readonly renameFile: OpenModelHandler = ({ id, name }) =>
    done('重命名成功', changes().renameFile(toText(id), toText(name)))

  static readonly renameFolder: OpenModelHandler = ({ id, name }) =>
    done('重命名成功', changes().renameFolder(toText(id), toText(name)))

  static readonly moveFile: OpenModelHandler = ({ id, parentId }) =>
    done('移动成功', changes().moveFiles(toIdList(id), toText(parentId)))

  static readonly moveFolder: OpenModelHandler = ({ id, parentId }) =>
    done('移动成功', changes().moveFolders(toIdList(id), toText(parentId)))

  static readonly deleteFile: OpenModelHandler = ({ id }) => done('删除成功', changes().deleteFiles(toIdList(id)))

  static readonly deleteFolder: OpenModelHandler = ({ id }) => done('删除成功', changes().deleteFolders(toIdList(id)))
}

async function done(message: string, change: Promise<void>) {
  await change
  return ResponseUtils.success(true, message)
}

function timeRange({ startTime, endTime }: OpenModelParams): OpenModelNoteTimeRange {
  return { startTime: toOptionalTime(startTime), endTime: toOptionalTime(endTime) }
}
