import { OPEN_MODEL_BOOK_ROUTES } from '../../../base/open_model_routes.ts'
import { ResponseUtils } from '../../interfaces/http/common/response_utils.ts'
import { type OpenModelHandler, featureRouter, toText } from '../handler.ts'
import { OpenModelBookService } from './service.ts'

const service = () => OpenModelBookService.getInstance()

export class OpenModelBookController {
  static readonly health: OpenModelHandler = () => ResponseUtils.success(service().getHealth())

  static readonly uploadFile: OpenModelHandler = async ({ source, name, localDirId }) =>
    ResponseUtils.success(await service().uploadFile(toText(source), toText(name), toText(localDirId)))
}

export const openModelBookRouter = featureRouter(OPEN_MODEL_BOOK_ROUTES, {
  '/open-model-book/health': OpenModelBookController.health,
  '/open-model-book/file/upload': OpenModelBookController.uploadFile,
})
