import type { CoreAnswer } from '../../../../base/core_routes.ts'
import type { DirResult } from '../../../domains/note/service/dir_service.ts'
import { ResponseUtils } from './response_utils.ts'

/** The answer to an operation on folders of any kind. */
export const dirAnswer = <T>(result: DirResult<T>): CoreAnswer<T> =>
  'refused' in result
    ? ResponseUtils.error(ResponseUtils.CODE_ERROR, result.refused)
    : ResponseUtils.success(result.data)
