import { OPEN_MODEL_COMMON_ROUTES } from '../../../base/open_model_routes.ts'
import { ResponseUtils } from '../../interfaces/http/common/response_utils.ts'
import { type OpenModelHandler, featureRouter } from '../handler.ts'
import { OpenModelCommonService } from './service.ts'

export class OpenModelCommonController {
  static readonly health: OpenModelHandler = () =>
    ResponseUtils.success(OpenModelCommonService.getInstance().getHealth())

  static readonly queryKnowledge: OpenModelHandler = async (_params, body) =>
    ResponseUtils.success(await OpenModelCommonService.getInstance().queryKnowledge(body))
}

export const openModelCommonRouter = featureRouter(OPEN_MODEL_COMMON_ROUTES, {
  '/open-model-common/health': OpenModelCommonController.health,
  '/open-model-common/knowledge/query': OpenModelCommonController.queryKnowledge,
})
