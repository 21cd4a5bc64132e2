import { ResultUtils } from '../../../../base/result.ts'
import { NimbleService } from '../../../domains/note/service/nimble_service.ts'
import { Answers } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const nimbles = () => NimbleService.getInstance()

/** The marks of the follow-star pages. */
export class NimbleController {
  static readonly list = Answers<'/nimble/list'>([], ({ days }) =>
    ResponseUtils.success(nimbles().getAll(Number(days) || 0)),
  )

  static readonly update = Answers<'/nimble/update'>(['localId', 'content'], async ({ localId, content }) => {
    const result = await nimbles().updateContent(localId, content)
    return ResultUtils.isSuccess(result) ? ResponseUtils.success(undefined) : ResponseUtils.error(500, result.msg)
  })

  static readonly setIsTop = Answers<'/nimble/setIsTop'>(['localId', 'isTop'], async ({ localId, isTop }) => {
    await nimbles().setIsTop(localId, String(isTop) === 'true')
    return ResponseUtils.success(undefined)
  })

  static readonly setIsDel = Answers<'/nimble/setIsDel'>(['localId'], async ({ localId }) => {
    await nimbles().setIsDel(localId)
    return ResponseUtils.success(undefined)
  })

  static readonly duringList = Answers<'/nimble/duringList'>(['startTime'], ({ startTime }) =>
    ResponseUtils.success(nimbles().getDuring(Number(startTime) || 0)),
  )
}
