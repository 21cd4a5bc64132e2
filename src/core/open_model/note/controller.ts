import type { OpenModelNoteTimeRange } from '../../../base/open_model_routes.ts'
import { ResponseUtils } from '../../interfaces/http/common/response_utils.ts'
import { type OpenModelHandler, type OpenModelParams, toOptionalBoolean, toOptionalTime, toText } from '../handler.ts'
import { toOpenModelNoteModelOutput } from './items.ts'
import { OpenModelNoteService } from './service.ts'

const service = () => OpenModelNoteService.getInstance()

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
}

function timeRange({ startTime, endTime }: OpenModelParams): OpenModelNoteTimeRange {
  return { startTime: toOptionalTime(startTime), endTime: toOptionalTime(endTime) }
}
