import { ResultUtils } from '../../../../base/result.ts'
import { NimbleService } from '../../../domains/note/service/nimble_service.ts'
import { Required, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const nimbles = () => NimbleService.getInstance()

/** The marks of the follow-star pages. */
export class NimbleController {
  static readonly list = Required<'/nimble/list'>([], async (request, response) => {
    response.send(ResponseUtils.success(nimbles().getAll(Number(params(request).days) || 0)))
  })

  static readonly update = Required<'/nimble/update'>(['localId', 'content'], async (request, response) => {
    const { localId, content } = params(request)
    const result = await nimbles().updateContent(localId, content)
    response.send(
      ResultUtils.isSuccess(result) ? ResponseUtils.success(undefined) : ResponseUtils.error(500, result.msg),
    )
  })

  static readonly setIsTop = Required<'/nimble/setIsTop'>(['localId', 'isTop'], async (request, response) => {
    const { localId, isTop } = params(request)
    await nimbles().setIsTop(localId, String(isTop) === 'true')
    response.send(ResponseUtils.success(undefined))
  })

  static readonly setIsDel = Required<'/nimble/setIsDel'>(['localId'], async (request, response) => {
    await nimbles().setIsDel(params(request).localId)
    response.send(ResponseUtils.success(undefined))
  })

  static readonly duringList = Required<'/nimble/duringList'>(['startTime'], async (request, response) => {
    response.send(ResponseUtils.success(nimbles().getDuring(Number(params(request).startTime) || 0)))
  })
}
